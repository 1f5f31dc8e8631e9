#pragma once

#include "engine/scene/sprite/AtlasNode.h"
#include "engine/text/LabelProtocol.h"

namespace cc {

/// Shows a text with letters from a texture that is a grid of equal cells. Each byte of the text is a letter.
class LabelAtlas : public AtlasNode, public LabelProtocol {
public:
    static LabelAtlas* create();
    // These return null if the texture can't be loaded or is smaller than a cell.
    static LabelAtlas* create(const std::string& text, const std::string& plistFile);
    static LabelAtlas* create(
        const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap);
    bool initWithString(const std::string& text, const std::string& plistFile);
    bool initWithString(
        const std::string& text, const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap);
    bool initWithString(const std::string& text, Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);
    std::string getDescription() const override;

    void setString(const std::string& text) override;
    const std::string& getString() const override { return _string; }
    void updateAtlasValues() override;

protected:
    void updateColor() override { updateAtlasValues(); }

private:
    std::string _string;
    int _mapStartChar = 0;
};

}
