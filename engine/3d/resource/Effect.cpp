#include "engine/3d/resource/Effect.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/device/RenderDevice.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/resource/Tokenizer.h"

#include <bitset>

namespace H3D {

namespace {

constexpr int textureUnits = RenderDevice::shadowMapUnit;
constexpr std::string_view identifierCharacters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_";

/// Thrown at any depth of the grammar to end reading. Effect::read catches it.
struct Mistake {
    std::string message;
};

struct Sections {
    std::optional<std::string_view> fx;
    std::map<std::string, RefPtr<CodeResource>> programs;
};

Sections readSections(std::string_view file)
{
    Sections sections;
    for (std::size_t start = file.find("[["); start != file.npos;) {
        const std::size_t nameEnd = file.find_first_of("]\r\n", start);
        if (nameEnd >= file.size() - 1 || file[nameEnd + 1] != ']') throw Mistake{"Error in section name"};
        const std::string name(file.substr(start + 2, nameEnd - start - 2));
        start = file.find("[[", nameEnd);
        const std::string_view body = file.substr(0, start).substr(nameEnd + 2);
        if (name == "FX") {
            if (sections.fx) throw Mistake{"More than one FX section"};
            sections.fx = body;
        } else {
            auto& program = sections.programs[name];
            program = cc::makeRef<CodeResource>(name, 0);
            program->load(body);
        }
    }
    if (!sections.fx) throw Mistake{"Missing FX section"};
    return sections;
}

/// Keeps the line breaks, so that error messages have the right line numbers.
std::string withoutComments(std::string text)
{
    for (std::size_t i = text.find('/'); i != text.npos; i = text.find('/', i + 1)) {
        std::size_t end = i;
        if (text[i + 1] == '/') end = std::min(text.find_first_of("\r\n", i), text.size());
        if (text[i + 1] == '*') {
            end = text.find("*/", i + 2);
            if (end == text.npos) throw Mistake{"FX: Expected */"};
            end += 2;
        }
        std::replace_if(
            &text[i], &text[end], [](char c) { return c != '\n' && c != '\r'; }, ' ');
    }
    return text;
}

void assignTextureUnits(std::vector<ShaderSampler>& samplers)
{
    std::bitset<textureUnits> taken;
    for (const ShaderSampler& sampler : samplers)
        if (sampler.textureUnit >= 0) taken.set(sampler.textureUnit);
    int unit = 0;
    for (ShaderSampler& sampler : samplers) {
        if (sampler.textureUnit >= 0) continue;
        while (unit < textureUnits && taken[unit]) ++unit;
        if (unit == textureUnits) throw Mistake{"FX: Too many samplers (not enough texture units available)"};
        sampler.textureUnit = unit++;
    }
}

class FXParser {
public:
    FXParser(const Sections& sections, Effect& effect)
        : _text(withoutComments(std::string(*sections.fx))), _tokens(_text), _sections(sections), _effect(effect)
    {}

    void parse()
    {
        while (_tokens.hasToken()) {
            if (accept("float")) parseUniform(1);
            else if (accept("float4")) parseUniform(4);
            else if (accept("sampler2D")) parseSampler(TextureType::Tex2D);
            else if (accept("samplerCube")) parseSampler(TextureType::TexCube);
            else if (accept("sampler3D")) parseSampler(TextureType::Tex3D);
            else if (accept("context")) parseContext();
            else fail("unexpected token");
        }
    }

private:
    void parseUniform(int size)
    {
        ShaderUniform uniform{parseName(), size};
        if (accept("=")) {
            if (size > 1) expect("{");
            uniform.defaultValue[0] = parseFloat();
            for (int i = 1; i < size && accept(","); ++i) uniform.defaultValue[i] = parseFloat();
            if (size > 1) expect("}");
        }
        expect(";");
        _effect.uniforms.push_back(uniform);
    }

    void parseSampler(TextureType type)
    {
        ShaderSampler sampler{parseName(), type, TextureResource::getPlain(type)};
        if (accept("=")) {
            expect("sampler_state");
            parseBlock([&] { parseSamplerItem(sampler); });
        }
        expect(";");
        _effect.samplers.push_back(sampler);
    }

