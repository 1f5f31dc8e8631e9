#pragma once

#include "engine/ui/text/LabelWidget.h"

namespace cc::ui {

/// Shows a text in a bitmap font. It is invisible until setFntFile was called.
class TextBMFont : public LabelWidget {
public:
    static TextBMFont* create() { return createWithInit<TextBMFont>(); }
    static TextBMFont* create(const std::string& text, const std::string& fntFile);
    std::string getDescription() const override { return "TextBMFont"; }

    void setFntFile(const std::string& file);
    void setString(const std::string& text) override;
    const std::string& getString() const override { return _settings.text; }

protected:
    Widget* createCloneInstance() const override { return create(); }
    void copySpecialProperties(const Widget& model) override;

private:
    /// Copied by clone().
    struct Settings {
        std::string fntFile, text;
    };
    Settings _settings;
};

}
