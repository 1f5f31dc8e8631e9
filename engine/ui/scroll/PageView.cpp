#include "engine/ui/scroll/PageView.h"

#include <limits>

namespace cc::ui {

namespace {

constexpr float turnSeconds = 0.2f;
constexpr float untilNextFrame = std::numeric_limits<float>::min();

}

void PageView::copySpecialProperties(const Widget& model)
{
    Scroller::copySpecialProperties(model);
    _settings = static_cast<const PageView&>(model)._settings;
}

void PageView::copyClonedWidgetChildren(const Widget& model)
{
    for (const Layout* page : static_cast<const PageView&>(model)._pages) addPage(static_cast<Layout*>(page->clone()));
}

// ---- pages

void PageView::insertPage(Layout* page, int index)
{
    if (!page || index < 0 || _pages.contains(page)) return;
    const RefPtr keep(page);
    if (!takeFromParent(*page)) return;
    page->setSize(getSize());
    const auto newIndex = std::min<std::ptrdiff_t>(index, _pages.size());
    _pages.insert(newIndex, page);
    positionPages(newIndex);   // the pages before the new one don't move
    addChild(page);            // last, so that handlers of the page find it among the pages
}

void PageView::removePage(Layout* page)
{
    if (page) removeChild(page);
}

void PageView::removeChild(Node* child, bool cleanup)
{
    const RefPtr keep(child);
    if (auto* page = dynamic_cast<Layout*>(child)) _pages.eraseObject(page);
    positionPages();
    Scroller::removeChild(child, cleanup);
}

void PageView::removeAllChildrenWithCleanup(bool cleanup)
{
    _pages.clear();
    positionPages();
    Scroller::removeAllChildrenWithCleanup(cleanup);
}

void PageView::addWidgetToPage(Widget* widget, std::ptrdiff_t index, bool forceCreate)
{
    if (!widget || index < 0) return;
    if (index >= _pages.size()) {
        if (!forceCreate) return;
        addPage(Layout::create());
        index = _pages.size() - 1;
    }
    if (Layout* page = getPage(index)) page->addChild(widget);
}

Layout* PageView::getPage(std::ptrdiff_t index) const { return elementAt(_pages, index); }

void PageView::onSizeChanged()
{
    Scroller::onSizeChanged();
    for (Layout* page : _pages) page->setSize(getSize());
    positionPages();
}

void PageView::positionPages(std::ptrdiff_t first)
{
    _current = std::clamp<std::ptrdiff_t>(_current, 0, std::max<std::ptrdiff_t>(_pages.size() - 1, 0));
    const float width = getSize().width;
    if (_pages.empty()) {
        _dragOffset = _turnOffset = _turn.from = 0;
    } else if (_dragOffset != 0) {   // the first and the last page can't be dragged away from the edge of the view
        const float leftmost = -width * (_pages.size() - 1 - _current), rightmost = width * _current;
        _dragOffset = std::max(std::min(getOffset(), rightmost), leftmost) - _turnOffset;
    }
    for (std::ptrdiff_t i = first; i < _pages.size(); ++i)
        _pages[i]->setPosition({width * (i - _current) + getOffset(), 0});
}

// ---- turning pages

void PageView::scrollToPage(std::ptrdiff_t index)
{
    if (!getPage(index)) return;
    _turnOffset += _dragOffset + getSize().width * (index - _current);
    _dragOffset = 0;
    _current = index;
    _turn = {_turnOffset, 0, _turnOffset == 0 ? untilNextFrame : turnSeconds};
}

/// Unlike other widgets, a page view stays pressed when the touch leaves it, and reports a move after its pages have
/// moved.
void PageView::onTouchMoved(Touch* touch, Event*)
{
    _touchMovePos = touch->getLocation();
    startScrollingIfMoved(*this, touch);
    track(TouchEventType::MOVED, *this, touch);
    notifyLists(touch, TouchEventType::MOVED);
    sendTouchEvent(touch, TouchEventType::MOVED);
}

void PageView::handlePressLogic(const Vec2& worldPoint) { _lastX = convertToNodeSpace(worldPoint).x; }

void PageView::handleMoveLogic(const Vec2& worldPoint)
{
    const float x = convertToNodeSpace(worldPoint).x;
    _dragOffset += x - _lastX;
    _lastX = x;
    positionPages();
}

void PageView::handleReleaseLogic(const Vec2&)
{
    // Only the length of the drag counts. Otherwise a tap could turn back a page that is still moving in.
    const float half = getSize().width / 2;
    const auto next = _dragOffset <= -half ? _current + 1 : _dragOffset >= half ? _current - 1 : _current;
    scrollToPage(getPage(next) ? next : _current);
}

void PageView::advance(float delta)
{
    if (!_turn.isRunning()) return;
    _turnOffset = _turn.advance(delta);
    positionPages();
    if (!_turn.isRunning()) _settings.callback(this, EventType::TURNING);
}

}
