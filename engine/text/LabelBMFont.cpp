#include "engine/text/LabelBMFont.h"

#include "engine/base/StringUtils.h"

namespace cc {

LabelBMFont* LabelBMFont::create(
    const std::string& text, const std::string& fntFile, float width, TextHAlignment alignment, const Vec2& imageOffset)
{
    return cc::create<LabelBMFont>(
        [&](LabelBMFont& label) { return label.initWithString(text, fntFile, width, alignment, imageOffset); });
}

bool LabelBMFont::initWithString(
    const std::string& text, const std::string& fntFile, float width, TextHAlignment alignment, const Vec2& imageOffset)
{
    if (!_label->setBMFontFilePath(fntFile, imageOffset)) return false;
    _fntFile = fntFile;
    _label->setMaxLineWidth(width);
    _label->setHorizontalAlignment(alignment);
    _label->setString(text);
    return true;
}

std::string LabelBMFont::getDescription() const
{
    return StringUtils::format("<LabelBMFont | Tag = %d, Label = '%s'>", _tag, getString().c_str());
}

void LabelBMFont::setFntFile(const std::string& fntFile, const Vec2& imageOffset)
{
    // Without an atlas, the last file couldn't be loaded, so load the earlier one again.
    const bool isShown = fntFile == _fntFile && _label->getFontAtlas();
    if (!isShown && _label->setBMFontFilePath(fntFile, imageOffset)) _fntFile = fntFile;
}

/// The label gets this opacity itself and doesn't inherit it, so that a letter can be more opaque.
void LabelBMFont::setOpacity(std::uint8_t opacity)
{
    _label->setOpacity(opacity);
    LabelHolder::setOpacity(opacity);
}

void LabelBMFont::updateDisplayedOpacity(std::uint8_t outerOpacity)
{
    LabelHolder::updateDisplayedOpacity(outerOpacity);
    _label->updateDisplayedOpacity(outerOpacity);
}

void LabelBMFont::setOpacityModifyRGB(bool modify)
{
    for (Node* child : _children) child->setOpacityModifyRGB(modify);
}

}
