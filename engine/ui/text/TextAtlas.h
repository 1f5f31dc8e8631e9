#pragma once

#include "engine/ui/text/LabelWidget.h"

namespace cc::ui {

/// Shows a text with characters from an image. The image has cells of equal size, in the order of the character codes.
class TextAtlas : public LabelWidget {
public:
    static TextAtlas* create() { return createWithInit<TextAtlas>(); }
    static TextAtlas* create(const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight,
        const std::string& startCharMap);
    std::string getDescription() const override { return "TextAtlas"; }

    /// The first character of `startCharMap` is that of the first cell.
    void setProperty(const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight,
        const std::string& startCharMap);

protected:
    Widget* createCloneInstance() const override { return create(); }
};

}
