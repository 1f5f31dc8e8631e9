#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/Helper.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Scale9Sprite.h"
#include "engine/ui/Slider.h"
#include "engine/ui/rich/RichText.h"
#include "engine/ui/rich/RichTextBox.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "engine/ui/text/TextField.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using namespace cc::ui;
using extension::Scale9Sprite;
using std::string;
using Source = Widget::TextureResType;
template<> inline constexpr TypeName nameOf<Source>{.name = "number", .values = "0 file, 1 sprite sheet"};

namespace {

template<class T> T* make() { return T::create(); }

/// The widget keeps the size that is set. Games use it as the base of their own widgets.
Widget* makeOfAnySize()
{
    auto* widget = Widget::create();
    widget->ignoreContentAdaptWithSize(false);
    return widget;
}

void setSize(Widget& self, const Size& size)
{
    self.setSize(size);
    const bool isPlain = typeid(self) == typeid(Widget);   // has no image or text from which it could take its size
    if (isPlain && self.isIgnoreContentAdaptWithSize())
        warn("Widget:setSize has no effect until you call ignoreContentAdaptWithSize(false)");
}

/// Lets scripts read and write a member of a rich text element.
template<auto member> struct Field;
template<class T, class Value, Value T::*member> struct Field<member> {
    static Value get(T& self) { return self.*member; }
    static void set(T& self, const Value& value)
    {
        self.*member = value;
        self.markChanged();
    }
};

/// Stores only the tag, and never calls the function. For text that reacts to taps, add a widget as a custom node.
void dropTouchCallBack(RichTextBoxElementText& self, Any /*callback*/, const string& tag)
{
    self.setTouchCallBack(nullptr, tag);
}

/// Does nothing. Use the function that also has the class in its name, such as addEventListenerSlider.
template<class T> void ignoreListener(T& self, Any /*callback*/)
{
    const string name = self.getDescription();
    warn(name + ":addEventListener does nothing: call addEventListener" + name);
}

}

const Classes widgetParts = {
    CLASS(ProtectedNode, Node,
        PLAIN(create, getProtectedChildByTag, removeAllProtectedChildren, removeAllProtectedChildrenWithCleanup,
            reorderProtectedChild, sortAllProtectedChildren, disableCascadeColor),
        FN(addProtectedChild, with<Node*>, with<Node*, int>, with<Node*, int, int>),
        FN(removeProtectedChild, with<Node*>, with<Node*, bool>),
        FN(removeProtectedChildByTag, with<int>, with<int, bool>)),

    CLASS(Scale9Sprite, Node,
        PLAIN(updateWithBatchNode, resizableSpriteWithCapInsets, setSpriteFrame, getScale9Image, setPreferredSize,
            getPreferredSize, getOriginalSize, setCapInsets, getCapInsets, setInsetLeft, setInsetTop, setInsetRight,
            setInsetBottom, getInsetLeft, getInsetTop, getInsetRight, getInsetBottom, init),
        FN(initWithFile, with<string>, with<string, Rect>, with<Rect, string>, with<string, Rect, Rect>),
        FN(initWithSpriteFrameName, with<string>, with<string, Rect>),
        FN(initWithSpriteFrame, with<SpriteFrame*>, with<SpriteFrame*, Rect>),
        FN(initWithBatchNode, with<SpriteBatchNode*, Rect, Rect>, with<SpriteBatchNode*, Rect, bool, Rect>),
        STATIC(create, with<>, with<string>, with<Rect, string>, with<string, Rect>, with<string, Rect, Rect>),
        STATIC(createWithSpriteFrameName, with<string>, with<string, Rect>),
        STATIC(createWithSpriteFrame, with<SpriteFrame*>, with<SpriteFrame*, Rect>), {"new", calls<make<T>>}),
};

