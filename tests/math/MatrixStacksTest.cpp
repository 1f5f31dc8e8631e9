#include "engine/math/MatrixStacks.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

constexpr Size window{960, 640};

void expectNear(const Vec2& expected, const Vec2& point)
{
    EXPECT_NEAR(expected.x, point.x, 0.01f);
    EXPECT_NEAR(expected.y, point.y, 0.01f);
}

TEST(MatrixStacksTest, ConvertsBetweenScreenAndSceneCoordinates)
{
    MatrixStacks matrices;
    const struct {
        Vec2 onScreen, inScene;
    } cases[] = {{{0, 0}, {0, 640}}, {{960, 640}, {960, 0}}, {{480, 320}, {480, 320}}, {{100, 600}, {100, 40}}};
    for (auto look : {&MatrixStacks::setOrthographic, &MatrixStacks::setPerspective}) {
        (matrices.*look)(window);
        for (auto& [onScreen, inScene] : cases) {
            expectNear(inScene, matrices.toScene(onScreen, window));
            expectNear(onScreen, matrices.toScreen(inScene, window));
        }
        Mat4 move;
        Mat4::createTranslation(100, 20, 0, &move);
        matrices.load(MATRIX_STACK_MODELVIEW, move);   // moves the scene, as a camera does
        expectNear({-100, 620}, matrices.toScene({0, 0}, window));
    }
}

TEST(MatrixStacksTest, ConvertsWholePixelsToWholePoints)
{
    MatrixStacks matrices;
    for (const Size& size : {Size(960, 640), Size(640, 1136), Size(2048, 1536), Size(333, 777)}) {
        matrices.setPerspective(size);
        for (int x = 0; x < size.width; ++x) {
            const float y = std::fmod(x, size.height);
            ASSERT_EQ(Vec2(x, size.height - y), matrices.toScene({float(x), y}, size));
        }
    }
}

TEST(MatrixStacksTest, KeepsTheLowestMatrix)
{
    MatrixStacks matrices;
    Mat4 move;
    Mat4::createTranslation(10, 20, 0, &move);
    matrices.load(MATRIX_STACK_TEXTURE, move);
    matrices.push(MATRIX_STACK_TEXTURE);
    matrices.multiply(MATRIX_STACK_TEXTURE, move);
    EXPECT_EQ(matrices.top(MATRIX_STACK_TEXTURE), move * move);
    for (int i = 0; i < 3; ++i) matrices.pop(MATRIX_STACK_TEXTURE);
    EXPECT_EQ(matrices.top(MATRIX_STACK_TEXTURE), move);
    EXPECT_EQ(matrices.top(MATRIX_STACK_MODELVIEW), Mat4::IDENTITY);
}

TEST(MatrixStacksTest, IgnoresInvalidStacks)
{
    MatrixStacks matrices;
    const auto none = MATRIX_STACK_TYPE(7);
    matrices.push(none);
    matrices.multiply(none, Mat4::IDENTITY);
    matrices.pop(none);
    EXPECT_EQ(&matrices.top(none), &matrices.top(MATRIX_STACK_MODELVIEW));
}

}
