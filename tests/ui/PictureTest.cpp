#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/Slider.h"
#include "tests/image/Pictures.h"
#include "tests/ui/WidgetStage.h"

using namespace cc;
using namespace cc::ui;
using extension::Scale9Sprite;

namespace {

class PictureTest : public WidgetStage {
protected:
    const Vec2 middle{100, 100};
};

TEST_F(PictureTest, ButtonsShowTheirStates)
{
    const auto lookOf = [&](Button* button, auto change) {
        stage.scene()->removeAllChildren();
        put(button);
        change(*button);
        return look({middle});
    };
    const auto pressed = [](Button& b) { b.setHighlighted(true); };
    const auto disabled = [](Button& b) { b.setBright(false); };
    const auto enabledAgain = [&](Button& b) { b.setBright(false), b.setBright(true); };
    const auto released = [&](Button& b) { b.setHighlighted(true), b.setHighlighted(false); };
    const auto make = [](const char* pressed, const char* disabled) {
        return Button::create("r", pressed, disabled, frame);
    };
    EXPECT_EQ("g", lookOf(make("g", "b"), pressed));
    EXPECT_EQ("r", lookOf(make("g", "b"), released));
    EXPECT_EQ("b", lookOf(make("g", "b"), disabled));
    EXPECT_EQ("r", lookOf(make("g", "b"), enabledAgain));
    EXPECT_EQ("r", lookOf(make("", ""), pressed)) << "the normal picture stands for the others";
    EXPECT_EQ("r", lookOf(make("missing", "missing"), disabled));
    EXPECT_EQ("b", lookOf(make("g", "b"), [&](Button& b) {
        b.setScale9Enabled(true), b.setSize({40, 20}), disabled(b);
    }));
    lookOf(make("", ""), [&](Button& b) { b.setScale9Enabled(true), b.setSize({40, 20}), pressed(b); });
    EXPECT_EQ(Color3B::GRAY.r, stage.pixel(100, 100).r) << "a nine-slice turns dark";
}

TEST_F(PictureTest, ButtonsGrowWhileTheyArePressed)
{
    auto* button = put(Button::create("r", "", "", frame));
    const Vec2 beside(121, 100);   // outside of the button, which ends at 120, until it grows by 10 percent
    button->setHighlighted(true);
    EXPECT_EQ("r", look({beside}));
    button->setHighlighted(false);
    EXPECT_EQ(".", look({beside}));
    button->setHighlighted(true);
    button->ignoreContentAdaptWithSize(false);
    button->setSize({80, 20});
    EXPECT_EQ("r.", look({{141, 100}, {145, 100}})) << "fitted and pressed";

    button->setHighlighted(false);
    button->loadTexturePressed("g", frame);
    button->setPressedActionEnabled(true);
    stage.step();
    button->setHighlighted(true);
    EXPECT_EQ(".", look({{141, 100}}));
    stage.steps(4);
    EXPECT_EQ("g", look({{141, 100}}));
    button->setHighlighted(false);
    stage.steps(4);
    EXPECT_EQ("r.", look({middle, {141, 100}}));

    button->setHighlighted(true);   // when a button that closed its dialog is shown again, it isn't enlarged
    button->setHighlighted(false);
    const RefPtr keep(button);
    button->removeFromParent();
    put(button);
    EXPECT_EQ("r.", look({middle, {141, 100}}));

    button->setScale9Enabled(true);
    EXPECT_FALSE(button->isIgnoreContentAdaptWithSize());
    button->ignoreContentAdaptWithSize(true);
    EXPECT_FALSE(button->isIgnoreContentAdaptWithSize());
    EXPECT_EQ(Size(80, 20), button->getSize());
}

TEST_F(PictureTest, ButtonsWithoutAnImageAreTappedOnTheirTitle)
{
    auto* button = put(Button::create());
    button->setTitleText("Play");
    button->setTitleFontSize(40);
    const Vec2 letter(120, 100);
    EXPECT_FALSE(button->hitTest(letter)) << "a text without a listener lets touches through";
    int taps = 0;
    button->addTouchEventListener([&](Ref*, auto type) { taps += type == Widget::TouchEventType::ENDED; });
    stage.step();
    stage.tap(letter.x, letter.y);
    stage.tap(letter.x, 150);
    EXPECT_EQ(1, taps);
}

TEST_F(PictureTest, CheckBoxesChangeWithATap)
{
    addFrame("cross", "b", 1, 10);
    addFrame("dull cross", "w", 1, 10);
    auto* box = put(CheckBox::create("r", "g", "cross", "w", "dull cross", frame));
    const Vec2 rim(85, 100);
    std::string received;
    box->addTouchEventListener([&](Ref*, Widget::TouchEventType type) {
        received += "bmec"[int(type)];
        if (type == Widget::TouchEventType::ENDED) received += box->getSelectedState() ? "1" : "0";   // before the tap
    });
    box->addEventListener([&](Ref*, CheckBox::EventType type) { received += "sd"[int(type)]; });
    EXPECT_EQ("rr", look({rim, middle}));
    stage.touchBegan(100, 100);
    EXPECT_EQ("gg", look({rim, middle}));
    stage.touchEnded(100, 100);
    EXPECT_EQ("rb", look({rim, middle}));
    stage.tap(100, 100);
    EXPECT_EQ("be0sbe1d", std::exchange(received, {}));
    drag({100, 100}, {180, 100}, 1);
    EXPECT_EQ("bmc", received);
    EXPECT_FALSE(box->getSelectedState());

    box->setBright(false);
    box->setSelectedState(true);
    EXPECT_EQ("ww", look({rim, middle}));
    box->setSelectedState(false);
    box->setBright(true);
    EXPECT_EQ("rr", look({rim, middle}));

    box->addEventListener([&](Ref*, auto) { box->removeFromParent(); });
    stage.tap(100, 100);
    stage.step();
}

TEST_F(PictureTest, ImagesFitTheirWidgets)
{
    addFrame("rg", "rg", 2, 20);
    auto* view = put(ImageView::create("rg", frame));
    EXPECT_EQ(Size(40, 20), view->getSize());
    EXPECT_EQ(".rg.", look({{78, 100}, {82, 100}, {118, 100}, {122, 100}}));
    view->setFlippedX(true);
    EXPECT_EQ("gr", look({{82, 100}, {118, 100}}));
    view->ignoreContentAdaptWithSize(false);
    view->setSize({100, 20});
    EXPECT_EQ("gr", look({{55, 100}, {145, 100}}));
    view->setScale9Enabled(true);
    EXPECT_EQ("gr", look({{55, 100}, {145, 100}}));
    view->setScale9Enabled(false);
    view->setFlippedX(false);
    view->setTextureRect({0, 0, 20, 20});
    EXPECT_EQ("rr", look({{55, 100}, {145, 100}}));
    view->loadTexture("", frame);
    view->loadTexture("missing", frame);
    EXPECT_EQ("r", look({middle}));
}

TEST_F(PictureTest, NineSlicesFitTheirWidgets)
{
    addFrame("nine",
        "rgb"
        "bwr"
        "gbw",
        3, 10);
    auto* view = put(ImageView::create());
    view->setScale9Enabled(true);
    for (const char* name : {"r", "nine"}) view->loadTexture(name, frame);
    EXPECT_EQ(Size(30, 30), view->getSize()) << "until a size is set";

    // The corners shrink in a low widget. Outside of the widget, there is nothing.
    view->setSize({60, 10});
    EXPECT_EQ("rgb", look({{72, 103}, {100, 103}, {128, 103}}));
    EXPECT_EQ("gbw", look({{72, 97}, {100, 97}, {128, 97}}));
    EXPECT_EQ("...", look({{72, 107}, {100, 107}, {68, 103}}));

    // Without corners at the top and on the left, nothing would overlap, so the image keeps its size.
    view->setCapInsets({0, 0, 10, 10});
    EXPECT_EQ("rw", look({{128, 112}, {128, 100}}));

    view->setSize(Size::ZERO);
    view->loadTexture("r", frame);
    EXPECT_EQ(Size::ZERO, view->getSize()) << "this size is set as well";
}

TEST_F(PictureTest, LoadingBarsShowTheirPercentage)
{
    // A sprite frame whose neighbours in the sheet are white. A transparent border of 10 points on its left was
    // trimmed.
    auto sheet = test::picture("wrgbw", 5, 10);
    SpriteFrameCache::getInstance()->addSpriteFrame(
        SpriteFrame::createWithTexture(sheet, {10, 0, 30, 10}, false, {5, 0}, {40, 10}), "bar.png");
    auto* bar = put(LoadingBar::create());
    EXPECT_EQ(100, bar->getPercent());
    bar->setPercent(50);
    bar->loadTexture("bar", frame);
    const std::initializer_list<Vec2> fields{{85, 100}, {95, 100}, {105, 100}, {115, 100}};
    struct {
        float percent;
        const char *fromLeft, *fromRight;
    } const cases[]{{50, ".r..", "..r."}, {100, ".rgb", "bgr."}, {0, "....", "...."}, {75, ".rg.", ".gr."}};
    for (const auto& [percent, fromLeft, fromRight] : cases) {
        bar->setPercent(percent);
        bar->setDirection(LoadingBar::Direction::LEFT);
        EXPECT_EQ(fromLeft, look(fields)) << percent;
        bar->setDirection(LoadingBar::Direction::RIGHT);
        EXPECT_EQ(fromRight, look(fields)) << percent;
    }
    bar->setPercent(101);   // the last step of a loading screen
    EXPECT_EQ(100, bar->getPercent());
    bar->setPercent(-1);
    bar->setPercent(0 / 0.0f);   // ignored
    EXPECT_EQ(0, bar->getPercent());

    bar->setPercent(25);   // the percentage applies to a new image too
    bar->loadTexture("g", frame);
    EXPECT_EQ("...g", look(fields));
    bar->setScale9Enabled(true);
    bar->setSize({40, 20});
    EXPECT_EQ("...g", look(fields));
    bar->setPercent(0);
    EXPECT_EQ("....", look(fields));

    const test::LogLines log;
    EXPECT_EQ(50, LoadingBar::create("bar.png", 50)->getPercent());
    EXPECT_EQ("bar.png: for a sprite sheet, call loadTexture(name, 1)\n", log.lines.back());
}

TEST_F(PictureTest, SlidersFollowTheFinger)
{
    addFrame("ball", "w", 1, 10);
    addFrame("bar", std::string(10, 'r'), 10, 10);
    addFrame("progress", std::string(10, 'g'), 10, 10);
    auto* slider = put(Slider::create());
    EXPECT_FALSE(slider->hitTest(middle));
    slider->loadBarTexture("bar", frame);
    slider->loadProgressBarTexture("progress", frame);
    slider->loadSlidBallTextures("ball", "", "", frame);
    slider->setPercent(50);
    EXPECT_EQ("gwr", look({{60, 100}, {100, 100}, {140, 100}}));
    int changes = 0;
    slider->addEventListener([&](Ref*, auto) { ++changes; });
    stage.tap(60, 100);
    EXPECT_EQ(0, changes) << "only the ball takes touches";
    stage.touchBegan(101, 100);
    stage.touchMoved(79.9f, 300);
    EXPECT_EQ(29, slider->getPercent());
    stage.touchMoved(-50, 100);
    EXPECT_EQ(0, slider->getPercent());
    stage.touchMoved(500, 100);
    EXPECT_EQ(100, slider->getPercent());
    stage.touchEnded(500, 100);
    EXPECT_EQ(4, changes);
    EXPECT_EQ("ggw", look({{60, 100}, {100, 100}, {149, 100}}));
    slider->setPercent(300);
    EXPECT_EQ(100, slider->getPercent());
    EXPECT_EQ(4, changes);

    slider->setPercent(50);
    stage.step();
    stage.touchBegan(100, 100, 0);
    stage.touchBegan(100, 100, 1);   // a second touch doesn't disturb the first one
    stage.touchEnded(100, 100, 1);
    stage.touchMoved(125, 100, 0);
    stage.touchEnded(125, 100, 0);
    EXPECT_EQ(75, slider->getPercent());

    auto* empty = put(Slider::create());   // without an image of the bar, the slider has no length
    empty->loadSlidBallTextureNormal("ball", frame);
    stage.step();
    stage.tap(100, 100);
    EXPECT_EQ(0, empty->getPercent());
}

/// Shows an image of nine fields, each 10 x 10 points. The letters are their colours, from the top row to the bottom
/// row.
class Scale9SpriteTest : public WidgetStage {
protected:
    Scale9SpriteTest() { addFrame("nine", fields, 3, 10); }

