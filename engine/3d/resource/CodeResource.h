#pragma once

#include "engine/3d/resource/Resource.h"

#include <cstdint>

namespace H3D {

/// The bit of a shader flag such as "_F04_Skinning", which enables a part of a shader. 0 if the word is no flag.
std::uint32_t flagBitOf(std::string_view word);

/// GLSL code, and a mask of the flags that it tests.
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

    /// The code with everything that it includes. Empty if an include isn't loaded yet, or if the includes form a
    /// cycle.
    std::optional<ShaderCode> assembleCode() const;

private:
    struct Include {
        RefPtr<CodeResource> code;
        std::size_t offset;   // where it is inserted into the text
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
