#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Slider.h"
#include "engine/ui/rich/RichText.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "engine/ui/text/TextField.h"
#include "tests/ui/WidgetStage.h"

#include <span>

using namespace cc;
using namespace cc::ui;

namespace {

template<class T> struct Option {
    const char* name;
    std::function<void(T&)> set;
};

/// Tests that clone() copies each option. The options that have a getter are in tests/script/copies.lua.
class CloneTest : public WidgetStage {
protected:
    CloneTest()
    {
        for (const char letter : std::string("rgbw")) addFrame({'s', letter}, {letter}, 1, 10);   // small images
        addFrame("rg", "rg", 2, 20);
    }

    /// What a player sees, and the events that the game gets, when somebody taps the widget, drags it and disables it.
    std::string play(Widget* widget)
    {
        record.clear();
        stage.scene()->removeAllChildren();
        put(widget);
        look();
        stage.touchBegan(103, 103);
        stage.steps(5);
        look();
        stage.touchEnded(103, 103);
        look();
        drag({103, 103}, {50, 103});
        look();
        stage.steps(20);
        look();
        widget->setBright(false);
        if (auto* list = dynamic_cast<ListView*>(widget)) list->pushBackDefaultItem();
        look();
        return record;
    }
    void look()
    {
        stage.step();
        for (int y = 60; y < 200; y += 3)
            for (int x = 60; x < 200; x += 3) {
                const Color4B color = stage.pixel(x, y);
                record += {char(color.r), char(color.g), char(color.b)};
            }
    }
    /// A listener for the events of any widget.
    auto hear()
    {
        return [this](Ref*, auto event) { record += "event " + std::to_string(int(event)); };
    }

    template<class T> void check(const std::function<T*()>& make, std::span<const Option<T>> options)
    {
        const std::string plain = play(make());
        for (const auto& [name, set] : options) {
            T* model = make();
            set(*model);
            const RefPtr copy = model->clone();
            const std::string changed = play(model);
            EXPECT_TRUE(changed != plain) << copy->getDescription() << ": no effect of the " << name;
            EXPECT_TRUE(changed == play(copy)) << copy->getDescription() << ": the copy has another " << name;
        }
    }

