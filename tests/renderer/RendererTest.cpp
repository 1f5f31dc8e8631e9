#include "engine/renderer/gl/GLState.h"
#include "tests/renderer/Drawing.h"

#include <cmath>
#include <string>

using namespace cc;

namespace {

class RendererTest : public test::Drawing {
protected:
    std::ptrdiff_t drawCalls() const { return renderer.getDrawnBatches(); }
    void expectPixels(std::initializer_list<std::pair<int, Color4B>> pixels)   // along the diagonal
    {
        for (auto& [place, color] : pixels) EXPECT_EQ(color, pixel(place, place)) << place;
    }

    RefPtr<Texture2D> white = texture();
};

TEST_F(RendererTest, SortsCommandsAndGroupsByGlobalZOrder)
{
    std::string drawn;
    const auto say = [&](const char* what) { return [&drawn, what] { drawn += what; }; };
    draw([&](Renderer& renderer) {
        renderer.addCommand(CustomCommand{1, nullptr, say("+1 ")});
        renderer.addCommand(CustomCommand{0, nullptr, say("0a ")});
        renderer.addCommand(CustomCommand{-1, nullptr, say("-1 ")});
        renderer.pushGroup({.globalOrder = -1, .begin = say("( "), .end = say(") ")});
        renderer.addCommand(CustomCommand{5, nullptr, say("in+5 ")});
        renderer.pushGroup({.globalOrder = -7, .begin = say("[ "), .end = say("] ")});
        renderer.popGroup();
        renderer.addCommand(CustomCommand{5, nullptr, say("in+5b ")});
        renderer.addCommand(CustomCommand{-5, nullptr, say("in-5 ")});
        renderer.popGroup();
        renderer.addCommand(CustomCommand{NAN, nullptr, say("0b ")});
        renderer.addCommand(CustomCommand{-2, nullptr, say("-2 ")});
    });
    EXPECT_EQ("-2 -1 ( [ ] in-5 in+5 in+5b ) 0a 0b +1 ", drawn);
}

TEST_F(RendererTest, BatchesNeighboursWithTheSameMaterial)
{
    struct Look {
        float globalOrder;
        Texture2D* texture;
        GLProgramState* state;
        BlendFunc blend{};
    };
    auto other = texture();
    RefPtr plain = GLProgramState::create(state()->getGLProgram());   // only the program matters, not the state
    auto* uniforms = state(GLProgram::SHADER_NAME_LABEL_NORMAL);
    RefPtr otherUniforms = GLProgramState::create(uniforms->getGLProgram());
    struct {
        const char* what;
        std::ptrdiff_t calls;
        Look first, second;
        bool customBetween = false;
    } const cases[]{
        {"the same", 1, {0, white, state()}, {0, white, plain}},
        {"the same at another height", 1, {3, white, state()}, {-3, white, state()}},
        {"other texture", 2, {0, white, state()}, {0, other, state()}},
        {"other blending", 2, {0, white, state()}, {0, white, state(), BlendFunc::ADDITIVE}},
        {"the same uniforms", 1, {0, white, uniforms}, {0, white, uniforms}},
        {"uniforms in another state", 2, {0, white, uniforms}, {0, white, otherUniforms}},
        {"a custom command between", 2, {0, white, state()}, {0, white, state()}, true},
    };
    const V3F_C4B_T2F_Quad quads[]{quad(0, 0, 8)};
    for (auto& row : cases) {
        draw([&](Renderer& renderer) {
            const auto add = [&](const Look& look) {
                renderer.addCommand(
                    QuadCommand{look.globalOrder, look.texture, look.state, look.blend, quads, Mat4::IDENTITY});
            };
            add(row.first);
            if (row.customBetween) renderer.addCommand(CustomCommand{});
            add(row.second);
        });
        EXPECT_EQ(row.calls, drawCalls()) << row.what;
    }
}

TEST_F(RendererTest, DrawsTwentyThousandSpritesInTwoCalls)
{
    const V3F_C4B_T2F_Quad quads[]{quad(0, 0, 1)};
    draw([&](Renderer& renderer) {
        Mat4 place;
        for (int i = 0; i < 20000; ++i) {
            place.m[12] = place.m[13] = i < 19999 ? 0 : 40;   // the last sprite is apart from the others
            renderer.addCommand(QuadCommand{0, white, state(), {}, quads, place});
        }
    });
    EXPECT_EQ(2, drawCalls());
    EXPECT_EQ(20000 * 6, renderer.getDrawnVertices());
    expectPixels({{0, Color4B::WHITE}, {40, Color4B::WHITE}, {20, Color4B::BLACK}});
}

TEST_F(RendererTest, DrawsInterleavedTexturesInOneCallEach)
{
    auto red = texture(Color4B::RED), green = texture(Color4B::GREEN);
    const V3F_C4B_T2F_Quad quads[]{quad(0, 0, 1)};
    draw([&](Renderer& renderer) {
        Mat4 place;
        for (int i = 0; i < 50; ++i) {
            place.m[12] = place.m[13] = i;
            renderer.addCommand(QuadCommand{i % 2 ? 1.f : 2.f, i % 2 ? green : red, state(), {}, quads, place});
        }
    });
    EXPECT_EQ(2, drawCalls());
    expectPixels({{0, Color4B::RED}, {1, Color4B::GREEN}, {48, Color4B::RED}, {49, Color4B::GREEN}});
}

TEST_F(RendererTest, BatchesAcrossCommandsThatDoNotOverlap)
{
    auto pictures = texture(Color4B::RED), letters = texture(Color4B::GREEN);
    const auto add = [&](Renderer& renderer, Texture2D* texture, float x, float size, float z = 0) {
        const V3F_C4B_T2F_Quad quads[]{quad(0, 0, size)};
        Mat4 place;
        place.m[12] = place.m[13] = x;
        place.m[14] = z;
        renderer.addCommand(QuadCommand{0, texture, state(), {}, quads, place});
    };
    struct {
        const char* what;
        std::ptrdiff_t calls;
        float distance, depth;
    } const cases[]{{"side by side", 2, 8, 0}, {"over one another", 12, 2, 0}, {"at some depth", 12, 8, 0.5f}};
    for (auto& row : cases) {
        draw([&](Renderer& renderer) {
            for (int i = 0; i < 6; ++i) {
                add(renderer, pictures, i * row.distance, 8, row.depth);
                add(renderer, letters, i * row.distance + 2, 4, row.depth);
            }
        });
        EXPECT_EQ(row.calls, drawCalls()) << row.what;
        expectPixels({{5 * int(row.distance) + 1, Color4B::RED}, {5 * int(row.distance) + 3, Color4B::GREEN}});
        if (row.distance == 2) expectPixels({{1, Color4B::RED}, {3, Color4B::RED}, {9, Color4B::RED}});
    }
    draw([&](Renderer& renderer) {   // as in the rows of a list, each of which covers much of the screen
        for (int row = 0; row < 3; ++row) {
            add(renderer, pictures, row * 20, 20);
            add(renderer, letters, row * 20 + 2, 4);
        }
    });
    EXPECT_EQ(2, drawCalls());
    draw([&](Renderer& renderer) {
        add(renderer, pictures, 0, 8);
        add(renderer, letters, 20, 4);
        renderer.addCommand(CustomCommand{});   // it may read the pixels that were drawn before
        add(renderer, pictures, 40, 8);
    });
    EXPECT_EQ(3, drawCalls());
}

TEST_F(RendererTest, CopiesTheQuadsOfACommand)
{
    draw([&](Renderer& renderer) {
        Mat4 place;
        V3F_C4B_T2F_Quad brush[]{quad(0, 0, 4)};
        for (int i : {10, 30, 50}) {   // the same array for three commands
            place.m[12] = place.m[13] = i;
            brush[0] = quad(0, 0, 4, i == 30 ? Color4B::RED : Color4B::BLUE);
            renderer.addCommand(QuadCommand{0, white, state(), {}, brush, place});
        }
    });
    expectPixels({{11, Color4B::BLUE}, {31, Color4B::RED}, {51, Color4B::BLUE}, {21, Color4B::BLACK}});
}

TEST_F(RendererTest, RetainsObjectsUntilTheFrameIsDrawn)
{
    struct Owner : Ref {
        explicit Owner(std::string& life) : life(life) {}
        ~Owner() override { life += " dies"; }
        std::string& life;
    };
    std::string life;
    draw([&](Renderer& renderer) {
        auto owner = makeRef<Owner>(life);
        renderer.addCommand(CustomCommand{0, owner, [owner = owner.get()] { owner->life += "draws"; }});
        auto red = texture(Color4B::RED);
        const V3F_C4B_T2F_Quad quads[]{quad(0, 0, 8)};
        renderer.addCommand(QuadCommand{0, red, state(), {}, quads, Mat4::IDENTITY});
    });
    EXPECT_EQ("draws dies", life);
    EXPECT_EQ(Color4B::RED, pixel(4, 4));
}

TEST_F(RendererTest, IgnoresCommandsThatAreAddedWhileItDraws)
{
    int inner = 0;
    draw([&](Renderer& renderer) {
        renderer.addCommand(CustomCommand{0, nullptr, [&] {
                                              renderer.pushGroup({});
                                              for (int i = 0; i < 100; ++i)
                                                  renderer.addCommand(CustomCommand{0, nullptr, [&] { ++inner; }});
                                              renderer.popGroup();
                                              renderer.render();
                                          }});
        renderer.addCommand(CustomCommand{0, nullptr, [&] { inner += 1000; }});
    });
    draw([](Renderer&) {});
    EXPECT_EQ(1000, inner);
}

TEST_F(RendererTest, CullsRectanglesOutsideTheWindow)
{
    const auto at = [](float x, float y, float z = 0) {
        Mat4 place;
        Mat4::createTranslation(x, y, z, &place);
        return place;
    };
    Mat4 turned{0, -1, 0, 70, 1, 0, 0, 30, 0, 0, 1, 0, 0, 0, 0, 1};   // reaches 10 to the left of x = 70
    Mat4 tilted = at(100, 0);
    tilted.m[2] = 0.1f;
    struct {
        const char* what;
        bool visible;
        Mat4 transform;
    } const cases[]{
        {"inside", true, at(20, 20)},
        {"touches the left edge", false, at(-10, 20)},
        {"reaches over the left edge", true, at(-9, 20)},
        {"beyond the right edge", false, at(64, 20)},
        {"above", false, at(20, 65)},
        {"turned into the window", true, turned},
        {"outside, but nearer to the eye", true, at(100, 20, 5)},
        {"outside, but tilted", true, tilted},
    };
    for (auto& row : cases) EXPECT_EQ(row.visible, renderer.checkVisibility(row.transform, {10, 10})) << row.what;
    draw([&](Renderer&) {
        renderer.pushGroup({.offscreen = true});
        renderer.pushGroup({});
        EXPECT_TRUE(renderer.checkVisibility(at(500, 0), {10, 10}));   // a texture may be larger than the window
        renderer.popGroup();
        renderer.popGroup();
        EXPECT_FALSE(renderer.checkVisibility(at(500, 0), {10, 10}));
    });
    View::matrices.setOrthographic(View::size);
    EXPECT_FALSE(renderer.checkVisibility(at(500, 0), {10, 10}));
    View::matrices.setOrthographic({1000, 1000});   // the projection of a game may show more
    EXPECT_TRUE(renderer.checkVisibility(at(500, 0), {10, 10}));
}

TEST_F(RendererTest, DrawsMeshesAndRestoresTheOpenGLState)
{
    const V3F_C4B_T2F_Quad corners = quad(0, 0, 8);
    const std::uint16_t indices[]{0, 1, 2};
    GLBuffer vertexBuffer, indexBuffer;
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, sizeof corners, &corners, GL_STATIC_DRAW);
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, sizeof indices, indices, GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    auto* layout = state(GLProgram::SHADER_3D_POSITION_TEXTURE);
    layout->setVertexAttribPointer("a_position", 3, GL_FLOAT, GL_FALSE, 24, nullptr);
    layout->setVertexAttribPointer("a_texCoord", 2, GL_FLOAT, GL_FALSE, 24, reinterpret_cast<void*>(16));

