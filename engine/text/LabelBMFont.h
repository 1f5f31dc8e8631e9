#pragma once

#include "engine/text/LabelHolder.h"

namespace cc {

/// An older label for bitmap fonts. Label can do the same.
class LabelBMFont : public LabelHolder {
public:
    static LabelBMFont* create() { return createWithInit<LabelBMFont>(); }
    static LabelBMFont* create(const std::string& text, const std::string& fntFile, float width = 0,
        TextHAlignment alignment = TextHAlignment::LEFT, const Vec2& imageOffset = Vec2::ZERO);
    bool initWithString(const std::string& text, const std::string& fntFile, float width = 0,
        TextHAlignment alignment = TextHAlignment::LEFT, const Vec2& imageOffset = Vec2::ZERO);
    std::string getDescription() const override;

    virtual void setAlignment(TextHAlignment alignment) { _label->setAlignment(alignment); }
    virtual void setWidth(float width) { _label->setMaxLineWidth(width); }
    virtual void setLineBreakWithoutSpace(bool breakWithoutSpace)
    {
        _label->setLineBreakWithoutSpace(breakWithoutSpace);
    }
    void setFntFile(const std::string& fntFile, const Vec2& imageOffset = Vec2::ZERO);
    const std::string& getFntFile() const { return _fntFile; }

    virtual Sprite* getLetter(int index) { return _label->getLetter(index); }
    Node* getChildByTag(int tag) const override { return _label->getLetter(tag); }
    void setColor(const Color3B& color) override { _label->setColor(color); }
    void setOpacity(std::uint8_t opacity) override;
    void updateDisplayedOpacity(std::uint8_t outerOpacity) override;
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _label->isOpacityModifyRGB(); }

private:
    std::string _fntFile;
};

}
