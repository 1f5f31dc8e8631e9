#include "engine/base/AutoreleasePool.h"
#include "engine/skeleton/spSkeletonJson.h"
#include "tests/skeleton/SkeletonTest.h"

namespace {

using namespace sp;

class Reading : public SkeletonTest {
protected:
    std::unique_ptr<spSkeletonData> read(const std::string& text)
    {
        return reader.readSkeletonData(json(text), "file");
    }

    std::unique_ptr<spAtlas> atlas = spAtlas::readAtlasFile("test.atlas");
    spSkeletonJson reader{*atlas};
};

std::string repeated(const std::string& text, int count)
{
    std::string list = text;
    while (--count) list += "," + text;
    return list;
}

TEST_F(Reading, AtlasesDescribePagesAndRegions)
{
    folder.write("deep/er.atlas",
        "\xEF\xBB\xBF../first.png\r\nsize: 8,8\r\nformat: RGB\r\nfilter: MipMap, Nearest\r\nrepeat: xy\r\n"
        "a b\r\n rotate: true\r\n xy: 2, 0\r\n size: 2, 4\r\n split: 1, 2, 3, 4\r\n"
        " pad: 5, 6, 7, 8\r\n orig: 9, 10\r\n offset: +3, -4\r\n index: 7\r\n" +
            region("a b", 0, 0, 1) + page("../second.png") + region("c", 0, 0, 8));
    stage.director()->setContentScaleFactor(2);   // doesn't affect the pixels of an atlas
    const auto deep = spAtlas::readAtlasFile("deep/er.atlas");
    ASSERT_TRUE(deep);
    const spAtlasPage& first = deep->pages().front();
    EXPECT_EQ(std::tuple(6, 6, 0), std::tuple(first.format, first.minFilter, first.magFilter));
    EXPECT_EQ(std::pair(spAtlasPage::REPEAT, spAtlasPage::CLAMP), std::pair(first.uWrap, first.vWrap));

    const spAtlasRegion& r = *deep->findRegion("a b");
    EXPECT_EQ(std::tuple(0.25f, 0.0f, 0.75f, 0.25f), std::tuple(r.uLeft, r.vTop, r.uRight, r.vBottom));
    EXPECT_EQ(
        std::tuple(9, 10, 3, -4, 7), std::tuple(r.untrimmedWidth, r.untrimmedHeight, r.offsetX, r.offsetY, r.index));
    EXPECT_EQ((std::array{5, 6, 7, 8}), r.pads);
    EXPECT_EQ(&deep->pages().back(), deep->findRegion("c")->page);
    EXPECT_FALSE(deep->findRegion("A B"));

    const std::string digits = "first.png\nformat: 8888\nfilter: Linear\nrepeat: none\n";
    EXPECT_TRUE(spAtlas::readAtlas(digits + region("a", 0, 0, 1), "a.atlas")) << "one number isn't the size of a page";
}

TEST_F(Reading, DamagedAtlasesAreLoggedInOneLine)
{
    const std::string head = page("first.png");
    for (const std::string& text :
        {std::string("first.png"), std::string("first.png\nformat: A\nfilter:\nrepeat: x"), page("missing.png"),
            head + "a\nrotate false\n", head + "a\nrotate: false\nxy: 1\nsize: 1, 1\no: 1\no: 1\ni: 1",
            head + "a\nrotate: false\nxy: 1, 1\nsize: 1, 1, 1\no: 1\no: 1\ni: 1",
            head + "a\nr:\nxy: 1, 1\nsize: 1, 1\n"}) {
        log.lines.clear();
        EXPECT_FALSE(spAtlas::readAtlas(text, "a.atlas")) << text;
        EXPECT_EQ(1u, log.lines.size()) << text;
    }
}

TEST_F(Reading, DamagedSkeletonsAreLoggedInOneLine)
{
    const std::string skin = "{'bones': [{'name': 'b'}], 'skins': {'default': {'nowhere': {'a': ";
    const std::pair<std::string, std::string> cases[]{
        {"{'bones': +1}", "Invalid skeleton JSON: +1}"},
        {"x" + std::string(999, 'y'), "Invalid skeleton JSON: x" + std::string(231, 'y')},
        {std::string(100000, '['), "Invalid skeleton JSON: "},
        {"7", "Skeleton has no bones"},
        {"{'bones': [" + repeated("{}", 5000) + "]}", "Too many bones, slots or events"},
        {"{'bones': [{'name': 'b', 'parent': 'b'}]}", "Parent bone not found: b"},
        {"{'bones': [{'name': 'b'}], 'slots': [{'bone': 'B'}]}", "spSlot bone not found: B"},
        {skin + "{'type': 'mesh'}}}}}", "Unknown attachment type: mesh"},
        {skin + "{'type': 'regionsequence'}}}}}", "Unknown attachment type: 1"},
        {skin + "{}}}}}", "Region not found: a"},
    };
    for (auto& [text, error] : cases) {
        log.lines.clear();
        EXPECT_FALSE(read(text)) << error;
        EXPECT_EQ(error, reader.error());
        EXPECT_EQ(1u, log.lines.size()) << error;
    }
    EXPECT_FALSE(reader.readSkeletonDataFile("missing.json"));
    EXPECT_EQ("Unable to read skeleton file: missing.json", reader.error());
    EXPECT_TRUE(read(skin + "{'name': 'red'}}}}} and padding"));
    EXPECT_EQ("", reader.error());
}

TEST_F(Reading, SkeletonsForANewerRuntimeAreInvisibleAndLogged)
{
    EXPECT_TRUE(read("{'bones': [{'name': 'b'}], 'skins': []}"));   // some programs write an empty object as a list
    EXPECT_TRUE(read("{'skeleton': {'width': 180}, 'bones': [{'name': 'b'}], 'slots': [{'name': 's', 'bone': 'b'}], "
                     "'skins': [{'name': 'default', 'attachments': {'s': {'red': {'width': 2, 'height': 2}}}}]}"));
    ASSERT_EQ(1u, log.lines.size());
    EXPECT_EQ("file: The file is for a newer runtime, so the figure is invisible\n", log.lines[0]);
}

TEST_F(Reading, SupportsTheLenientJSONOfTheEditor)
{
    const std::pair<std::string, std::string> names[]{
        {R"(a\oc\"d\\)", "aoc\"d\\"},
        {"a\tb\x01", "a\tb\x01"},
        {R"(\u00e4\ud83d\ude00\u0009)", "\u00e4\U0001F600\t"},
        {R"(x\ud83dy\ude00z\u0000)", "xyz"},
        {R"(\ud83d\u0041)", "A"},
    };
    for (auto& [written, name] : names) {
        const auto data = reader.readSkeletonData("{\"bones\": [{\"name\": \"" + written + "\"}]}", "file");
        ASSERT_TRUE(data) << written;
        EXPECT_EQ(name, data->bones[0].name);
    }
    const auto data = read("\x01{'bones':\x1f[{'x': 007.05, 'y': -01e01, 'rotation': 0, 'length': 0.5}]}");
    ASSERT_TRUE(data);
    const auto& bone = data->bones[0];
    EXPECT_EQ(cc::Vec2(7.05f, -10), cc::Vec2(bone.x, bone.y));
    EXPECT_EQ(0.5f, bone.length);
    EXPECT_FALSE(read("{'bones': [{'x': .5}]}"));
}

TEST_F(Reading, RegionsCanBeProvidedByAFunction)
{
    const spAtlasRegion* region = atlas->findRegion("blue");
    std::string asked;
    spSkeletonJson other([&](const spSkin& skin, const std::string& picture) {
        asked = skin.name + ": " + picture;
        return region;
    });
    EXPECT_TRUE(
        other.readSkeletonData(json("{'bones': [{'name': 'b'}], 'skins': {'red': {'s': {'hat': {}}}}}"), "file"));
    EXPECT_EQ("red: hat", asked);
}

TEST_F(Reading, SkeletonsShareTheirDataWhileTheyExist)
{
    folder.write("test.json", json("{'bones': [{'name': 'b'}]}"));
    const auto load = [](float scale) {
        return cc::RefPtr(SkeletonAnimation::createWithFile("test.json", "test.atlas", scale));
    };
    auto first = load(1);
    EXPECT_EQ(&first->getSkeleton().data, &load(1)->getSkeleton().data);
    EXPECT_NE(&first->getSkeleton().data, &load(2)->getSkeleton().data);
    first = nullptr;
    cc::PoolManager::getInstance()->getCurrentPool()->clear();
    folder.write("test.json", json("{'bones': [{'name': 'new'}]}"));
    EXPECT_EQ("new", load(1)->getSkeleton().data.bones[0].name);
}

TEST_F(Reading, InvalidAnimationsAreSkipped)
{
    const auto offsets = [](const std::string& list) { return "{'drawOrder': [{'offsets': [" + list + "]}]}"; };
    const std::pair<std::string, std::string> cases[]{
        {"{'bones': {'x': {}}}", "spBone not found: x"},
        {"{'bones': {'b': {'shear': []}}}", "Invalid timeline type for a bone: shear"},
        {"{'slots': {'x': {}}}", "Slot not found: x"},
        {"{'slots': {'s': {'rotate': []}}}", "Invalid timeline type for a slot: rotate"},
        {"{'events': [{'name': 'x'}]}", "Event not found: x"},
        {offsets("{'slot': 'x'}"), "Slot not found: x"},
        {offsets("{'slot': 's', 'offset': -1}"), "Invalid draw order offset for slot: s"},
        {offsets("{'slot': 't', 'offset': 1e30}"), "Invalid draw order offset for slot: t"},
        {offsets("{'slot': 's', 'offset': 1}, {'slot': 't'}"), "Invalid draw order offset for slot: t"},
        {offsets("{'slot': 's', 'offset': 1}, {'slot': 's'}"), "Invalid draw order offset for slot: s"},
        {"{'draworder': [" + repeated("{'offsets': []}", 20000) + "]}", "Too many draw order keys: bad"},
    };
    const std::string head = "{'bones': [{'name': 'b'}], 'slots': [{'name': 's', 'bone': 'b'}, " +
                             repeated("{'name': 't', 'bone': 'b'}", 999) + "], 'animations': {'bad': ";
    for (auto& [animation, error] : cases) {
        const auto data = read(head + animation + ", 'good': {}}}");
        ASSERT_TRUE(data) << error;
        EXPECT_EQ(error, reader.error());
        EXPECT_TRUE(data->findAnimation("good") && !data->findAnimation("bad")) << error;
    }
}

TEST_F(Reading, ValuesOfUnexpectedTypesDoNotCrash)
{
    const std::string text = json(R"({'bones': [{'name': 'b', 'x': 1, 'rotation': 2, 'scaleX': 3}],
        'slots': [{'name': 's', 'bone': 'b', 'color': 'ff00ff00', 'attachment': 'red'}],
        'skins': {'default': {'s': {'red': {'width': 4}, 'box': {'type': 'boundingbox', 'vertices': [1, 2]}}}},
        'events': {'e': {'int': 1, 'string': 'x'}},
        'animations': {'a': {
            'bones': {'b': {'rotate': [{'time': 0, 'angle': 1, 'curve': [0, 0, 1, 1]}, {'time': 1, 'angle': 2}]}},
            'slots': {'s': {'color': [{'time': 0, 'color': '00000000'}], 'attachment': [{'time': 1, 'name': 'box'}]}},
            'events': [{'time': 1, 'name': 'e'}],
            'draworder': [{'time': 1, 'offsets': [{'slot': 's', 'offset': 0}]}]}}})");
    for (std::size_t at = 0; (at = text.find(": ", at + 1)) != text.npos;) {
        for (std::string value : {"null", "true", "-1e300", "1e300", "1e-44", "\"\"", "[]", "[[], 1]", "{}"}) {
            // Replace the value, and keep the old one under the new key "was".
            folder.write("test.json", std::string(text).insert(at + 2, value + ", \"was\": "));
            auto* node = SkeletonAnimation::createWithFile("test.json", "test.atlas");
            if (!node) continue;
            stage.scene()->addChild(node);
            node->setAnimation(0, "a", true);
            node->addAnimation(0, "a", false);
        }
    }
    EXPECT_GT(stage.scene()->getChildrenCount(), 200);
    stage.steps(6, 0.4f);
}

}
