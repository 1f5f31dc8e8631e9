#pragma once

#include "platform/Platform.h"

#include <memory>
#include <string>
#include <vector>

namespace cc {

struct FontDefinition;

/// Null where there is nothing to see.
std::unique_ptr<platform::TextPicture> layOutText(const std::string& text, const FontDefinition& definition);

/// Where its characters stand there, and where the next would come.
std::vector<platform::CharacterBox> locateText(const std::string& text, const FontDefinition& definition);

}
