#include "engine/builder/ClassLoaders.h"

#include "engine/2d/menu/Menu.h"
#include "engine/2d/menu/MenuItemImage.h"
#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/builder/CCBFile.h"
#include "engine/controls/ControlButton.h"
#include "engine/controls/ScrollView.h"
#include "engine/scene/node/LayerGradient.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/text/Label.h"

namespace ccb {

using namespace cc;
using namespace cc::extension;

// ---- layers

LayerLoader::LayerLoader()
{
    on<CHECK>("isTouchEnabled", &Layer::setTouchEnabled);
    on<CHECK>("isAccelerometerEnabled", &Layer::setAccelerometerEnabled);
    ignore(CHECK, "isMouseEnabled");
    ignore(CHECK, "isKeyboardEnabled");
}
Node* LayerLoader::createNode(Node*, CCBContext&) { return Layer::create(); }

LayerColorLoader::LayerColorLoader() { on<BLEND_FUNC>("blendFunc", &LayerColor::setBlendFunc); }
Node* LayerColorLoader::createNode(Node*, CCBContext&) { return LayerColor::create(); }

LayerGradientLoader::LayerGradientLoader()
{
    on<COLOR3>("startColor", &LayerGradient::setStartColor);
    on<COLOR3>("endColor", &LayerGradient::setEndColor);
    on<BYTE>("startOpacity", &LayerGradient::setStartOpacity);
    on<BYTE>("endOpacity", &LayerGradient::setEndOpacity);
    on<BLEND_FUNC>("blendFunc", &LayerGradient::setBlendFunc);
    on<POINT>("vector", &LayerGradient::setVector);
}
Node* LayerGradientLoader::createNode(Node*, CCBContext&) { return LayerGradient::create(); }

// ---- menus

Node* MenuLoader::createNode(Node*, CCBContext&) { return Menu::create(); }

MenuItemLoader::MenuItemLoader()
{
    on<BLOCK, MenuItem>("block", [](MenuItem& item, const BlockData& block) {
        if (block.handler) item.setCallback(block.handler);
    });
    on<CHECK>("isEnabled", &MenuItem::setEnabled);
}

MenuItemImageLoader::MenuItemImageLoader()
{
    on<SPRITE_FRAME>("normalSpriteFrame", &MenuItemImage::setNormalSpriteFrame);
    on<SPRITE_FRAME>("selectedSpriteFrame", &MenuItemImage::setSelectedSpriteFrame);
    on<SPRITE_FRAME>("disabledSpriteFrame", &MenuItemImage::setDisabledSpriteFrame);
}
Node* MenuItemImageLoader::createNode(Node*, CCBContext&) { return MenuItemImage::create(); }

// ---- images and texts

SpriteLoader::SpriteLoader()
{
    on<SPRITE_FRAME>("displayFrame", &Sprite::setDisplayFrame);
    on<FLIP, Sprite>("flip", [](Sprite& sprite, Flips flips) {
        sprite.setFlippedX(flips.x);
        sprite.setFlippedY(flips.y);
    });
    on<BLEND_FUNC>("blendFunc", &Sprite::setBlendFunc);
    on<CHECK>("disableDraw", &Sprite::setDisableDraw);
}
Node* SpriteLoader::createNode(Node*, CCBContext&) { return Sprite::create(); }

LabelTTFLoader::LabelTTFLoader()
{
    on<BLEND_FUNC>("blendFunc", &Label::setBlendFunc);
    on<FONT_TTF>("fontName", &Label::setSystemFontName);
    on<FLOAT_SCALE>("fontSize", &Label::setSystemFontSize);
    on<TEXT>("string", &Label::setString);
    on<INTEGER_LABELED>("horizontalAlignment", &Label::setHorizontalAlignment);
    on<INTEGER_LABELED>("verticalAlignment", &Label::setVerticalAlignment);
    on<SIZE, Label>("dimensions", [](Label& label, Size size) { label.setDimensions(size.width, size.height); });
}
Node* LabelTTFLoader::createNode(Node*, CCBContext&) { return Label::create(); }

LabelBMFontLoader::LabelBMFontLoader()
{
    on<BLEND_FUNC>("blendFunc", &Label::setBlendFunc);
    on<FNT_FILE, Label>("fntFile", [](Label& label, const std::string& file) { label.setBMFontFilePath(file); });
    on<TEXT>("string", &Label::setString);
}
Node* LabelBMFontLoader::createNode(Node*, CCBContext&) { return Label::create(); }

Scale9SpriteLoader::Scale9SpriteLoader()
{
    on<SPRITE_FRAME>("spriteFrame", &Scale9Sprite::setSpriteFrame);
    on<SIZE>("preferedSize", &Scale9Sprite::setPreferredSize);
    on<FLOAT>("insetLeft", &Scale9Sprite::setInsetLeft);
    on<FLOAT>("insetTop", &Scale9Sprite::setInsetTop);
    on<FLOAT>("insetRight", &Scale9Sprite::setInsetRight);
    on<FLOAT>("insetBottom", &Scale9Sprite::setInsetBottom);
    ignore(BLEND_FUNC, "blendFunc");
    ignore(SIZE, "contentSize");
}
Node* Scale9SpriteLoader::createNode(Node*, CCBContext&)
{
    auto* sprite = Scale9Sprite::create();
    sprite->setAnchorPoint(Vec2::ZERO);   // like in the editor
    return sprite;
}

// ---- controls

ScrollViewLoader::ScrollViewLoader()
{
    on<SIZE>("contentSize", &ScrollView::setViewSize);
    on<CHECK>("clipsToBounds", &ScrollView::setClippingToBounds);
    on<CHECK>("bounces", &ScrollView::setBounceable);
    on<CCB_FILE>("container", &ScrollView::setContainer);
    on<FLOAT>("scale", &ScrollView::setScale);
    on<INTEGER_LABELED>("direction", &ScrollView::setDirection);
}
Node* ScrollViewLoader::createNode(Node*, CCBContext&) { return ScrollView::create(); }

ControlLoader::ControlLoader()
{
    on<CHECK>("enabled", &Control::setEnabled);
    on<CHECK>("selected", &Control::setSelected);
    on<BLOCK_CONTROL, Control>("ccControl", [](Control& control, const BlockControlData& block) {
        control.addTargetWithActionForControlEvents(block.target, block.handler, block.controlEvents);
    });
}

ControlButtonLoader::ControlButtonLoader()
{
    on<CHECK>("zoomOnTouchDown", &ControlButton::setZoomOnTouchDown);
    on<POINT>("labelAnchorPoint", &ControlButton::setLabelAnchorPoint);
    on<SIZE>("preferedSize", &ControlButton::setPreferredSize);

    using State = Control::State;
    const std::pair<std::string, State> states[] = {
        {"|1", State::NORMAL}, {"|2", State::HIGHLIGHTED}, {"|3", State::DISABLED}};
    for (const auto& [suffix, state] : states) {
        const auto inState = [state = state](auto setter) {
            return [=](ControlButton& button, const auto& value) { (button.*setter)(value, state); };
        };
        on<STRING, ControlButton>("title" + suffix, inState(&ControlButton::setTitleForState));
        on<FONT_TTF, ControlButton>("titleTTF" + suffix, inState(&ControlButton::setTitleTTFForState));
        on<FLOAT_SCALE, ControlButton>("titleTTFSize" + suffix, inState(&ControlButton::setTitleTTFSizeForState));
        on<COLOR3, ControlButton>("titleColor" + suffix, inState(&ControlButton::setTitleColorForState));
        on<SPRITE_FRAME, ControlButton>(
            "backgroundSpriteFrame" + suffix, inState(&ControlButton::setBackgroundSpriteFrameForState));
    }
}
Node* ControlButtonLoader::createNode(Node*, CCBContext&) { return ControlButton::create(); }

// ---- particles

namespace {

/// The type of an emitter's setting in a scene file.
template<class Setting> constexpr PropertyType typeFor = PropertyType::INTEGER_LABELED;   // for enumerations
template<> constexpr PropertyType typeFor<bool> = PropertyType::CHECK;
template<> constexpr PropertyType typeFor<float> = PropertyType::FLOAT;
template<> constexpr PropertyType typeFor<Vec2> = PropertyType::POINT;
template<> constexpr PropertyType typeFor<cc::Range<float>> = PropertyType::FLOAT_VAR;
template<> constexpr PropertyType typeFor<cc::Range<Color4F>> = PropertyType::COLOR4F_VAR;

}

ParticleSystemQuadLoader::ParticleSystemQuadLoader()
{
    for (const EmitterProperty& property : emitterProperties) {
        if (property.name == "sourcePosition" || property.name == "rotationIsDir") continue;   // not in the editor
        const std::string name(property.name == "playFullEffect" ? "fullEffect" : property.name);
        const auto add = [&]<class Setting>(Setting EmitterSettings::*member) {
            on<typeFor<Setting>, ParticleSystem>(name,
                [=](ParticleSystem& system, const auto& value) { system.getSettings().*member = Setting(value); });
        };
        std::visit(add, property.member);
    }
    on<INTEGER>("totalParticles", &ParticleSystemQuad::setTotalParticles);
    on<BLEND_FUNC>("blendFunc", &ParticleSystemQuad::setBlendFunc);
    on<TEXTURE>("texture", &ParticleSystemQuad::setTexture);
    on<SPRITE_FRAME>("displayFrame", &ParticleSystemQuad::setDisplayFrame);
    ignore(CHECK, "ignoreAnimationReset");
    ignore(STRING, "texturePlistFile");
    ignore(STRING, "animationFile");
}
Node* ParticleSystemQuadLoader::createNode(Node*, CCBContext&) { return ParticleSystemQuad::create(); }

// ---- other scene files

CCBFileLoader::CCBFileLoader() { on<CCB_FILE>("ccbFile", &CCBFile::setCCBFileNode); }
Node* CCBFileLoader::createNode(Node*, CCBContext&) { return CCBFile::create(); }

}