    void parseSamplerItem(ShaderSampler& sampler)
    {
        SamplerState& state = sampler.state;
        if (assigns("Texture")) sampler.defaultTexture = Modules::resMan().add<TextureResource>(_tokens.getToken());
        else if (assigns("TexUnit")) sampler.textureUnit = parseInteger();
        else if (assigns("Address")) state.wraps = parseEnum<bool>({"Clamp", "Wrap"});
        else if (assigns("Filter")) state.filter = parseEnum<SamplerState::Filter>({"Bilinear", "Trilinear", "None"});
        else if (assigns("MaxAnisotropy"))
            state.anisotropy = SamplerState::anisotropyFor(std::min<unsigned>(parseInteger(), 16));
        else fail("unexpected token");
        if (sampler.textureUnit >= textureUnits) fail("texUnit exceeds limit");
    }

    void parseContext()
    {
        ShaderContext context{parseName()};
        std::string vertexName, fragmentName;
        parseBlock([&] {
            if (accept("VertexShader")) vertexName = parseProgramName();
            else if (accept("PixelShader")) fragmentName = parseProgramName();
            else parseStateItem(context.state);
        });
        context.vertexSection = findProgram(vertexName, "Vertex", context);
        context.fragmentSection = findProgram(fragmentName, "Pixel", context);
        _effect.contexts.push_back(std::move(context));
    }

    void parseStateItem(RenderState& state)
    {
        if (assigns("ZWriteEnable")) state.depthWrite = parseBool();
        else if (assigns("ZEnable")) state.depthTest = parseBool();
        else if (assigns("ZFunc"))
            state.depthFunc = parseEnum<DepthFunc>({"LessEqual", "Less", "Equal", "Greater", "GreaterEqual", "Always"});
        else if (assigns("BlendMode"))
            state.blendMode = parseEnum<BlendMode>({"Replace", "Blend", "Add", "AddBlended", "Mult"});
        else if (assigns("CullMode")) state.cullMode = parseEnum<CullMode>({"Back", "Front", "None"});
        else if (assigns("AlphaToCoverage")) state.alphaToCoverage = accept("1") || (!accept("0") && parseBool());
        else fail("unexpected token");
    }

    std::string parseProgramName()
    {
        if (!accept("=") || !accept("compile") || !accept("GLSL")) fail("expected '= compile GLSL'");
        const std::string name = _tokens.getToken(identifierCharacters);
        if (name.empty()) fail("Invalid name");
        return name;
    }

    CodeResource* findProgram(const std::string& name, const std::string& stage, const ShaderContext& context) const
    {
        const auto found = _sections.programs.find(name);
        if (found != _sections.programs.end()) return found->second;
        throw Mistake{"FX: " + stage + " shader referenced by context '" + context.name + "' not found"};
    }

    template<class ParseItem> void parseBlock(ParseItem parseItem)
    {
        expect("{");
        while (!accept("}")) {
            if (!_tokens.hasToken()) fail("expected '}'");
            parseItem();
            expect(";");
        }
    }

    /// Reads the name of a declaration, and skips the annotations for tools that may follow it in angle brackets.
    std::string parseName()
    {
        const std::string name = _tokens.getToken(identifierCharacters);
        if (name.empty()) fail("Invalid identifier");
        if (accept("<") && !_tokens.seekToken(">")) fail("expected '>'");
        return name;
    }

    float parseFloat() { return std::strtof(_tokens.getToken("+-0123456789.eE").c_str(), nullptr); }
    int parseInteger() { return toInteger(_tokens.getToken("+-0123456789").c_str()); }
    bool parseBool() { return parseEnum<bool>({"false", "true"}, "invalid bool value"); }

    /// `words` are in the order of the enumeration.
    template<class Enum>
    Enum parseEnum(std::initializer_list<const char*> words, const char* error = "invalid enum value")
    {
        const auto found = std::ranges::find_if(words, [&](const char* word) { return accept(word); });
        if (found == words.end()) fail(error);
        return Enum(found - words.begin());
    }

    bool accept(std::string_view word) { return _tokens.checkToken(word); }

    void expect(const std::string& word)
    {
        if (!accept(word)) fail("expected '" + word + "'");
    }

    bool assigns(std::string_view keyword)
    {
        if (!accept(keyword)) return false;
        expect("=");
        return true;
    }

    [[noreturn]] void fail(const std::string& message) const
    {
        throw Mistake{"FX: " + message + " (line " + std::to_string(_tokens.getLine()) + ")"};
    }

    std::string _text;
    Tokenizer _tokens;
    const Sections& _sections;
    Effect& _effect;
};

}

std::string Effect::read(std::string_view file)
{
    try {
        FXParser(readSections(file), *this).parse();
        assignTextureUnits(samplers);
        return {};
    } catch (const Mistake& mistake) {
        return mistake.message;
    }
}

}
