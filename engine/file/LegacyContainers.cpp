// The functions of the older containers that read files. They are in this folder because engine/base must not use
// files.
#include "engine/base/LegacyContainers.h"

#include "engine/file/FileUtils.h"

namespace cc {

__String* __String::createWithContentsOfFile(const std::string& filename)
{
    return create(FileUtils::getInstance()->getStringFromFile(filename));
}

__Array* __Array::createWithContentsOfFile(const std::string& filename)
{
    const ValueVector values = FileUtils::getInstance()->getValueVectorFromFile(filename);
    auto* array = createWithCapacity(std::ssize(values));
    for (auto& value : values) array->addObject(__String::create(value.asString()));
    return array;
}

}
