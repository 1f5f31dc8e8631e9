#pragma once

#include "engine/2d/sprite/AtlasNode.h"
#include "engine/text/LabelProtocol.h"

namespace cc {

/// Shows a text in letters of one size that stand in a picture one after the other. Each byte is a letter.
class LabelAtlas : public AtlasNode, public LabelProtocol {
public:
    static LabelAtlas* create();
    // These are null for a picture that can't be cut so.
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