    draw([&](Renderer& renderer) {
        MeshCommand mesh{.texture = white,
            .glProgramState = layout,
            .vertexBuffer = vertexBuffer,
            .indexBuffer = indexBuffer,
            .indexCount = 3};
        mesh.displayColor = {0, 1, 0, 1};
        Mat4::createTranslation(10, 10, 0, &mesh.modelView);
        renderer.addCommand(mesh);
        mesh.modelView.m[12] = 30;
        mesh.cullFaceEnabled = mesh.depthTestEnabled = true;
        mesh.displayColor = {1, 0, 0, 1};
        renderer.addCommand(mesh);
    });
    EXPECT_EQ(Color4B::GREEN, pixel(11, 15));
    EXPECT_EQ(Color4B::RED, pixel(31, 15));
    EXPECT_EQ(2, drawCalls());
    EXPECT_FALSE(glIsEnabled(GL_CULL_FACE));
    EXPECT_FALSE(glIsEnabled(GL_DEPTH_TEST));
}

TEST_F(RendererTest, DrawsVerticesThatChangeDuringAFrame)
{
    draw([&](Renderer& renderer) {
        renderer.addCommand(CustomCommand{
            0, nullptr, [&] {
                state()->apply(Mat4::IDENTITY);
                white->bind();
                for (const auto& [place, color] : {std::pair(0, Color4B::RED), std::pair(20, Color4B::BLUE)}) {
                    const V3F_C4B_T2F_Quad shape = quad(place, place, 8, color);
                    renderer.drawVertices(GL_TRIANGLE_STRIP, {&shape.tl, 4});
                }
            }});
    });
    expectPixels({{4, Color4B::RED}, {24, Color4B::BLUE}, {14, Color4B::BLACK}});
    EXPECT_EQ(2, drawCalls());
    EXPECT_EQ(8, renderer.getDrawnVertices());
}

}
