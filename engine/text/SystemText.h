#pragma once

#include "platform/Platform.h"

#include <optional>
#include <string>
#include <vector>

namespace cc {

struct FontDefinition;

/// A premultiplied picture of the text, or nothing where there is nothing to see.
std::optional<platform::Bitmap> getTextureDataForText(const std::string& text, const FontDefinition& definition);

/// Where its characters stand there, and where the next would come.
std::vector<platform::CharacterBox> locateText(const std::string& text, const FontDefinition& definition);

}
