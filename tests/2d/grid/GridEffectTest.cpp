#include "engine/2d/drawing/DrawNode.h"
#include "engine/2d/grid/Grid3DEffects.h"
#include "engine/2d/grid/NodeGrid.h"
#include "engine/2d/grid/TileEffects.h"
#include "engine/base/WeakPtr.h"
#include "engine/image/Image.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace cc;

namespace {

/// A window with a texture of 4 x 4 coloured fields in a NodeGrid.
struct GridEffectTest : testing::Test {
    test::Stage stage{64, 64};
    NodeGrid* grid = NodeGrid::create();
    const std::string picture = "rrgg"
                                "rrgg"
                                "wwbb"
                                "wwbb";

    GridEffectTest()
    {
        auto* sprite = Sprite::createWithTexture(test::picture(picture, 4, 16));
        sprite->setAnchorPoint(Vec2::ZERO);
        grid->addChild(sprite);
        stage.scene()->addChild(grid);
    }
    /// The colour in the middle of each field, row by row from the top.
    std::string look()
    {
        stage.step();
        std::string letters;
        for (int y = 56; y > 0; y -= 16)
            for (int x = 8; x < 64; x += 16) letters += test::letterOf(stage.pixel(x, y));
        return letters;
    }
    std::string at(Action* action, float time)
    {
        action->startWithTarget(grid);
        action->update(time);
        return look();
    }
};

TEST_F(GridEffectTest, ShowsItsChildrenUnchangedWithoutAnEffect)
{
    std::vector<Color4B> before;
    stage.step();
    for (int y = 0; y < 64; ++y) before.push_back(stage.pixel(y, y));
    const Size size(3, 5);
    for (GridBase* net : Vector<GridBase*>{GridBase::create(size), Grid3D::create(size), TiledGrid3D::create(size)}) {
        grid->setGrid(net);
        net->setActive(true);
        stage.step();
        for (int y = 0; y < 64; ++y) EXPECT_EQ(stage.pixel(y, y), before[y]) << y;
    }
}

TEST_F(GridEffectTest, KeepsEveryPixelInAWindowWithBlackBars)
{
    auto* view = stage.director()->getOpenGLView();
    view->setFrameSize(61, 63);
    view->setDesignResolutionSize(48, 40, ResolutionPolicy::SHOW_ALL);   // 61 x 50.8 pixels
    const auto look = [&] {
        stage.step();
        std::vector<Color4B> pixels(61 * 63);
        glReadPixels(0, 0, 61, 63, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    };
    auto* comb = DrawNode::create();
    for (int x = 0; x < 48; x += 3) comb->drawSegment({float(x), 0}, {x + 5.0f, 40}, 0.4f, Color4F::GREEN);
    grid->addChild(comb);
    for (float scale : {1.0f, 1.5f}) {
        stage.director()->setContentScaleFactor(scale);
        grid->setGrid(nullptr);
        const auto before = look();
        grid->setGrid(Grid3D::create({3, 5}));
        grid->getGrid()->setActive(true);
        EXPECT_EQ(before, look()) << scale;
    }
}

TEST_F(GridEffectTest, HasATextureOnlyWhileItIsActive)
{
    const auto textures = [] {
        int count = 0;
        for (GLuint name = 1; name < 1000; ++name) count += glIsTexture(name);
        return count;
    };
    stage.step();
    const int before = textures();
    auto* net = Grid3D::create({4, 4});
    grid->setGrid(net);
    net->setActive(true);
    stage.step();
    EXPECT_EQ(before + 1, textures());
    net->setActive(false);
    stage.step();
    EXPECT_EQ(before, textures());
}

TEST_F(GridEffectTest, LooksTheSameInARenderTexture)
{
    const RefPtr snapshot = RenderTexture::create(32, 32);
    const auto look = [&] {
        snapshot->beginWithClear(0, 0, 0, 1);
        grid->visit();
        snapshot->end();
        stage.step();
        std::string letters;
        for (int position : {8, 24}) {
            const auto image = snapshot->newImage(false);
            const auto pixel = image->getData().subspan((position * 32 + position) * 4, 4);
            letters += test::letterOf({pixel[0], pixel[1], pixel[2], pixel[3]});
        }
        return letters;
    };
    grid->setPosition(-16, -16);
    const std::string plain = look();
    grid->setGrid(Grid3D::create({4, 4}));
    grid->getGrid()->setActive(true);
    EXPECT_EQ("wg", plain);
    EXPECT_EQ(plain, look());
}

TEST_F(GridEffectTest, DistortsTheWindow)
{
    const Size tiles(4, 4), fine(16, 16);
    const std::string nothing(16, '.'), mirrored = "ggrrggrrbbwwbbww", upsideDown = "wwbbwwbbrrggrrgg";
    const struct {
        const char* what;
        RefPtr<GridAction> action;
        std::string middle, end;
    } cases[] = {
        {"FlipX3D", FlipX3D::create(1.0f), "", mirrored},
        {"FlipY3D", FlipY3D::create(1.0f), "", upsideDown},
        {"PageTurn3D", PageTurn3D::create(1.0f, fine), "rgg.bb..bb..bb..", nothing},
        {"SplitRows", SplitRows::create(1.0f, 2u), "..rr..rrbb..bb..", nothing},
        {"SplitCols", SplitCols::create(1.0f, 2u), "..bb..bbrr..rr..", nothing},
        {"FadeOutTRTiles", FadeOutTRTiles::create(1.0f, tiles), "", nothing},
        {"FadeOutBLTiles", FadeOutBLTiles::create(1.0f, tiles), "", nothing},
        {"FadeOutUpTiles", FadeOutUpTiles::create(1.0f, tiles), "", nothing},
        {"FadeOutDownTiles", FadeOutDownTiles::create(1.0f, tiles), "", nothing},
        {"TurnOffTiles", TurnOffTiles::create(1.0f, tiles), "", nothing},
        {"Waves3D without height", Waves3D::create(1.0f, fine, 3u, 0.0f), picture, picture},
        {"Shaky3D without range", Shaky3D::create(1.0f, fine, 0, true), picture, picture},
    };
    for (auto& [what, action, middle, end] : cases) {
        SCOPED_TRACE(what);
        EXPECT_EQ(at(action->clone(), 0), picture);
        const std::string seen = at(action, 0.5f);
        EXPECT_TRUE(middle.empty() || seen == middle) << seen;
        EXPECT_EQ(at(action, 1), end);
        EXPECT_EQ(at(action->reverse(), 0), end);
        EXPECT_EQ(at(action->reverse(), 1), picture);
    }
}

/// The positions of two corners of a grid with 4 x 4 cells: one at the edge of the window, one inside.
TEST_F(GridEffectTest, MovesCorners)
{
    const Size size(4, 4);
    const Vec2 middle(32, 32), edge(0, 2), within(3, 2);
    const Vec3 edgeAtRest(0, 32, 0), withinAtRest(48, 32, 0);
    const auto sine = [](float phase) { return 10 * std::sin(std::numbers::pi_v<float> / 2 + phase); };
    auto* concave = Lens3D::create(1.0f, size, middle, 20.0f);
    concave->setConcave(true);
    const struct {
        const char* what;
        Grid3DAction* action;
        Vec3 edge, within;
    } cases[] = {
        {"Waves3D", Waves3D::create(1.0f, size, 1u, 10.0f), {0, 32, sine(0.32f)}, {48, 32, sine(0.8f)}},
        {"Liquid", Liquid::create(1.0f, size, 1u, 10.0f), edgeAtRest, {48 + sine(0.48f), 32 + sine(0.32f), 0}},
        {"Waves to the sides", Waves::create(1.0f, size, 1u, 10.0f, false, true), {sine(0.32f), 32, 0},
            {48 + sine(0.32f), 32, 0}},
        {"Waves up and down", Waves::create(1.0f, size, 1u, 10.0f, true, false), {0, 32 + sine(0), 0},
            {48, 32 + sine(0.48f), 0}},
        {"Ripple3D", Ripple3D::create(1.0f, size, middle, 20.0f, 1u, 10.0f), edgeAtRest, {48, 32, sine(-0.8f) / 25}},
        {"Twirl", Twirl::create(1.0f, size, Vec2(48, 32), 1u, 10.0f), {}, withinAtRest},
        {"Lens3D", Lens3D::create(1.0f, size, middle, 20.0f), edgeAtRest, {32 + 20 * std::pow(0.8f, 1 / 1.7f), 32, 0}},
        {"concave Lens3D", concave, edgeAtRest, {32 + 20 * std::pow(0.8f, 1.7f), 32, 0}},
    };
    for (auto& [what, action, edgeNow, withinNow] : cases) {
        SCOPED_TRACE(what);
        action->startWithTarget(grid);
        action->update(0.25f);
        for (auto [corner, expected] : {std::pair(edge, edgeNow), {within, withinNow}}) {
            if (expected == Vec3()) continue;
            const Vec3 now = *action->getGrid()->find(corner);
            EXPECT_NEAR(now.x, expected.x, 1e-4f);
            EXPECT_NEAR(now.y, expected.y, 1e-4f);
            EXPECT_NEAR(now.z, expected.z, 1e-4f);
        }
    }
}

TEST_F(GridEffectTest, ShufflesTiles)
{
    const auto sorted = [](std::string letters) {
        std::ranges::sort(letters);
        return letters;
    };
    const std::string shuffled = at(ShuffleTiles::create(1.0f, Size(4, 4), 5u), 1);
    EXPECT_NE(shuffled, picture);
    EXPECT_EQ(sorted(shuffled), sorted(picture));
    EXPECT_EQ(at(ShuffleTiles::create(1.0f, Size(4, 4), 5u), 1), shuffled);
    EXPECT_NE(at(ShuffleTiles::create(1.0f, Size(4, 4), 6u), 1), shuffled);

    // Another effect can start with this shape of the grid.
    const std::string before = look();
    auto* reuse = ReuseGrid::create(1);
    reuse->startWithTarget(grid);
    reuse->update(1);
    EXPECT_EQ(at(JumpTiles3D::create(1.0f, Size(4, 4), 1u, 0.0f), 1), before);
    EXPECT_EQ(at(JumpTiles3D::create(1.0f, Size(4, 4), 1u, 0.0f), 1), picture);
}

TEST_F(GridEffectTest, SwitchesSingleTiles)
{
    const RefPtr action = FadeOutTRTiles::create(1.0f, Size(4, 4));
    EXPECT_EQ(at(action, 0), picture);
    action->turnOffTile({0, 3});
    action->turnOffTile({-1, 99});
    EXPECT_EQ(look(), "." + picture.substr(1));
    action->turnOnTile({0, 3});
    EXPECT_EQ(look(), picture);
    action->stop();
    action->turnOffTile({0, 3});   // after `stop`, the action has no grid
    EXPECT_EQ(look(), picture);
}

TEST_F(GridEffectTest, DoesNothingWithoutAGrid)
{
    for (const Size& size : {Size(0, 4), Size(4, -1), Size(1000, 1000), Size(NAN, 1)})
        EXPECT_FALSE(Grid3D::create(size));
    EXPECT_EQ(at(FadeOutTRTiles::create(1.0f, Size(0, 0)), 1), picture);
    EXPECT_NE(at(FadeOutTRTiles::create(1.0f, Size(4, 4)), 1), picture);
    auto* stop = StopGrid::create();
    stop->startWithTarget(grid);
    stop->update(1);
    EXPECT_EQ(look(), picture);

    auto* plain = FadeOutTRTiles::create(1.0f, Size(4, 4));
    plain->startWithTarget(stage.scene());
    plain->update(1);
    EXPECT_FALSE(plain->getGrid());
}

TEST_F(GridEffectTest, IsDestroyedWithATargetThatContainsIt)
{
    auto* target = Node::create();
    const WeakPtr<Node> life(target);
    target->addChild(NodeGrid::create());
    static_cast<NodeGrid*>(target->getChildren()[0])->setTarget(target);
    stage.scene()->addChild(target);
    stage.step();
    target->removeFromParent();
    stage.step();
    EXPECT_FALSE(life.get());
}

}
