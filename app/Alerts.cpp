#include "app/Alerts.h"

#include "engine/base/Log.h"
#include "engine/math/View.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/event/Touch.h"
#include "engine/text/Label.h"

#include <limits>

namespace app {
namespace {

using namespace cc;

/// The button is the lower part of a panel, over its whole width.
Rect buttonOf(const Node& panel)
{
    const Size size = panel.getContentSize();
    return {0, 0, size.width, size.height * 0.3f};
}

/// Without this line, the game seems to lose all touches in a run without a screen.
void logButton(const Node& panel, const GLView& view)
{
    const Rect button = buttonOf(panel);
    const Vec2 center = panel.convertToWorldSpace({button.getMidX(), button.getMidY()});
    const Vec2 pixel = view.fromDesignUnits(View::toScreen(center));
    log("An alert takes all touches until you tap its button. From the console: touch tap %.0f %.0f", pixel.x, pixel.y);
}

void addText(Node& panel, const std::string& text, float height, float size, const Color3B& color)
{
    const Size& panelSize = panel.getContentSize();
    auto* label = Label::createWithSystemFont(text, "", size, {panelSize.width * 0.9f, 0}, TextHAlignment::CENTER);
    label->setColor(color);
    label->setPosition(panelSize.width / 2, panelSize.height * height);
    label->setGlobalZOrder(panel.getGlobalZOrder());
    panel.addChild(label);
}

}

void Alerts::show(const std::string& title, const std::string& message, const std::string& button)
{
    const float unit = std::min(View::size.width, View::size.height) / 16;
    const RefPtr panel = LayerColor::create({250, 250, 250, 255}, unit * 10, unit * 6);
    const Size margins = View::size - panel->getContentSize();
    panel->setPosition(margins.width / 2, margins.height / 2);
    panel->setGlobalZOrder(std::numeric_limits<float>::max());
    addText(*panel, title, 0.83f, unit * 0.8f, Color3B::BLACK);
    addText(*panel, message, 0.52f, unit * 0.7f, Color3B::BLACK);
    addText(*panel, button, 0.15f, unit * 0.8f, {0, 100, 220});
    _panels.push_back(panel);
    if (auto* view = Director::getInstance()->getOpenGLView()) {
        view->cancelAllTouches();   // as on a phone; or a second finger that is already on "Buy" would buy once more
        logButton(*panel, *view);
    }
    listen();
}

void Alerts::listen()
{
    stopListening();   // a game may have removed all listeners since the last alert
    auto* events = Director::getInstance()->getEventDispatcher();
    _afterVisit =
        events->addCustomEventListener(Director::EVENT_AFTER_VISIT, [this](auto) { _panels.back()->visit(); });

    auto* touches = EventListenerTouchOneByOne::create();
    touches->setSwallowTouches(true);
    touches->onTouchBegan = [](auto...) { return true; };   // blocks all other listeners
    touches->onTouchEnded = [this](Touch* touch, auto) { touchEnded(*touch); };
    events->addEventListenerWithFixedPriority(touches, std::numeric_limits<int>::min());
    _touches = touches;
}

void Alerts::stopListening()
{
    for (auto* listener : {&_afterVisit, &_touches})
        if (*listener) std::exchange(*listener, nullptr)->stopListening();
}

void Alerts::touchEnded(const Touch& touch)
{
    const Node& panel = *_panels.back();
    for (const Vec2& point : {touch.getStartLocation(), touch.getLocation()})
        if (!buttonOf(panel).containsPoint(panel.convertToNodeSpace(point))) return;
    _panels.pop_back();
    if (_panels.empty()) stopListening();
}

}
