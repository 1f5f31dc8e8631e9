#include "engine/ui/Widget.h"

#include "engine/event/EventDispatcher.h"
#include "engine/event/Touch.h"
#include "engine/ui/layout/Layout.h"

namespace cc::ui {

namespace {

/// How much of a length this is, in each direction.
Vec2 shareOf(const Size& whole, const Vec2& part)
{
    return {whole.width > 0 ? part.x / whole.width : 0, whole.height > 0 ? part.y / whole.height : 0};
}
Vec2 partOf(const Size& whole, const Vec2& share) { return {whole.width * share.x, whole.height * share.y}; }

/// A place in a parent without extent has no share to follow.
Vec2 placeShareOf(const Size& parent, const Vec2& position)
{
    return parent.width > 0 && parent.height > 0 ? shareOf(parent, position) : Vec2::ZERO;
}

Vec2 toVec2(const Size& size) { return {size.width, size.height}; }
Size toSize(const Vec2& vector) { return {vector.x, vector.y}; }

}

Widget *Widget::s_focusedWidget = nullptr, *Widget::s_realFocusedWidget = nullptr;

Widget::Widget() { setAnchorPoint(Vec2::ANCHOR_MIDDLE); }

Widget::~Widget()
{
    for (Widget** focused : {&s_focusedWidget, &s_realFocusedWidget})
        if (*focused == this) *focused = nullptr;
}

// ---- copies

Widget* Widget::clone() const
{
    Widget* copy = createCloneInstance();
    copy->copyProperties(*this);
    copy->copyClonedWidgetChildren(*this);
    return copy;
}

void Widget::copyProperties(const Widget& model)
{
    _settings = model._settings;
    _tag = model._tag;
    _localZOrder = model._localZOrder;
    setVisible(model.isVisible());
    setAnchorPoint(model.getAnchorPoint());
    ProtectedNode::setPosition(model.getPosition());
    setScale(model.getScaleX(), model.getScaleY());
    setRotationSkewX(model.getRotationSkewX());
    setRotationSkewY(model.getRotationSkewY());
    setCascadeColorEnabled(model.isCascadeColorEnabled());
    setCascadeOpacityEnabled(model.isCascadeOpacityEnabled());
    setColor(model.getColor());
    setOpacity(model.getOpacity());

    copySpecialProperties(model);
    for (auto* parameter : model._layoutParameters) setLayoutParameter(parameter->clone());
    changeSize(model._size);
    showState();
}

void Widget::copyClonedWidgetChildren(const Widget& model)
{
    for (Node* child : model.getChildren())
        if (auto* widget = dynamic_cast<Widget*>(child)) addChild(widget->clone());
}

// ---- its state

Widget* Widget::getChildByName(const std::string& name) const
{
    for (Node* child : getChildren())
        if (auto* widget = dynamic_cast<Widget*>(child); widget && widget->_settings.name == name) return widget;
    return nullptr;
}

void Widget::setEnabled(bool enabled)
{
    if (enabled && !_settings.enabled) markTransformDirty();   // some are not drawn while they are disabled
    _settings.enabled = enabled;
}

void Widget::setBright(bool bright)
{
    _settings.bright = bright;
    if (bright) _brightStyle = BrightStyle::NORMAL;
    showState();
}

void Widget::setBrightStyle(BrightStyle style)
{
    if (style == _brightStyle) return;
    _brightStyle = style;
    showState();
}

void Widget::setHighlighted(bool highlighted)
{
    if (highlighted == _highlighted) return;
    _highlighted = highlighted;
    setBrightStyle(highlighted ? BrightStyle::HIGHLIGHT : BrightStyle::NORMAL);
}

Widget::State Widget::getState() const
{
    if (!_settings.bright) return State::DISABLED;
    return _brightStyle == BrightStyle::HIGHLIGHT ? State::PRESSED : State::NORMAL;
}

void Widget::setFlippedX(bool flipped)
{
    _settings.flippedX = flipped;
    markForFit();
}

void Widget::setFlippedY(bool flipped)
{
    _settings.flippedY = flipped;
    markForFit();
}

// ---- touches

void Widget::setTouchEnabled(bool enabled)
{
    if (enabled == _settings.touchEnabled) return;
    _settings.touchEnabled = enabled;
    if (enabled && _running && !_isUnseen) listen();
    if (enabled) return;
    stopListening();
    loseTouches();
    _presses.clear();
}

void Widget::listen()
{
    if (_touchListener) return;
    _touchListener = EventListenerTouchOneByOne::create();
    _touchListener->setSwallowTouches(true);
    _touchListener->setOwner(this);
    _touchListener->onTouchBegan = [this](Touch* touch, Event* event) { return onTouchBegan(touch, event); };
    _touchListener->onTouchMoved = forwardTo<&Widget::onTouchMoved>();
    _touchListener->onTouchEnded = forwardTo<&Widget::onTouchEnded>(true);
    _touchListener->onTouchCancelled = forwardTo<&Widget::onTouchCancelled>(true);
    _eventDispatcher->addEventListenerWithSceneGraphPriority(_touchListener, this);
}

void Widget::stopListening()
{
    _eventDispatcher->removeEventListener(_touchListener);
    _touchListener = nullptr;
}

template<auto handler> std::function<void(Touch*, Event*)> Widget::forwardTo(bool endsPress)
{
    return [this, endsPress](Touch* touch, Event* event) {
        const int outer = std::exchange(_finger, touch->getID());   // whose handler may have cancelled this one
        if (const Press* press = getPress()) {
            _touchStartPos = press->start;
            (this->*handler)(touch, event);
        }
        _finger = outer;
        if (!endsPress) return;
        std::erase(_presses, touch->getID());
        if (_isUnseen && _presses.empty()) stopListening();
    };
}

const Widget::Press* Widget::getPress() const
{
    const auto press = std::ranges::find(_presses, _finger, &Press::finger);
    return press == _presses.end() ? nullptr : &*press;
}

bool Widget::isTouchedBy(Touch* touch)
{
    const Vec2 point = touch->getLocation();
    return _visible && isSwitchedOn() && hitTest(point) && isShownAt(*this, point);
}

bool Widget::press(Touch* touch, Purpose purpose)
{
    if (!isTouchedBy(touch)) return false;
    const Vec2 point = touch->getLocation();
    _finger = touch->getID();
    _touchStartPos = point;
    std::erase(_presses, _finger);   // one whose end was lost
    _presses.push_back({_finger, point, purpose});
    setHighlighted(true);
    tellParent(TouchEventType::BEGAN, point);
    sendTouchEvent(TouchEventType::BEGAN);
    return true;
}

void Widget::onTouchMoved(Touch* touch, Event*)
{
    _touchMovePos = touch->getLocation();
    setInside(!isTaken() && hitTest(_touchMovePos));
    tellParent(TouchEventType::MOVED, _touchMovePos);
    sendTouchEvent(TouchEventType::MOVED);
    noticeFinger(_touchMovePos);
}

void Widget::onTouchEnded(Touch* touch, Event*)
{
    _touchEndPos = touch->getLocation();
    const bool wasTap = isTap();
    setInside(false);
    tellParent(TouchEventType::ENDED, _touchEndPos);
    sendTouchEvent(wasTap ? TouchEventType::ENDED : TouchEventType::CANCELED);
}

void Widget::onTouchCancelled(Touch* touch, Event*)
{
    _touchEndPos = touch->getLocation();
    setInside(false);
    loseTouch();
    sendTouchEvent(TouchEventType::CANCELED);
}

/// The listener keeps the finger: a widget that is dragged out of a list into another parent goes on hearing of it.
void Widget::loseTouch()
{
    if (!isPressed()) return;
    setInside(false);
    tellParent(TouchEventType::CANCELED, _touchMovePos);
}

void Widget::loseTouches()
{
    const int outer = _finger;
    for (const Press& press : std::vector(_presses)) {   // a copy, since handlers hear of it
        _finger = press.finger;
        loseTouch();
    }
    _finger = outer;
}

void Widget::unpress(Touch* touch)
{
    const int outer = std::exchange(_finger, touch->getID());
    setInside(false);
    _finger = outer;
}

const Node* Widget::getTaker() const { return _eventDispatcher->getFingers().getTaker(_finger, *this); }

/// By what it lies in.
bool Widget::isTaken() const
{
    const Node* taker = getTaker();
    return taker && taker != this && isWithin(taker);
}

bool Widget::isTouchBorrowed() const
{
    const Press* press = getPress();
    return press && press->purpose != Purpose::PRESS;
}

bool Widget::isPressed() const
{
    const Press* press = getPress();
    return press && !press->isLost;
}

bool Widget::isTap()
{
    noticeFinger(_touchEndPos);
    const Press* press = getPress();
    return _highlighted && press && press->isInside;
}

/// Games move a widget to the finger in its own handlers, or a little later.
void Widget::noticeFinger(const Vec2& worldPoint)
{
    const Press* press = getPress();
    if (press && !press->isInside && !isTaken() && _running && hitTest(worldPoint)) setInside(true);
}

void Widget::setInside(bool inside)
{
    if (Press* press = getPress()) press->isInside = inside;
    setHighlighted(std::ranges::any_of(_presses, &Press::isInside));
}

void Widget::sendTouchEvent(TouchEventType type)
{
    const auto callback = _settings.touchCallback;
    const Press* press = getPress();
    if (callback && !(press && press->purpose == Purpose::FOLLOW)) callback(this, type);
}

void Widget::tellParent(TouchEventType type, const Vec2& worldPoint)
{
    if (!isPressed()) return;
    getPress()->isLost = type != TouchEventType::BEGAN && type != TouchEventType::MOVED;
    Widget::checkChildInfo(int(type), this, worldPoint);
}

void Widget::checkChildInfo(int state, Widget* sender, const Vec2& worldPoint)
{
    if (const RefPtr parent = getWidgetParent()) parent->checkChildInfo(state, sender, worldPoint);
}

bool Widget::hitTest(const Vec2& worldPoint) const
{
    return Rect(Vec2::ZERO, getContentSize()).containsPoint(convertToNodeSpace(worldPoint));
}

bool Widget::clippingParentAreaContainPoint(const Vec2& worldPoint) const
{
    for (const Node* above = _parent; above; above = above->getParent()) {
        auto* layout = dynamic_cast<const Layout*>(above);
        if (layout && !layout->showsChildrenAt(worldPoint)) return false;
    }
    return true;
}

/// Whether the widgets above it are enabled. A plain node hides the widget right above it from those below.
bool Widget::isReachable() const
{
    for (const Node* node = _parent; node; node = node->getParent()) {
        auto* widget = dynamic_cast<const Widget*>(node);
        if (widget && !widget->_settings.enabled) return false;
        if (!widget && !(node = node->getParent())) break;
    }
    return true;
}

// ---- its size

Size Widget::getParentSize() const
{
    if (Widget* parent = getWidgetParent()) return parent->getRoom();
    return _parent ? _parent->getContentSize() : Size::ZERO;
}

void Widget::setSize(const Size& size)
{
    _settings.customSize = size;
    if (_running) _settings.sizePercent = shareOf(getParentSize(), toVec2(size));
    updateSize();
}

void Widget::setSizePercent(const Vec2& percent)
{
    _settings.sizePercent = percent;
    if (_running) _settings.customSize = toSize(partOf(getParentSize(), percent));
    updateSize();
}

void Widget::ignoreContentAdaptWithSize(bool ignore)
{
    if (ignore == _settings.ignoreSize) return;
    _settings.ignoreSize = ignore;
    updateSize();
}

void Widget::updateContentSizeWithTextureSize(const Size& size)
{
    markForFit();
    changeSize(_settings.ignoreSize ? size : _settings.customSize);
}

void Widget::changeSize(const Size& size)
{
    if (size == _size && size == getContentSize()) return;
    _size = size;
    onSizeChanged();
}

void Widget::onSizeChanged()
{
    setContentSize(_size);
    markForFit();
    for (Node* child : _children)
        if (auto* widget = dynamic_cast<Widget*>(child)) widget->updateSizeAndPosition(getRoom());
}

void Widget::adaptRenderers()
{
    if (std::exchange(_fitDirty, false)) fitRenderers();
}

// ---- its place

void Widget::setPosition(const Vec2& position)
{
    ProtectedNode::setPosition(position);
    Widget* parent = _running ? getWidgetParent() : nullptr;
    if (!parent) return;
    _settings.positionPercent = placeShareOf(parent->getRoom(), position);
    parent->childMoved(*this);
}

void Widget::setPositionPercent(const Vec2& percent)
{
    _settings.positionPercent = percent;
    if (_running && getWidgetParent()) ProtectedNode::setPosition(partOf(getParentSize(), percent));
}

void Widget::updateSizeAndPosition()
{
    if (_parent) updateSizeAndPosition(getParentSize());
}

void Widget::updateSizeAndPosition(const Size& parentSize)
{
    if (_settings.sizeType == SizeType::PERCENT)
        _settings.customSize = toSize(partOf(parentSize, _settings.sizePercent));
    else _settings.sizePercent = shareOf(parentSize, toVec2(_settings.customSize));
    changeSize(_settings.ignoreSize ? getVirtualRendererSize() : _settings.customSize);

    if (_settings.positionType == PositionType::PERCENT)
        ProtectedNode::setPosition(partOf(parentSize, _settings.positionPercent));
    else _settings.positionPercent = placeShareOf(parentSize, _position);
}

void Widget::setLayoutParameter(LayoutParameter* parameter)
{
    if (!parameter) return;
    const RefPtr keep(parameter);
    if (auto* old = getLayoutParameter(parameter->getLayoutType())) _layoutParameters.eraseObject(old);
    _layoutParameters.pushBack(parameter);
}

LayoutParameter* Widget::getLayoutParameter(LayoutParameter::Type type) const
{
    for (auto* parameter : _layoutParameters)
        if (parameter->getLayoutType() == type) return parameter;
    return nullptr;
}

// ---- on the stage

void Widget::onEnter()
{
    updateSizeAndPosition();
    const Widget* parent = getWidgetParent();
    _isUnseen = parent && parent->hidesMost();
    if (_settings.touchEnabled && !_isUnseen) listen();
    ProtectedNode::onEnter();
}

void Widget::onExit()
{
    loseTouches();
    ProtectedNode::onExit();
}

void Widget::leaveSight()
{
    if (std::exchange(_isUnseen, true)) return;
    if (_presses.empty()) stopListening();
    for (Node* child : _children)
        if (auto* widget = dynamic_cast<Widget*>(child)) widget->leaveSight();
}

void Widget::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    if (!_visible) return;
    adaptRenderers();
    const bool wasUnseen = std::exchange(_isUnseen, false);   // then nobody told it that its parents have moved
    if (wasUnseen && _settings.touchEnabled) listen();
    ProtectedNode::visit(renderer, parentTransform, parentTransformUpdated || wasUnseen);
}

