#pragma once

#include "platform/Platform.h"

#include <memory>
#include <string>
#include <vector>

namespace cc {

struct TextStyle;

/// Lays out a text in a system font; the style is in pixels. Null if nothing of the text can be seen.
std::unique_ptr<platform::TextPicture> layOutText(const std::string& text, const TextStyle& style);

/// Returns the box of each character of the text, and a last one for the end of the text.
std::vector<platform::CharacterBox> locateText(const std::string& text, const TextStyle& style);

}
