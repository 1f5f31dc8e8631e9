#pragma once

#include "engine/ui/PictureWidget.h"

namespace cc::ui {

/// A progress bar. It shows the part of an image that corresponds to its percentage.
class LoadingBar : public PictureWidget {
public:
    enum class Direction { LEFT, RIGHT };   // the side where the bar begins

    static LoadingBar* create() { return createWithInit<LoadingBar>(); }
    static LoadingBar* create(const std::string& name, float percent = 0);
    LoadingBar() : PictureWidget({&_bar}), _bar(*this, -1) {}
    std::string getDescription() const override { return "LoadingBar"; }

    void loadTexture(const std::string& name, TextureResType type = TextureResType::LOCAL) { load(_bar, name, type); }
    void setCapInsets(const Rect& capInsets) { _bar.setCapInsets(capInsets); }
    const Rect& getCapInsets() const { return _bar.getCapInsets(); }
    void setDirection(Direction direction);
    Direction getDirection() const { return _settings.direction; }
    void setPercent(float percent);   // limited to 0 to 100
    float getPercent() const { return _settings.percent; }

    Node* getVirtualRenderer() override { return _bar.getNode(); }
    Size getVirtualRendererSize() const override { return _bar.getSize(); }

protected:
    void fitRenderers() override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;

private:
    void showPercent() { _bar.setFraction(_settings.percent / 100, _settings.direction == Direction::RIGHT); }

    /// Copied by clone().
    struct Settings {
        Direction direction = Direction::LEFT;
        float percent = 100;
    };

    WidgetPicture _bar;
    Settings _settings;
};

}