// ---- its parts

void Widget::addPart(Node* part, int localZOrder) { attachChild(_protectedChildren, part, localZOrder, INVALID_TAG); }

Color3B Widget::getColorFor(const Node* child) const
{
    if (isCascadeColorEnabled() || !std::ranges::count(_protectedChildren, child)) return Node::getColorFor(child);
    return isTinted(child) ? _displayedColor : _outerColor;
}

std::uint8_t Widget::getOpacityFor(const Node* child) const
{
    if (isCascadeOpacityEnabled() || !std::ranges::count(_protectedChildren, child)) return Node::getOpacityFor(child);
    return isTinted(child) ? _displayedOpacity : _outerOpacity;
}

void Widget::updateDisplayedColor(const Color3B& outerColor)
{
    _outerColor = outerColor;
    ProtectedNode::updateDisplayedColor(outerColor);
    if (!isCascadeColorEnabled())
        for (Node* part : _protectedChildren) part->updateDisplayedColor(getColorFor(part));
}

void Widget::updateDisplayedOpacity(std::uint8_t outerOpacity)
{
    _outerOpacity = outerOpacity;
    ProtectedNode::updateDisplayedOpacity(outerOpacity);
    if (!isCascadeOpacityEnabled())
        for (Node* part : _protectedChildren) part->updateDisplayedOpacity(getOpacityFor(part));
}

void Widget::setCascadeColorEnabled(bool enabled)
{
    ProtectedNode::setCascadeColorEnabled(enabled);
    if (!enabled) updateCascadeColor();   // switching it off has taken all colours from the parts too
}

void Widget::setCascadeOpacityEnabled(bool enabled)
{
    ProtectedNode::setCascadeOpacityEnabled(enabled);
    if (!enabled) updateCascadeOpacity();
}

}
