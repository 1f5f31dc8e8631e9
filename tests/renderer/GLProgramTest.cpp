#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "engine/renderer/shader/Shaders.h"
#include "tests/renderer/Drawing.h"

using namespace cc;

namespace {

class GLProgramTest : public test::Drawing {
protected:
    /// The colour of a white quad with this texture, drawn with the program of this state.
    Color4B drawWith(GLProgramState* state, Texture2D* texture)
    {
        const V3F_C4B_T2F_Quad quads[]{quad(0, 0, 64)};
        draw([&](Renderer& renderer) {
            renderer.addCommand(QuadCommand{0, texture, state, {}, quads, Mat4::IDENTITY});
        });
        return pixel(32, 32);
    }

    GLProgram* program(const char* fragmentSource)
    {
        return GLProgram::createWithByteArrays(ccPositionTextureColor_noMVP_vert, fragmentSource);
    }
};

constexpr const char* tint = "uniform vec4 u_tint; void main() { gl_FragColor = u_tint; }";

TEST_F(GLProgramTest, HasAllBuiltinPrograms)
{
    using P = GLProgram;
    auto& cache = *GLProgramCache::getInstance();
    for (const char* key : {P::SHADER_NAME_POSITION_TEXTURE_COLOR,
             P::SHADER_NAME_POSITION_TEXTURE_COLOR_ETC1_ATLAS_ALPHA, P::SHADER_NAME_POSITION_TEXTURE_COLOR_KTXA,
             P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP, P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_KTXA,
             P::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_ETC1_ATLAS_ALPHA, P::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST,
             P::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV, P::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV_KTXA,
             P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE, P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_KTXA,
             P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP,
             P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP_KTXA,
             P::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP_ETC1_ATLAS_ALPHA, P::SHADER_NAME_POSITION_COLOR,
             P::SHADER_NAME_POSITION_COLOR_NO_MVP, P::SHADER_NAME_POSITION_TEXTURE,
             P::SHADER_NAME_POSITION_TEXTURE_U_COLOR, P::SHADER_NAME_POSITION_TEXTURE_A8_COLOR,
             P::SHADER_NAME_POSITION_U_COLOR, P::SHADER_NAME_POSITION_LENGTH_TEXTURE_COLOR,
             P::SHADER_NAME_LABEL_DISTANCEFIELD_NORMAL, P::SHADER_NAME_LABEL_DISTANCEFIELD_GLOW,
             P::SHADER_NAME_LABEL_NORMAL, P::SHADER_NAME_LABEL_OUTLINE, P::SHADER_3D_POSITION,
             P::SHADER_3D_POSITION_TEXTURE})
        EXPECT_TRUE(cache.getGLProgram(key)) << key;
    EXPECT_FALSE(cache.getGLProgram("no such program"));
    EXPECT_FALSE(GLProgramState::create("no such program"));
    EXPECT_FALSE(GLProgramState::getOrCreateWithGLProgramName("no such program"));
}

TEST_F(GLProgramTest, ReadsAlphaFromASecondTextureOrTheLowerHalf)
{
    const std::uint8_t halves[]{200, 100, 50, 255, 51, 0, 0, 255};   // the lower one is the alpha
    auto colors = texture(Color4B(200, 100, 50, 255)), alpha = texture(Color4B(51, 0, 0, 255)), atlas = texture();
    ASSERT_TRUE(atlas->initWithData(halves, PixelFormat::RGBA8888, 1, 2));
    atlas->setAliasTexParameters();
    const Color4B faint(40, 20, 10, 51);

    auto upperHalf = quad(0, 0, 32);
    upperHalf.bl.texCoords.v = upperHalf.br.texCoords.v = 0.5f;
    const V3F_C4B_T2F_Quad whole[]{quad(32, 32, 32)};
    draw([&](Renderer& renderer) {
        renderer.addCommand(CustomCommand{0, nullptr, [&] { GL::bindTexture2DN(1, alpha->getName()); }});
        renderer.addCommand(QuadCommand{
            0, colors, state(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_KTXA), {}, whole, Mat4::IDENTITY});
        renderer.addCommand(
            QuadCommand{0, atlas, state(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP_ETC1_ATLAS_ALPHA), {},
                {&upperHalf, 1}, Mat4::IDENTITY});
    });
    EXPECT_EQ(faint, pixel(40, 40));
    EXPECT_EQ(faint, pixel(8, 8));
}

TEST_F(GLProgramTest, ColoursLabels)
{
    struct {
        const char* program;
        Color4B glyph, result;
    } const cases[]{
        {GLProgram::SHADER_NAME_POSITION_TEXTURE_A8_COLOR, {0, 0, 0, 102}, {255, 255, 255, 102}},
        {GLProgram::SHADER_NAME_LABEL_NORMAL, {0, 0, 0, 102}, {255, 0, 0, 102}},
        {GLProgram::SHADER_NAME_LABEL_OUTLINE, {153, 0, 0, 102}, {102, 153, 0, 153}},   // red outlined in green
        {GLProgram::SHADER_NAME_LABEL_DISTANCEFIELD_NORMAL, {0, 0, 0, 140}, {255, 0, 0, 255}},
        {GLProgram::SHADER_NAME_LABEL_DISTANCEFIELD_NORMAL, {0, 0, 0, 110}, {255, 0, 0, 0}},
        {GLProgram::SHADER_NAME_LABEL_DISTANCEFIELD_GLOW, {0, 0, 0, 92}, {0, 255, 0, 27}},
    };
    for (auto& row : cases) {
        auto* colored = state(row.program);
        colored->setUniformVec4("u_textColor", {1, 0, 0, 1});
        colored->setUniformVec4("u_effectColor", {0, 1, 0, 1});
        EXPECT_EQ(row.result, drawWith(colored, texture(row.glyph))) << row.program;
    }
}

TEST_F(GLProgramTest, RecoloursWithAPalette)
{
    // A palette of 256 x 16: x is blue * 16 + red, y is green. This one swaps red and blue.
    std::vector<std::uint8_t> colors;
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 256; ++x)
            for (int level : {x / 16, y, x % 16, 15}) colors.push_back(level * 17);
    auto palette = texture(), orange = texture(Color4B(255, 136, 0, 255));
    ASSERT_TRUE(palette->initWithData(colors, PixelFormat::RGBA8888, 256, 16));
    palette->setAliasTexParameters();
    RefPtr recoloured = GLProgramState::create(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_PALETTE_NO_MVP);
    recoloured->setUniformTexture("USER_Texture_Palette", palette);
    recoloured->setUniformVec4("USER_Palette_Coords", {0.001f, 0.001f, 1.001f, 1.001f});
    EXPECT_EQ(Color4B(0, 136, 255, 255), drawWith(recoloured, orange));
}

