#pragma once

#include "engine/controls/Control.h"
#include "engine/ui/Scale9Sprite.h"

#include <map>
#include <optional>

namespace cc::extension {

/// A button with a title on a background. Each state may have its own title, colour, label and background. If one of
/// them is missing, that of the normal state is used.
class ControlButton : public Control {
public:
    static ControlButton* create();
    static ControlButton* create(Scale9Sprite* background);
    static ControlButton* create(Node* titleLabel, Scale9Sprite* background);   // null if titleLabel is no label
    static ControlButton* create(const std::string& title, const std::string& fontName, float fontSize);
    bool init() override;
    virtual bool initWithBackgroundSprite(Scale9Sprite* background);
    virtual bool initWithLabelAndBackgroundSprite(Node* titleLabel, Scale9Sprite* background);
    virtual bool initWithTitleAndFontNameAndFontSize(
        const std::string& title, const std::string& fontName, float fontSize);

    // ---- the title
    virtual void setTitleForState(const std::string& title, State state);
    virtual std::string getTitleForState(State state) const;
    virtual void setTitleColorForState(const Color3B& color, State state);
    virtual Color3B getTitleColorForState(State state) const;
    virtual void setTitleLabelForState(Node* label, State state);   // null changes nothing
    virtual Node* getTitleLabelForState(State state) const;
    virtual void setTitleTTFForState(const std::string& fontName, State state);
    virtual std::string getTitleTTFForState(State state) const;
    virtual void setTitleTTFSizeForState(float size, State state);
    virtual float getTitleTTFSizeForState(State state) const;
    virtual void setTitleBMFontForState(const std::string& fontFile, State state);
    virtual std::string getTitleBMFontForState(State state) const;

    // ---- the background
    virtual void setBackgroundSpriteForState(Scale9Sprite* sprite, State state);   // null changes nothing
    virtual void setBackgroundSpriteFrameForState(SpriteFrame* frame, State state);
    virtual Scale9Sprite* getBackgroundSpriteForState(State state) const;
    /// Draws the highlighted background over the normal one, adding their colours.
    void setAdditiveMode(bool additive);

    // ---- what the current state shows
    std::string getCurrentTitle() const { return getTitleForState(_state); }
    virtual Color3B getCurrentTitleColor() const { return getTitleColorForState(_state); }
    /// Has no visible effect. Use setTitleLabelForState.
    virtual void setTitleLabel(Node* label) { replace(_titleLabel, label); }
    virtual Node* getTitleLabel() const { return _titleLabel; }
    /// Has no visible effect. Use setBackgroundSpriteForState.
    virtual void setBackgroundSprite(Scale9Sprite* sprite) { replace(_background, sprite); }
    virtual Scale9Sprite* getBackgroundSprite() const { return _background; }

    // ---- its size: by default, that of the title with margins
    virtual void setPreferredSize(const Size& size);   // a width or height of 0 means that of the title
    virtual const Size& getPreferredSize() const { return _preferredSize; }
    void setAdjustBackgroundImage(bool adjust);
    bool doesAdjustBackgroundImage() const { return _adjustBackgroundImage; }
    virtual void setMargins(int horizontal, int vertical);
    virtual int getHorizontalOrigin() const { return _horizontalMargin; }
    virtual int getVerticalMargin() const { return _verticalMargin; }
    virtual void setLabelAnchorPoint(const Vec2& anchorPoint);
    virtual const Vec2& getLabelAnchorPoint() const { return _labelAnchorPoint; }
    // The insets of all its backgrounds
    virtual void setInsetLeft(float inset) { setInset(_insetLeft, inset, &Scale9Sprite::setInsetLeft); }
    virtual float getInsetLeft() const { return _insetLeft; }
    virtual void setInsetRight(float inset) { setInset(_insetRight, inset, &Scale9Sprite::setInsetRight); }
    virtual float getInsetRight() const { return _insetRight; }
    virtual void setInsetTop(float inset) { setInset(_insetTop, inset, &Scale9Sprite::setInsetTop); }
    virtual float getInsetTop() const { return _insetTop; }
    virtual void setInsetBottom(float inset) { setInset(_insetBottom, inset, &Scale9Sprite::setInsetBottom); }
    virtual float getInsetBottom() const { return _insetBottom; }

    // ---- how it grows while it is pressed
    virtual void setZoomOnTouchDown(bool zoom) { _zoomOnTouchDown = zoom; }
    virtual bool getZoomOnTouchDown() const { return _zoomOnTouchDown; }
    virtual void setScaleRatio(float ratio) { _scaleRatio = ratio; }
    virtual float getScaleRatio() const { return _scaleRatio; }
    virtual void setScaleTime(float seconds) { _scaleTime = seconds; }
    virtual float getScaleTime() const { return _scaleTime; }

    void setEnabled(bool enabled) override;
    void setSelected(bool selected) override;
    void setHighlighted(bool highlighted) override;
    void needsLayout() override;
    bool isTappableBy(const Touch*) const override { return true; }
    /// A script that handles TOUCH_CANCEL is prepared for a list that scrolls instead.
    bool isFollowedByScript() const override;
    void onTouchCancelled(Touch* touch, Event* event) override;
    void onExit() override;
    void setColor(const Color3B& color) override;
    void setOpacity(std::uint8_t opacity) override;
    void updateDisplayedColor(const Color3B& parentColor) override;
    void updateDisplayedOpacity(std::uint8_t parentOpacity) override;

protected:
    bool beginPress(Touch* touch) override;
    void movePress(Touch* touch) override;
    void endPress(Touch* touch) override;
    void cancelPress() override;

private:
    struct Look {
        std::string title;
        std::optional<Color3B> color;
        RefPtr<Node> label;
        RefPtr<Scale9Sprite> background;
    };

    /// The look of the state, or else that of the normal state: the first one for which `has` returns true. May be
    /// null.
    template<class Has> const Look* find(State state, Has has) const;
    template<class T> bool setPart(RefPtr<T>& part, T* newPart, int localZOrder);
    template<class F> void forEachPart(F function) const;
    void setInset(float& inset, float value, void (Scale9Sprite::*set)(float));
    bool isPart(const Node* child) const;
    void zoom();

    std::map<State, Look> _looks;
    RefPtr<Node> _titleLabel;
    RefPtr<Scale9Sprite> _background;
    std::string _shownTitle;
    bool _adjustBackgroundImage = true;
    bool _additiveMode = false;
    Size _preferredSize;
    int _horizontalMargin = 8, _verticalMargin = 2;
    Vec2 _labelAnchorPoint = Vec2::ANCHOR_MIDDLE;
    float _insetLeft = 0, _insetRight = 0, _insetTop = 0, _insetBottom = 0;

    bool _zoomOnTouchDown = true, _zoomed = false;
    float _scaleRatio = 1.1f, _scaleTime = 0.05f;
    Vec2 _restScale;   // its scale before it was zoomed
};

}
