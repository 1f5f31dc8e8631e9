#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/LayerGradient.h"
#include "engine/scene/node/LayerMultiplex.h"
#include "tests/base/FakeScriptEngine.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

class LayerTest : public testing::Test {
protected:
    LayerTest() { stage.director()->setProjection(Director::Projection::_2D); }

    test::Stage stage{64, 64};
};

TEST_F(LayerTest, SendsItsInputToScripts)
{
    std::string heard;
    int answer = 0;
    FakeScriptEngine scripts;
    scripts.onEvent = [&](const ScriptEvent& event) {
        if (auto* touch = std::get_if<TouchScriptData>(&event)) heard += "one" + std::to_string(touch->actionType);
        if (auto* touches = std::get_if<TouchesScriptData>(&event))
            heard += "all" + std::to_string(touches->actionType) + "x" + std::to_string(touches->touches.size());
        if (auto* key = std::get_if<KeypadScriptData>(&event)) heard += "key" + std::to_string(key->actionType);
        if (auto* sample = std::get_if<AccelerationScriptData>(&event))
            heard += "g" + std::to_string(int(sample->acceleration.x));
        heard += ' ';
        return answer;
    };
    const auto whatWasHeard = [&] { return std::exchange(heard, ""); };
    const auto drag = [&] {
        stage.touchBegan(5, 5);
        stage.touchMoved(6, 6);
        stage.touchEnded(6, 6);
        return whatWasHeard();
    };

    auto* layer = Layer::create();
    stage.scene()->addChild(layer);
    stage.step();
    EXPECT_EQ("", drag());
    layer->setTouchEnabled(true);
    EXPECT_EQ("all0x1 all1x1 all2x1 ", drag());
    layer->setTouchMode(Layer::DispatchMode::ONE_BY_ONE);
    EXPECT_EQ("one0 ", drag());
    answer = 1;
    EXPECT_EQ("one0 one1 one2 ", drag());
    layer->setTouchEnabled(false);
    EXPECT_EQ("", drag());

    layer->setKeyboardEnabled(true);
    for (bool pressed : {true, false}) {
        auto key = makeRef<EventKeyboard>(EventKeyboard::KeyCode::KEY_BACK, pressed);
        layer->getEventDispatcher()->dispatchEvent(key);
    }
    EXPECT_EQ("key7 ", whatWasHeard());
    layer->setAccelerometerEnabled(true);
    auto sample = RefPtr<EventAcceleration>::adopt(new EventAcceleration({.x = 3}));
    layer->getEventDispatcher()->dispatchEvent(sample);
    EXPECT_EQ("g3 ", whatWasHeard());
    layer->setAccelerometerEnabled(false);
    layer->getEventDispatcher()->dispatchEvent(sample);
    EXPECT_EQ("", whatWasHeard());
}

TEST_F(LayerTest, ClaimsEveryTouchWithoutScripts)
{
    struct Below : Layer {
        int touches = 0;
        bool onTouchBegan(Touch*, Event*) override { return ++touches; }
    };
    auto *below = createWithInit<Below>(), *above = createWithInit<Below>();
    auto* claiming = Layer::create();
    for (Layer* layer : std::initializer_list<Layer*>{below, claiming, above}) {
        layer->setTouchMode(Layer::DispatchMode::ONE_BY_ONE);
        layer->setTouchEnabled(true);
        stage.scene()->addChild(layer);
    }
    above->setSwallowsTouches(false);
    stage.step();
    stage.tap(5, 5);
    EXPECT_EQ(1, above->touches);
    EXPECT_EQ(0, below->touches);
    claiming->setSwallowsTouches(false);
    stage.tap(5, 5);
    EXPECT_EQ(1, below->touches);
}

TEST_F(LayerTest, FillsItsRectangle)
{
    auto* layer = LayerColor::create({255, 0, 0, 255}, 20, 10);
    layer->setPosition(10, 10);
    stage.scene()->addChild(layer);
    stage.step();
    for (auto [x, y, color] : {std::tuple(10, 10, Color4B::RED), {29, 19, Color4B::RED}, {30, 19, Color4B::BLACK},
             {29, 20, Color4B::BLACK}, {9, 10, Color4B::BLACK}})
        EXPECT_EQ(color, stage.pixel(x, y)) << x << ", " << y;

    layer->changeWidthAndHeight(40, 40);
    layer->setColor(Color3B::BLUE);
    layer->setOpacity(128);
    stage.step();
    EXPECT_NEAR(128, stage.pixel(49, 49).b, 1);
    EXPECT_EQ(Size(64, 64), LayerColor::create()->getContentSize());
}

TEST_F(LayerTest, ShowsAGradient)
{
    const Color4B white = Color4B::WHITE, black = Color4B::BLACK;
    struct {
        const char* what;
        Vec2 vector;
        bool compressed;
        int topLeft, topRight, bottomLeft, bottomRight;
    } const cases[]{
        {"down", {0, -1}, true, 255, 255, 0, 0},
        {"right", {5, 0}, true, 255, 0, 255, 0},
        {"down, not compressed", {0, -1}, false, 218, 218, 37, 37},
        {"to the lower right", {1, -1}, true, 255, 128, 128, 0},
        {"nowhere", {0, 0}, true, 255, 255, 255, 255},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.what);
        auto* layer = LayerGradient::create(white, black, test.vector);
        layer->setCompressedInterpolation(test.compressed);
        stage.scene()->addChild(layer);
        stage.step();
        EXPECT_NEAR(test.topLeft, stage.pixel(0, 63).r, 4);
        EXPECT_NEAR(test.topRight, stage.pixel(63, 63).r, 4);
        EXPECT_NEAR(test.bottomLeft, stage.pixel(0, 0).r, 4);
        EXPECT_NEAR(test.bottomRight, stage.pixel(63, 0).r, 4);
        layer->removeFromParent();
    }
}

TEST_F(LayerTest, StaysUniformWhenItIsTinted)
{
    auto* panel = Node::create();
    panel->setCascadeColorEnabled(true);
    panel->addChild(LayerGradient::create({200, 100, 0, 255}, {200, 100, 0, 255}));
    stage.scene()->addChild(panel);
    panel->setColor({128, 128, 128});
    stage.step();
    for (int y : {0, 32, 63}) EXPECT_EQ(Color4B(100, 50, 0, 255), stage.pixel(32, y)) << y;
}

TEST_F(LayerTest, MultiplexShowsOneLayer)
{
    Vector<Layer*> layers{Layer::create(), Layer::create(), Layer::create()};
    auto* multiplex = LayerMultiplex::createWithArray(layers);
    const auto shown = [&] { return layers.getIndex(static_cast<Layer*>(multiplex->getChildren().front())); };
    EXPECT_EQ(0, shown());
    multiplex->switchTo(2);
    EXPECT_EQ(2, shown());
    multiplex->switchToAndReleaseMe(1);
    for (int impossible : {2, 3, -1}) multiplex->switchTo(impossible);
    multiplex->switchToAndReleaseMe(1);
    EXPECT_EQ(1, shown());

    auto* empty = LayerMultiplex::createWithArray({});
    empty->switchTo(0);
    EXPECT_EQ(0, empty->getChildrenCount());
    empty->addLayer(Layer::create());
    empty->switchTo(0);
    EXPECT_EQ(1, empty->getChildrenCount());
}

}
