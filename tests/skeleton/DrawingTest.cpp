#include "engine/2d/drawing/RenderTexture.h"
#include "engine/image/formats/Formats.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "tests/skeleton/SkeletonTest.h"

namespace {

using cc::Color4B;

class Drawing : public SkeletonTest {
protected:
    /// Shows slots of one bone, each with an image of 32 x 32 points around the bone and with additional fields.
    sp::SkeletonAnimation* showSlots(const std::vector<std::pair<std::string, std::string>>& picturesAndFields)
    {
        std::string slots, skin;
        for (int i = 0; auto& [picture, fields] : picturesAndFields) {
            const std::string comma = i ? "," : "", name = "'" + std::to_string(i++) + "'";
            slots += comma + "{'name': " + name + ", 'bone': 'b', 'attachment': '" + picture + "'" + fields + "}";
            skin += comma + name + ": {'" + picture + "': {" + (picture == "box" ? "'type': 'boundingbox'" : "") + "}}";
        }
        stage.scene()->removeAllChildren();
        return show("{'bones': [{'name': 'b'}], 'slots': [" + slots + "], 'skins': {'default': {" + skin + "}}}");
    }
    cc::Color3B shown(int x = 50, int y = 50) { return stage.step(), cc::Color3B(stage.pixel(x, y)); }
    std::ptrdiff_t calls() { return stage.step(), stage.director()->getRenderer()->getDrawnBatches(); }
};

TEST_F(Drawing, RotatedRegionsAreDrawnUpright)
{
    showSlots({{"all", ""}});
    EXPECT_EQ(Color4B::RED, shown(40, 60));
    EXPECT_EQ(Color4B::GREEN, shown(60, 60));
    EXPECT_EQ(Color4B::BLUE, shown(40, 40));
    showSlots({{"turned", ""}});
    EXPECT_EQ(Color4B::BLUE, shown(40, 60));
    EXPECT_EQ(Color4B::RED, shown(60, 60));
    EXPECT_EQ(Color4B::WHITE, shown(40, 40));
}

TEST_F(Drawing, BoundingBoxesExcludeTrimmedMargins)
{
    folder.write(
        "test.atlas", page("first.png") + "cut\nr: false\nxy: 0, 0\nsize: 2, 4\norig: 10, 10\noffset: 1, 3\ni: 0");
    auto* node =
        show(R"({'bones': [{'name': 'b', 'x': -20}], 'slots': [{'name': 's', 'bone': 'b', 'attachment': 'cut'}],
        'skins': {'default': {'s': {'cut': {'y': 5, 'width': 20, 'height': 10}}}},
        'animations': {'hide': {'slots': {'s': {'attachment': [{'name': null}]}}}}})");
    node->setScaleY(-2);
    stage.step();
    EXPECT_EQ(cc::Rect(22, 36, 4, 8), node->getBoundingBox());
    node->setAnimation(0, "hide", false);
    stage.step();
    EXPECT_EQ(cc::Rect(50, 50, 0, 0), node->getBoundingBox());
}

TEST_F(Drawing, AppliesColourOpacityAndAdditiveBlending)
{
    for (bool isDrawnAlone : {false, true}) {
        auto* node = showSlots({{"white", ", 'color': 'ff00ffff'"}});
        node->debugSlots = isDrawnAlone;
        node->setColor({255, 255, 0});
        node->setOpacity(128);
        EXPECT_EQ(cc::Color3B(128, 0, 0), shown());
        node->premultipliedAlpha = false;
        node->setBlendFunc(cc::BlendFunc::DISABLE);
        EXPECT_EQ(Color4B::RED, shown());

        showSlots({{"red", ""}, {"green", ", 'additive': true"}})->debugSlots = isDrawnAlone;
        EXPECT_EQ(Color4B::YELLOW, shown());
    }
}

TEST_F(Drawing, OnlyNormalBlendFunctionsAdaptToPremultipliedTextures)
{
    const std::vector<std::uint8_t> soft(8 * 8 * 4, 128);
    const auto png = cc::writePNG(soft, 8, 8, true);
    folder.write("first.png", {png.begin(), png.end()});   // becomes premultiplied, but TGA doesn't
    folder.write("second.png",
        std::string("\0\0\2\0\0\0\0\0\0\0\0\0\10\0\10\0\40\10", 18) + std::string(soft.begin(), soft.end()));
    for (auto& [picture, added] : {std::pair("white", 32), {"other", 64}}) {
        auto* node = showSlots({{picture, ""}});
        for (auto& blendFunc : {cc::BlendFunc::ALPHA_PREMULTIPLIED, cc::BlendFunc::ALPHA_NON_PREMULTIPLIED}) {
            node->setBlendFunc(blendFunc);
            EXPECT_EQ(cc::Color3B(64, 64, 64), shown()) << picture;
        }
        node->setBlendFunc(cc::BlendFunc::ADDITIVE);
        EXPECT_EQ(cc::Color3B(added, added, added), shown()) << picture;
    }
}

