#include "engine/controls/ControlButton.h"

#include "engine/base/Log.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/text/Label.h"

namespace cc::extension {

namespace {

constexpr int zoomTag = int(0xCCCB0001);

}

// ---- creation

ControlButton* ControlButton::create() { return createWithInit<ControlButton>(); }

ControlButton* ControlButton::create(Scale9Sprite* background)
{
    return cc::create<ControlButton>(
        [&](ControlButton& button) { return button.initWithBackgroundSprite(background); });
}

ControlButton* ControlButton::create(Node* titleLabel, Scale9Sprite* background)
{
    return cc::create<ControlButton>(
        [&](ControlButton& button) { return button.initWithLabelAndBackgroundSprite(titleLabel, background); });
}

ControlButton* ControlButton::create(const std::string& title, const std::string& fontName, float fontSize)
{
    return cc::create<ControlButton>(
        [&](ControlButton& button) { return button.initWithTitleAndFontNameAndFontSize(title, fontName, fontSize); });
}

bool ControlButton::init() { return initWithTitleAndFontNameAndFontSize("", "Helvetica", 12); }

bool ControlButton::initWithBackgroundSprite(Scale9Sprite* background)
{
    return initWithLabelAndBackgroundSprite(Label::createWithSystemFont("", "Arial", 30), background);
}

bool ControlButton::initWithTitleAndFontNameAndFontSize(
    const std::string& title, const std::string& fontName, float fontSize)
{
    return initWithLabelAndBackgroundSprite(
        Label::createWithSystemFont(title, fontName, fontSize), Scale9Sprite::create());
}

bool ControlButton::initWithLabelAndBackgroundSprite(Node* titleLabel, Scale9Sprite* background)
{
    const auto* text = dynamic_cast<LabelProtocol*>(titleLabel);
    if (!text || !background) {
        log("ControlButton: %s is missing", background ? "the label for the title" : "the background");
        return false;
    }
    if (!Control::init()) return false;
    ignoreAnchorPointForPosition(false);
    _opacityModifyRGB = true;
    _looks[State::NORMAL].color = titleLabel->getColor();
    _looks[State::NORMAL].title = text->getString();
    setTitleLabelForState(titleLabel, State::NORMAL);
    setBackgroundSpriteForState(background, State::NORMAL);
    return true;
}

// ---- its looks

template<class Has> const ControlButton::Look* ControlButton::find(State state, Has has) const
{
    for (State key : {state, State::NORMAL})
        if (auto look = _looks.find(key); look != _looks.end() && has(look->second)) return &look->second;
    return nullptr;
}

/// Returns whether anything has changed.
template<class T> bool ControlButton::setPart(RefPtr<T>& part, T* newPart, int localZOrder)
{
    if (!newPart || newPart == part) return false;
    newPart->setAnchorPoint(Vec2::ANCHOR_MIDDLE);
    addChild(newPart, localZOrder);
    if (newPart->getParent() != this) return false;
    const RefPtr<T> before = std::exchange(part, newPart);
    if (before && !isPart(before)) removeChild(before);
    return true;
}

/// Skips parts that a script has removed from the button. Such a part may even be a parent of the button by now.
template<class F> void ControlButton::forEachPart(F function) const
{
    for (auto& [state, look] : _looks)
        for (Node* part : {look.label.get(), static_cast<Node*>(look.background.get())})
            if (part && part->getParent() == this) function(part);
}

bool ControlButton::isPart(const Node* child) const
{
    bool found = false;
    forEachPart([&](Node* part) { found |= part == child; });
    return found;
}

// ---- the title

void ControlButton::setTitleForState(const std::string& title, State state)
{
    _looks[state].title = title;
    needsLayout();
}

std::string ControlButton::getTitleForState(State state) const
{
    const Look* look = find(state, [](const Look& look) { return !look.title.empty(); });
    return look ? look->title : "";
}

void ControlButton::setTitleColorForState(const Color3B& color, State state)
{
    _looks[state].color = color;
    needsLayout();
}

Color3B ControlButton::getTitleColorForState(State state) const
{
    const Look* look = find(state, [](const Look& look) { return look.color.has_value(); });
    return look ? *look->color : Color3B::WHITE;
}

void ControlButton::setTitleLabelForState(Node* label, State state)
{
    if (setPart(_looks[state].label, label, 1)) needsLayout();
}

Node* ControlButton::getTitleLabelForState(State state) const
{
    const Look* look = find(state, [](const Look& look) { return bool(look.label); });
    return look ? look->label.get() : nullptr;
}

void ControlButton::setTitleTTFForState(const std::string& fontName, State state)
{
    setTitleLabelForState(Label::createWithSystemFont(getTitleForState(state), fontName, 12), state);
}

std::string ControlButton::getTitleTTFForState(State state) const
{
    auto* label = dynamic_cast<Label*>(getTitleLabelForState(state));
    return label ? label->getSystemFontName() : "";
}

void ControlButton::setTitleTTFSizeForState(float size, State state)
{
    auto* label = dynamic_cast<Label*>(getTitleLabelForState(state));
    if (!label) return;
    label->setSystemFontSize(size);
    needsLayout();
}

float ControlButton::getTitleTTFSizeForState(State state) const
{
    auto* label = dynamic_cast<Label*>(getTitleLabelForState(state));
    return label ? label->getSystemFontSize() : 0;
}

void ControlButton::setTitleBMFontForState(const std::string& fontFile, State state)
{
    setTitleLabelForState(Label::createWithBMFont(fontFile, getTitleForState(state)), state);
}

std::string ControlButton::getTitleBMFontForState(State state) const
{
    auto* label = dynamic_cast<Label*>(getTitleLabelForState(state));
    return label ? label->getBMFontFilePath() : "";
}

// ---- the background

void ControlButton::setBackgroundSpriteForState(Scale9Sprite* sprite, State state)
{
    if (!setPart(_looks[state].background, sprite, 0)) return;
    sprite->setCascadeColorEnabled(true);
    sprite->setCascadeOpacityEnabled(true);
    if (_preferredSize != Size::ZERO) sprite->setPreferredSize(_preferredSize);
    needsLayout();
}

void ControlButton::setBackgroundSpriteFrameForState(SpriteFrame* frame, State state)
{
    setBackgroundSpriteForState(Scale9Sprite::createWithSpriteFrame(frame), state);
}

Scale9Sprite* ControlButton::getBackgroundSpriteForState(State state) const
{
    const Look* look = find(state, [](const Look& look) { return bool(look.background); });
    return look ? look->background.get() : nullptr;
}

void ControlButton::setAdditiveMode(bool additive)
{
    auto look = _looks.find(State::HIGHLIGHTED);
    if (look == _looks.end() || !look->second.background) return;
    auto* image = look->second.background->getScale9Image();
    if (!image) return;
    _additiveMode = additive;
    image->setBlendFunc(additive ? BlendFunc::ADDITIVE : blendFor(image->getTexture()));
    needsLayout();
}

// ---- its size

void ControlButton::setPreferredSize(const Size& size)
{
    _preferredSize = size;
    _adjustBackgroundImage = size == Size::ZERO;
    if (!_adjustBackgroundImage)
        for (auto& [state, look] : _looks)
            if (look.background) look.background->setPreferredSize(size);
    needsLayout();
}

void ControlButton::setAdjustBackgroundImage(bool adjust)
{
    _adjustBackgroundImage = adjust;
    needsLayout();
}

void ControlButton::setMargins(int horizontal, int vertical)
{
    _horizontalMargin = horizontal;
    _verticalMargin = vertical;
    needsLayout();
}

void ControlButton::setLabelAnchorPoint(const Vec2& anchorPoint)
{
    _labelAnchorPoint = anchorPoint;
    needsLayout();
}

void ControlButton::setInset(float& inset, float value, void (Scale9Sprite::*set)(float))
{
    inset = value;
    for (auto& [state, look] : _looks)
        if (look.background) (look.background->*set)(value);
    setPreferredSize(_preferredSize);
}

void ControlButton::needsLayout()
{
    Node* const label = getTitleLabelForState(_state);
    Scale9Sprite* const background = getBackgroundSpriteForState(_state);
    if (!label || !background) return;   // it is still being created
    _titleLabel = label;
    _background = background;

    const bool isShining = _additiveMode && _state == State::HIGHLIGHTED;
    forEachPart([&](Node* part) {
        part->setVisible(
            part == label || part == background || (isShining && part == getBackgroundSpriteForState(State::NORMAL)));
    });

    // If there is no title, the label keeps its own text.
    const std::string lastTitle = std::exchange(_shownTitle, getCurrentTitle());
    auto* text = dynamic_cast<LabelProtocol*>(label);
    if (text && (!_shownTitle.empty() || text->getString() == lastTitle)) text->setString(_shownTitle);
    label->setColor(getCurrentTitleColor());
    label->setAnchorPoint(_labelAnchorPoint);
    const Size title = label->getBoundingBox().size;
    Size size = title + Size(2.0f * _horizontalMargin, 2.0f * _verticalMargin);
    if (!_adjustBackgroundImage) {
        size = background->getPreferredSize();
        if (size.width <= 0) size.width = title.width;
        if (size.height <= 0) size.height = title.height;
    }
    background->setContentSize(size);
    background->fitCorners(size);

    const auto centre = [&](Node* part) { part->setPosition(_contentSize.width / 2, _contentSize.height / 2); };
    centre(label);
    centre(background);
    setContentSize(sizeOfBoth(*label, *background));
    forEachPart(centre);
}

// ---- colour and opacity apply to its labels and backgrounds, not to other children

void ControlButton::setColor(const Color3B& color)
{
    Control::setColor(color);
    forEachPart([&](Node* part) { part->setColor(color); });   // the title gets its own colour back at the next layout
}

void ControlButton::setOpacity(std::uint8_t opacity)
{
    Control::setOpacity(opacity);
    forEachPart([&](Node* part) { part->setOpacity(opacity); });
}

void ControlButton::updateDisplayedColor(const Color3B& parentColor)
{
    Control::updateDisplayedColor(parentColor);
    forEachPart([&](Node* part) { part->updateDisplayedColor(parentColor); });
}

void ControlButton::updateDisplayedOpacity(std::uint8_t parentOpacity)
{
    Control::updateDisplayedOpacity(parentOpacity);
    forEachPart([&](Node* part) { part->updateDisplayedOpacity(parentOpacity); });
}

// ---- its state

void ControlButton::setEnabled(bool enabled)
{
    Control::setEnabled(enabled);
    zoom();
}

void ControlButton::setSelected(bool selected)
{
    Control::setSelected(selected);
    zoom();
}

void ControlButton::setHighlighted(bool highlighted)
{
    if (_enabled) _state = highlighted ? State::HIGHLIGHTED : State::NORMAL;
    Control::setHighlighted(highlighted);
    zoom();
}

void ControlButton::zoom()
{
    const bool zoomed = _zoomOnTouchDown && _highlighted && _enabled && !_selected;
    if (zoomed == _zoomed) return;
    _zoomed = zoomed;
    if (zoomed && !getActionByTag(zoomTag)) _restScale = {getScaleX(), getScaleY()};
    stopActionByTag(zoomTag);

    const Vec2 scale = _restScale * (zoomed ? _scaleRatio : 1);
    if (!_running) return setScale(scale.x, scale.y);
    auto* action = ScaleTo::create(_scaleTime, scale.x, scale.y);
    action->setTag(zoomTag);
    runAction(action);
}

void ControlButton::onExit()
{
    Control::onExit();
    if (!getActionByTag(zoomTag)) return;
    stopActionByTag(zoomTag);   // removing the button also ends this action, halfway
    setScale(_restScale.x, _restScale.y);
}

// ---- touches

bool ControlButton::isFollowedByScript() const { return handlesEvents(DRAG_OUTSIDE) && !handlesEvents(TOUCH_CANCEL); }

bool ControlButton::beginPress(Touch*)
{
    setHighlighted(true);
    sendActionsForControlEvents(TOUCH_DOWN);
    return true;
}

void ControlButton::movePress(Touch* touch)
{
    const bool isInside = isTouchInside(touch), wasInside = _highlighted;
    const bool follows = _enabled && !_selected;
    if (const bool highlight = follows && isInside; highlight != wasInside) setHighlighted(highlight);
    if (!follows) return;
    if (isInside) sendActionsForControlEvents(wasInside ? DRAG_INSIDE : DRAG_ENTER);
    else sendActionsForControlEvents(wasInside ? DRAG_EXIT : DRAG_OUTSIDE);
}

void ControlButton::endPress(Touch* touch)
{
    const bool isInside = isTouchInside(touch);
    cancelPress();
    sendActionsForControlEvents(isInside ? TOUCH_UP_INSIDE : TOUCH_UP_OUTSIDE);
}

void ControlButton::cancelPress() { setHighlighted(false); }

void ControlButton::onTouchCancelled(Touch* touch, Event* event)
{
    const bool wasPushed = isPushed();
    Control::onTouchCancelled(touch, event);
    if (wasPushed) sendActionsForControlEvents(TOUCH_CANCEL);
}

}