    std::string record;
};

TEST_F(CloneTest, CopiesButtonsAndSliders)
{
    const Option<Button> ofButtons[]{
        {"normal image", [](auto& button) { button.loadTextureNormal("w", frame); }},
        {"pressed image", [](auto& button) { button.loadTexturePressed("w", frame); }},
        {"disabled image", [](auto& button) { button.loadTextureDisabled("w", frame); }},
        {"zoom", [](auto& button) { button.setPressedActionEnabled(true); }},
        {"outline", [](auto& button) { button.setTitleText("title"), button.enableOutline(Color4B::BLACK, 2); }},
        {"listener", [this](auto& button) { button.addTouchEventListener(hear()); }},
    };
    check<Button>([] { return Button::create("r", "g", "b", frame); }, ofButtons);

    const Option<CheckBox> ofCheckBoxes[]{
        {"box", [](auto& box) { box.loadTextureBackGround("w", frame); }},
        {"pressed box", [](auto& box) { box.loadTextureBackGroundSelected("w", frame); }},
        {"cross", [](auto& box) { box.loadTextureFrontCross("sw", frame); }},
        {"disabled box", [](auto& box) { box.loadTextureBackGroundDisabled("w", frame); }},
        {"disabled cross", [](auto& box) { box.loadTextureFrontCrossDisabled("sw", frame); }},
        {"listener", [this](auto& box) { box.addEventListener(hear()); }},
    };
    check<CheckBox>([] { return CheckBox::create("r", "g", "sb", "b", "sr", frame); }, ofCheckBoxes);

    const Option<Slider> ofSliders[]{
        {"bar", [](auto& slider) { slider.loadBarTexture("w", frame); }},
        {"progress bar", [](auto& slider) { slider.loadProgressBarTexture("w", frame); }},
        {"ball", [](auto& slider) { slider.loadSlidBallTextureNormal("sw", frame); }},
        {"pressed ball", [](auto& slider) { slider.loadSlidBallTexturePressed("sw", frame); }},
        {"disabled ball", [](auto& slider) { slider.loadSlidBallTextureDisabled("sw", frame); }},
        {"listener", [this](auto& slider) { slider.addEventListener(hear()); }},
    };
    const auto makeSlider = [] {
        auto* slider = Slider::create();
        slider->loadBarTexture("r", frame);
        slider->loadProgressBarTexture("g", frame);
        slider->loadSlidBallTextures("sb", "sr", "sg", frame);
        slider->setPercent(50);
        return slider;
    };
    check<Slider>(makeSlider, ofSliders);
}

TEST_F(CloneTest, CopiesImages)
{
    const auto stretch = [](auto& widget) {
        widget.setScale9Enabled(true);
        widget.setSize({60, 40});
        widget.setCapInsets({0, 0, 10, 20});
    };
    const Option<ImageView> ofImages[]{
        {"image", [](auto& view) { view.loadTexture("w", frame); }},
        {"part of the texture",
            [](auto& view) {
                view.setTextureRect({10, 0, 20, 20});
            }},
        {"nine-slice", stretch},
    };
    check<ImageView>([] { return ImageView::create("rg", frame); }, ofImages);

    const Option<LoadingBar> ofBars[]{
        {"image", [](auto& bar) { bar.loadTexture("w", frame); }},
        {"percentage", [](auto& bar) { bar.setPercent(30); }},
        {"direction", [](auto& bar) { bar.setDirection(LoadingBar::Direction::RIGHT); }},
        {"nine-slice", stretch},
    };
    const auto makeBar = [] {
        auto* bar = LoadingBar::create();
        bar->loadTexture("rg", frame);
        return bar;
    };
    check<LoadingBar>(makeBar, ofBars);
}

TEST_F(CloneTest, CopiesContainersAndTexts)
{
    const auto fill = [](auto* container) {
        container->setSize({80, 80});
        container->setBackGroundColorType(Layout::BackGroundColorType::SOLID);
        return container;
    };
    const Option<ListView> ofLists[]{
        {"alignment", [](auto& list) { list.setGravity(ListView::Gravity::TOP); }},
        {"lock", [](auto& list) { list.setTouchEnabled(false); }},
        {"opacity of its items",
            [](auto& list) {
                list.setCascadeOpacityEnabled(true);
                list.setOpacity(100);
            }},
        {"model of its items", [](auto& list) { list.setItemModel(ImageView::create("g", frame)); }},
        {"listener", [this](auto& list) { list.addEventListener(hear()); }},
        {"listener of scroll views", [this](auto& list) { list.ScrollView::addEventListener(hear()); }},
    };
    const auto makeList = [&] {
        auto* list = fill(ListView::create());
        list->setDirection(ListView::Direction::HORIZONTAL);
        list->setGravity(ListView::Gravity::BOTTOM);
        list->setBounceEnabled(true);
        list->pushBackCustomItem(ImageView::create("r", frame));
        return list;
    };
    check<ListView>(makeList, ofLists);

    const Option<PageView> ofBooks[]{{"listener", [this](auto& book) { book.addEventListener(hear()); }}};
    const auto makeBook = [&] {
        auto* book = fill(PageView::create());
        for (int i = 0; i < 2; ++i) book->addPage(Layout::create());
        return book;
    };
    check<PageView>(makeBook, ofBooks);

    const Option<TextField> ofFields[]{
        {"listener", [](auto& field) { field.addEventListener(nullptr); }},
        {"touch area",
            [](auto& field) {
                field.setTouchAreaEnabled(true), field.setTouchSize({1, 1});
            }},
    };
    const auto makeField = [this] {
        auto* field = TextField::create("type", "Sans", 25);
        field->addEventListener(hear());
        return field;
    };
    check<TextField>(makeField, ofFields);

    const Option<RichText> ofTexts[]{{"space between its rows", [](auto& text) { text.setVerticalSpace(9); }}};
    const auto makeText = [] {
        auto* text = RichText::create();
        text->ignoreContentAdaptWithSize(false);
        text->setSize({50, 100});
        for (int i = 0; i < 2; ++i)
            text->pushBackElement(RichElementText::create(1, Color3B::RED, 255, "red", "Sans", 25));
        return text;
    };
    check<RichText>(makeText, ofTexts);
}

}
