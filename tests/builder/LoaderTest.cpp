#include "engine/2d/menu/MenuItemImage.h"
#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/builder/ClassLoaders.h"
#include "engine/controls/ControlButton.h"
#include "engine/controls/ScrollView.h"
#include "engine/scene/node/LayerGradient.h"
#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/text/Label.h"
#include "tests/builder/BuilderTest.h"

using namespace cc;
using namespace cc::extension;

class LoaderTest : public BuilderTest {
protected:
    void TearDown() override { EXPECT_EQ("", takeLog()); }
};

TEST_F(LoaderTest, ComputesPositionsAndSizesRelativeToTheParent)
{
    ccb::CCBReader::setResolutionScale(2);
    const struct {
        Vec2 position;
        Size size;
    } byKind[] = {{{10.75f, 20}, {10.75f, 20}}, {{10.75f, 80}, {21, 20}}, {{189.25f, 80}, {189.25f, 80}},
        {{189.25f, 20}, {21, 20}}, {{21, 20}, {10.75f, 20}}, {{21.5f, 40}, {21.5f, 40}}, {{0, 0}, {10.75f, 20}}};
    for (int kind = 0; const auto& [position, size] : byKind) {
        Node* node =
            make("CCNode", {{POSITION, "position", {10.75, 20, kind}}, {SIZE, "contentSize", {10.75, 20, kind}}});
        EXPECT_EQ(position, node->getPosition()) << kind;
        EXPECT_EQ(size, node->getContentSize()) << kind;
        ++kind;
    }
    EXPECT_EQ("Unknown CCB type.\n", takeLog());

    Node* root = read({{.properties = {{SIZE, "contentSize", {50, 30, 0}}, {SCALE_LOCK, "scale", {0.5, 0.25, 1}}},
        .children = {{.properties = {{POSITION, "position", {50, 50, 4}}, {SIZE, "contentSize", {7, 50, 4}}}}}}});
    EXPECT_EQ(Vec2(1, 0.5f), Vec2(root->getScaleX(), root->getScaleY()));
    EXPECT_EQ(Vec2(25, 15), root->getChildren()[0]->getPosition());
    EXPECT_EQ(Size(7, 15), root->getChildren()[0]->getContentSize());
}

TEST_F(LoaderTest, SetsThePropertiesOfNodes)
{
    Node* node =
        make("CCNode", {{POINT, "anchorPoint", {0.5, 1}}, {FLOAT_XY, "skew", {3, 4}}, {DEGREES, "rotation", {30}},
                           {DEGREES, "rotationY", {-10}}, {INTEGER, "tag", {-7}}, {CHECK, "visible", {0}},
                           {CHECK, "ignoreAnchorPointForPosition", {1}}, {CHECK, "cascadeOpacityEnabled", {200}},
                           {BYTE, "opacity", {99}, 1}, {COLOR3, "color", {1, 2, 3}}, {INTEGER, "tag", {8}, 2},
                           {POSITION, "position", {5, 6, 0}, 2}});
    EXPECT_EQ(Vec2(0.5f, 1), node->getAnchorPoint());
    EXPECT_EQ(Vec2(3, 4), Vec2(node->getSkewX(), node->getSkewY()));
    EXPECT_EQ(Vec2(30, -10), Vec2(node->getRotationSkewX(), node->getRotationSkewY()));
    EXPECT_TRUE(!node->isVisible() && node->isIgnoreAnchorPointForPosition() && node->isCascadeOpacityEnabled());
    EXPECT_EQ(99, node->getOpacity());
    EXPECT_EQ(Color3B(1, 2, 3), node->getColor());
    EXPECT_EQ(-7, node->getTag());                // the other tag is for another platform
    EXPECT_EQ(Vec2(5, 6), node->getPosition());   // a position applies to all platforms
}

TEST_F(LoaderTest, SkipsUnknownProperties)
{
    Node* node = make(
        "CCNode", {{POINT_LOCK, "pivot", {1, 2}}, {ANIMATION, "dance", {"far/away/animations.plist", "folder/none"}},
                      {ccb::PropertyType(28), "odd", {}}, {INTEGER, "tag", {3}}});
    EXPECT_EQ(3, node->getTag());
    const std::string text = takeLog();
    for (const char* part : {"unexpected property: 'pivot'!", "'dance'!", "Unexpected property type: '28'!"})
        EXPECT_NE(std::string::npos, text.find(part)) << text;
    EXPECT_EQ(std::string::npos, text.find("far/away")) << text;
}

