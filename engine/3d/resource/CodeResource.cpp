#include "engine/3d/resource/CodeResource.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/resource/ShaderResource.h"

namespace H3D {

namespace {

constexpr std::size_t flagLength = 5;
constexpr int maxIncludes = 256;   // in one program; this also ends cycles

/// Takes the first `count` characters off the text, or all that it has.
std::string_view take(std::string_view& text, std::size_t count)
{
    const std::string_view front = text.substr(0, count);
    text.remove_prefix(front.size());
    return front;
}

std::size_t lengthOfLine(std::string_view text) { return text.find_first_of("\r\n"); }

std::size_t lengthOfBlockComment(std::string_view text) { return std::min(text.find("*/", 2), text.size()) + 2; }

}

std::uint32_t flagBitOf(std::string_view word)
{
    if (word.size() < flagLength || !word.starts_with("_F") || word[4] != '_') return 0;
    const unsigned tens = word[2] - '0', units = word[3] - '0';
    return tens < 10 && units < 10 ? 1u << (tens * 10 + units - 1) % 32 : 0;
}

std::optional<ShaderCode> CodeResource::assembleCode() const
{
    ShaderCode whole;
    int includesLeft = maxIncludes;
    if (appendTo(whole, includesLeft)) return whole;
    if (includesLeft < 0)
        Modules::log().write(LogMessage::Error, "Code resource '%s': Too many includes", getName().c_str());
    return {};
}

bool CodeResource::parse(std::string_view data)
{
    while (!data.empty()) {
        if (data.starts_with("//")) {
            _code.text += take(data, lengthOfLine(data));
        } else if (data.starts_with("/*")) {
            _code.text += take(data, lengthOfBlockComment(data));
        } else if (data.starts_with("#include")) {
            if (!readInclude(take(data, lengthOfLine(data)))) return raiseError("Invalid #include syntax");
        } else if (const std::uint32_t bit = flagBitOf(data)) {
            _code.flagMask |= bit;
            // The rest of the name is a description.
            _code.text += take(data, data.find_first_of(" \t\r\n)")).substr(0, flagLength);
        } else {
            _code.text += take(data, 1);
        }
    }
    if (getHandle()) updateShaders();   // without a handle, it is a section of a shader that is being read
    return true;
}

void CodeResource::initDefault()
{
    _code = {};
    _includes.clear();
}

bool CodeResource::readInclude(std::string_view line)
{
    const std::size_t first = line.find('"'), last = line.rfind('"');
    if (first == last) return false;
    const std::string name(line.substr(first + 1, last - first - 1));
    if (auto* code = Modules::resMan().add<CodeResource>(name)) _includes.push_back({code, _code.text.size()});
    return true;
}

/// Compiles the shaders that were waiting for this code.
void CodeResource::updateShaders() const
{
    for (Resource* resource : Modules::resMan().getResources())
        if (auto* shader = dynamic_cast<ShaderResource*>(resource)) shader->compileContexts();
}

bool CodeResource::appendTo(ShaderCode& whole, int& includesLeft) const
{
    if (!isLoaded()) return false;
    whole.flagMask |= _code.flagMask;
    std::size_t done = 0;
    for (const auto& [code, offset] : _includes) {
        whole.text.append(_code.text, done, offset - done);
        done = offset;
        if (--includesLeft < 0 || !code->appendTo(whole, includesLeft)) return false;
    }
    whole.text.append(_code.text, done);
    return true;
}

}
