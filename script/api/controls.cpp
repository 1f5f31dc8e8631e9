#include "engine/controls/ControlColourPicker.h"
#include "engine/controls/ControlPotentiometer.h"
#include "engine/controls/ControlSlider.h"
#include "engine/controls/ControlStepper.h"
#include "engine/controls/ControlSwitch.h"
#include "engine/controls/EditBox.h"
#include "engine/controls/TableView.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using namespace cc::extension;
using std::string;

namespace {

// ---- handlers: one for each bit of the events

void registerControlEventHandler(Control& self, const Callback& handler, Control::EventType events)
{
    ScriptHandlerMgr::forEachControlEvent(
        events, [&](HandlerType type) { ScriptHandlerMgr::getInstance()->addObjectHandler(&self, handler, type); });
}

/// Removes the handler of the lowest of these events. If the same function was registered for others of them in the
/// same call, removes it there, too.
void unregisterControlEventHandler(Control& self, Control::EventType events)
{
    auto* handlers = ScriptHandlerMgr::getInstance();
    std::optional<int> removed;
    ScriptHandlerMgr::forEachControlEvent(events, [&](HandlerType type) {
        const int function = handlers->getObjectHandler(&self, type).number();
        if (function == removed.value_or(function)) handlers->removeObjectHandler(&self, type);
        if (!removed) removed = function;
    });
}

// ---- handlers of scroll views and tables

/// The numbers that scripts use for the handlers.
enum class ViewHandler {
    SCROLL,
    ZOOM,
    CELL_TOUCHED,   // CELL_TOUCHED to CELL_RECYCLED have the order of TableView::CellEvent
    CELL_HIGHLIGHTED,
    CELL_RELEASED,
    CELL_RECYCLED,
    CELL_SIZE,
    CELL_AT_INDEX,
    NUMBER_OF_CELLS
};

HandlerType typeOf(ViewHandler handler, int number = 0)
{
    return HandlerType(int(HandlerType::VIEW_FIRST) + int(handler) + number);
}

Callback handlerOf(ScrollView* view, ViewHandler handler, int number = 0)
{
    return ScriptHandlerMgr::getInstance()->getObjectHandler(view, typeOf(handler, number));
}

bool exists(ViewHandler handler) { return handler >= ViewHandler::SCROLL && handler <= ViewHandler::NUMBER_OF_CELLS; }

void registerViewHandler(ScrollView& self, const Callback& function, ViewHandler handler)
{
    if (exists(handler)) ScriptHandlerMgr::getInstance()->addObjectHandler(&self, function, typeOf(handler));
}

void unregisterViewHandler(ScrollView& self, ViewHandler handler)
{
    if (exists(handler)) ScriptHandlerMgr::getInstance()->removeObjectHandler(&self, typeOf(handler));
}

void callViewHandlers(ScrollView& self)
{
    self.onScroll = [](ScrollView* view) { handlerOf(view, ViewHandler::SCROLL)(""); };
    self.onZoom = [](ScrollView* view) { handlerOf(view, ViewHandler::ZOOM)(""); };
}

void callTableHandlers(TableView& self)
{
    self.onScroll = [](ScrollView* view) { handlerOf(view, ViewHandler::SCROLL)(view); };
    self.onCell = [](TableView* table, TableViewCell* cell, TableView::CellEvent event) {
        handlerOf(table, ViewHandler::CELL_TOUCHED, int(event))(table, cell);
    };
}

/// The size of a row that a script returns: first the height, then perhaps the width.
struct RowSize : Size {};
bool take(Lua& lua, int at, RowSize& out)
{
    out.height = lua_tonumber(lua.state, at);
    out.width = lua_tonumber(lua.state, at + 1);
    return true;
}

class ScriptSource : public TableSource {
public:
    std::ptrdiff_t countRows(TableView& table) override
    {
        return handlerOf(&table, ViewHandler::NUMBER_OF_CELLS).ask<std::ptrdiff_t>(&table);
    }
    std::function<Size(std::ptrdiff_t)> getSizes(TableView& table) override
    {
        return [&table, handler = handlerOf(&table, ViewHandler::CELL_SIZE)](
                   std::ptrdiff_t index) { return handler.ask<RowSize>(&table, index); };
    }
    TableViewCell* makeCell(TableView& table, std::ptrdiff_t index) override
    {
        return handlerOf(&table, ViewHandler::CELL_AT_INDEX).ask<TableViewCell*>(&table, index);
    }
};

/// A size. A value of another type counts as an empty one.
struct AnySize : Size {};
bool take(Lua& lua, int at, AnySize& out)
{
    take(lua, at, static_cast<Size&>(out));
    return true;
}

}

