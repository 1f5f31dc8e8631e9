#include "engine/armature/data/ArmatureFile.h"
#include "tests/armature/Rig.h"

#include <numbers>

using namespace ccs;
using ArmatureFileTest = test::Rig;

namespace {

constexpr float pi = std::numbers::pi_v<float>;

const cc::Vector<FrameData*>& keyframes(const ArmatureFile& file, const char* bone)
{
    return file.animations[0]->getMovement("m")->getMovementBoneData(bone)->frameList;
}

ArmatureFile jsonTrack(const std::string& version, const std::string& frames)
{
    return readJsonArmatures(test::json("{'content_scale': 2, 'armature_data': [{'version': " + version +
                                        "}], 'animation_data': [{'mov_data': [{'name': 'm', 'sc': 3, 'mov_bone_data': "
                                        "[{'name': 'a', 'frame_data': [" +
                                        frames + "]}]}]}]}"),
        "");
}

std::string xml(const std::string& version, const std::string& tracks)
{
    return "<s version='" + version +
           "'><armatures><armature name='x'><b name='a'><d name='r'/></b><b name='b' "
           "parent='a'/></armature></armatures>"
           "<animations><animation name='x'><mov name='m' dr='9' twE='2'>" +
           tracks +
           "</mov></animation></animations>"
           "<TextureAtlas><SubTexture name='r' width='8' height='4' pX='2' pY='1' e_pX='8' e_pY='4'><con><con_vt x='1' "
           "y='2'/></con></SubTexture></TextureAtlas></s>";
}

std::string repeated(
    int count, const std::function<std::string(const std::string& number, const std::string& next)>& part)
{
    std::string text;
    for (int i = 0; i < count; ++i) text += part(std::to_string(i), std::to_string(i + 1));
    return text;
}

}

TEST_F(ArmatureFileTest, ReadsKeyframesOfEachJsonVersion)
{
    const std::string frames = "{'dr': 3, 'fi': 1, 'kX': 3, 'x': 5, 'color': {'a': 9}}, {'dr': 2, 'fi': 7, 'kX': -3, "
                               "'twE': 2, 'evt': 'e', 'twEP': [1, 'x']}";
    const struct {
        const char* version;
        std::vector<int> indices;
        float firstSkew;
        int alpha;
    } cases[] = {{"0.1", {0, 3, 5}, 3 - 2 * pi, 255}, {"0.3", {1, 7}, 3 - 2 * pi, 255}, {"1.0", {1, 7}, 3, 255},
        {"1.1", {1, 7}, 3, 9}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.version);
        const ArmatureFile file = jsonTrack(expected.version, frames);
        const auto& keys = keyframes(file, "a");
        std::vector<int> indices;
        for (FrameData* key : keys) indices.push_back(key->frameIndex);
        EXPECT_EQ(expected.indices, indices);
        EXPECT_FLOAT_EQ(expected.firstSkew, keys[0]->skewX);
        EXPECT_EQ(expected.alpha, keys[0]->a);
        EXPECT_EQ(10, keys[0]->x);
        EXPECT_EQ(2, keys[1]->tweenEasing);
        EXPECT_EQ((std::vector<float>{1, 0}), keys.back()->easingParams);
        EXPECT_EQ(keys.size() == 2 ? "e" : "", keys.back()->eventName);
        EXPECT_EQ(1, file.animations[0]->getMovement("m")->scale);   // "sc" is ignored without "dr"
    }
}

TEST_F(ArmatureFileTest, FindsOtherFilesRelativeToTheJsonFile)
{
    const ArmatureFile file = readJsonArmatures(test::json(R"({'config_file_path': ['a.b.png', 'c', 7, 'd'],
        'armature_data': [{'bone_data': [{'display_data': [{'displayType': 2, 'plist': 'p.plist'}]}]}],
        'texture_data': [{'contour_data': [{'vertex': [{'x': 1}, {'x': 2}]}]}]})"),
        "art/hero.json");
    EXPECT_EQ((std::vector<std::string>{"art/a.b", "art/c"}), file.sheets);
    EXPECT_EQ("art/p.plist", file.armatures[0]->getBoneData("")->getDisplayData(0)->displayName);
    EXPECT_EQ(2, file.textures[0]->getContourData(0)->vertexList[0].x);
}

TEST_F(ArmatureFileTest, ConvertsXmlToPointsAndRadiansRelativeToTheParent)
{
    const ArmatureFile file = readXmlArmatures(xml("1.5", R"(
        <b name='b'><f dr='4' x='10' y='30' kX='90' kY='90'/><f dr='2' x='5'/></b>
        <b name='a' dl='0.5'><f dr='4' x='10' y='10' kX='90' kY='90' twE='NaN' bd='8' evt='e'>
            <colorTransform a='50' aM='0'/></f><f dr='5' x='1' twE='5'/></b>
        <b name='a'><f/></b>)"),
        "", nullptr);
    const auto &a = keyframes(file, "a"), &b = keyframes(file, "b");
    ASSERT_EQ(3, a.size());
    EXPECT_EQ(9, a[2]->frameIndex);
    EXPECT_EQ(-10, a[0]->y);
    EXPECT_FLOAT_EQ(pi / 2, a[0]->skewX);
    EXPECT_FLOAT_EQ(-pi / 2, a[0]->skewY);
    EXPECT_EQ(cc::Color4B(254, 254, 100, 50), a[0]->getColor());
    EXPECT_EQ(cc::BlendFunc::ADDITIVE, a[0]->blendFunc);
    EXPECT_EQ(0, a[0]->tweenEasing);
    EXPECT_EQ(5, a[1]->tweenEasing);
    EXPECT_EQ(3, file.animations[0]->getMovement("m")->tweenEasing);
    EXPECT_EQ(-0.5f, file.animations[0]->getMovement("m")->getMovementBoneData("a")->delay);

    EXPECT_NEAR(20, b[0]->x, 1e-4);   // relative to a parent that points down
    EXPECT_NEAR(0, b[0]->y, 1e-4);
    EXPECT_NEAR(0, b[0]->skewX, 1e-4);
    EXPECT_NEAR(4, b[1]->x, 1e-4);
    EXPECT_EQ(cc::Vec2(0.25f, 0.75f), cc::Vec2(file.textures[0]->pivotX, file.textures[0]->pivotY));
    EXPECT_EQ(cc::Vec2(1, -2), file.textures[0]->getContourData(0)->vertexList[0]);
}