    /// The colours in the corners, in the middle of the edges and in the centre of the sprite.
    std::string look(Scale9Sprite* sprite)
    {
        if (!sprite->getParent()) put(sprite);
        stage.step();
        const auto [width, height] = sprite->getContentSize();
        std::string letters;
        for (const float y : {height - 1, height / 2, 1.0f})
            for (const float x : {1.0f, width / 2, width - 1}) {
                const Vec2 point = sprite->convertToWorldSpace({x, y});
                letters += test::letterOf(stage.pixel(int(point.x), int(point.y)));
            }
        return letters;
    }

    const std::string fields = "rgb"
                               "bwr"
                               "gbw";
};

TEST_F(Scale9SpriteTest, KeepsItsCorners)
{
    for (const bool asSprites : {false, true}) {
        auto* sprite = Scale9Sprite::createWithSpriteFrameName("nine");
        EXPECT_EQ(Size(30, 30), sprite->getOriginalSize());
        sprite->setContentSize({120, 90});
        EXPECT_EQ(9, asSprites ? sprite->getScale9Image()->getChildrenCount() : 9);
        EXPECT_EQ(fields, look(sprite));
        const auto corner = sprite->convertToWorldSpace({9, 9});
        EXPECT_EQ(Color4B::GREEN, stage.pixel(int(corner.x), int(corner.y)));
        EXPECT_EQ(Color4B::BLUE, stage.pixel(int(corner.x) + 1, int(corner.y)));

        sprite->setCapInsets({20, 20, 5, 5});
        EXPECT_EQ(Size(120, 90), sprite->getContentSize());
        EXPECT_EQ("rbb"
                  "gww"
                  "gww",
            look(sprite))
            << "the middle is a part of the last field";
        EXPECT_EQ(Size(30, 30), sprite->getPreferredSize());

        sprite->setCapInsets({0, 0, 10, 30});   // no left part, and a right part of two fields
        sprite->setContentSize({10, 30});
        look(sprite);
        EXPECT_EQ(Color4B::RED, stage.pixel(100, 100)) << "sides that don't fit keep their size";
        EXPECT_EQ(Color4B::WHITE, stage.pixel(90, 100)) << "and cover the middle";
        sprite->setPosition(Vec2(206, 100));
        stage.step();
        EXPECT_EQ(Color4B::WHITE, stage.pixel(195, 100))
            << "they are drawn even if the content size is outside of the window";
        sprite->setPosition(Vec2(100, 100));
        sprite->fitCorners({30, 30});   // of which a progress bar shows only this part
        look(sprite);
        EXPECT_EQ(Color4B::WHITE, stage.pixel(97, 100));
        EXPECT_EQ(Color4B::BLACK, stage.pixel(90, 100));
        sprite->setContentSize({0, 0});
        look(sprite);
        sprite->setContentSize({-10, 0 / 0.0f});
        look(sprite);
        sprite->removeFromParent();
    }
}

TEST_F(Scale9SpriteTest, ShowsNoNeighboursInTheSheet)
{
    auto sheet = test::picture("wrgbw", 5, 10);
    for (const bool asSprites : {false, true}) {
        // Without corners, the whole image is stretched.
        auto* sprite = put(Scale9Sprite::createWithSpriteFrame(
            SpriteFrame::createWithTexture(sheet, {10, 0, 30, 10}), {0, 0, 30, 10}));
        sprite->setContentSize({90, 90});
        if (asSprites) sprite->getScale9Image();
        stage.step();
        EXPECT_EQ(Color4B::RED, stage.pixel(55, 55));
        EXPECT_EQ(Color4B::BLUE, stage.pixel(144, 144));
        sprite->removeFromParent();
    }
}

TEST_F(Scale9SpriteTest, CanBeCreatedFromFramesAndBatches)
{
    auto* sprite = Scale9Sprite::createWithSpriteFrameName("nine");
    sprite->setInsetLeft(10);
    EXPECT_EQ(Rect(10, 0, 20, 30), sprite->getCapInsets());
    sprite->setInsetLeft(0);
    EXPECT_EQ(Rect::ZERO, sprite->getCapInsets());
    sprite->setInsetTop(3);
    sprite->setColor(Color3B::RED);
    sprite->setSpriteFrame(SpriteFrameCache::getInstance()->getSpriteFrameByName("w"));
    EXPECT_EQ(0, sprite->getInsetTop());
    EXPECT_EQ(Size(40, 20), sprite->getPreferredSize());
    EXPECT_EQ("rrrrrrrrr", look(sprite)) << "it keeps its colour";

    EXPECT_FALSE(Scale9Sprite::createWithSpriteFrameName("missing"));
    EXPECT_FALSE(Scale9Sprite::createWithSpriteFrame(nullptr));
    auto* empty = Scale9Sprite::create();
    EXPECT_FALSE(empty->getScale9Image());
    look(empty);

    auto* other = sprite->resizableSpriteWithCapInsets({1, 1, 2, 2});
    EXPECT_EQ(Size(40, 20), other->getContentSize());
    EXPECT_EQ(Rect(1, 1, 2, 2), other->getCapInsets());

    const RefPtr batch = SpriteBatchNode::createWithTexture(test::picture(fields, 3, 10));
    batch->addChild(Sprite::createWithTexture(batch->getTexture()));
    stage.scene()->removeAllChildren();
    RefPtr ofBatch = Scale9Sprite::create();
    ofBatch->setAnchorPoint(Vec2::ZERO);
    EXPECT_TRUE(ofBatch->initWithBatchNode(batch, Rect::ZERO, Rect::ZERO));
    ofBatch->setPreferredSize({60, 60});
    EXPECT_EQ(fields, look(ofBatch));
    EXPECT_EQ(Vec2::ANCHOR_MIDDLE, ofBatch->getAnchorPoint());
    EXPECT_EQ(1, batch->getChildrenCount()) << "the batch node stays unchanged";
    EXPECT_FALSE(ofBatch->updateWithBatchNode(nullptr, Rect::ZERO, false, Rect::ZERO));
    EXPECT_EQ(".........", look(ofBatch));
}

TEST_F(Scale9SpriteTest, DrawsOtherChildrenInFrontOfItsImage)
{
    auto* sprite = Scale9Sprite::createWithSpriteFrameName("nine");
    auto* cover = Sprite::createWithSpriteFrameName("g");
    cover->setScale(3);
    sprite->addChild(cover);
    sprite->getScale9Image();
    EXPECT_EQ("ggggggggg", look(sprite));
    sprite->removeAllChildren();
    EXPECT_EQ(fields, look(sprite));

    sprite->getScale9Image();
    sprite->setSpriteFrame(SpriteFrameCache::getInstance()->getSpriteFrameByName("b"));
    EXPECT_EQ("bbbbbbbbb", look(sprite));
}

TEST_F(Scale9SpriteTest, ShowsARotatedSpriteFrame)
{
    auto turned = test::picture("gbr"   // the fields, rotated clockwise by 90 degrees
                                "bwg"
                                "wrb",
        3, 10);
    for (const bool asSprites : {false, true}) {
        auto* sprite = Scale9Sprite::createWithSpriteFrame(
            SpriteFrame::createWithTexture(turned, {0, 0, 30, 30}, true, Vec2::ZERO, {30, 30}));
        sprite->setContentSize({60, 90});
        if (asSprites) sprite->getScale9Image();
        EXPECT_EQ(fields, look(sprite));
        sprite->removeFromParent();
    }
}

}
