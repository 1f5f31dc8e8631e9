#pragma once

#include "engine/ui/text/LabelWidget.h"

namespace cc::ui {

/// Shows a text in letters of one size that stand in a picture one after the other.
class TextAtlas : public LabelWidget {
public:
    static TextAtlas* create() { return createWithInit<TextAtlas>(); }
    static TextAtlas* create(const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight,
        const std::string& startCharMap);
    std::string getDescription() const override { return "TextAtlas"; }

    /// `startCharMap` begins with the character of the first cell.
    void setProperty(const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight,
        const std::string& startCharMap);

protected:
    Widget* createCloneInstance() const override { return create(); }
};

}