TEST_F(Drawing, OnlyNewPagesAndBlendFunctionsNeedAnotherDrawCall)
{
    showSlots({{"red", ""}, {"other", ""}, {"red", ""}, {"red", ", 'additive': 1"}});
    EXPECT_EQ(4, calls());
    showSlots({{"red", ""}, {"box", ""}, {"blue", ""}});
    stage.scene()->addChild(sp::SkeletonAnimation::createWithFile("test.json", "test.atlas"));
    EXPECT_EQ(1, calls());
}

TEST_F(Drawing, NodesThatShareAProgramHaveTheirOwnUniforms)
{
    auto* program = cc::GLProgram::createWithByteArrays(
        "attribute vec4 a_position; void main() { gl_Position = CC_MVPMatrix * a_position; }",
        "uniform vec4 flash; void main() { gl_FragColor = flash; }");
    auto* left = showSlots({{"red", ""}});
    auto* right = sp::SkeletonAnimation::createWithFile("test.json", "test.atlas");
    stage.scene()->addChild(right);
    right->setPosition(90, 50);
    for (auto [node, flash] : {std::pair(left, cc::Vec4(1, 0, 1, 1)), std::pair(right, cc::Vec4(0, 0, 1, 1))}) {
        node->setGLProgramState(cc::GLProgramState::create(program));
        node->getGLProgramState()->setUniformVec4("flash", flash);
    }
    EXPECT_EQ(Color4B::MAGENTA, shown());
    EXPECT_EQ(Color4B::BLUE, shown(90, 50));
}

TEST_F(Drawing, RenderTexturesShowEachVisitedPose)
{
    auto* node = showSlots({{"red", ""}});
    node->setGLProgram(cc::GLProgram::createWithByteArrays(
        "attribute vec4 a_position; void main() { gl_Position = CC_MVPMatrix * a_position; }",
        "void main() { gl_FragColor = vec4(1.0, 0.0, 0.0, 1.0); }"));
    auto* picture = cc::RenderTexture::create(100, 100);
    picture->setPosition(50, 50);
    const cc::RefPtr kept = node;
    node->removeFromParent();
    stage.scene()->addChild(picture);
    picture->begin();
    for (const float x : {-30, 30}) {
        node->getSkeleton().bones[0].x = x;
        node->getSkeleton().updateWorldTransform();
        node->visit();
    }
    picture->end();
    EXPECT_EQ(Color4B::RED, shown(20));
    EXPECT_EQ(Color4B::RED, shown(80));
}

TEST_F(Drawing, PagesWithoutAlphaCanFade)
{
    cc::Image image;
    image.initWithRawData(std::vector<std::uint8_t>(8 * 8 * 4, 255), 8, 8, 8);
    folder.write("test.atlas", page("opaque.jpg") + region("white", 1, 1, 2));
    image.saveToFile(folder / "opaque.jpg", true);
    showSlots({{"white", ""}})->setOpacity(128);
    EXPECT_EQ(cc::Color3B(128, 128, 128), shown());
}

TEST_F(Drawing, SkeletonsWithoutAnimationsShowTheirSetupPose)
{
    showSlots({{"red", ""}})->removeFromParent();
    auto* node = sp::Skeleton::createWithFile("test.json", "test.atlas");
    node->setPosition(20, 20);
    stage.scene()->addChild(node);
    EXPECT_EQ(Color4B::RED, shown(20, 20));
    EXPECT_FALSE(sp::Skeleton::createWithFile("missing.json", "test.atlas"));
}

TEST_F(Drawing, AnimationsAreVisibleBeforeTheirFirstUpdate)
{
    const auto look = [this](sp::SkeletonAnimation* node) {
        node->pause();
        return shown();
    };
    EXPECT_EQ(Color4B::RED, look(showSlots({{"red", ""}})));
    stage.scene()->removeAllChildren();
    auto* node = show(R"({'bones': [{'name': 'b', 'x': 30}], 'slots': [{'name': 's', 'bone': 'b', 'attachment': 'red'}],
        'skins': {'default': {'s': {'red': {}}}}, 'events': {'step': {}}, 'animations': {
        'hide': {'slots': {'s': {'attachment': [{'name': null}]}}},
        'walk': {'bones': {'b': {'translate': [{'x': -30}, {'time': 1}]}}, 'events': [{'name': 'step'}]}}})");
    int steps = 0;
    node->setAnimationListener(
        [&](auto*, int, sp::spEventType type, const sp::spEvent*, int) { steps += type == sp::spEventType::EVENT; });
    node->setAnimation(0, "hide", true);   // another animation may still be set before the first update
    EXPECT_EQ(Color4B::BLACK, look(node));
    node->setAnimation(0, "walk", true);
    EXPECT_EQ(Color4B::RED, look(node));
    EXPECT_EQ(0, steps);
    node->update(0);
    EXPECT_EQ(Color4B::RED, shown());
    EXPECT_EQ(1, steps);
}

TEST_F(Drawing, DebugBonesAreVisible)
{
    show("{'bones': [{'name': 'a', 'length': 30}, {'name': 'b', 'parent': 'a', 'y': 20}]}")->debugBones = true;
    EXPECT_EQ(Color4B::BLUE, shown(50, 50));
    EXPECT_EQ(Color4B::RED, shown(70, 50));
    EXPECT_EQ(Color4B::GREEN, shown(50, 70));
}

}
