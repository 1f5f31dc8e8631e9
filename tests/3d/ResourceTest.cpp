#include "engine/3d/H3DUtils.h"
#include "engine/3d/resource/MaterialResource.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/file/FileUtils.h"
#include "tests/3d/Workshop.h"
#include "tests/platform/TemporaryFolder.h"

#include <climits>
#include <filesystem>
#include <fstream>

namespace test3d {
namespace {

using Resources3D = Workshop;
using H3D::Modules;

std::string repeated(const std::string& text, int count)
{
    std::string all;
    while (count-- > 0) all += text;
    return all;
}

void write(const std::filesystem::path& path, const std::string& text)
{
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << text;
}

// Texture files with 4 x 4 pixels in DXT1.
const std::string dds = patched("DDS " + std::string(132, 0), {{4, 124}, {12, 4}, {16, 4}, {80, 4}, {84, 0x31545844}});
const std::string pvr = patched("PVR\3" + std::string(56, 0), {{8, 7}, {24, 4}, {28, 4}, {44, 1}});
const std::string ktx =
    patched("\xABKTX 11\xBB\r\n\x1A\n" + std::string(64, 0), {{28, 0x83F1}, {36, 4}, {40, 4}, {64, 8}});

TEST_F(Resources3D, AreSharedByNameAndReleasedWhenUnused)
{
    const int material = load(Material, "a", "<Material><Shader source='s'/></Material>");
    const int shader = h3dFindResource(Shader, "s");
    EXPECT_EQ(shader, h3dQueryUnloadedResource(0));
    loadInto(shader, "[[FX]] [[VS]]\n#include \"c\"\n");
    EXPECT_EQ(material, h3dAddResource(Material, "a", 0));
    EXPECT_NE(material, h3dAddResource(Texture, "a", 1));
    EXPECT_EQ(0, h3dAddResource(10, "a", 0));

    const int copy = h3dCloneResource(material, "");
    EXPECT_EQ("a|" + std::to_string(copy), h3dGetResName(copy));
    EXPECT_EQ(0, h3dCloneResource(material, "s"));
    EXPECT_EQ(0, h3dCloneResource(shader, "t"));
    EXPECT_EQ("Name 's' used for h3dCloneResource already exists\nResource cloning not implemented for type 6\n",
        takeMessages());

    EXPECT_EQ(1, h3dRemoveResource(material));
    EXPECT_EQ(0, h3dRemoveResource(material));
    h3dReleaseUnusedResources();
    EXPECT_EQ(0, h3dFindResource(Material, "a"));
    EXPECT_EQ(Shader, h3dGetResType(shader)) << "the copy holds it";
    h3dRemoveResource(copy);
    h3dReleaseUnusedResources();
    EXPECT_EQ(0, h3dFindResource(Shader, "s"));
    EXPECT_EQ(material, h3dAddResource(Code, "next", 0));
}

TEST_F(Resources3D, LogInvalidHandlesAndParameters)
{
    const int texture = h3dFindResource(Texture, "$Tex2D");
    for (const int handle : {0, -5, INT_MIN, 999}) EXPECT_EQ(0, h3dGetResType(handle));
    EXPECT_EQ(repeated("Invalid resource handle in h3dGetResType\n", 4), takeMessages());
    EXPECT_FALSE(h3dSetMaterialUniform(texture, nullptr, 0, 0, 0, 0));
    EXPECT_EQ(INT_MIN, h3dGetResParamI(texture, 701, 1, 704));
    EXPECT_TRUE(std::isnan(h3dGetResParamF(texture, 700, 0, 702, 0)));
    EXPECT_EQ(-1, h3dFindResElem(texture, 1, 1, "x"));
    EXPECT_EQ("Invalid resource handle in h3dSetMaterialUniform\nInvalid elem or param in h3dGetResParamI\n"
              "Invalid elem, param or component in h3dGetResParamF\nInvalid elem in h3dGetResElemCount\n",
        takeMessages());
}

TEST_F(Resources3D, LimitTheMessageQueueAndTheOptions)
{
    h3dSetOption(2, 3);
    for (int i = 0; i < 9; ++i) h3dGetOption(14);
    EXPECT_EQ(repeated("Invalid param for h3dGetOption\n", 2) + "Message queue is full\n", takeMessages());

    h3dGetOption(0);
    int level = 0;
    float seconds = 0;
    EXPECT_STREQ("Invalid param for h3dGetOption", h3dGetMessage(&level, &seconds));
    EXPECT_EQ(H3D::LogMessage::DebugInfo, level);
    EXPECT_TRUE(seconds > 0 && seconds < 60) << seconds;

    const struct {
        int option;
        float value;
        bool isTaken;
        float stored;
    } cases[] = {{4, 2.5f, true, 2}, {4, 3.5f, true, 4}, {4, NAN, true, 0}, {3, 0.1f, true, 1}, {8, 1024, true, 1024},
        {8, 300, false, 1024}, {8, 512, false, 512}, {1, 0, true, 0}};
    for (const auto& [option, value, isTaken, stored] : cases) {
        EXPECT_EQ(isTaken, h3dSetOption(option, value)) << option << ' ' << value;
        EXPECT_EQ(stored, h3dGetOption(option)) << option << ' ' << value;
    }
    h3dGetResType(0);
    EXPECT_EQ("Failed to create shadow map: depth textures not supported\n", takeMessages());
}

TEST_F(Resources3D, RejectDamagedFilesWithAReason)
{
    const auto fx = [](const std::string& text) { return "[[FX]]" + text + "[[VS]] x [[FS]] x"; };
    const auto stage = [](const std::string& xml) {
        return "<Pipeline><CommandQueue><Stage id='s'>" + xml + "</Stage></CommandQueue></Pipeline>";
    };
    const auto target = [](const std::string& xml) {
        return "<Pipeline><Setup><RenderTarget " + xml + "/></Setup></Pipeline>";
    };
    const struct {
        int type;
        std::string file;
        const char* message;
    } cases[] = {
        {Geometry, "", "Resource 'f' of type 2: No data loaded (file not found?)"},
        {Geometry, "H3DG123", "Geometry resource 'f': Invalid geometry resource"},
        {Geometry, "H3DG" + words({4}), "Unsupported version of geometry file"},
        {Geometry, patched(square(), {{8, ~0u}}), "Invalid geometry resource"},
        {Geometry, patched(square(), {{16, ~0u}}), "Invalid geometry resource"},
        {Geometry, patched(square(), {{24, 8}}), "Invalid position base stream"},
        {Geometry, patched(square(), {{120, 4}}), "Invalid geometry resource"},       // an index
        {Geometry, patched(square(true), {{408, 4}}), "Invalid geometry resource"},   // a morphed vertex
        {Geometry, patched(square(true), {{424, 8}}), "Invalid position morph stream"},
        {Animation, "H3DA" + words({4}), "Animation resource 'f': Unsupported version of animation resource"},
        {Animation, patched(walk({"a"}, {1}), {{8, ~0u}}), "Invalid animation resource"},
        {Animation, patched(walk({"a"}, {1}), {{12, ~0u}}), "Invalid animation resource"},
        {Material, "<Material><a></Material>", "Material resource 'f': XML parsing error"},
        {Material, "<Other/>", "Not a material resource file"},
        {Material, "<Material link='f'/>", "Illegal self link in material, causing infinite link loop"},
        {Material, repeated("<a>", 1000000), "XML parsing error"},
        {SceneGraph, "<Group", "SceneGraph resource 'f': XML parsing error"},
        {ParticleEffect, "<Other/>", "ParticleEffect resource 'f': Not a particle effect resource file"},
        {Pipeline, "<Other/>", "Pipeline resource 'f': Not a pipeline resource file"},
        {Pipeline, target(""), "Unknown RenderTarget format"},
        {Pipeline, target("format='rgba16f' numColBufs='1'"), "Failed to create render target"},
        {Pipeline, target("format='RGBA8' numColBufs='2'"), "Failed to create render target"},
        {Pipeline, target("format='RGBA8' numColBufs='1' scale='1e30'"), "Failed to create render target"},
        {Pipeline, stage("<SwitchTarget target='t'/>"),
            "Error in stage 's': Reference to undefined render target in SwitchTarget"},
        {Pipeline, stage("<BindBuffer/>"), "Reference to undefined render target in BindBuffer"},
        {Code, "#include \"a", "Code resource 'f': Invalid #include syntax"},
        {Shader, "[[VS]] x", "Shader resource 'f': Missing FX section"},
        {Shader, "[[FX]][[FX]]", "More than one FX section"},
        {Shader, "[[FX]", "Error in section name"},
        {Shader, fx("/* x"), "FX: Expected */"},
        {Shader, fx("/*\n*/\r\nfloat a-b;"), "FX: Invalid identifier (line 3)"},
        {Shader, fx("float a < b"), "FX: expected '>'"},
        {Shader, fx("float4 a = {1, 2, 3, 4, 5};"), "FX: expected '}'"},
        {Shader, fx("sampler2D a = {};"), "FX: expected 'sampler_state'"},
        {Shader, fx("sampler2D a = sampler_state { TexUnit = 12; };"), "FX: texUnit exceeds limit"},
        {Shader, fx("sampler2D a = sampler_state { Texture = \"open"), "FX: expected ';'"},
        {Shader, fx(repeated("sampler2D a;", 13)), "FX: Too many samplers (not enough texture units available)\n"},
        {Shader, fx("context C { ZFunc = Never; }"), "FX: invalid enum value"},
        {Shader, fx("context C { ZEnable = 1; }"), "FX: invalid bool value"},
        {Shader, fx("context C { VertexShader = VS; }"), "FX: expected '= compile GLSL'"},
        {Shader, fx("context C { VertexShader = compile GLSL VS; }"),
            "FX: Pixel shader referenced by context 'C' not found\n"},
        {Shader, fx("int a;"), "FX: unexpected token"},
        {Texture, dds.substr(0, 100), "Texture resource 'f': Invalid image format ("},
        {Texture, patched(dds, {{4, 1}}), "Invalid DDS header\nTexture resource 'f': DDS/PVR/KTX file"},
        {Texture, patched(dds, {{84, 1}}), "Unsupported DDS pixel format"},
        {Texture, patched(dds, {{112, 1}}), "Unsupported DDS texture type"},
        {Texture, patched(dds, {{12, ~0u}, {16, ~0u}}), "Corrupt DDS"},
        {Texture, patched(dds, {{8, 0x20000}, {28, ~0u}}), "Corrupt DDS"},
        {Texture, patched(dds, {{112, 0x200000}}),
            "3D textures are not supported on the GPU\nTexture resource 'f': Unsupported pixel format"},
        {Texture, patched(pvr, {{12, 1}}), "Unsupported PVR pixel format"},
        {Texture, patched(pvr, {{48, ~0u}}), "Corrupt PVR"},
        {Texture, patched(pvr, {{8, 2}, {24, 3}}) + std::string(64, 0), "Unsupported pixel format"},
        {Texture, patched(ktx, {{52, 4}}), "Wrong number of cube texture faces (should be 6)"},
        {Texture, patched(ktx, {{64, 9}}), "Corrupt KTX"},
        {Texture, patched(ktx, {{48, ~0u}}), "Corrupt KTX"},
        {Texture, "P6 16000 16000 255 ", "Unsupported pixel format"},
    };
    for (const auto& [type, file, message] : cases) {
        SCOPED_TRACE(message);
        const int res = h3dAddResource(type, "f", 0);
        EXPECT_FALSE(loadInto(res, file));
        const std::string logged = takeMessages();
        EXPECT_TRUE(logged.find(message) != logged.npos) << logged;
        EXPECT_NE(res, h3dQueryUnloadedResource(0)) << "a loader would try it for ever";
        h3dClear();
    }
}

TEST_F(Resources3D, RejectTruncatedBinaryFiles)
{
    h3dSetOption(H3D::EngineConfig::MaxLogLevel, 0);
    const std::pair<int, std::string> files[] = {
        {Geometry, square(true)}, {Animation, walk({"a"}, {1, 2})}, {Texture, dds}, {Texture, pvr}, {Texture, ktx}};
    for (const auto& [type, file] : files) {
        for (std::size_t size = 1; size <= file.size(); ++size) {
            EXPECT_EQ(size == file.size(), loadInto(h3dAddResource(type, "f", 0), file.substr(0, size)))
                << type << ' ' << size;
            h3dClear();
        }
    }
}

TEST_F(Resources3D, HaveParametersThatCanBeReadAndChanged)
{
    const int geometry = load(Geometry, "g", patched(square(), {{76, 9}}));
    EXPECT_EQ("Geometry resource 'g': Ignoring unsupported vertex base stream\n", takeMessages());
    const int animation =
        load(Animation, "a", "H3DA" + words({3, 1, 50}) + nameField("still") + '\1' + std::string(40, 0));
    const int texture = load(Texture, "t", "P5 16 8 255 " + std::string(128, 0));
    const int shader =
        load(Shader, "s", "[[FX]] FLOAT one <note> = 2; float4 four = {3, 4}; // a comment\n samplerCube sky;");
    const int material =
        load(Material, "m", "<Material><Uniform name='u' b='0.5'/><Sampler name='x' map='t'/></Material>");
    const int effect = load(ParticleEffect, "e",
        "<ParticleEffect lifeMax='7'><ChannelOverLife channel='COLR' checked='1' "
        "AnchorCount='2000000000' AnchorPoint2_value='0.25'/></ParticleEffect>");

    const struct {
        int res, elem, index, param, value;
    } integers[] = {{geometry, 200, 0, 201, 6}, {geometry, 200, 0, 202, 4}, {geometry, 200, 0, 203, 1},
        {animation, 300, 0, 301, 50}, {texture, 700, 0, 702, 1}, {texture, 701, 1, 704, 8}, {texture, 701, 4, 705, 1},
        {texture, 701, 5, 705, INT_MIN}, {shader, 602, 0, 607, 1},
        {shader, 601, 0, 605, h3dFindResource(Texture, "$TexCube")}, {material, 401, 0, 407, texture}};
    for (const auto& [res, elem, index, param, value] : integers)
        EXPECT_EQ(value, h3dGetResParamI(res, elem, index, param)) << param;
    const int bare = load(Geometry, "bare", "H3DG" + words({5, 0, 0, 0, 3, 0, 1, 2, 0}));
    EXPECT_EQ(1, h3dGetResParamI(bare, 200, 0, 203)) << "indices of 16 bits, also without vertices";

    const struct {
        int res, elem, index, param, component;
        float value;
    } numbers[] = {{shader, 602, 0, 608, 0, 2}, {shader, 602, 1, 608, 1, 4}, {shader, 602, 1, 608, 2, 0},
        {material, 402, 0, 409, 1, 0.5f}, {effect, 800, 0, 811, 0, 7}, {effect, 804, 0, 814, 0, 1},
        {effect, 804, 1, 809, 2, 0.25f}};
    for (const auto& [res, elem, index, param, component, value] : numbers) {
        EXPECT_EQ(value, h3dGetResParamF(res, elem, index, param, component)) << param;
        h3dSetResParamF(res, elem, index, param, component, 9);
        EXPECT_EQ(9, h3dGetResParamF(res, elem, index, param, component)) << param;
    }
    EXPECT_EQ(1, h3dFindResElem(shader, 602, 606, "four"));
}

TEST_F(Resources3D, MaterialClassesAreHierarchical)
{
    const int handle = load(Material, "m", "<Material class='Glass.Red'/>");
    const auto* material = Modules::resMan().resolve<H3D::MaterialResource>(handle);
    for (const char* name : {"", "Glass", "Glass.Red", "~Gla"}) EXPECT_TRUE(material->isOfClass(name)) << name;
    for (const char* name : {"Gla", "Red", "Glass.Red.X", "~Glass"}) EXPECT_FALSE(material->isOfClass(name)) << name;
    h3dSetResParamStr(handle, 400, 0, 403, "_DEBUG_");
    EXPECT_FALSE(material->isOfClass(""));
}

TEST_F(Resources3D, ShaderCodeIsAssembledWhenItsIncludesAreLoaded)
{
    const auto assemble = [](int code) { return Modules::resMan().resolve<H3D::CodeResource>(code)->assembleCode(); };
    const int outer =
        load(Code, "outer", "#if defined(_F03_Foo)\n#include \"inner\"\n#include \"\"\nb /* _F05_ */ // #include");
    EXPECT_FALSE(assemble(outer));
    const int inner = load(Code, "inner", "_F32_");
    EXPECT_EQ((H3D::ShaderCode{"#if defined(_F03_)\n_F32_\n\nb /* _F05_ */ // #include", 0x80000004}), assemble(outer));

    h3dUnloadResource(inner);
    loadInto(inner, "#include \"outer\"");
    takeMessages();
    EXPECT_FALSE(assemble(outer));
    EXPECT_EQ("Code resource 'outer': Too many includes\n", takeMessages());
}

TEST_F(Resources3D, FilesOfTheGameReplaceSystemFiles)
{
    const TemporaryFolder folder;
    const std::filesystem::path game = folder.path();
    write(game / "res/content/a", "<Material class='own' link='b'/>");
    write(game / "system/content/a", "<Material class='system'/>");
    write(game / "system/content/b", "<Material class='system' link='missing'/>");
    auto* files = cc::FileUtils::getInstance();
    const auto outerPaths = files->getSearchPaths();
    files->setSearchPaths({game});
    const int own = h3dAddResource(Material, "a", 0), named = h3dAddResource(Material, "system/content/a", 0);
    cc::H3DEngine::getInstance()->loadResourcesFromDisk();
    files->setSearchPaths(outerPaths);

    EXPECT_STREQ("own", h3dGetResParamStr(own, 400, 0, 403));
    EXPECT_STREQ("system", h3dGetResParamStr(named, 400, 0, 403));
    EXPECT_STREQ("system", h3dGetResParamStr(h3dFindResource(Material, "b"), 400, 0, 403));
    EXPECT_EQ("Resource 'missing' of type 4: No data loaded (file not found?)\n", takeMessages());
}

TEST_F(Resources3D, UtilitiesLoadFromFoldersAndWriteTheLog)
{
    const TemporaryFolder folder;
    const auto outer = std::filesystem::current_path();
    std::filesystem::current_path(folder.path());
    write("second/materials/a", "<Material class='found'/>");
    write("second/materials/<empty>", "");
    h3dutSetResourcePath(Material, "  materials// ");
    const int material = h3dAddResource(Material, "a", 0);
    EXPECT_TRUE(h3dutLoadResourcesFromDisk("first| second/"));
    EXPECT_STREQ("found", h3dGetResParamStr(material, 400, 0, 403));
    h3dAddResource(Material, "<empty>", 0);
    EXPECT_FALSE(h3dutLoadResourcesFromDisk("second"));

    EXPECT_TRUE(h3dutDumpMessages());
    std::string html;
    std::getline(std::ifstream("H3D_Log.html"), html, '\0');
    EXPECT_NE(html.npos, html.find("<td class=\"warn\"><pre>\nResource '&lt;empty>' of type 4")) << html;
    std::filesystem::current_path(outer);
}

}
}
