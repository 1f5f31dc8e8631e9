#include "engine/2d/drawing/ClippingNode.h"
#include "engine/2d/drawing/RenderTexture.h"
#include "engine/2d/transition/TransitionMoves.h"
#include "engine/3d/Layer3D.h"
#include "engine/3d/core/StatManager.h"
#include "engine/3d/device/RenderDevice.h"
#include "engine/3d/resource/GeometryResource.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/resource/TextureResource.h"
#include "engine/3d/scene/CameraNode.h"
#include "engine/3d/sprite/Sprite3D.h"
#include "engine/renderer/BoxClip.h"
#include "engine/renderer/Renderer.h"
#include "engine/scene/node/LayerColor.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/3d/Workshop.h"
#include "tests/platform/TemporaryFolder.h"

#include <GLES2/gl2ext.h>

#include <bitset>
#include <fstream>

namespace test3d {
namespace {

using cc::Color4B;
using H3D::StatManager;

constexpr Color4B black = Color4B::BLACK, red = Color4B::RED, green = Color4B::GREEN, blue = Color4B::BLUE;

constexpr const char* shaderFile = R"([[FX]]
float4 color = {1, 1, 1, 1};
sampler2D map = sampler_state { Filter = None; };
context PLAIN { VertexShader = compile GLSL VS; PixelShader = compile GLSL FS; }
context LIT { VertexShader = compile GLSL VS; PixelShader = compile GLSL LIT; BlendMode = Add; ZWriteEnable = false; }
context VOLUME { VertexShader = compile GLSL BARE; PixelShader = compile GLSL LIT; BlendMode = Add; }
context QUAD { VertexShader = compile GLSL QUAD; PixelShader = compile GLSL FS; ZEnable = false; }
context DUST { VertexShader = compile GLSL DUST; PixelShader = compile GLSL FS; }
[[VS]]
uniform mat4 viewProjMat, worldMat;
uniform vec4 skinMatRows[3], color;
attribute vec3 vertPos;
attribute vec2 texCoords0;
varying vec2 place;
void main() {
    vec4 position = vec4(vertPos, color.a);
#ifdef _F01_Skinning
    position.x = dot(skinMatRows[0], position);
#endif
    place = texCoords0;
    gl_Position = viewProjMat * worldMat * position;
}
[[BARE]]
uniform mat4 viewProjMat, worldMat;
attribute vec3 vertPos;
void main() { gl_Position = viewProjMat * worldMat * vec4(vertPos, 1); }
[[QUAD]]
uniform mat4 projMat;
attribute vec3 vertPos;
varying vec2 place;
void main() { place = vertPos.xy; gl_Position = projMat * vec4(vertPos, 1); }
[[DUST]]
uniform mat4 viewProjMat;
uniform vec3 parPosArray[64];
uniform vec2 parSizeAndRotArray[64];
attribute vec2 texCoords0;
attribute float parIdx;
varying vec2 place;
void main() {
    place = texCoords0;
    gl_Position = viewProjMat * vec4(parPosArray[int(parIdx)].xy + (place - 0.5) * parSizeAndRotArray[int(parIdx)].x, 0, 1);
}
[[FS]]
precision mediump float;
uniform vec4 color;
uniform sampler2D map;
varying vec2 place;
void main() { gl_FragColor = color * texture2D(map, place); }
[[LIT]]
precision mediump float;
uniform vec3 lightColor;
void main() { gl_FragColor = vec4(lightColor, 0); }
)";

const std::string plainDrawing = "<ClearTarget depthBuf='true'/><DrawGeometry context='PLAIN'/>";

/// Clips its children at x = 55.
class LeftPart : public cc::Node {
    void visitContent(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override
    {
        const cc::BoxClip clip(renderer, 0, transform, {55, 100});
        Node::visitContent(renderer, transform, transformUpdated);
    }
};

/// Tests with a 3D layer in the middle of the stage.
class Drawing3D : public Workshop {
protected:
    Drawing3D()
    {
        load(Shader, "shader", shaderFile);
        usePipeline(plainDrawing);
    }

    cc::Layer3D* addLayer()
    {
        auto* added = cc::Layer3D::create();
        added->setPosition(50, 50);
        stage.scene()->addChild(added);
        return added;
    }

    static void usePipeline(const std::string& commands, const std::string& setup = "", const std::string& link = "")
    {
        const int pipeline = cc::H3DEngine::getInstance()->getPipeLineResource();
        h3dUnloadResource(pipeline);
        EXPECT_TRUE(loadInto(pipeline, "<Pipeline><Setup>" + setup + "</Setup><CommandQueue><Stage link='" + link +
                                           "'>" + commands + "</Stage></CommandQueue></Pipeline>"))
            << takeMessages();
        h3dResizePipelineBuffers(pipeline, 100, 100);
    }