TEST_F(LoaderTest, CreatesLayersAndSprites)
{
    auto* layer = make<LayerGradient>("CCLayerGradient",
        {{COLOR3, "startColor", {255, 0, 0}}, {COLOR3, "endColor", {0, 0, 255}}, {BYTE, "endOpacity", {9}},
            {POINT, "vector", {1, 0}}, {BLEND_FUNC, "blendFunc", {1, 0x303}}, {CHECK, "isTouchEnabled", {1}},
            {CHECK, "isMouseEnabled", {1}}});
    EXPECT_EQ(Color3B::RED, layer->getStartColor());
    EXPECT_EQ(Color3B::BLUE, layer->getEndColor());
    EXPECT_EQ(9, layer->getEndOpacity());
    EXPECT_EQ(Vec2(1, 0), layer->getVector());
    EXPECT_EQ(BlendFunc::ALPHA_PREMULTIPLIED, layer->getBlendFunc());
    EXPECT_TRUE(layer->isTouchEnabled());

    auto* sprite = make<Sprite>("CCSprite",
        {{SPRITE_FRAME, "displayFrame", {"sheet.plist", "red.png"}}, {SPRITE_FRAME, "displayFrame", {"", ""}},
            {FLIP, "flip", {0, 1}}, {BLEND_FUNC, "blendFunc", {1, 1}}});
    EXPECT_EQ(Size(10, 12), sprite->getContentSize());
    EXPECT_TRUE(!sprite->isFlippedX() && sprite->isFlippedY());
    EXPECT_EQ(BlendFunc::ADDITIVE, sprite->getBlendFunc());

    sprite = make<Sprite>("CCSprite",
        {{SPRITE_FRAME, "displayFrame", {"", "sheet.png"}}, {SPRITE_FRAME, "displayFrame", {"", "missing.png"}}});
    EXPECT_EQ(sprite->getTexture()->getContentSize(), sprite->getContentSize());
    EXPECT_GT(sprite->getContentSize().width, 10);
    EXPECT_TRUE(hasLogged("missing.png"));

    make<Sprite>("CCSprite", {{SPRITE_FRAME, "displayFrame", {"sheet.plist", "purple.png"}}});
    EXPECT_TRUE(hasLogged("purple.png"));
}

TEST_F(LoaderTest, CreatesLabels)
{
    ccb::CCBReader::setResolutionScale(2);
    auto* label = make<Label>(
        "CCLabelTTF", {{FONT_TTF, "fontName", {"Sans"}}, {FLOAT_SCALE, "fontSize", {9, 1}}, {TEXT, "string", {"Grüße"}},
                          {INTEGER_LABELED, "horizontalAlignment", {2}}, {INTEGER_LABELED, "verticalAlignment", {1}},
                          {SIZE, "dimensions", {120.7, 40.2, 0}}});
    EXPECT_EQ("Sans", label->getSystemFontName());
    EXPECT_EQ(18, label->getSystemFontSize());
    EXPECT_EQ("Grüße", label->getString());
    EXPECT_EQ(TextHAlignment::RIGHT, label->getHorizontalAlignment());
    EXPECT_EQ(TextVAlignment::CENTER, label->getVerticalAlignment());
    EXPECT_EQ(Size(120, 40), label->getDimensions());

    reader->setCCBRootPath("fonts/");
    label = make<Label>("CCLabelBMFont", {{FNT_FILE, "fntFile", {"gold.fnt"}}, {TEXT, "string", {"42"}}});
    EXPECT_EQ("fonts/gold.fnt", label->getBMFontFilePath());
    EXPECT_GT(label->getContentSize().width, 0);
}