const Classes widgets = {
    CLASS(LayoutParameter, Ref,
        PLAIN(create, clone, createCloneInstance, copyProperties, getLayoutType, setMargin, getMargin),
        {"new", calls<make<T>>}),
    CLASS(LinearLayoutParameter, LayoutParameter, PLAIN(create, setGravity, getGravity), {"new", calls<make<T>>}),
    CLASS(RelativeLayoutParameter, LayoutParameter,
        PLAIN(create, setAlign, getAlign, setRelativeName, getRelativeName, setRelativeToWidgetName,
            getRelativeToWidgetName),
        {"new", calls<make<T>>}),

    CLASS(Widget, ProtectedNode,
        PLAIN(create, clone, getName, setName, getActionTag, setActionTag, getChildByName, isEnabled, setEnabled,
            isBright, setBright, setBrightStyle, isHighlighted, setHighlighted, isFlippedX, setFlippedX, isFlippedY,
            setFlippedY),
        PLAIN(isTouchEnabled, setTouchEnabled, addTouchEventListener, getTouchStartPos, getTouchMovePos, getTouchEndPos,
            hitTest, clippingParentAreaContainPoint, checkChildInfo),
        PLAIN(getSize), {"setSize", calls<setSize>},
        PLAIN(getCustomSize, getLayoutSize, getSizeType, setSizeType, getSizePercent, setSizePercent,
            ignoreContentAdaptWithSize, isIgnoreContentAdaptWithSize, getVirtualRenderer, getVirtualRendererSize,
            getPositionType, setPositionType, getPositionPercent, setPositionPercent, getWorldPosition, getLeftInParent,
            getRightInParent, getTopInParent, getBottomInParent, getLayoutParameter, setLayoutParameter),
        FN(updateSizeAndPosition, with<>, with<Size>),
        PLAIN(isFocused, setFocused, isFocusEnabled, setFocusEnabled, requestFocus, getCurrentFocusedWidget),
        Function("findNextFocusedWidget", calls<&T::findNextFocusedWidget>).orNil(), {"new", calls<makeOfAnySize>}),
    CLASS(Helper, void, Function("seekWidgetByTag", calls<&T::seekWidgetByTag>).orNil(),
        Function("seekWidgetByName", calls<&T::seekWidgetByName>).orNil(),
        Function("seekActionWidgetByActionTag", calls<&T::seekActionWidgetByActionTag>).orNil()),

    CLASS(Layout, Widget,
        PLAIN(create, getLayoutType, setLayoutType, requestDoLayout, isClippingEnabled, setClippingEnabled,
            getClippingType, setClippingType, isLoopFocus, setLoopFocus, isPassFocusToChild, setPassFocusToChild),
        FN(setBackGroundColor, with<Color3B>, with<Color3B, Color3B>),
        FN(setBackGroundImage, with<string>, with<string, Source>),
        PLAIN(getBackGroundColorType, setBackGroundColorType, getBackGroundColor, getBackGroundStartColor,
            getBackGroundEndColor, getBackGroundColorVector, setBackGroundColorVector, getBackGroundColorOpacity,
            setBackGroundColorOpacity, removeBackGroundImage, getBackGroundImageColor, setBackGroundImageColor,
            getBackGroundImageOpacity, setBackGroundImageOpacity, isBackGroundImageScale9Enabled,
            setBackGroundImageScale9Enabled, getBackGroundImageCapInsets, setBackGroundImageCapInsets,
            getBackGroundImageTextureSize),
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),

    // ---- images
    CLASS(Button, Widget,
        STATIC(create, with<>, with<string>, with<string, string>, with<string, string, string>,
            with<string, string, string, Source>),
        FN(loadTextures, with<string, string>, with<string, string, string>, with<string, string, string, Source>),
        FN(loadTextureNormal, with<string>, with<string, Source>),
        FN(loadTexturePressed, with<string>, with<string, Source>),
        FN(loadTextureDisabled, with<string>, with<string, Source>),
        FN(enableOutline, with<Color4B>, with<Color4B, int>),
        PLAIN(isScale9Enabled, setScale9Enabled, setPressedActionEnabled, setCapInsets, getCapInsetsNormalRenderer,
            setCapInsetsNormalRenderer, getCapInsetsPressedRenderer, setCapInsetsPressedRenderer,
            getCapInsetsDisabledRenderer, setCapInsetsDisabledRenderer, getTitleText, setTitleText, getTitleFontName,
            setTitleFontName, getTitleFontSize, setTitleFontSize, getTitleColor, setTitleColor),
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),
    CLASS(CheckBox, Widget,
        STATIC(create, with<>, with<string, string, string, string, string>,
            with<string, string, string, string, string, Source>),
        FN(loadTextures, with<string, string, string, string, string>,
            with<string, string, string, string, string, Source>),
        FN(loadTextureBackGround, with<string>, with<string, Source>),
        FN(loadTextureBackGroundSelected, with<string>, with<string, Source>),
        FN(loadTextureFrontCross, with<string>, with<string, Source>),
        FN(loadTextureBackGroundDisabled, with<string>, with<string, Source>),
        FN(loadTextureFrontCrossDisabled, with<string>, with<string, Source>),
        PLAIN(getSelectedState, setSelectedState), {"addEventListenerCheckBox", calls<&T::addEventListener>},
        {"addEventListener", calls<ignoreListener<T>>}, {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),
    CLASS(ImageView, Widget, STATIC(create, with<>, with<string>, with<string, Source>),
        FN(loadTexture, with<string>, with<string, Source>),
        PLAIN(isScale9Enabled, setScale9Enabled, getCapInsets, setCapInsets, setTextureRect),
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),
    CLASS(LoadingBar, Widget, STATIC(create, with<>, with<string>, with<string, float>),
        FN(loadTexture, with<string>, with<string, Source>),
        PLAIN(getPercent, setPercent, getDirection, setDirection, isScale9Enabled, setScale9Enabled, getCapInsets,
            setCapInsets),
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),
    CLASS(Slider, Widget, FN(loadBarTexture, with<string>, with<string, Source>),
        FN(loadProgressBarTexture, with<string>, with<string, Source>),
        FN(loadSlidBallTextures, with<string, string, string>, with<string, string, string, Source>),
        FN(loadSlidBallTextureNormal, with<string>, with<string, Source>),
        FN(loadSlidBallTexturePressed, with<string>, with<string, Source>),
        FN(loadSlidBallTextureDisabled, with<string>, with<string, Source>),
        PLAIN(create, getPercent, setPercent, isScale9Enabled, setScale9Enabled, setCapInsets, getCapInsetsBarRenderer,
            setCapInsetsBarRenderer, getCapInsetsProgressBarRebderer, setCapInsetProgressBarRebderer),
        {"addEventListenerSlider", calls<&T::addEventListener>}, {"addEventListener", calls<ignoreListener<T>>},
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),

    // ---- text
    CLASS(Text, Widget, STATIC(create, with<>, with<string, string, int>),
        FN(enableOutline, with<Color4B>, with<Color4B, int>),
        PLAIN(getString, setString, getStringLength, getType, getFontName, setFontName, getFontSize, setFontSize,
            setTextColor, setTextSpriteShader, getTextAreaSize, setTextAreaSize, getTextHorizontalAlignment,
            setTextHorizontalAlignment, getTextVerticalAlignment, setTextVerticalAlignment, isTouchScaleChangeEnabled,
            setTouchScaleChangeEnabled),
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),
    CLASS(TextAtlas, Widget, STATIC(create, with<>, with<string, string, int, int, string>),
        PLAIN(getString, setString, getStringLength, setProperty, adaptRenderers), {"createInstance", calls<make<T>>},
        {"new", calls<make<T>>}),
    CLASS(TextBMFont, Widget, STATIC(create, with<>, with<string, string>),
        PLAIN(getString, setString, getStringLength, setFntFile), {"createInstance", calls<make<T>>},
        {"new", calls<make<T>>}),
    CLASS(TextField, Widget, STATIC(create, with<>, with<string, string, int>),
        PLAIN(getStringValue, setText, getPlaceHolder, setPlaceHolder, getFontName, setFontName, getFontSize,
            setFontSize, isMaxLengthEnabled, setMaxLengthEnabled, getMaxLength, setMaxLength, isPasswordEnabled,
            setPasswordEnabled, getPasswordStyleText, setPasswordStyleText, attachWithIME, didNotSelectSelf),
        PLAIN(getAttachWithIME, setAttachWithIME, getDetachWithIME, setDetachWithIME, getInsertText, setInsertText,
            getDeleteBackward, setDeleteBackward, getTouchSize, setTouchSize, setTouchAreaEnabled, hitTest,
            setTextAreaSize, setTextHorizontalAlignment, setTextVerticalAlignment),
        {"addEventListenerTextField", calls<&T::addEventListener>}, {"addEventListener", calls<ignoreListener<T>>},
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),

    // ---- scrolling containers
    CLASS(ScrollView, Layout,
        PLAIN(create, getInnerContainer, getInnerContainerSize, setInnerContainerSize, getDirection, setDirection,
            isBounceEnabled, setBounceEnabled, isInertiaScrollEnabled, setInertiaScrollEnabled, setRightBoundary),
        PLAIN(scrollToTop, scrollToBottom, scrollToLeft, scrollToRight, scrollToTopLeft, scrollToTopRight,
            scrollToBottomLeft, scrollToBottomRight, scrollToPercentVertical, scrollToPercentHorizontal,
            scrollToPercentBothDirection, jumpToTop, jumpToBottom, jumpToLeft, jumpToRight, jumpToTopLeft,
            jumpToTopRight, jumpToBottomLeft, jumpToBottomRight, jumpToPercentVertical, jumpToPercentHorizontal,
            jumpToPercentBothDirection),
        {"addEventListenerScrollView", calls<&T::addEventListener>}, {"addEventListener", calls<ignoreListener<T>>},
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),
    CLASS(ListView, ScrollView,
        PLAIN(create, setItemModel, pushBackDefaultItem, insertDefaultItem, pushBackCustomItem, insertCustomItem,
            removeItem, removeLastItem, removeAllItems, getItem, getItems, getCurSelectedIndex, setGravity,
            getItemsMargin, setItemsMargin, requestRefreshView, refreshView),
        Function("getIndex", calls<&T::getIndex>).orNil(), {"addEventListenerListView", calls<&T::addEventListener>},
        {"addEventListener", calls<ignoreListener<T>>}, {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),
    CLASS(PageView, Layout,
        PLAIN(create, addPage, insertPage, removePage, removePageAtIndex, removeAllPages, addWidgetToPage, getPage,
            getPages, getCurPageIndex, scrollToPage),
        {"addEventListenerPageView", calls<&T::addEventListener>}, {"addEventListener", calls<ignoreListener<T>>},
        {"createInstance", calls<make<T>>}, {"new", calls<make<T>>}),

    // ---- rich text
    CLASS(RichElement, Ref, PLAIN(init), {"new", calls<made<T>>}),
    CLASS(RichElementText, RichElement, PLAIN(create, init), {"new", calls<made<T>>}),
    CLASS(RichElementImage, RichElement, PLAIN(create, init), {"new", calls<made<T>>}),
    CLASS(RichElementCustomNode, RichElement, PLAIN(create, init), {"new", calls<made<T>>}),
    CLASS(RichText, Widget,
        PLAIN(create, pushBackElement, insertElement, setVerticalSpace, formatText, ignoreContentAdaptWithSize),
        FN(removeElement, with<RichElement*>, with<int>), FN(setAnchorPoint, with<Vec2>), {"new", calls<make<T>>}),

    CLASS(RichTextBoxElement, Ref, {"getTag", calls<Field<&T::tag>::get>}, {"setTag", calls<Field<&T::tag>::set>},
        {"new", calls<made<T>>}),
    CLASS(RichTextBoxElementText, RichTextBoxElement, PLAIN(create, init, getLinkUrl, setLinkUrl),
        {"getText", calls<Field<&T::text>::get>}, {"setText", calls<Field<&T::text>::set>},
        {"getFontName", [](T& self) { return self.font.name; }},
        {"setFontName",
            [](T& self, const string& name) {
                Field<&T::font>::set(self, {name, self.font.size});
            }},
        {"getFontSize", [](T& self) { return self.font.size; }},
        {"setFontSize",
            [](T& self, float size) {
                Field<&T::font>::set(self, {self.font.name, size});
            }},
        {"getColor", calls<Field<&T::color>::get>}, {"setColor", calls<Field<&T::color>::set>},
        {"getOpacity", calls<Field<&T::opacity>::get>}, {"setOpacity", calls<Field<&T::opacity>::set>},
        {"getTextColor", calls<Field<&T::textColor>::get>}, {"setTextColor", calls<Field<&T::textColor>::set>},
        {"getOutLine", calls<Field<&T::outLine>::get>}, {"setOutLine", calls<Field<&T::outLine>::set>},
        {"getOutLineColor", calls<Field<&T::outLineColor>::get>},
        {"setOutLineColor", calls<Field<&T::outLineColor>::set>}, {"getShadow", calls<Field<&T::shadow>::get>},
        {"setShadow", calls<Field<&T::shadow>::set>}, {"getUnderLineSize", calls<Field<&T::underLineSize>::get>},
        {"setUnderLineSize", calls<Field<&T::underLineSize>::set>},
        {"getUnderLineColor", calls<Field<&T::underLineColor>::get>},
        {"setUnderLineColor", calls<Field<&T::underLineColor>::set>}, {"setTouchCallBack", calls<dropTouchCallBack>},
        {"getTouchCallBack", [](T&) {}}, {"new", calls<made<T>>}),
    CLASS(RichTextBoxElementImage, RichTextBoxElement, PLAIN(create, init), {"getColor", calls<Field<&T::color>::get>},
        {"setColor", calls<Field<&T::color>::set>}, {"getOpacity", calls<Field<&T::opacity>::get>},
        {"setOpacity", calls<Field<&T::opacity>::set>}, {"new", calls<made<T>>}),
    CLASS(RichTextBoxElementCustomNode, RichTextBoxElement, PLAIN(create, init),
        {"getColor", calls<Field<&T::color>::get>}, {"setColor", calls<Field<&T::color>::set>},
        {"getOpacity", calls<Field<&T::opacity>::get>}, {"setOpacity", calls<Field<&T::opacity>::set>},
        {"new", calls<made<T>>}),
    CLASS(RichTextBox, Widget, STATIC(create, with<>, with<string, string, float, Size>),
        PLAIN(initWithStr, pushBackElement, insertElement, setVerticalSpace, setTouchPriority, getTouchPriority,
            formatText, ignoreContentAdaptWithSize),
        FN(removeElement, with<RichTextBoxElement*>, with<int>), FN(setAnchorPoint, with<Vec2>),
        {"new", calls<make<T>>}),
};

}
