#pragma once

#include "engine/ui/text/LabelWidget.h"

namespace cc::ui {

/// Base of widgets that can show a text in any font and wrap it: at the width of the text area, or at that of the
/// widget if it has a size of its own.
class Paragraph : public LabelWidget {
public:
    void setFontName(const std::string& name) { setFont({name, _settings.font.size}); }
    const std::string& getFontName() const { return _settings.font.name; }
    void setFontSize(int size) { setFont({_settings.font.name, float(size)}); }
    int getFontSize() const { return int(_settings.font.size); }

    void setTextAreaSize(const Size& size);
    const Size& getTextAreaSize() const { return _label->getDimensions(); }
    void setTextHorizontalAlignment(TextHAlignment alignment) { _label->setHorizontalAlignment(alignment); }
    TextHAlignment getTextHorizontalAlignment() const { return _label->getHorizontalAlignment(); }
    void setTextVerticalAlignment(TextVAlignment alignment) { _label->setVerticalAlignment(alignment); }
    TextVAlignment getTextVerticalAlignment() const { return _label->getVerticalAlignment(); }

    void ignoreContentAdaptWithSize(bool ignore) override;

protected:
    /// `font` is the label's font.
    Paragraph(Label* label, const TextFont& font) : LabelWidget(label), _settings{.font = font} {}

    void setFont(const TextFont& font);
    virtual void showFont(const TextFont& font) { font.applyTo(*_label); }
    void fitRenderers() override;
    void copySpecialProperties(const Widget& model) override;

private:
    void wrapIn(const Size& area) { _label->setDimensions(area.width, area.height); }

    /// Copied by clone().
    struct Settings {
        TextFont font{};
        Size textArea{};
    };
    Settings _settings;
};

}