TEST_F(ArmatureFileTest, ReadsPrefixedCoordinatesOfNewerXml)
{
    const ArmatureFile file =
        readXmlArmatures(xml("2.0", "<b name='a'><f x='1' y='1' any_x='2' any_y='3'/></b>"), "", nullptr);
    EXPECT_EQ(2, keyframes(file, "a")[0]->x);
    EXPECT_EQ(-3, keyframes(file, "a")[0]->y);
    EXPECT_EQ(cc::Vec2(1, 0), cc::Vec2(file.textures[0]->pivotX, file.textures[0]->pivotY));
}

TEST_F(ArmatureFileTest, SurvivesDamagedAndHostileFiles)
{
    const auto bones = [](const std::string& list) {
        return "{'armature_data': [{'name': 'x', 'bone_data': [" + list + "]}]}";
    };
    const auto chain = [&](int length) {
        return bones(repeated(length - 1, [](auto& bone, auto& next) {
            return "{'name': '" + bone + "', 'parent': '" + next + "'},";
        }) + "{}");
    };
    const auto nesting = [](int depth, int width) {
        const auto level = [width](const std::string& name, const std::string& inner) {
            const auto display = [&](auto&...) { return "<d isArmature='1' name='" + inner + "'/>"; };
            return "<armature name='" + name + "'><b name='a'>" + repeated(width, display) + "</b></armature>";
        };
        return "<s><armatures>" + level("x", "0") + repeated(depth, level) + "</armatures></s>";
    };
    const struct {
        const char *what, *extension;
        std::string text;
        bool makesArmature, complains;
    } cases[] = {
        {"empty", ".xml", "", false, true},
        {"no element", ".xml", "<!-- -->", false, true},
        {"cut", ".xml", xml("1", "").substr(0, 70), false, true},
        {"deep", ".xml", repeated(100000, [](auto&...) { return "<a>"; }), false, true},
        {"no names", ".xml", xml("1", "<b><f/></b>"), true, true},
        {"foreign bone", ".xml", xml("1", "<b name='z'><f/></b>"), true, true},
        {"no keyframes", ".xml", xml("1", "<b name='a'/><b name='b'><f/></b>"), true, false},
        {"no armature", ".xml", "<s><animations><animation name='x'/></animations></s>", false, true},
        {"wild numbers", ".xml", xml("1", R"(<b name='a' sc='1e38' dl='-1e38'>
            <f dr='2147483647' x='nan' kX='90' twR='1e38' dI='99' z='2147483647'/><f dr='2147483647'/>
            <f dr='-2147483648'><colorTransform aM='2147483647' r='-2147483648'/></f></b><b name='b'><f/></b>)"),
            true, false},
        {"shows itself", ".xml",
            "<s><armatures><armature name='x'><b name='a'><d isArmature='1' name='x'/></b></armature></armatures></s>",
            true, true},
        {"nested deeply", ".xml", nesting(5000, 1), true, true},
        {"nested widely", ".xml", nesting(7, 100), true, true},
        {"another format", ".txt", xml("1", ""), false, true},
        {"cut", ".json", "{'armature_data': [{'name': 'x'", false, true},
        {"wrong types", ".json",
            bones("1, [[]], {'name': 2, 'x': 'y', 'display_data': [3, {'displayType': 9}, {'skin_data': 4}]}"), true,
            false},
        {"missing displays", ".json",
            bones("{'display_data': [{'name': 'no'}, {'displayType': 1, 'name': 'no'}, {'displayType': 2}]}"), true,
            true},
        {"ring of parents", ".json",
            bones("{'name': 'a', 'parent': 'b'}, {'name': 'b', 'parent': 'a'}, {'name': 'c', 'parent': 'c'}"), true,
            false},
        {"longest chain", ".json", chain(ArmatureData::maxBones), true, false},
        {"too many bones", ".json", chain(50000), false, true},
        {"keyframes out of order", ".json",
            R"({'armature_data': [{'name': 'x', 'version': 2, 'bone_data': [{'name': 'a', 'z': 9}]}],
            'animation_data': [{'name': 'x', 'mov_data': [{'dr': 9, 'to': -7, 'drTW': -1, 'sc': 1e38,
            'mov_bone_data': [{'name': 'a',
            'frame_data': [{'fi': 2, 'z': 1e99}, {'fi': -1e99}, {'fi': 1e99, 'twE': -1},
            {'fi': 5, 'color': {'r': 1e99}}]}]}]}]})",
            true, false},
    };
    for (const auto& [what, extension, text, makesArmature, complains] : cases) {
        SCOPED_TRACE(what);
        ArmatureDataManager::destroyInstance();
        logLines = 0;
        manager()->addArmatureFileInfo(write(std::string("bad") + extension, text));
        Armature* made = Armature::create("x");
        EXPECT_EQ(makesArmature, made != nullptr);
        EXPECT_EQ(complains, logLines > 0);
        if (!made) continue;
        stage.scene()->addChild(made);
        made->getAnimation()->playWithIndex(0);
        stage.steps(12);
        made->removeFromParent();
    }
}