TEST_F(LoaderTest, CreatesControls)
{
    const test::Fields green{"sheet.plist", "green.png"};
    auto* panel =
        make<Scale9Sprite>("CCScale9Sprite", {{SPRITE_FRAME, "spriteFrame", green}, {SIZE, "preferedSize", {40, 30, 0}},
                                                 {SIZE, "contentSize", {1, 1, 0}}, {FLOAT, "insetTop", {2}}});
    EXPECT_EQ(Size(40, 30), panel->getContentSize());
    EXPECT_EQ(Vec2::ZERO, panel->getAnchorPoint());
    EXPECT_EQ(2, panel->getInsetTop());

    auto* button = make<ControlButton>("CCControlButton",
        {{STRING, "title|1", {"Go"}}, {STRING, "title|3", {"No"}}, {FONT_TTF, "titleTTF|1", {"Serif"}},
            {FLOAT_SCALE, "titleTTFSize|1", {21, 0}}, {COLOR3, "titleColor|2", {0, 255, 0}},
            {SPRITE_FRAME, "backgroundSpriteFrame|1", green}, {SIZE, "preferedSize", {90, 40, 0}},
            {CHECK, "enabled", {0}}, {BLOCK_CONTROL, "ccControl", {"nobodys", 2, 32}}});
    EXPECT_EQ("No", button->getCurrentTitle());
    EXPECT_EQ("Go", button->getTitleForState(Control::State::HIGHLIGHTED));
    EXPECT_EQ(Color3B::GREEN, button->getTitleColorForState(Control::State::HIGHLIGHTED));
    EXPECT_EQ(21, button->getTitleTTFSizeForState(Control::State::NORMAL));
    EXPECT_EQ(Size(90, 40), button->getContentSize());

    auto* item = make<MenuItemImage>("CCMenuItemImage",
        {{SPRITE_FRAME, "selectedSpriteFrame", green}, {BLOCK, "block", {"nobodys", 1}}, {CHECK, "isEnabled", {0}}});
    EXPECT_TRUE(item->getSelectedImage() && !item->getNormalImage() && !item->isEnabled());

    save("page", {{.properties = {{SIZE, "contentSize", {500, 600, 0}}}}});
    auto* view = make<ScrollView>(
        "CCScrollView", {{SIZE, "contentSize", {50, 60, 0}}, {CCB_FILE, "container", {"page.ccb"}},
                            {CHECK, "bounces", {0}}, {INTEGER_LABELED, "direction", {1}}, {FLOAT, "scale", {2}}});
    EXPECT_EQ(Size(50, 60), view->getViewSize());
    EXPECT_EQ(Size(500, 600), view->getContainer()->getContentSize());
    EXPECT_EQ(ScrollView::Direction::VERTICAL, view->getDirection());
    EXPECT_TRUE(!view->isBounceable() && view->getScale() == 2 && managerOf(view->getContainer()));
}

TEST_F(LoaderTest, CreatesParticles)
{
    auto* system = make<ParticleSystemQuad>("CCParticleSystemQuad",
        {{INTEGER_LABELED, "emitterMode", {1}}, {FLOAT, "emissionRate", {7}}, {INTEGER, "totalParticles", {33}},
            {FLOAT_VAR, "life", {2, 0.5}}, {FLOAT_VAR, "amplitudeYEx", {3, 1}}, {POINT, "gravity", {0, -9}},
            {COLOR4F_VAR, "midColor2", {1, 0, 0, 1, 0, 0.5, 0, 0}}, {CHECK, "fullEffect", {1}},
            {TEXTURE, "texture", {"sheet.png"}}, {TEXTURE, "texture", {""}}, {BLEND_FUNC, "blendFunc", {1, 1}},
            {CHECK, "ignoreAnimationReset", {1}}, {STRING, "animationFile", {"x"}}});
    const EmitterSettings& settings = system->getSettings();
    EXPECT_EQ(EmitterSettings::Mode::RADIUS, settings.emitterMode);
    EXPECT_EQ(7, settings.emissionRate);
    EXPECT_EQ(33, system->getTotalParticles());
    EXPECT_EQ(Vec2(2, 0.5f), Vec2(settings.life.mean, settings.life.variance));
    EXPECT_EQ(Vec2(3, 1), Vec2(settings.amplitudeYEx.mean, settings.amplitudeYEx.variance));
    EXPECT_EQ(Vec2(0, -9), settings.gravity);
    EXPECT_EQ(Color4F::RED, settings.midColor2.mean);
    EXPECT_EQ(Color4F(0, 0.5f, 0, 0), settings.midColor2.variance);
    EXPECT_TRUE(settings.playFullEffect && system->getTexture() && system->isBlendAdditive());
}

TEST_F(LoaderTest, KeepsTheFirstLoaderOfAClass)
{
    ccb::NodeLoaderLibrary::getInstance()->registerNodeLoader("CCSprite", ccb::MenuLoader::loader());
    EXPECT_TRUE(make<Sprite>("CCSprite", {}));
}
