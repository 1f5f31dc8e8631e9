#pragma once

#include "engine/ui/PictureWidget.h"

namespace cc::ui {

/// A bar with a ball that the player drags, from 0 to 100 percent. Only the ball takes touches.
class Slider : public PictureWidget {
public:
    enum class EventType { PERCENT_CHANGED };
    using EventCallback = Callback<void(Ref* slider, EventType)>;

    static Slider* create() { return createWithInit<Slider>(); }
    Slider();
    std::string getDescription() const override { return "Slider"; }

    // ---- images
    void loadBarTexture(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_bar, name, type);
    }
    /// The part of the bar up to the ball.
    void loadProgressBarTexture(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_progress, name, type);
    }
    void loadSlidBallTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
        TextureResType type = TextureResType::LOCAL);
    void loadSlidBallTextureNormal(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_ball, name, type);
    }
    void loadSlidBallTexturePressed(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_ballPressed, name, type);
    }
    void loadSlidBallTextureDisabled(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_ballDisabled, name, type);
    }
    void setCapInsets(const Rect& capInsets);
    void setCapInsetsBarRenderer(const Rect& capInsets) { _bar.setCapInsets(capInsets); }
    void setCapInsetProgressBarRebderer(const Rect& capInsets) { _progress.setCapInsets(capInsets); }
    const Rect& getCapInsetsBarRenderer() const { return _bar.getCapInsets(); }
    const Rect& getCapInsetsProgressBarRebderer() const { return _progress.getCapInsets(); }

    void setPercent(float percent);   // from 0 to 100; drops the fraction, and sends no event
    int getPercent() const { return _settings.percent; }
    void addEventListener(const EventCallback& callback) { _settings.callback = callback; }

    bool hitTest(const Vec2& worldPoint) const override { return _ball.contains(worldPoint); }
    bool isTappableBy(const Touch*) const override { return false; }
    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    Node* getVirtualRenderer() override { return _bar.getNode(); }
    Size getVirtualRendererSize() const override { return _bar.getSize(); }

protected:
    void showState() override;
    void fitRenderers() override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;

private:
    void follow(const Vec2& worldPoint);
    void showPercent();

    /// Copied by clone().
    struct Settings {
        int percent = 0;
        EventCallback callback;
    };

    WidgetPicture _bar, _progress, _ball, _ballPressed, _ballDisabled;
    Settings _settings;
};

}