TEST_F(GLProgramTest, RejectsSourcesThatDoNotCompileOrLink)
{
    EXPECT_FALSE(program("void main() { gl_FragColor = nothing; }"));
    EXPECT_FALSE(program("varying vec4 v_missing; void main() { gl_FragColor = v_missing; }"));
    EXPECT_FALSE(GLProgram::createWithByteArrays(nullptr, tint));
    EXPECT_FALSE(GLProgram::createWithFilenames("missing.vsh", "missing.fsh"));
}

TEST_F(GLProgramTest, LinksIfBothShadersUseTheSameUniform)
{
    EXPECT_TRUE(GLProgram::createWithByteArrays(
        "attribute vec4 a_position; uniform float u_size; void main() { gl_Position = a_position * u_size + CC_Time; }",
        "uniform lowp float u_size; void main() { gl_FragColor = CC_Time * u_size; }"));
}

TEST_F(GLProgramTest, ProvidesTheTimeToShaders)
{
    const RefPtr clock = GLProgramState::create(program("void main() { gl_FragColor = fract(CC_Time / 4.0); }"));
    for (const float seconds : {0, 1, 3}) {
        View::time = seconds;
        EXPECT_NEAR(64 * seconds, drawWith(clock, texture()).g, 1);
    }
}

TEST_F(GLProgramTest, ListsItsUserUniforms)
{
    auto* found =
        program("uniform float u_list[4]; void main() { gl_FragColor = CC_Random01 * u_list[3] * u_list[0]; }");
    ASSERT_TRUE(found);
    EXPECT_EQ(1u, found->getUserUniforms().size());
    auto* list = found->getUniform("u_list");
    ASSERT_TRUE(list);
    EXPECT_EQ(4, list->size);
    EXPECT_FALSE(found->getUniform("CC_Random01"));
    auto* discs = GLProgramCache::getInstance()->getGLProgram(GLProgram::SHADER_NAME_POSITION_LENGTH_TEXTURE_COLOR);
    EXPECT_EQ(GLProgram::VERTEX_ATTRIB_TEX_COORD, discs->getAttribLocation("a_texcoord"));
}

TEST_F(GLProgramTest, SetsUniformArraysWhileAnotherProgramIsActive)
{
    RefPtr list = program("uniform vec2 u_list[3]; void main() { gl_FragColor = vec4(u_list[0] + u_list[2], 0, 0); }");
    const GLint location = list->getUniformLocation("u_list");
    const GLfloat one[]{1, 2}, three[]{1, 2, 3, 4, 5, 6};
    const auto last = [&] {
        GLfloat value[2];
        glGetUniformfv(list->getProgram(), list->getUniformLocation("u_list[2]"), value);
        return value[1];
    };
    state()->getGLProgram()->use();
    list->setUniformLocationWith2fv(location, one, 1);
    state()->getGLProgram()->use();
    list->setUniformLocationWith2fv(location, three, 3);   // the first two numbers are the same as before
    EXPECT_EQ(6, last());
    list->link();   // resets all values
    EXPECT_EQ(0, last());
    list->setUniformLocationWith2fv(list->getUniformLocation("u_list"), three, 3);
    EXPECT_EQ(6, last());
}

