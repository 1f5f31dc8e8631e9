#pragma once

#include "engine/ui/PictureWidget.h"

namespace cc::ui {

/// A check box. A tap selects it, and the next tap unselects it.
class CheckBox : public PictureWidget {
public:
    enum class EventType { SELECTED, UNSELECTED };
    using EventCallback = Callback<void(Ref* checkBox, EventType)>;

    static CheckBox* create() { return createWithInit<CheckBox>(); }
    static CheckBox* create(const std::string& backGround, const std::string& backGroundSelected,
        const std::string& cross, const std::string& backGroundDisabled, const std::string& frontCrossDisabled,
        TextureResType type = TextureResType::LOCAL);
    CheckBox();
    std::string getDescription() const override { return "CheckBox"; }

    // ---- images
    /// `backGroundSelected` is the box while it is pressed, and `cross` is the mark of a selected box. A missing image
    /// is replaced by that of the normal state.
    void loadTextures(const std::string& backGround, const std::string& backGroundSelected, const std::string& cross,
        const std::string& backGroundDisabled, const std::string& frontCrossDisabled,
        TextureResType type = TextureResType::LOCAL);
    void loadTextureBackGround(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_backGround, name, type);
    }
    void loadTextureBackGroundSelected(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_backGroundPressed, name, type);
    }
    void loadTextureFrontCross(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_cross, name, type);
    }
    void loadTextureBackGroundDisabled(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_backGroundDisabled, name, type);
    }
    void loadTextureFrontCrossDisabled(const std::string& name, TextureResType type = TextureResType::LOCAL)
    {
        load(_crossDisabled, name, type);
    }

    void setSelectedState(bool selected);   // sends no event
    bool getSelectedState() const { return _settings.selected; }
    void addEventListener(const EventCallback& callback) { _settings.callback = callback; }

    void onTouchEnded(Touch* touch, Event* event) override;
    Node* getVirtualRenderer() override { return _backGround.getNode(); }
    Size getVirtualRendererSize() const override { return _backGround.getSize(); }

protected:
    void showState() override;
    void fitRenderers() override;
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;

private:
    /// Copied by clone().
    struct Settings {
        bool selected = false;
        EventCallback callback;
    };

    WidgetPicture _backGround, _backGroundPressed, _cross, _backGroundDisabled, _crossDisabled;
    Settings _settings;
};

}
