#pragma once

#include "engine/ui/scroll/ScrollAnimation.h"
#include "engine/ui/scroll/Scroller.h"

#include <cmath>

namespace cc::ui {

/// Shows one page at a time. Each page is as large as the view. The player turns a page by dragging it by at least half
/// of its width.
class PageView : public Scroller {
public:
    enum class EventType { TURNING };   // a page was turned and has arrived
    using EventCallback = Callback<void(Ref* pageView, EventType)>;

    static PageView* create() { return createWithInit<PageView>(); }
    PageView() { setClippingEnabled(true); }
    std::string getDescription() const override { return "PageView"; }

    void addPage(Layout* page) { insertPage(page, int(_pages.size())); }
    void insertPage(Layout* page, int index);   // an index beyond the end appends the page
    void removePage(Layout* page);
    void removePageAtIndex(std::ptrdiff_t index) { removePage(getPage(index)); }
    void removeAllPages() { removeAllChildren(); }
    /// Adds the widget to the page with this index. If there is no such page, `forceCreate` appends one.
    void addWidgetToPage(Widget* widget, std::ptrdiff_t index, bool forceCreate);
    Layout* getPage(std::ptrdiff_t index) const;   // null when there is none
    const Vector<Layout*>& getPages() const { return _pages; }
    std::ptrdiff_t getCurPageIndex() const { return _current; }
    void scrollToPage(std::ptrdiff_t index);
    void addEventListener(const EventCallback& callback) { _settings.callback = callback; }

    void onTouchMoved(Touch* touch, Event* event) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;
    void setLayoutType(Type) override {}   // pages are always side by side

protected:
    void handlePressLogic(const Vec2& worldPoint) override;
    void handleMoveLogic(const Vec2& worldPoint) override;
    void handleReleaseLogic(const Vec2& worldPoint) override;
    bool canScrollAlong(const Vec2& offset) const override
    {
        return _pages.size() > 1 && std::fabs(offset.x) > std::fabs(offset.y);
    }
    float getDistance(const Vec2& offset) const override { return std::fabs(offset.x); }
    void advance(float delta) override;
    void onSizeChanged() override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;
    void copyClonedWidgetChildren(const Widget& model) override;

private:
    /// Distance of the current page from its final position.
    float getOffset() const { return _dragOffset + _turnOffset; }
    void positionPages(std::ptrdiff_t first = 0);

    /// Copied by clone().
    struct Settings {
        EventCallback callback;
    };

    Settings _settings;
    Vector<Layout*> _pages;
    std::ptrdiff_t _current = 0;
    float _dragOffset = 0, _turnOffset = 0;   // the player can drag pages that are still turning
    ScrollAnimation _turn;
    float _lastX = 0;   // of the touch, in the page view
};

}
