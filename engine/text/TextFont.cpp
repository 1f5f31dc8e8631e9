#include "engine/text/TextFont.h"

#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/math/View.h"
#include "engine/scene/director/Director.h"
#include "engine/text/FontAtlasCache.h"
#include "engine/text/SystemText.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace cc {

bool TextFont::isFile() const
{
    // A list asks for the same few names a thousand times in a frame, and a name that is no file is searched in all
    // folders. So remember the names of system fonts until the next frame. A name with a dot or a slash isn't
    // remembered, because the game may create that file at any time.
    static std::set<std::string> families;
    static unsigned frame = 0;
    const unsigned now = Director::getInstance()->getTotalFrames();
    if (now != frame) families.clear();
    frame = now;
    if (families.contains(name)) return false;
    const bool exists = FileUtils::getInstance()->isFileExist(name);
    if (!exists && name.find_first_of("./") == name.npos) families.insert(name);
    return exists;
}

void TextFont::applyTo(Label& label) const
{
    if (isFile()) {
        TTFConfig config = label.getTTFConfig();
        config.fontFilePath = name;
        config.fontSize = int(size);
        label.setTTFConfig(config);
    } else {
        label.setSystemFont(name, size);
    }
}

std::vector<float> TextFont::measureCharacters(std::u16string_view line, int outlineSize) const
{
    const float scale = View::scale;
    std::vector<float> widths;
    if (isFile()) {
        const TTFConfig config{.fontFilePath = name, .fontSize = int(size), .outlineSize = outlineSize};
        if (const auto atlas = FontAtlasCache::getFontAtlasTTF(config))
            widths = LabelTextFormatter::measure(line, *atlas);
    } else {
        std::string utf8;
        StringUtils::UTF16ToUTF8(line, utf8);
        const TextStyle style{.systemFontName = name, .systemFontSize = size};
        for (const auto& box : locateText(utf8, style.scaledBy(scale))) widths.push_back(std::fabs(box.width));
        if (!widths.empty()) widths.pop_back();                          // the box for the end of the text
        if (!widths.empty()) widths.back() += 2 * outlineSize * scale;   // the outline surrounds the whole text
    }
    widths.resize(line.size() - std::ranges::count_if(line, StringUtils::isSecondOfPair));
    for (float& width : widths) width /= scale;
    return widths;
}

}