    static int material(const std::string& name, const std::string& content = "", const std::string& attributes = "")
    {
        return load(Material, name, "<Material " + attributes + "><Shader source='shader'/>" + content + "</Material>");
    }
    static int paint(const Color4B& color, const std::string& more = "")
    {
        const int res = h3dCloneResource(h3dAddResource(Material, "empty", 0), "");
        loadInto(res, "<Material><Shader source='shader'/><Uniform name='color'/>" + more + "</Material>");
        h3dSetMaterialUniform(res, "color", color.r / 255.0f, color.g / 255.0f, color.b / 255.0f, 1);
        return res;
    }

    int addLight(float x, const Color4B& color, int lightMaterial = 0)
    {
        const int light = h3dAddLightNode(group, "", lightMaterial, lightMaterial ? "VOLUME" : "LIT", "");
        move(light, x, 0, 15);
        h3dSetNodeParamF(light, 501, 0, 20);
        for (int i = 0; const int value : {color.r, color.g, color.b})
            h3dSetNodeParamF(light, 503, i++, value / 255.0f);
        return light;
    }

    Color4B drawn(int x = 50, int y = 50)
    {
        stage.step();
        return stage.pixel(x, y);
    }
    static float takeStat(StatManager::Stat stat) { return H3D::Modules::stats().getStat(stat, true); }

