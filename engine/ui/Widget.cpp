#include "engine/ui/Widget.h"

#include "engine/scene/event/EventDispatcher.h"
#include "engine/ui/layout/Layout.h"

#include <algorithm>

namespace cc::ui {

namespace {

/// Returns `part` as a fraction of `whole`.
Vec2 toFraction(const Size& whole, const Vec2& part)
{
    return {whole.width > 0 ? part.x / whole.width : 0, whole.height > 0 ? part.y / whole.height : 0};
}
Vec2 fromFraction(const Size& whole, const Vec2& fraction)
{
    return {whole.width * fraction.x, whole.height * fraction.y};
}

/// Returns 0 if the parent has no width or no height.
Vec2 toPositionFraction(const Size& parent, const Vec2& position)
{
    return parent.width > 0 && parent.height > 0 ? toFraction(parent, position) : Vec2::ZERO;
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

// ---- state

Widget* Widget::getChildByName(const std::string& name) const
{
    for (Node* child : getChildren())
        if (auto* widget = dynamic_cast<Widget*>(child); widget && widget->_settings.name == name) return widget;
    return nullptr;
}

void Widget::setEnabled(bool enabled)
{
    // Disabled rich texts aren't drawn, so they may have missed a move of their parents.
    if (enabled && !_settings.enabled) markTransformDirty();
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
    if (enabled && _running && !_isScrolledOut) listen();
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
    _touchListener->setTarget(this);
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
        if (Press* press = findPress(touch)) {
            std::rotate(press, press + 1, std::to_address(_presses.end()));   // moves it to the end
            _touchStartPos = touch->getStartLocation();
            (this->*handler)(touch, event);
        }
        if (!endsPress) return;
        std::erase_if(_presses, [=](const Press& press) { return press.touch == touch; });
        if (_isScrolledOut && _presses.empty()) stopListening();
    };
}

const Widget::Press* Widget::findPress(const Touch* touch) const
{
    const auto press = std::ranges::find(_presses, touch, &Press::touch);
    return press == _presses.end() ? nullptr : &*press;
}

bool Widget::isTouchedBy(Touch* touch)
{
    const Vec2 point = touch->getLocation();
    return _visible && acceptsTouches() && hitTest(point) && isShownAt(*this, point);
}

bool Widget::press(Touch* touch, Purpose purpose)
{
    if (!isTouchedBy(touch)) return false;
    _touchStartPos = touch->getStartLocation();
    // Some presses are left over: the widget didn't get the end of their touches.
    std::erase_if(_presses, [=](const Press& press) { return press.touch == touch || press.touch->isOver(); });
    _presses.push_back({.touch = touch, .purpose = purpose, .passedPoint = _touchStartPos});
    setHighlighted(true);
    notifyLists(touch, TouchEventType::BEGAN);
    sendTouchEvent(touch, TouchEventType::BEGAN);
    return true;
}

void Widget::onTouchMoved(Touch* touch, Event*)
{
    _touchMovePos = touch->getLocation();
    setInside(touch, !isScrolling(touch) && hitTest(_touchMovePos));
    notifyLists(touch, TouchEventType::MOVED);
    sendTouchEvent(touch, TouchEventType::MOVED);
    updateInside(touch);
}

void Widget::onTouchEnded(Touch* touch, Event*)
{
    _touchEndPos = touch->getLocation();
    const bool wasTap = isTap(touch);
    setInside(touch, false);
    notifyLists(touch, TouchEventType::ENDED);
    sendTouchEvent(touch, wasTap ? TouchEventType::ENDED : TouchEventType::CANCELED);
}

void Widget::onTouchCancelled(Touch* touch, Event*)
{
    _touchEndPos = touch->getLocation();
    setInside(touch, false);
    loseTouch(touch);
    sendTouchEvent(touch, TouchEventType::CANCELED);
}

/// The touch stays in `_presses`, because a widget that is dragged out of a list into another parent still gets the
/// rest of the touch.
void Widget::loseTouch(Touch* touch)
{
    if (!isPressedBy(touch)) return;
    setInside(touch, false);
    notifyLists(touch, TouchEventType::CANCELED);
}

void Widget::loseTouches()
{
    for (const Press& press : std::vector(_presses)) loseTouch(press.touch);   // a copy, since handlers may change them
}

void Widget::clearPressed(Touch* touch) { setInside(touch, false); }

const Node* Widget::getScrollingList(const Touch* touch) const
{
    return _eventDispatcher->getTouchArbiter().getScrollingList(touch, *this);
}

bool Widget::isScrolling(const Touch* touch) const
{
    return _eventDispatcher->getTouchArbiter().isScrolling(touch, *this);
}

bool Widget::onlyScrolls(const Touch* touch) const
{
    const Press* press = findPress(touch);
    return press && press->purpose != Purpose::PRESS;
}

bool Widget::isPressedBy(const Touch* touch) const
{
    const Press* press = findPress(touch);
    return press && !press->isLost;
}

bool Widget::isTap(Touch* touch)
{
    updateInside(touch);
    const Press* press = findPress(touch);
    return _highlighted && press && press->isInside;
}

/// Checks again whether the touch is inside the widget, because games may move a widget to the touch, in a touch
/// handler or a little later.
void Widget::updateInside(Touch* touch)
{
    const Press* press = findPress(touch);
    if (press && !press->isInside && !isScrolling(touch) && _running && hitTest(touch->getLocation()))
        setInside(touch, true);
}

void Widget::setInside(Touch* touch, bool inside)
{
    if (Press* press = findPress(touch)) press->isInside = inside;
    setHighlighted(std::ranges::any_of(_presses, &Press::isInside));
}

void Widget::sendTouchEvent(Touch* touch, TouchEventType type)
{
    const Press* press = findPress(touch);
    if (!press || press->purpose != Purpose::FOLLOW) _settings.touchCallback(this, type);
}

void Widget::notifyLists(Touch* touch, TouchEventType type)
{
    if (!isPressedBy(touch)) return;
    findPress(touch)->isLost = type != TouchEventType::BEGAN && type != TouchEventType::MOVED;
    Widget::onTouchInside(type, *this, touch);
}

void Widget::checkChildInfo(int state, Widget* sender, const Vec2& worldPoint)
{
    const auto type = TouchEventType(state);
    if (!sender || sender->_presses.empty()) return scrollByScript(type, worldPoint);
    const RefPtr keep(sender);
    Press& press = sender->_presses.back();
    const RefPtr touch = press.touch;
    if (sender == this && onlyScrolls(touch)) return;   // it began on a node in this list, which follows it already
    if (sender->reportsTo(*this)) return onTouchInside(type, *sender, touch);

    // A card that is dragged out of a list doesn't scroll that list. A handle above a list does.
    TouchArbiter& arbiter = _eventDispatcher->getTouchArbiter();
    if (type == TouchEventType::MOVED && sender->isWithin(this) && arbiter.isDragged(touch, *sender)) return;

    // When a touch begins, some scripts pass on getTouchMovePos(), which is still the position of the last touch. So the
    // first position is used only if the script's next positions differ from the touch as well.
    const Vec2 from = press.passedPoint, position = sender->getWorldPosition();
    press.passedPoint = worldPoint;
    if (type == TouchEventType::MOVED) steerByScript(from, worldPoint, touch);
    onTouchInside(type, *sender, touch);
    arbiter.setPassedOn(touch, *sender, position);
}

bool Widget::reportsTo(const Widget& list) const
{
    const Widget* widget = this;
    while (widget && widget != &list) widget = widget->getWidgetParent();
    return widget;
}

void Widget::dropPress(Touch* touch)
{
    setInside(touch, false);
    std::erase_if(_presses, [=](const Press& press) { return press.touch == touch; });
}

void Widget::scrollByScript(TouchEventType type, const Vec2& worldPoint)
{
    if (const RefPtr parent = getWidgetParent()) parent->scrollByScript(type, worldPoint);
}

void Widget::steerByScript(const Vec2& from, const Vec2& to, Touch* touch)
{
    if (const RefPtr parent = getWidgetParent()) parent->steerByScript(from, to, touch);
}

void Widget::onTouchInside(TouchEventType type, Widget& sender, Touch* touch)
{
    if (const RefPtr parent = getWidgetParent()) parent->onTouchInside(type, sender, touch);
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

/// Whether all parent widgets are enabled. If one of the parents is a plain node, the widget directly above that node
/// doesn't count.
bool Widget::isReachable() const
{
    const Node* node = _parent;
    while (node) {
        auto* widget = dynamic_cast<const Widget*>(node);
        if (widget && !widget->_settings.enabled) return false;
        node = node->getParent();
        if (!widget && node) node = node->getParent();
    }
    return true;
}

// ---- size

Size Widget::getParentSize() const
{
    if (Widget* parent = getWidgetParent()) return parent->getPercentBase();
    return _parent ? _parent->getContentSize() : Size::ZERO;
}

void Widget::setSize(const Size& size)
{
    _settings.customSize = size;
    if (_running) _settings.sizePercent = toFraction(getParentSize(), toVec2(size));
    updateSize();
}

void Widget::setSizePercent(const Vec2& percent)
{
    _settings.sizePercent = percent;
    if (_running) _settings.customSize = toSize(fromFraction(getParentSize(), percent));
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
    changeSize(isSizedByRenderer() ? size : getCustomSize());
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
        if (auto* widget = dynamic_cast<Widget*>(child)) widget->updateSizeAndPosition(getPercentBase());
}

void Widget::adaptRenderers()
{
    if (!_fitDirty) return;
    _fitDirty = false;
    fitRenderers();
}

// ---- position

void Widget::setPosition(const Vec2& position)
{
    ProtectedNode::setPosition(position);
    Widget* parent = _running ? getWidgetParent() : nullptr;
    if (!parent) return;
    _settings.positionPercent = toPositionFraction(parent->getPercentBase(), position);
    parent->onChildMoved(*this);
}

void Widget::setPositionPercent(const Vec2& percent)
{
    _settings.positionPercent = percent;
    if (_running && getWidgetParent()) ProtectedNode::setPosition(fromFraction(getParentSize(), percent));
}

void Widget::updateSizeAndPosition()
{
    if (_parent) updateSizeAndPosition(getParentSize());
}

void Widget::updateSizeAndPosition(const Size& parentSize)
{
    if (_settings.sizeType == SizeType::PERCENT)
        _settings.customSize = toSize(fromFraction(parentSize, _settings.sizePercent));
    else _settings.sizePercent = toFraction(parentSize, toVec2(getCustomSize()));
    changeSize(isSizedByRenderer() ? getVirtualRendererSize() : getCustomSize());

    if (_settings.positionType == PositionType::PERCENT)
        ProtectedNode::setPosition(fromFraction(parentSize, _settings.positionPercent));
    else _settings.positionPercent = toPositionFraction(parentSize, _position);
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

// ---- in the scene

void Widget::onEnter()
{
    updateSizeAndPosition();
    const Widget* parent = getWidgetParent();
    _isScrolledOut = parent && parent->isVirtualized();
    if (_settings.touchEnabled && !_isScrolledOut) listen();
    ProtectedNode::onEnter();
}

void Widget::onExit()
{
    loseTouches();
    ProtectedNode::onExit();
}

void Widget::onScrolledOut()
{
    if (_isScrolledOut) return;
    _isScrolledOut = true;
    if (_presses.empty()) stopListening();
    for (Node* child : _children)
        if (auto* widget = dynamic_cast<Widget*>(child)) widget->onScrolledOut();
}

void Widget::visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated)
{
    if (!_visible) return;
    adaptRenderers();
    // While it was scrolled out, the widget may have missed a move of its parents.
    const bool wasScrolledOut = std::exchange(_isScrolledOut, false);
    if (wasScrolledOut && _settings.touchEnabled) listen();
    ProtectedNode::visit(renderer, parentTransform, parentTransformUpdated || wasScrolledOut);
}

// ---- parts

void Widget::addPart(Node* part, int localZOrder) { attachChild(_protectedChildren, part, localZOrder, INVALID_TAG); }

Color3B Widget::getColorFor(const Node* child) const
{
    if (isCascadeColorEnabled() || !std::ranges::count(_protectedChildren, child)) return Node::getColorFor(child);
    return isTinted(child) ? _displayedColor : _parentColor;
}

std::uint8_t Widget::getOpacityFor(const Node* child) const
{
    if (isCascadeOpacityEnabled() || !std::ranges::count(_protectedChildren, child)) return Node::getOpacityFor(child);
    return isTinted(child) ? _displayedOpacity : _parentOpacity;
}

void Widget::updateDisplayedColor(const Color3B& parentColor)
{
    _parentColor = parentColor;
    ProtectedNode::updateDisplayedColor(parentColor);
    if (!isCascadeColorEnabled())
        for (Node* part : _protectedChildren) part->updateDisplayedColor(getColorFor(part));
}

void Widget::updateDisplayedOpacity(std::uint8_t parentOpacity)
{
    _parentOpacity = parentOpacity;
    ProtectedNode::updateDisplayedOpacity(parentOpacity);
    if (!isCascadeOpacityEnabled())
        for (Node* part : _protectedChildren) part->updateDisplayedOpacity(getOpacityFor(part));
}

void Widget::setCascadeColorEnabled(bool enabled)
{
    ProtectedNode::setCascadeColorEnabled(enabled);
    if (!enabled) updateCascadeColor();   // the base class has also reset the colours of the parts
}

void Widget::setCascadeOpacityEnabled(bool enabled)
{
    ProtectedNode::setCascadeOpacityEnabled(enabled);
    if (!enabled) updateCascadeOpacity();
}

}