const Classes controls = {
    CLASS(Control, Layer,
        PLAIN(create, setEnabled, isEnabled, setSelected, isSelected, setHighlighted, isHighlighted, getState,
            needsLayout, sendActionsForControlEvents, onTouchBegan, onTouchMoved, onTouchEnded, onTouchCancelled,
            isTouchInside, getTouchLocation, hasVisibleParents),
        {"registerControlEventHandler", calls<registerControlEventHandler>},
        {"unregisterControlEventHandler", calls<unregisterControlEventHandler>}),

    CLASS(ControlButton, Control,
        STATIC(create, with<>, with<Scale9Sprite*>, with<Node*, Scale9Sprite*>, with<string, string, float>),
        PLAIN(setTitleForState, getTitleForState, getCurrentTitle, setTitleColorForState, getTitleColorForState,
            getCurrentTitleColor, setTitleLabelForState, getTitleLabelForState, setTitleLabel, getTitleLabel,
            setTitleTTFForState, getTitleTTFForState, setTitleTTFSizeForState, getTitleTTFSizeForState,
            setTitleBMFontForState, getTitleBMFontForState, setBackgroundSpriteForState,
            setBackgroundSpriteFrameForState, getBackgroundSpriteForState, setBackgroundSprite, getBackgroundSprite),
        PLAIN(setPreferredSize, getPreferredSize, setLabelAnchorPoint, getLabelAnchorPoint, setInsetLeft, getInsetLeft,
            setInsetRight, getInsetRight, setInsetTop, getInsetTop, setInsetBottom, getInsetBottom, setMargins,
            getHorizontalOrigin, getVerticalMargin, setZoomOnTouchDown, getZoomOnTouchDown, setScaleRatio,
            getScaleRatio, setScaleTime, getScaleTime, setAdjustBackgroundImage, doesAdjustBackgroundImage,
            setAdditiveMode, isPushed)),

    // ---- colours
    CLASS(ControlHuePicker, Control,
        PLAIN(create, initWithTargetAndPos, setHue, getHue, setHuePercentage, getHuePercentage, setBackground,
            getBackground, setSlider, getSlider, getStartPos),
        {"new", calls<made<T>>}),
    CLASS(ControlSaturationBrightnessPicker, Control,
        PLAIN(create, initWithTargetAndPos, getSaturation, getBrightness, getBackground, getOverlay, getShadow,
            getSlider, getStartPos),
        {"new", calls<made<T>>}),
    CLASS(ControlColourPicker, Control,
        PLAIN(create, init, setColor, getHuePicker, setHuePicker, getcolourPicker, setcolourPicker, getBackground,
            setBackground, hueSliderValueChanged, colourSliderValueChanged),
        {"new", calls<made<T>>}),

    // ---- values
    CLASS(ControlPotentiometer, Control,
        PLAIN(create, initWithTrackSprite_ProgressTimer_ThumbSprite, setValue, getValue, setMinimumValue,
            getMinimumValue, setMaximumValue, getMaximumValue, setThumbSprite, getThumbSprite, setProgressTimer,
            getProgressTimer, setPreviousLocation, getPreviousLocation, potentiometerBegan, potentiometerMoved,
            potentiometerEnded),
        {"distanceBetweenPointAndPoint",
            [](T&, const Vec2& a, const Vec2& b) { return T::distanceBetweenPointAndPoint(a, b); }},
        {"angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint",
            [](T&, const Vec2& beginA, const Vec2& endA, const Vec2& beginB, const Vec2& endB) {
                return T::angleInDegreesBetweenLineFromPoint_toPoint_toLineFromPoint_toPoint(
                    beginA, endA, beginB, endB);
            }},
        {"new", calls<made<T>>}),
    CLASS(ControlSlider, Control,
        STATIC(create, with<Sprite*, Sprite*, Sprite*>, with<string, string, string>,
            with<string, string, string, string>, with<Sprite*, Sprite*, Sprite*, Sprite*>),
        FN(initWithSprites, with<Sprite*, Sprite*, Sprite*>, with<Sprite*, Sprite*, Sprite*, Sprite*>),
        PLAIN(setValue, getValue, setMinimumValue, getMinimumValue, setMaximumValue, getMaximumValue,
            setMinimumAllowedValue, getMinimumAllowedValue, setMaximumAllowedValue, getMaximumAllowedValue,
            setBackgroundSprite, getBackgroundSprite, setProgressSprite, getProgressSprite, setThumbSprite,
            getThumbSprite, setSelectedThumbSprite, getSelectedThumbSprite, locationFromTouch),
        {"new", calls<made<T>>}),
    CLASS(ControlStepper, Control,
        PLAIN(create, initWithMinusSpriteAndPlusSprite, setValue, getValue, setMinimumValue, setMaximumValue,
            setStepValue, setValueWithSendingEvent, setWraps, isContinuous, setMinusSprite, getMinusSprite,
            setPlusSprite, getPlusSprite, setMinusLabel, getMinusLabel, setPlusLabel, getPlusLabel,
            updateLayoutUsingTouchLocation, startAutorepeat, stopAutorepeat),
        {"update", calls<&T::repeat>}, {"new", calls<made<T>>}),
    CLASS(ControlSwitch, Control,
        STATIC(
            create, with<Sprite*, Sprite*, Sprite*, Sprite*>, with<Sprite*, Sprite*, Sprite*, Sprite*, Label*, Label*>)
            .orNil(),
        FN(initWithMaskSprite, with<Sprite*, Sprite*, Sprite*, Sprite*>,
            with<Sprite*, Sprite*, Sprite*, Sprite*, Label*, Label*>)
            .orNil(),
        FN(setOn, with<bool>, with<bool, bool>), PLAIN(isOn, hasMoved, locationFromTouch), {"new", calls<made<T>>}),

    // ---- text
    CLASS(EditBox, ControlButton,
        STATIC(create, with<Size, Scale9Sprite*>, with<Size, Scale9Sprite*, Scale9Sprite*>,
            with<Size, Scale9Sprite*, Scale9Sprite*, Scale9Sprite*>)
            .orNil(),
        PLAIN(initWithSizeAndBackgroundSprite, setText, getText, setPlaceHolder, getPlaceHolder, setFont, setFontName,
            setFontSize, setFontColor, setPlaceholderFontColor, setInputMode, setInputFlag, setMaxLength, getMaxLength),
        {"registerScriptEditBoxHandler", [](T& self, const decltype(T::onEvent)& handler) { self.onEvent = handler; }},
        {"unregisterScriptEditBoxHandler", [](T& self) { self.onEvent = nullptr; }}, {"new", calls<made<T>>},
        // These functions do nothing. The placeholder has the font of the text, a real keyboard has its own return key,
        // and the box itself keeps the keyboard open.
        {"setPlaceholderFont", [](T&, const string& /*font*/, int /*size*/) {}},
        {"setPlaceholderFontName", [](T&, const string&) {}}, {"setPlaceholderFontSize", [](T&, int) {}},
        {"setReturnType", [](T&, int) {}}, {"detachWithIME", [](T&) {}}),

    // ---- views
    CLASS(ScrollView, Layer, STATIC(create, with<>, with<Size>, with<Size, Node*>).orNil(),
        FN(initWithViewSize, with<Size>, with<Size, Node*>).orNil(), FN(setContentOffset, with<Vec2>, with<Vec2, bool>),
        FN(setZoomScale, with<float>, with<float, bool>),
        PLAIN(init, setViewSize, getViewSize, setContainer, getContainer, getContentOffset, setContentOffsetInDuration,
            minContainerOffset, maxContainerOffset, getZoomScale, setZoomScaleInDuration, setDirection, getDirection,
            setBounceable, isBounceable, setClippingToBounds, isClippingToBounds, setTouchEnabled, isTouchEnabled,
            isDragging, isTouchMoved, isNodeVisible, updateInset, updateTweenAction, onTouchBegan, onTouchMoved,
            onTouchEnded, onTouchCancelled),
        script::Function("pause", [](T& self, Ref* sender) { self.pause(sender); }).orNil(),
        script::Function("resume", [](T& self, Ref* sender) { self.resume(sender); }).orNil(),
        {"setDelegate", calls<callViewHandlers>}, {"registerScriptHandler", calls<registerViewHandler>},
        {"unregisterScriptHandler", calls<unregisterViewHandler>}, {"new", calls<made<T>>}),
    CLASS(TableViewCell, Node, PLAIN(create, getIdx, setIdx, reset), {"new", calls<made<T>>}),
    CLASS(TableView, ScrollView,
        script::Function("create", function(
                                       [](const AnySize& size, auto*... container) {
                                           return T::create(std::make_shared<ScriptSource>(), size, container...);
                                       },
                                       with<AnySize>, with<AnySize, Node*>))
            .orNil(),
        PLAIN(reloadData, cellAtIndex, dequeueCell, updateCellAtIndex, insertCellAtIndex, removeCellAtIndex,
            setVerticalFillOrder, getVerticalFillOrder, _updateContentSize),
        {"scrollViewDidScroll", [](T& self, ScrollView* /*view*/) { self.scrollViewDidScroll(); }},
        {"scrollViewDidZoom", [](T&, ScrollView* /*view*/) {}},   // zooming doesn't change the visible rows
        {"setDataSource", [](T& self) { self.setSource(std::make_shared<ScriptSource>()); }},
        {"setDelegate", calls<callTableHandlers>}, {"new", calls<made<T>>}),
};

}