TEST_F(GLProgramTest, StatesDoNotOverwriteUniformArrays)
{
    auto white = texture();
    // Drivers report the size of an array only up to the last element that is read.
    for (const std::string last : {"0", "1"}) {
        auto* colors =
            program(("uniform vec4 u_colors[2]; void main() { gl_FragColor = u_colors[" + last + "]; }").c_str());
        const GLfloat red[]{1, 0, 0, 1, 1, 0, 0, 1};
        colors->setUniformLocationWith4fv(colors->getUniformLocation("u_colors"), red, 2);
        EXPECT_EQ(Color4B::RED, drawWith(GLProgramState::create(colors), white)) << last;
    }
}

TEST_F(GLProgramTest, ReloadsInPlace)
{
    auto* before = state()->getGLProgram();
    auto white = texture();
    EXPECT_EQ(Color4B::WHITE, drawWith(state(), white));
    GLProgramCache::getInstance()->reloadDefaultGLPrograms();
    EXPECT_EQ(
        before, GLProgramCache::getInstance()->getGLProgram(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP));
    EXPECT_EQ(Color4B::WHITE, drawWith(state(), white));
}

TEST_F(GLProgramTest, CacheKeepsTheFirstProgramWithAName)
{
    auto& cache = *GLProgramCache::getInstance();
    auto *mine = program(tint), *other = program(tint);
    cache.addGLProgram(mine, "mine");
    cache.addGLProgram(other, "mine");
    cache.addGLProgram(other, GLProgram::SHADER_NAME_POSITION_COLOR);
    EXPECT_EQ(mine, cache.getGLProgram("mine"));
    EXPECT_NE(other, cache.getGLProgram(GLProgram::SHADER_NAME_POSITION_COLOR));
}

TEST_F(GLProgramTest, StatesOfOneProgramHaveSeparateUniforms)
{
    auto* shared = program(tint);
    RefPtr red = GLProgramState::create(shared), green = GLProgramState::create(shared);
    RefPtr unset = GLProgramState::create(shared);
    red->setUniformVec4("u_tint", {1, 0, 0, 1});
    green->setUniformVec4("u_tint", {0, 1, 0, 1});
    red->setUniformVec4("u_other", {0, 0, 0, 0});   // no such name
    auto white = texture();
    EXPECT_EQ(Color4B::RED, drawWith(red, white));
    EXPECT_EQ(Color4B::GREEN, drawWith(green, white));
    EXPECT_EQ(Color4B(0, 0, 0, 0), drawWith(unset, white));

    shared->link();
    shared->updateUniforms();
    EXPECT_EQ(Color4B::RED, drawWith(red, white));
    EXPECT_EQ(1, red->getUniformCount());
    red->setGLProgram(state()->getGLProgram());
    EXPECT_EQ(0, red->getUniformCount());
}

TEST_F(GLProgramTest, TextureUniformsHaveTheirOwnTextureUnits)
{
    RefPtr mixed = GLProgramState::create(program(R"(
        uniform sampler2D u_mask, u_unset;
        varying vec2 v_texCoord;
        void main()
        {
            gl_FragColor = texture2D(CC_Texture0, v_texCoord) * texture2D(u_mask, v_texCoord) * texture2D(u_unset, v_texCoord);
        })"));
    for (int i = 0; i < 40; ++i) mixed->setUniformTexture("u_mask", texture(Color4B(255, 255, 0, 255)));
    EXPECT_EQ(Color4B(0, 255, 0, 255), drawWith(mixed, texture(Color4B(0, 255, 255, 255))));
}

TEST_F(GLProgramTest, StateCacheCanBeRestoredAfterOtherOpenGLCalls)
{
    const auto boundTo = [](GLenum unit) {
        GLint name;
        glActiveTexture(unit);
        glGetIntegerv(GL_TEXTURE_BINDING_2D, &name);
        return GLuint(name);
    };
    GLuint name;
    glGenTextures(1, &name);
    GL::bindTexture2DN(1, name);
    GL::deleteTexture(name);
    GL::bindTexture2DN(1, name);   // OpenGL may give the same name to a new texture
    EXPECT_EQ(name, boundTo(GL_TEXTURE1));

    GL::blendFunc(GL_ONE, GL_ONE);
    GL::enableVertexAttribs(5);
    GL::useProgram(state()->getGLProgram()->getProgram());
    glDisable(GL_BLEND);   // like code that doesn't use the cache
    glUseProgram(0);
    glActiveTexture(GL_TEXTURE3);
    glEnableVertexAttribArray(1);
    glDisableVertexAttribArray(2);
    GL::allResetToCache();
    GLint enabled, program;
    for (GLuint i = 0; i < 3; ++i) {
        glGetVertexAttribiv(i, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled);
        EXPECT_EQ(i != 1, enabled) << i;
    }
    glGetIntegerv(GL_CURRENT_PROGRAM, &program);
    EXPECT_EQ(state()->getGLProgram()->getProgram(), GLuint(program));
    EXPECT_TRUE(glIsEnabled(GL_BLEND));
    GL::bindTexture2DN(1, 0);
    GL::bindTexture2DN(0, name);
    EXPECT_EQ(0u, boundTo(GL_TEXTURE1));
    EXPECT_EQ(name, boundTo(GL_TEXTURE0));
    GL::allResetToCache();
    GL::deleteTexture(name);
}

}
