#include "engine/renderer/BoxClip.h"
#include "tests/renderer/Drawing.h"

#include <random>

using namespace cc;

namespace {

/// Draws random scenes of small images and clips, nested up to three levels deep, with several global Z orders.
class DrawSorterTest : public test::Drawing {
protected:
    DrawSorterTest() : Drawing(256) {}
    std::vector<Color4B> pictureOf(unsigned scene, bool inStrictOrder)
    {
        random.seed(scene);
        draw([&](Renderer& renderer) { fill(renderer, inStrictOrder, {0, 0, 256}); });
        std::vector<Color4B> pixels(256 * 256);
        glReadPixels(0, 0, 256, 256, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    }

private:
    struct Area {
        int x, y, size;
    };

    int number(int least, int most) { return std::uniform_int_distribution(least, most)(random); }
    /// A random area inside of `area`, so small that many of them don't overlap.
    Area within(const Area& area)
    {
        const int size = number(area.size / 4, area.size / 2);
        return {area.x + number(0, area.size - size), area.y + number(0, area.size - size), size};
    }

    void fill(Renderer& renderer, bool inStrictOrder, const Area& area, int depth = 0)
    {
        for (int left = number(2, 6); left > 0; --left) {
            const float height = number(0, 2);
            const Area inner = within(area);
            if (depth == 3 || number(0, 3) == 0) addQuad(renderer, height, inner);
            else if (number(0, 9) == 0) {
                Mat4 place;
                Mat4::createTranslation(inner.x, inner.y, 0, &place);
                BoxClip clip(&renderer, height, place, Size(inner.size, inner.size));
                fill(renderer, inStrictOrder, inner, depth + 1);
            } else {
                StencilClip clip(&renderer, height, {.inverted = number(0, 9) == 0});
                if (number(0, 3)) addQuad(renderer, 0, {inner.x + 1, inner.y, inner.size - 1});
                else fill(renderer, inStrictOrder, inner, depth + 1);
                clip.beginContent();
                fill(renderer, inStrictOrder, inner, depth + 1);
            }
            // Prevents the renderer from merging quads before and after it.
            if (inStrictOrder) renderer.addCommand(CustomCommand{height});
        }
    }

    void addQuad(Renderer& renderer, float height, const Area& area)
    {
        const auto part = [this] { return GLubyte(number(0, 255)); };
        const Color4B color(part(), part(), part(), 255);
        const V3F_C4B_T2F_Quad quads[]{quad(area.x, area.y, area.size, color)};
        renderer.addCommand(QuadCommand{height, textures[number(0, 1)], state(), {}, quads, Mat4::IDENTITY});
    }

    std::mt19937 random;
    RefPtr<Texture2D> textures[2]{texture(), texture()};
};

TEST_F(DrawSorterTest, ReducesDrawCallsWithoutChangingTheImage)
{
    std::ptrdiff_t calls[2]{};
    for (unsigned scene = 0; scene < 50; ++scene) {
        std::vector<Color4B> seen[2];
        for (const bool inStrictOrder : {false, true}) {
            seen[inStrictOrder] = pictureOf(scene, inStrictOrder);
            calls[inStrictOrder] += renderer.getDrawnBatches();
        }
        EXPECT_TRUE(seen[0] == seen[1]) << "scene " << scene;
    }
    EXPECT_LT(calls[0], calls[1]);
}

}
