#include "engine/ui/scroll/PageView.h"

namespace cc::ui {

namespace {

constexpr float turnSeconds = 0.2f;

}

void PageView::copySpecialProperties(const Widget& model)
{
    Scroller::copySpecialProperties(model);
    _eventCallback = static_cast<const PageView&>(model)._eventCallback;
}

void PageView::copyClonedWidgetChildren(const Widget& model)
{
    for (const Layout* page : static_cast<const PageView&>(model)._pages) addPage(static_cast<Layout*>(page->clone()));
}

// ---- its pages

void PageView::insertPage(Layout* page, int index)
{
    if (!page || index < 0 || _pages.contains(page)) return;
    page->setSize(getSize());
    addChild(page);
    if (page->getParent() != this) return;
    _pages.insert(std::min<std::ptrdiff_t>(index, _pages.size()), page);
    placePages();
}

void PageView::removePage(Layout* page)
{
    if (page) removeChild(page);
}

void PageView::removeChild(Node* child, bool cleanup)
{
    const RefPtr keep(child);
    if (auto* page = dynamic_cast<Layout*>(child)) _pages.eraseObject(page);
    placePages();
    Scroller::removeChild(child, cleanup);
}

void PageView::removeAllChildrenWithCleanup(bool cleanup)
{
    _pages.clear();
    placePages();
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

Layout* PageView::getPage(std::ptrdiff_t index) const
{
    return index >= 0 && index < _pages.size() ? _pages[index] : nullptr;
}

void PageView::onSizeChanged()
{
    Scroller::onSizeChanged();
    for (Layout* page : _pages) page->setSize(getSize());
    placePages();
}

void PageView::placePages()
{
    _current = std::clamp<std::ptrdiff_t>(_current, 0, std::max<std::ptrdiff_t>(_pages.size() - 1, 0));
    if (_pages.empty()) _offset = 0;
    for (std::ptrdiff_t i = 0; i < _pages.size(); ++i)
        _pages[i]->setPosition({getSize().width * (i - _current) + _offset, 0});
}

// ---- turning them

void PageView::scrollToPage(std::ptrdiff_t index)
{
    if (!getPage(index)) return;
    _offset += getSize().width * (index - _current);
    _current = index;
    _turn = {_offset, 0, turnSeconds};
}

void PageView::handlePressLogic(const Vec2& worldPoint)
{
    _turn = {};
    _lastX = convertToNodeSpace(worldPoint).x;
}

void PageView::handleMoveLogic(const Vec2& worldPoint)
{
    const float x = convertToNodeSpace(worldPoint).x, width = getSize().width;
    const float leftmost = -width * (_pages.size() - 1 - _current), rightmost = width * _current;
    _offset = std::max(std::min(_offset + x - std::exchange(_lastX, x), rightmost), leftmost);
    placePages();
}

void PageView::handleReleaseLogic(const Vec2&)
{
    const float half = getSize().width / 2;
    const auto next = _offset <= -half ? _current + 1 : _offset >= half ? _current - 1 : _current;
    scrollToPage(std::clamp<std::ptrdiff_t>(next, 0, std::max<std::ptrdiff_t>(_pages.size() - 1, 0)));
}

void PageView::advance(float delta)
{
    if (!_turn.isRunning()) return;
    _offset = _turn.advance(delta);
    placePages();
    const auto callback = _eventCallback;
    if (!_turn.isRunning() && callback) callback(this, EventType::TURNING);
}

}
