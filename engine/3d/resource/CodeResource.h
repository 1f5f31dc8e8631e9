#pragma once

#include "engine/3d/resource/Resource.h"

#include <cstdint>

namespace H3D {

/// The bit of a word such as "_F04_Skinning", which switches a part of a shader on. 0 for other words.
std::uint32_t flagBitOf(std::string_view word);

/// A text for the compiler, with the flags that it asks about.
struct ShaderCode {
    std::string text;
    std::uint32_t flagMask = 0;

    bool operator==(const ShaderCode&) const = default;
};

/// A piece of GLSL, which may include others.
class CodeResource : public Resource {
public:
    static constexpr auto type = ResourceType::Code;

    CodeResource(const std::string& name, int flags) : Resource(type, "Code", name, flags) {}
    RefPtr<Resource> clone() const override { return RefPtr<Resource>::adopt(new CodeResource(*this)); }

    /// With all that it includes. Nothing while any of that is not loaded, or if the includes have no end.
    std::optional<ShaderCode> assembleCode() const;

private:
    struct Include {
        RefPtr<CodeResource> code;
        std::size_t offset;   // of its place in the text
    };

    bool parse(std::string_view data) override;
    void initDefault() override;
    bool readInclude(std::string_view line);
    void updateShaders() const;
    bool appendTo(ShaderCode& whole, int& includesLeft) const;

    ShaderCode _code;
    std::vector<Include> _includes;
};

}