    cc::Layer3D* layer = addLayer();
    const int group = layer->get_camera();
};

TEST_F(Drawing3D, LayersFollowTheirPositionAndScaleButNotTheirRotation)
{
    const int square = addSquare(group, paint(red));
    EXPECT_EQ(red, drawn(59, 59));
    EXPECT_EQ(black, drawn(60, 50));
    layer->setPosition(30, 50);
    layer->setScale(2);
    layer->setRotation(45);
    EXPECT_EQ(red, drawn(10, 69));
    EXPECT_EQ(black, drawn(50, 50));

    move(square, 20, 10);   // flipping the layer mirrors its content
    layer->setPosition(50, 50);
    layer->setScale(-1, 1);
    EXPECT_EQ(red, drawn(30, 60));
    layer->setScale(1, -1);
    EXPECT_EQ(red, drawn(70, 40));
    EXPECT_EQ("", takeMessages());
}

TEST_F(Drawing3D, LayersFollowTheirParents)
{
    const int camera = h3dGetNodeParent(group);
    auto* holder = cc::Node::create();
    const cc::RefPtr moving = layer;
    layer->removeFromParent();
    holder->addChild(layer);
    stage.scene()->addChild(holder);
    const int near = addSquare(group, paint(red)), far = addSquare(group, paint(blue));
    const auto expectAt = [&](int x, int y, int nextX) {
        EXPECT_EQ(red, drawn(x, y));
        EXPECT_EQ(blue, stage.pixel(nextX, y));
        EXPECT_EQ(black, stage.pixel(nextX + 6, y));
    };
    for (const bool hasPerspective : {false, true}) {
        SCOPED_TRACE(hasPerspective);
        h3dSetNodeParamI(camera, 613, !hasPerspective);
        if (hasPerspective) h3dSetupCameraView(camera, 90, 1, 1, 1000);
        // With perspective, a unit is as large as a point at the first depth, and half as large at the second.
        h3dSetNodeTransform(near, 0, 0, -50, 0, 0, 0, 1, 1, 1);
        h3dSetNodeTransform(far, hasPerspective ? 40 : 20, 0, -100, 0, 0, 0, hasPerspective ? 1 : 0.5f, 1, 1);
        holder->setPosition(0, 0);
        holder->setScale(1);
        layer->setPosition(50, 50);
        expectAt(50, 50, 70);
        holder->setPosition(50, 50);
        layer->setPosition(0, 0);
        expectAt(50, 50, 70);
        holder->setPosition(30, 60);
        layer->setPosition(0, -10);
        expectAt(30, 50, hasPerspective ? 60 : 50);   // the camera stays where it is, so distant objects move less
    }
}

TEST_F(Drawing3D, LayersKeepARotationByAScriptUntilTheyMoveOrReappear)
{
    move(addSquare(group, paint(red)), 30);
    const auto turn = [&] { h3dSetNodeTransform(group, 0, 0, 0, 0, 180, 0, 1, 1, 1); };
    EXPECT_EQ(red, drawn(80, 50));
    const std::function<void()> changes[]{
        [&] { layer->setPosition(51, 50); },
        [&] { layer->setVisible(false), stage.step(), layer->setVisible(true); },
        [&] {
            const cc::RefPtr keep = layer;
            layer->removeFromParent();
            stage.scene()->addChild(layer);
        },
        [&] {
            stage.director()->pushScene(cc::TransitionSlideInL::create(0.1f, cc::Scene::create()));
            stage.steps(20);
            stage.director()->popScene();
            stage.step();
        },
    };
    for (const auto& change : changes) {
        turn();
        for (int i = 0; i < 2; ++i) EXPECT_EQ(red, drawn(20, 50));
        change();
        EXPECT_EQ(red, drawn(80, 50));
    }
}

TEST_F(Drawing3D, LayersMoveWithThe2DNodesOfTheirSceneInATransition)
{
    move(addSquare(group, paint(red)), 20, 10, -50);
    EXPECT_EQ(red, drawn(70, 60));
    h3dSetNodeTransform(group, 0, 0, 0, 0, 0, 90, 1, 1, 1);   // a script has rotated the content of the layer
    auto* flat = cc::LayerColor::create(red, 20, 20);
    flat->setPosition(30, 60);
    const cc::RefPtr<cc::Node> content = cc::Node::create(), moving = layer;
    layer->removeFromParent();
    content->addChild(layer);
    content->addChild(flat);
    const auto pixelsOf = [&](const cc::Node* shown) {
        for (cc::Node* node : content->getChildren()) node->setVisible(node == shown);
        stage.step(1e-4f);   // a frame isn't drawn if no time has passed
        std::bitset<100 * 100> pixels;
        for (int i = 0; i < 100 * 100; ++i) pixels[i] = stage.pixel(i % 100, i / 100) == red;
        return pixels;
    };
    const auto expectAlong = [&](auto create) {
        auto* next = cc::Scene::create();
        content->removeFromParent();
        next->addChild(content);
        stage.run(create(1, next));
        stage.steps(45);
        EXPECT_GT(pixelsOf(flat).count(), 50u);
        EXPECT_LT((pixelsOf(flat) ^ pixelsOf(layer)).count(), 5u);
        stage.steps(20);
    };
    for (const bool hasPerspective : {false, true}) {
        h3dSetNodeParamI(h3dGetNodeParent(group), 613, !hasPerspective);
        if (hasPerspective) h3dSetupCameraView(h3dGetNodeParent(group), 90, 1, 1, 1000);
        expectAlong(cc::TransitionSlideInL::create);
        expectAlong(cc::TransitionRotoZoom::create);
        expectAlong([](float duration, auto* next) { return cc::TransitionFlipAngular::create(duration, next); });
    }
}

TEST_F(Drawing3D, LayersAreClippedToTheirSceneInATransition)
{
    const int square = addSquare(group, paint(red));
    h3dSetNodeTransform(square, 0, 0, 0, 0, 0, 0, 30, 30, 1);   // far beyond the window
    auto* next = cc::Scene::create();
    const cc::RefPtr moving = layer;
    layer->removeFromParent();
    next->addChild(layer);
    stage.run(cc::TransitionSlideInL::create(1, next));
    stage.steps(20);
    const int edge = int(next->getPositionX()) + 100;
    ASSERT_TRUE(edge > 10 && edge < 90) << edge;
    EXPECT_EQ(red, stage.pixel(edge - 3, 50));
    EXPECT_EQ(black, stage.pixel(edge + 3, 50));
    stage.steps(60);
    EXPECT_EQ(red, stage.pixel(97, 50));
}

TEST_F(Drawing3D, ClearColoursAreClippedToTheirSceneInATransition)
{
    usePipeline("<ClearTarget depthBuf='1' colBuf0='1' col_R='1' col_A='1'/>");
    for (const int place : {1, 98}) EXPECT_EQ(red, drawn(place, place));
    auto* next = cc::Scene::create();
    const cc::RefPtr moving = layer;
    layer->removeFromParent();
    next->addChild(layer);
    stage.run(cc::TransitionRotoZoom::create(1, next));
    stage.steps(45);
    EXPECT_EQ(red, stage.pixel(50, 50));
    for (const int place : {1, 98}) EXPECT_EQ(black, stage.pixel(place, place));
}

TEST_F(Drawing3D, LayersDrawOnlyTheirOwnNodesBetweenThe2DNodes)
{
    addSquare(group, paint(red));
    move(addSquare(root, paint(blue)), 30);
    stage.scene()->addChild(cc::LayerColor::create(green, 50, 100));
    auto* second = addLayer();
    move(addSquare(second->get_camera(), paint(blue)), 0, -15);
    EXPECT_EQ(red, drawn(55, 55));
    EXPECT_EQ(green, drawn(45, 55));
    EXPECT_EQ(blue, drawn(45, 42));
    EXPECT_EQ(black, drawn(80, 50));

    const int nodes = h3dFindNodes(root, "", 0);
    second->removeFromParent();
    EXPECT_EQ(nodes - 4, h3dFindNodes(root, "", 0));
}

TEST_F(Drawing3D, RestoresTheOpenGLStateOfThe2DRenderer)
{
    const auto addVeil = [&](float x) {
        auto* veil = cc::Sprite::create();   // shows the white texture
        veil->setTextureRect({0, 0, 20, 20});
        veil->setPosition(x, 10);
        veil->setOpacity(128);
        stage.scene()->addChild(veil, x < 50 ? -1 : 1);
    };
    addVeil(10), addVeil(90);
    const Color4B veiled = drawn(10, 10);
    const auto stateOfGL = [] {
        std::vector<GLint> values;
        for (const GLenum name : {GL_DEPTH_TEST, GL_DEPTH_WRITEMASK, GL_DEPTH_FUNC, GL_CULL_FACE,
                 GL_FRAMEBUFFER_BINDING, GL_ACTIVE_TEXTURE, GL_ARRAY_BUFFER_BINDING})
            values.push_back(H3D::getGLInteger(name));
        return values;
    };
    const auto before = stateOfGL();

    load(Texture, "green", std::string("P6 1 1 255 \0\xFF\0", 14));
    addSquare(group, material("m", "<Sampler name='map' map='green'/>"));
    addLight(0, red, material("lamp"));
    usePipeline(plainDrawing + "<DoDeferredLightLoop/><SwitchTarget target='t'/><ClearTarget colBuf0='1' "
                               "col_B='1'/><DoForwardLightLoop context='LIT'/>",
        "<RenderTarget id='t' format='RGBA8' numColBufs='1'/>");
    stage.steps(2);
    EXPECT_EQ(Color4B::YELLOW, stage.pixel(50, 50));
    EXPECT_EQ(black, stage.pixel(90, 90));
    EXPECT_EQ(veiled, stage.pixel(10, 10));
    EXPECT_EQ(veiled, stage.pixel(90, 10));
    EXPECT_EQ(before, stateOfGL());
}

TEST_F(Drawing3D, LayersCanBeClippedOrDrawnIntoATexture)
{
    addSquare(group, paint(red));
    const cc::RefPtr kept(layer);
    layer->removeFromParent();
    auto* clip = cc::ClippingNode::create(cc::LayerColor::create(green, 50, 100));
    clip->addChild(layer);
    stage.scene()->addChild(clip);
    EXPECT_EQ(red, drawn(45, 50));
    EXPECT_EQ(black, drawn(55, 50));

    layer->removeFromParent();
    auto* picture = cc::RenderTexture::create(100, 100);
    picture->begin();
    layer->visit();
    picture->end();
    picture->setPosition(80, 50);
    stage.scene()->addChild(picture);
    EXPECT_EQ(red, drawn(80, 50));
    EXPECT_EQ(black, stage.pixel(45, 50));

    // A smaller texture shows only the lower left part.
    picture->initWithWidthAndHeight(50, 50, cc::Texture2D::PixelFormat::RGBA8888);
    picture->begin();
    layer->visit();
    picture->end();
    picture->setPosition(25, 25);
    EXPECT_EQ(red, drawn(45, 45));
    for (const int place : {25, 37}) EXPECT_EQ(black, stage.pixel(place, place));
}

TEST_F(Drawing3D, LayersDoNotChangeNodesThatReuseTheirHandles)
{
    h3dClear();
    auto* second = addLayer();   // with a pipeline that is added again
    load(Shader, "shader", shaderFile);
    load(Texture, "white", "P5 1 1 255 \xFF");
    usePipeline(plainDrawing);
    addSquare(second->get_camera(), paint(red, "<Sampler name='map' map='white'/>"));
    layer->setPosition(0, 0);
    EXPECT_EQ(red, drawn());
    layer->removeFromParent();
    EXPECT_EQ(red, drawn());
}

TEST_F(Drawing3D, NewLayersDoNotDrawNodesOfARemovedLayer)
{
    h3dSetNodeParent(addSquare(group, paint(red)), root);
    EXPECT_EQ(red, drawn());
    layer->removeFromParent();
    addLayer();
    EXPECT_EQ(black, drawn());
}

TEST_F(Drawing3D, LayersDrawNodesThatWereMovedFromAnotherLayer)
{
    const int model = addSquare(group, paint(red));
    auto* second = addLayer();
    h3dSetNodeParent(model, second->get_camera());
    layer->removeFromParent();
    EXPECT_EQ(red, drawn());
    second->setVisible(false);
    EXPECT_EQ(black, drawn());
}

TEST_F(Drawing3D, CamerasCanRenderToTheTextureOfAMaterial)
{
    using H3D::Resource, H3D::TextureResource;
    const auto portrait =
        cc::makeRef<TextureResource>("portrait", 50, 50, 1, H3D::TextureFormat::RGBA8, Resource::TexRenderable);
    H3D::Modules::resMan().addNonExistingResource(portrait, true);
    const int framed = material("framed", "<Sampler name='map' map='portrait'/>");
    auto* studio = addLayer();
    studio->setLocalZOrder(-1);
    h3dSetNodeParamI(h3dGetNodeParent(studio->get_camera()), H3D::CameraNode::OutTexResI, portrait->getHandle());
    const int sitter = addSquare(studio->get_camera(), paint(green));
    move(addSquare(studio->get_camera(), paint(red)), 0, 0, -5);
    addSquare(group, framed);
    EXPECT_EQ(green, drawn());
    for (const int x : {48, 51}) EXPECT_EQ(green, stage.pixel(x, 50));
    for (const int x : {46, 53}) EXPECT_NE(green, stage.pixel(x, 50)) << "the picture shows all of the stage";

    h3dSetNodeParamI(h3dGetNodeChild(sitter, 0), 300, framed);
    EXPECT_EQ(Color4B(128, 192, 255, 255), drawn()) << "a picture can't be in itself";
}

TEST_F(Drawing3D, VerticesAndIndicesCanBeChanged)
{
    const int model = addSquare(group, paint(red));
    auto* geometry = H3D::Modules::resMan().resolve<H3D::GeometryResource>(h3dGetNodeParamI(model, 200));
    const auto positions = geometry->mapStream(200, 0, 205, false, true);
    const std::string wide = floats({-30, -10, 0, 30, -10, 0, 30, 10, 0, -30, 10, 0});
    ASSERT_EQ(wide.size(), positions.size());
    std::memcpy(positions.data(), wide.data(), wide.size());
    geometry->unmapStream();
    EXPECT_EQ(red, drawn(79, 50));

    geometry->mapStream(200, 0, 204, true, true)[0] = std::byte(4);
    geometry->unmapStream();
    EXPECT_EQ("Geometry resource 'square': Invalid index\n", takeMessages());
    EXPECT_EQ(black, drawn());
    EXPECT_TRUE(geometry->mapStream(200, 0, 203, true, true).empty());
}

TEST_F(Drawing3D, MaterialLinksReplaceTheMaterialAndMayFormACycle)
{
    const int own = paint(red), link = paint(green), ofStage = paint(blue);
    const int model = addSquare(group, own);
    usePipeline(plainDrawing, "", h3dGetResName(ofStage));
    EXPECT_EQ(blue, drawn());
    h3dSetResParamI(own, 400, 0, 404, link);
    EXPECT_EQ(green, drawn());
    h3dSetResParamI(link, 400, 0, 404, link);
    EXPECT_EQ(green, drawn());
    h3dSetNodeFlags(model, 1, true);
    EXPECT_EQ(black, drawn());
}

TEST_F(Drawing3D, PipelinesFilterMaterialsAndSortModels)
{
    const int glass = paint(red);
    h3dSetResParamStr(glass, 400, 0, 403, "Glass");
    // Nearer to the viewer than the camera, which is in the middle of its scene.
    move(addSquare(group, glass), 0, 0, 9);
    move(addSquare(group, paint(green)), 0, 0, 5);
    const std::pair<std::string, Color4B> cases[] = {{"context='PLAIN'", red},
        {"context='PLAIN' class='~Glass'", green}, {"context='OTHER'", black},
        {"context='DUST'", black}};   // meshes have no attributes for particles
    for (const auto& [attributes, color] : cases) {
        usePipeline("<DrawGeometry " + attributes + "/>");
        EXPECT_EQ(color, drawn()) << attributes;
    }

    const int shader = h3dFindResource(Shader, "shader");
    h3dUnloadResource(shader);
    std::string depthless = shaderFile;
    loadInto(shader, depthless.insert(depthless.find("VertexShader"), "ZEnable = false;"));
    for (const auto& [order, last] : {std::pair{"NONE", green}, {"front_to_back", green}, {"BACK_TO_FRONT", red}}) {
        usePipeline(std::string("<DrawGeometry context='PLAIN' order='") + order + "'/>");
        EXPECT_EQ(last, drawn()) << order;
    }
}

TEST_F(Drawing3D, TexturesOfAllFormatsAreDrawn)
{
    const std::string header =
        patched("DDS " + std::string(124, 0), {{4, 124}, {12, 1}, {16, 1}, {80, 0x40}, {96, 0xFF00}});
    const std::string pvr = patched("PVR\3" + std::string(48, 0), {{24, 8}, {28, 8}, {44, 1}});
    const std::string redDXT1 = words({0xF800, 0}), redPVRTC = words({0, 0xFC00FC00});
    const auto fourTimes = [](const std::string& block) { return block + block + block + block; };
    const auto readFile = [](const std::string& name) {
        std::ifstream file("image/files/" + name);
        return std::string(std::istreambuf_iterator(file), {});
    };
    const Color4B glass{255, 255, 255, 128};
    const struct {
        const char* what;
        std::string file;
        Color4B color = red;
    } cases[] = {
        {"BGR", patched(header, {{88, 24}, {92, 0xFF0000}, {100, 0xFF}}) + std::string("\0\0\xFF", 3)},
        {"RGBX", patched(header, {{88, 32}, {92, 0xFF}, {100, 0xFF0000}}) + words({0xFF})},
        {"DXT1 of 6 x 6", patched(header, {{12, 6}, {16, 6}, {80, 4}, {84, 0x31545844}}) + fourTimes(redDXT1)},
        {"only two levels", patched(pvr, {{8, 7}, {44, 2}}) + fourTimes(redDXT1) + redDXT1},
        {"PVRTC with notes", patched(pvr, {{8, 2}, {48, 4}}) + "note" + fourTimes(redPVRTC)},
        {"KTX", patched("\xABKTX 11\xBB\r\n\x1A\n" + std::string(52, 0), {{28, 0x80E1}, {36, 1}, {40, 1}}) +
                    words({4, 0xFFFF0000})},
        {"PNG", readFile("palette-alpha.png"), glass},
        {"grey PNG", readFile("grey-alpha.png"), glass},
        {"WebP", readFile("lossless.webp"), glass},
        {"TIFF", readFile("alpha.tif"), glass},
        {"damaged", "no picture", {128, 192, 255, 255}},
        {"damaged PNG", readFile("rgb.png").substr(0, 60), {128, 192, 255, 255}},
        {"missing", "", Color4B::WHITE},
    };
    addSquare(group, material("m", "<Sampler name='map' map='t'/>"));
    for (const auto& [what, file, color] : cases) {
        const int texture = h3dFindResource(Texture, "t");
        h3dUnloadResource(texture);
        loadInto(texture, file);
        EXPECT_EQ(color, drawn()) << what << takeMessages();
    }
}

TEST_F(Drawing3D, Sprite3DIsDrawnInFrontOfALayer)
{
    addSquare(group, paint(red));
    const TemporaryFolder folder;
    folder.write("square.obj", "v -5 -5 0\nv 5 -5 0\nv 5 5 0\nv -5 5 0\nf 1 2 3 4");
    auto* sprite = cc::Sprite3D::create(folder / "square.obj");
    sprite->setPosition(50, 50);
    stage.scene()->addChild(sprite);
    EXPECT_EQ(Color4B::WHITE, drawn());
    EXPECT_EQ(red, drawn(57, 50));
}

TEST_F(Drawing3D, Sprite3DIsDrawnIntoATextureWithADepthBuffer)
{
    const TemporaryFolder folder;
    folder.write("square.obj", "v 0 0 0\nv 50 0 0\nv 50 50 0\nv 0 50 0\nf 1 2 3 4");
    auto* picture = cc::RenderTexture::create(50, 50, cc::PixelFormat::RGBA8888, GL_DEPTH24_STENCIL8_OES);
    picture->setPosition(50, 50);
    stage.scene()->addChild(picture);
    picture->begin();
    cc::Sprite3D::create(folder / "square.obj")->visit();
    picture->end();
    EXPECT_EQ(Color4B::WHITE, drawn());
}

TEST_F(Drawing3D, TexturesWithoutAFilterHaveSharpEdges)
{
    load(Texture, "t", std::string("P6 2 1 255 \xFF\0\0\0\xFF\0", 17));
    addSquare(group, material("m", "<Sampler name='map' map='t'/>"));
    EXPECT_EQ(red, drawn(49, 50));
    EXPECT_EQ(green, drawn(50, 50));
}

TEST_F(Drawing3D, ModelsWithoutATextureAreWhiteAfterAClear)
{
    h3dClear();
    load(Shader, "shader", shaderFile);
    usePipeline(plainDrawing);
    addSquare(addLayer()->get_camera(), material("m"));
    EXPECT_EQ(Color4B::WHITE, drawn());
}

TEST_F(Drawing3D, JointsAndMorphTargetsDeformModels)
{
    for (const bool inShader : {true, false}) {
        const int model = addSquare(group, paint(red, inShader ? "<ShaderFlag name='_F01_Skinning'/>" : ""), true);
        h3dSetNodeParamI(model, 201, !inShader);
        move(h3dAddJointNode(model, "", 0), -30);
        EXPECT_TRUE(h3dSetModelMorpher(model, "wide", 0.5f));
        h3dUpdateModel(model, 2);
        for (const auto& [x, color] : {std::pair{9, black}, {10, red}, {39, red}, {40, black}})
            EXPECT_EQ(color, drawn(x, 50)) << inShader << ' ' << x;

        h3dUnloadResource(h3dGetNodeParamI(model, 200));
        h3dSetModelMorpher(model, "", 1);
        h3dUpdateModel(model, 3);
        EXPECT_EQ(black, drawn(20, 50));
    }
}

TEST_F(Drawing3D, ModelsAppearWhenTheirGeometryIsLoaded)
{
    for (const bool inShader : {true, false}) {
        const int geometry = h3dAddResource(Geometry, inShader ? "first" : "second", 0);
        const int model = h3dAddModelNode(group, "model", geometry);
        h3dAddMeshNode(model, "mesh", paint(red, "<ShaderFlag name='_F01_Skinning'/>"), 0, 6, 0, 3);
        h3dSetNodeParamI(model, 201, !inShader);
        EXPECT_EQ(black, drawn());
        EXPECT_EQ(geometry, h3dGetNodeParamI(model, 200)) << "a copy would wait for a file";
        loadInto(geometry, square(true));
        EXPECT_EQ(red, drawn());
        EXPECT_TRUE(h3dSetModelMorpher(model, "wide", 1));
        h3dUpdateModel(model, 2);
        EXPECT_EQ(red, drawn(75, 50));
        EXPECT_EQ(1, h3dCastRay(model, 25, 0, 50, 0, 0, -100, 0));
        h3dUnloadResource(geometry);
        loadInto(geometry, square(true));
        EXPECT_EQ(red, drawn(75, 50)) << "loaded anew, it is as wide as before";
        h3dRemoveNode(model);
    }
}

TEST_F(Drawing3D, VisibleLightsAddTheirColours)
{
    addSquare(group, paint(black));
    addLight(0, red), addLight(5, blue), addLight(500, green);
    usePipeline(plainDrawing + "<DoForwardLightLoop/>");
    EXPECT_EQ(Color4B::MAGENTA, drawn());
    EXPECT_EQ(2, takeStat(StatManager::LightPassCount));
}

TEST_F(Drawing3D, DeferredLightsDrawTheirVolumesOnce)
{
    const int lamp = material("lamp");
    const Color4B dim(100, 0, 0, 255);
    addLight(-25, dim, lamp);
    h3dSetNodeParamF(addLight(25, dim, lamp), 502, 0, 360);
    addLight(0, green);   // has no material
    usePipeline("<DoDeferredLightLoop/>");
    for (const int x : {10, 25, 75, 90}) EXPECT_EQ(dim, drawn(x, 52)) << x;
    EXPECT_EQ(black, drawn(50, 50));
}

TEST_F(Drawing3D, RenderTargetsCanBeReadByLaterCommands)
{
    addSquare(group, paint(Color4B::YELLOW));
    material("filter", "<Uniform name='color'/>");
    usePipeline("<SwitchTarget target='t'/><ClearTarget depthBuf='1' colBuf0='1' col_B='1' col_A='1'/><DrawGeometry "
                "context='PLAIN'/>"
                "<SwitchTarget/><BindBuffer sourceRT='t' sampler='map'/><SetUniform material='filter' uniform='color' "
                "b='1' c='1' d='1'/>"
                "<DrawQuad material='filter' context='QUAD'/><DrawOverlays/>",
        "<RenderTarget id='t' format='RGBA8' numColBufs='1' depthBuf='true'/>");
    EXPECT_EQ(green, drawn());
    EXPECT_EQ(blue, drawn(5, 95));

    // A render target contains the whole image, whatever its size, and even if the layer is clipped in the window.
    auto* clip = cc::create<LeftPart>([](auto&) { return true; });
    stage.scene()->addChild(clip);
    const cc::RefPtr kept(layer);
    layer->removeFromParent();
    clip->addChild(layer);
    h3dResizePipelineBuffers(cc::H3DEngine::getInstance()->getPipeLineResource(), 50, 25);
    for (const int x : {42, 54}) EXPECT_EQ(green, drawn(x, 50));
    EXPECT_EQ(blue, drawn(38, 50));
    EXPECT_EQ(black, drawn(56, 50));

    h3dReleaseSceneRes();   // removes the material, but not the pipeline
    addLayer();
    EXPECT_EQ(black, drawn(5, 95));
}

TEST_F(Drawing3D, OnlyBatchesWithLiveParticlesAreDrawn)
{
    const int effect = load(ParticleEffect, "e",
        "<ParticleEffect lifeMin='9' lifeMax='9'><ChannelOverLife channel='size' startMin='5' "
        "startMax='5'/></ParticleEffect>");
    const int emitter = h3dAddEmitterNode(group, "", paint(red), effect, 130, -1);
    usePipeline("<DrawGeometry context='DUST'/>");
    move(emitter, 20);
    h3dSetNodeParamF(emitter, 706, 0, 1);
    h3dUpdateEmitter(emitter, 1);
    EXPECT_EQ(red, drawn(74, 54));
    EXPECT_EQ(1, takeStat(StatManager::BatchCount));
    h3dSetNodeParamF(emitter, 706, 0, 500);
    h3dUpdateEmitter(emitter, 1);
    takeStat(StatManager::TriCount);
    EXPECT_EQ(black, drawn(76, 50));
    EXPECT_EQ(260, takeStat(StatManager::TriCount));
}

TEST_F(Drawing3D, OcclusionCullingSkipsHiddenModels)
{
    if (!H3D::Modules::device().getCaps().occQuery) GTEST_SKIP();
    const int camera = h3dGetNodeParent(group), front = addSquare(group, paint(red)),
              behind = addSquare(group, paint(green));
    move(front, 0, 0, -10), move(behind, 0, 0, -50);
    h3dSetNodeParamI(camera, 614, 1);
    stage.steps(2);
    takeStat(StatManager::BatchCount);
    EXPECT_EQ(red, drawn());
    EXPECT_EQ(1, takeStat(StatManager::BatchCount));
    EXPECT_EQ(-1, h3dCheckNodeVisibility(h3dGetNodeChild(behind, 0), camera, true, false));
    h3dRemoveNode(front);
    stage.step();
    EXPECT_EQ(green, drawn());
}

TEST_F(Drawing3D, ShadersWaitForTheirIncludesAndLogErrors)
{
    const int shader = h3dFindResource(Shader, "shader");
    addSquare(group, paint(red));
    h3dUnloadResource(shader);
    std::string text = shaderFile;
    loadInto(shader, text.insert(text.find("[[FS]]") + 6, "\n#include \"part\""));
    EXPECT_EQ(black, drawn());
    const int part = load(Code, "part", "nonsense");
    EXPECT_EQ(black, drawn());
    const std::string messages = takeMessages();
    EXPECT_NE(std::string::npos, messages.find(":2("));   // the line of "nonsense"
    EXPECT_NE(std::string::npos,
        messages.find("Shader resource 'shader': Failed to compile shader context 'PLAIN' (comb 0)"));
    h3dUnloadResource(part);
    loadInto(part, "// all is well");
    EXPECT_EQ(red, drawn());
}

TEST_F(Drawing3D, MistakesInMaterialsAndMeshesAreLoggedOnce)
{
    const int model = addSquare(group, material("m", "<Uniform name='colour'/><Sampler name='skin' map='m.png'/>"));
    h3dAddMeshNode(model, "long", paint(red), 3, 6, 0, 3);
    testing::internal::CaptureStdout();
    drawn(), drawn();
    const std::string lines = testing::internal::GetCapturedStdout();
    EXPECT_EQ("cc: Material 'm': shader 'shader' has no uniform 'colour' in its [[FX]]\n"
              "cc: Material 'm': shader 'shader' has no sampler 'skin' in its [[FX]]\n"
              "cc: Mesh 'long' needs 6 indices from 3 on, but geometry 'square' has only 6\n",
        lines);
    EXPECT_NE("", takeMessages());
}

TEST_F(Drawing3D, CullingAllowsForShadersThatMoveVertices)
{
    const auto calls = [] { return cc::Renderer::getInstance()->getDrawnBatches(); };
    EXPECT_EQ(black, drawn());
    const auto before = calls();
    const int square = addSquare(group, paint(red));
    move(square, 110);   // outside the window, but a shader may move its vertices into view
    EXPECT_EQ(black, drawn());
    EXPECT_EQ(before + 1, calls());
    move(square, 5000);
    EXPECT_EQ(black, drawn());
    EXPECT_EQ(before, calls());
    usePipeline(plainDrawing + "<DrawGeometry context='QUAD'/>");
    EXPECT_EQ(red, drawn());
    EXPECT_EQ(before + 1, calls());
}

TEST_F(Drawing3D, TheDebugViewShowsBoundingBoxesAndLights)
{
    addSquare(group);
    addLight(30, red);
    h3dSetOption(H3D::EngineConfig::DebugViewMode, true);
    EXPECT_EQ(Color4B(38, 57, 76, 76), drawn()) << "the mesh itself";
    EXPECT_EQ(Color4B(102, 102, 102, 255), stage.pixel(39, 50)) << "an edge of its box";
    EXPECT_NEAR(64, drawn(80, 52).g, 1);
}

}
}
