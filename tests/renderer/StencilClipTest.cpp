#include "engine/renderer/StencilClip.h"

#include "engine/renderer/gl/Target.h"
#include "tests/renderer/Drawing.h"

#include <optional>

using namespace cc;

namespace {

class StencilClipTest : public test::Drawing {
protected:
    void addQuad(Renderer& renderer, float x, float y, float size, Color4B color, float globalOrder = 0,
        const char* program = GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP)
    {
        const V3F_C4B_T2F_Quad quads[]{quad(x, y, size, color)};
        renderer.addCommand(QuadCommand{globalOrder, white, state(program), {}, quads, Mat4::IDENTITY});
    }
    void fill(Renderer& renderer, float globalOrder = 0) { addQuad(renderer, 0, 0, 64, Color4B::RED, globalOrder); }
    bool isShown(int x, int y) const { return pixel(x, y) == Color4B::RED; }

    RefPtr<Texture2D> white = texture();
};

TEST_F(StencilClipTest, ShowsContentInsideOrOutside)
{
    for (bool inverted : {false, true}) {
        draw([&](Renderer& renderer) {
            StencilClip clip(&renderer, 0, {.inverted = inverted});
            addQuad(renderer, 16, 16, 32, Color4B::GREEN);
            clip.beginContent();
            fill(renderer, 7);   // content with another global order is clipped, too
        });
        EXPECT_EQ(!inverted, isShown(32, 32));
        EXPECT_EQ(inverted, isShown(8, 8));
        EXPECT_FALSE(glIsEnabled(GL_STENCIL_TEST));
    }
}

TEST_F(StencilClipTest, NestsAsDeepAsTheStencilBufferAllows)
{
    draw([&](Renderer& renderer) {
        std::vector<std::unique_ptr<StencilClip>> clips;
        // Each clip reduces the visible part; for the ninth and tenth, no stencil bit is left.
        for (int i = 0; i < 10; ++i) {
            clips.push_back(std::make_unique<StencilClip>(&renderer, 0));
            addQuad(renderer, i * 4, 0, 64, Color4B::GREEN);
            clips.back()->beginContent();
        }
        fill(renderer);
        while (!clips.empty()) clips.pop_back();
        addQuad(renderer, 0, 60, 4, Color4B::BLUE);
    });
    EXPECT_FALSE(isShown(26, 32));
    EXPECT_TRUE(isShown(30, 32));
    EXPECT_EQ(Color4B::BLUE, pixel(1, 62));
}

TEST_F(StencilClipTest, ClipsMoreNeighboursThanTheStencilBufferHasBits)
{
    const auto clip = [&](Renderer& renderer, float x, const std::function<void()>& content) {
        StencilClip clip(&renderer, 0);
        addQuad(renderer, x, 0, 8, Color4B::GREEN);
        clip.beginContent();
        content();
    };
    draw([&](Renderer& renderer) {
        StencilClip outer(&renderer, 0, {.inverted = true});
        addQuad(renderer, 0, 32, 64, Color4B::GREEN);
        outer.beginContent();
        for (int i = 0; i < 20; ++i) {
            clip(renderer, i % 2 * 32, [&] { clip(renderer, i % 2 * 32 + 4, [&] { fill(renderer); }); });
            if (i == 10) GL::forgetTarget();
        }
    });
    for (int x : {0, 32}) {
        EXPECT_FALSE(isShown(x + 2, 4));
        EXPECT_TRUE(isShown(x + 6, 4));
        EXPECT_FALSE(isShown(x + 10, 4));
        EXPECT_FALSE(isShown(x + 6, 40));
    }
}

TEST_F(StencilClipTest, IsBatchedWithNeighboursThatDoNotOverlap)
{
    const auto calls = [&] { return renderer.getDrawnBatches(); };
    struct {
        const char* what;
        std::ptrdiff_t calls;
        float distance, overlap;   // `overlap`: how far the content extends to the left
    } const cases[]{{"side by side", 2, 12, 0}, {"content over another's stencil", 8, 12, 6}, {"one another", 8, 4, 0}};
    for (auto& row : cases) {
        draw([&](Renderer& renderer) {
            for (int i = 0; i < 4; ++i) {
                StencilClip clip(&renderer, 0);
                addQuad(renderer, i * row.distance, 0, 8, Color4B::GREEN);
                clip.beginContent();
                addQuad(renderer, i * row.distance - row.overlap, 0, 8 + row.overlap, i ? Color4B::BLUE : Color4B::RED);
            }
        });
        EXPECT_EQ(row.calls, calls()) << row.what;
        EXPECT_TRUE(isShown(std::min(row.distance, 8.0f) - 1, 4)) << row.what;
        EXPECT_EQ(Color4B::BLUE, pixel(3 * row.distance + 7, 4)) << row.what;
        EXPECT_EQ(Color4B::BLACK, pixel(3 * row.distance + 9, 4)) << row.what;
    }
    draw([&](Renderer& renderer) {
        for (int x : {0, 16, 32}) {   // clips between the quads have no content, because it is outside the window
            addQuad(renderer, x, 0, 8, Color4B::RED);
            StencilClip clip(&renderer, 0);
            addQuad(renderer, 80, 0, 8, Color4B::GREEN);
            clip.beginContent();
        }
    });
    EXPECT_EQ(1, calls());
    EXPECT_TRUE(isShown(4, 4) && isShown(20, 4) && isShown(36, 4));
}

TEST_F(StencilClipTest, ClipsToPixelsAboveTheAlphaThreshold)
{
    constexpr auto* program = GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV;
    const Color4B faint(255, 255, 255, 100);
    auto faintTexture = texture(faint);
    std::swap(white, faintTexture);
    draw([&](Renderer& renderer) {   // two clips of one frame, each with its own threshold
        for (float threshold : {0.2f, 0.6f}) {
            StencilClip clip(&renderer, 0, {.alphaThreshold = threshold});
            addQuad(renderer, 0, threshold * 64, 8, Color4B::WHITE, 0, program);
            clip.beginContent();
            std::swap(white, faintTexture);
            fill(renderer);
            std::swap(white, faintTexture);
        }
    });
    EXPECT_TRUE(isShown(4, 0.2f * 64 + 4));
    EXPECT_FALSE(isShown(4, 0.6f * 64 + 4));
}

TEST_F(StencilClipTest, DoesNotClipRenderTextures)
{
    auto target = texture();
    const std::vector<std::uint8_t> black(16 * 16 * 4);
    target->initWithData(black, PixelFormat::RGBA8888, 16, 16);
    GLFramebuffer framebuffer;
    GLRenderbuffer stencil;
    glBindRenderbuffer(GL_RENDERBUFFER, stencil);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, 16, 16);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target->getName(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, stencil);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);

    Color4B drawn;
    draw([&](Renderer& renderer) {
        StencilClip clip(&renderer, 0);
        addQuad(renderer, 0, 0, 8, Color4B::GREEN);
        clip.beginContent();
        renderer.pushGroup({
            .begin =
                [&] {
                    GL::set({.framebuffer = framebuffer, .viewport = {0, 0, 64, 64}});
                },
            .end = [&] { glReadPixels(12, 12, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &drawn); },
            .offscreen = true,
        });
        fill(renderer);
        renderer.popGroup();
        fill(renderer);
    });
    EXPECT_EQ(Color4B::RED, drawn);
    EXPECT_TRUE(isShown(4, 4));
    EXPECT_FALSE(isShown(12, 12));
}

}
