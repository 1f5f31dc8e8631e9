#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/studio/layout/ObjectFactory.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Slider.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextField.h"
#include "tests/studio/StudioStage.h"

#include <climits>

using namespace cc;
using namespace cc::ui;
using ccs::GUIReader;
using std::string;

namespace {

const string newer = "0.2.5.0", older = "0.2.4.9";

struct LayoutFileTest : StudioStage {
    template<class T = Widget>
    T* load(const string& version, const string& className, const string& options, const string& children = "")
    {
        return dynamic_cast<T*>(loadLayout("{'version': '" + version + "', 'widgetTree': {'classname': '" + className +
                                           "', 'options': {" + options + "}, 'children': [" + children + "]}}"));
    }
};

TEST_F(LayoutFileTest, SupportsTheClassesOfItsVersion)
{
    const std::pair<const char*, int> numbers[]{{"1.2.3.4", 1234}, {"0.2.5.0", 250}, {"1.0.0", 0}, {"1.2.3.4.5", 1234},
        {"1.10.12", 2121}, {"a.b.c.d", 0}, {".......", 0}, {"99999999999999999999.0.0.0", INT_MAX}};
    for (const auto& [text, number] : numbers)
        EXPECT_EQ(number, GUIReader::getInstance()->getVersionInteger(text)) << text;

    EXPECT_TRUE(load<ScrollView>(older, "DragPanel", ""));
    EXPECT_TRUE(load<ScrollView>("1.0.0", "DragPanel", ""));
    EXPECT_FALSE(load(newer, "DragPanel", ""));
    EXPECT_TRUE(load<ListView>(newer, "ListView", ""));
    EXPECT_FALSE(load(older, "ListView", ""));
    EXPECT_FALSE(load(newer, "ButtonReader", ""));
}

TEST_F(LayoutFileTest, ReadsPositionAndAppearanceOfWidgets)
{
    for (const string& version : {newer, older}) {
        const Widget* bare = load(version, "Button", "");
        EXPECT_EQ("default", bare->getName());
        EXPECT_FALSE(bare->isTouchEnabled());
        EXPECT_EQ(0, bare->getTag());
        EXPECT_EQ(Vec2(0.5f, 0.5f), bare->getAnchorPoint());

        const Widget* widget = load(version, "Button",
            "'name': 'ok', 'tag': 7, 'actiontag': 8, 'touchAble': true, 'x': 1.5, 'y': 2, 'scaleX': 3, 'rotation': 45,"
            "'visible': false, 'ZOrder': -2, 'ignoreSize': false, 'width': 30, 'height': 40, 'opacity': 300,"
            "'colorG': 9, 'anchorPointY': 1, 'flipX': true, 'text': 'OK', 'textColorB': 1, 'fontSize': 17.9");
        EXPECT_EQ("ok", widget->getName());
        EXPECT_EQ(std::tuple(7, 8, -2), std::tuple(widget->getTag(), widget->getActionTag(), widget->getLocalZOrder()));
        EXPECT_TRUE(widget->isTouchEnabled() && !widget->isVisible() && widget->isFlippedX() && !widget->isFlippedY());
        EXPECT_EQ(Vec2(1.5f, 2), widget->getPosition());
        EXPECT_EQ(Vec3(3, 1, 45), Vec3(widget->getScaleX(), widget->getScaleY(), widget->getRotation()));
        EXPECT_EQ(Size(30, 40), widget->getSize());
        EXPECT_EQ(44, widget->getOpacity());
        EXPECT_EQ(Color3B(255, 9, 255), widget->getColor());
        EXPECT_EQ(Vec2(0.5f, 1), widget->getAnchorPoint());
        auto& button = static_cast<const Button&>(*widget);
        EXPECT_EQ(Color3B(255, 255, 1), button.getTitleColor());
        EXPECT_EQ(17, button.getTitleFontSize());
    }
}

TEST_F(LayoutFileTest, ReadsTheOptionsOfOlderAndNewerVersions)
{
    for (const string& version : {newer, older}) {
        const bool isNewer = version == newer;
        EXPECT_EQ(!isNewer, load<CheckBox>(version, "CheckBox", "'selectedState': true")->getSelectedState());
        EXPECT_EQ(!isNewer, load<ScrollView>(version, "ScrollView", "'clipAble': false")->isClippingEnabled());
        EXPECT_EQ(isNewer, load<Slider>(version, "Slider", "'scale9Enable': true")->isScale9Enabled());
        EXPECT_EQ(!isNewer, load<Slider>(version, "Slider", "'barTextureScale9Enable': true")->isScale9Enabled());
        EXPECT_EQ(isNewer, load<LoadingBar>(version, "LoadingBar", "'scale9Enable': true")->isScale9Enabled());

        auto* panel = load<Layout>(version, "Panel", "'adaptScreen': true, 'width': 5, 'height': 6, 'colorG': 7");
        EXPECT_EQ(isNewer ? Size(200, 100) : Size(5, 6), panel->getSize());
        EXPECT_EQ(isNewer ? Color3B(0, 7, 0) : Color3B::WHITE, panel->getBackGroundImageColor());

        auto* image = load(version, "ImageView", "'fileName': 'star.png', 'fileNameData': {'path': 'star.png'}",
            "{'classname': 'Label', 'options': {'x': 1, 'positionType': 1, 'positionPercentX': 0.25}}");
        const Widget* child = find(image, "default")->getChildByName("default");
        EXPECT_EQ(isNewer ? Vec2(33, 32) : Vec2(1, 0), child->getPosition());
        EXPECT_EQ(isNewer ? Vec2(0.75f, 0.5f) : Vec2::ZERO, child->getPositionPercent());
    }
}

TEST_F(LayoutFileTest, OlderVersionsMeasureCharactersInPixels)
{
    const string options = "'stringValue': '0', 'startCharMap': '0', 'itemWidth': 25, 'itemHeight': 32,"
                           "'charMapFile': 'star.png', 'charMapFileData': {'path': 'star.png'}";
    stage.director()->setContentScaleFactor(2);
    for (const auto& [version, width, height] : {std::tuple(older, 12, 16), std::tuple(newer, 25, 32)})
        EXPECT_EQ(TextAtlas::create("0", "star.png", width, height, "0")->getSize(),
            load(version, "LabelAtlas", options)->getSize());
    stage.director()->setContentScaleFactor(1);
}

TEST_F(LayoutFileTest, FindsImagesInItsFolderOrAsSpriteFrames)
{
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile("kit.plist");
    const std::tuple<string, string, float> cases[]{
        {newer, "'fileNameData': {'path': 'star.png'}", 64},
        {newer, "'fileNameData': {'path': 'kit/ball.png', 'resourceType': 1}", 36},
        {newer, "'fileNameData': {'path': 'star.png', 'resourceType': 2}", 0},
        {newer, "'fileNameData': {'path': null}", 0},
        {newer, "'fileNameData': {'path': ''}", 0},
        {newer, "'fileName': 'star.png'", 0},
        {older, "'fileName': 'star.png'", 64},
        {older, "'fileName': 'kit/ball.png', 'useMergedTexture': true", 36},
        {older, "'fileName': ''", 0},
    };
    for (const auto& [version, options, width] : cases)
        EXPECT_EQ(width, load(version, "ImageView", options)->getSize().width) << options;
    EXPECT_EQ(folder.path() + "/", GUIReader::getInstance()->getFilePath());
    EXPECT_TRUE(logged.empty());
}

TEST_F(LayoutFileTest, FindsSpriteSheetsInParentFolders)
{
    for (const char* file : {"kit.plist", "kit.png"})
        std::filesystem::copy(games + "studio/res/" + file, folder / file);
    for (const auto& [file, sheet] :
        {std::pair("a/x.json", "../kit.plist"), std::pair("a/b/x.json", "../../kit.plist")}) {
        SpriteFrameCache::destroyInstance();
        loadLayout("{'version': '1.0.0.0', 'textures': ['" + string(sheet) + "']}", file);
        EXPECT_TRUE(SpriteFrameCache::getInstance()->getSpriteFrameByName("kit/star.png")) << sheet;
    }
    SpriteFrameCache::destroyInstance();
}

TEST_F(LayoutFileTest, UsesTheDesignSizeForARootWithoutSize)
{
    const string tree = "'widgetTree': {'classname': 'Panel'}}";
    EXPECT_EQ(Size(30, 40), loadLayout("{'designWidth': 30, 'designHeight': 40, " + tree)->getSize());
    EXPECT_EQ(Size(30, 0), loadLayout("{'designWidth': 30, " + tree)->getSize());
    EXPECT_EQ(Size(200, 100), GUIReader::getInstance()->getFileDesignSize("layout.json"));
}

TEST_F(LayoutFileTest, AddsPagesItemsAndChildrenToContainers)
{
    const string children = "{'classname': 'Panel'}, {'classname': 'Button'}, null,"
                            "{'classname': 'Unknown', 'children': [{'classname': 'Panel'}]}";
    EXPECT_EQ(1, load<PageView>(newer, "PageView", "", children)->getPages().size());
    EXPECT_EQ(2, load<ListView>(newer, "ListView", "", children)->getItems().size());
    EXPECT_EQ(2, load(older, "Panel", "", children)->getChildrenCount());
}

TEST_F(LayoutFileTest, ListsIgnoreTheLayoutTypeInTheFile)
{
    const string item = "{'classname': 'Panel', 'options': {'width': 30, 'height': 20}}";
    auto* list = load<ListView>(newer, "ListView", "'width': 50, 'height': 50, 'layoutType': 0", item + "," + item);
    stage.scene()->addChild(list);
    stage.step();
    EXPECT_EQ(Vec2(0, 30), list->getItem(0)->getPosition());
    EXPECT_EQ(Vec2(0, 10), list->getItem(1)->getPosition());
}

TEST_F(LayoutFileTest, ListsWithDisabledTouchesScrollWithTheirButtons)
{
    const string button =
        "{'classname': 'Button', 'options': {'ignoreSize': false, 'width': 50, 'height': 40, 'touchAble': true}}";
    auto* list = load<ListView>(newer, "ListView", "'width': 50, 'height': 50", button + "," + button);
    stage.scene()->addChild(list);
    stage.step();
    const float before = list->getInnerContainer()->getPositionY();
    stage.touchBegan(25, 10);
    for (const float y : {20, 30}) stage.touchMoved(25, y);
    EXPECT_GT(list->getInnerContainer()->getPositionY(), before);
    stage.touchEnded(25, 30);
}

TEST_F(LayoutFileTest, ReadsTheLayoutsOfTheSampleGame)
{
    Widget* root = GUIReader::getInstance()->widgetFromJsonFile("ui/newer.json");
    stage.scene()->addChild(root);
    stage.step();
    const auto* title = find<Text>(root, "title");
    EXPECT_EQ(Vec2(460, 465), title->getPosition());
    EXPECT_EQ("The newer form", title->getString());
    EXPECT_EQ(26, title->getFontSize());
    EXPECT_EQ(Size(170, 52), find(root, "again")->getSize());
    EXPECT_EQ(Rect(14, 12, 20, 20), find<Button>(root, "again")->getCapInsetsPressedRenderer());
    EXPECT_EQ(Size(260, 16), find(root, "slider")->getSize());
    EXPECT_EQ(70, find<Slider>(root, "slider")->getPercent());
    EXPECT_EQ(Size(6 * 24, 36), find(root, "digits")->getSize());
    EXPECT_EQ(12, find<TextField>(root, "field")->getMaxLength());
    EXPECT_EQ(Size(260, 260), find<ScrollView>(root, "scroll")->getInnerContainerSize());
    EXPECT_EQ(5 * 44 + 4 * 8, find<ListView>(root, "list")->getInnerContainerSize().height);
    auto* corner = find(root, "corners")->getChildByName("default");
    EXPECT_EQ(Vec2(8, 212), Vec2(corner->getLeftInParent(), corner->getTopInParent()));

    root = GUIReader::getInstance()->widgetFromJsonFile("ui/older.json");
    EXPECT_EQ(LoadingBar::Direction::RIGHT, find<LoadingBar>(root, "bar")->getDirection());
    EXPECT_EQ("#", find<TextField>(root, "field")->getPasswordStyleText());
    EXPECT_GT(find(root, "gold")->getSize().width, 0);
    EXPECT_TRUE(logged.empty());
}

TEST_F(LayoutFileTest, ReadsCustomClassesLikeTheirBaseClass)
{
    struct Inventory : ListView {};
    ccs::ObjectFactory::getInstance()->registerType(
        {"Inventory", []() -> Ref* { return createWithInit<Inventory>(); }});
    int slots = 0;
    GUIReader::getInstance()->setParseCallBack(
        "Inventory", [&](const string&, Ref*, const Json& custom) { slots = custom.integer("slots"); });
    auto* list = load<Inventory>(newer, "Inventory", R"('itemMargin': 3, 'customProperty': '{\'slots\': 12}')");
    EXPECT_EQ(3, list->getItemsMargin());
    EXPECT_EQ(12, slots);
}

}
