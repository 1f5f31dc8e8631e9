#include "tests/studio/StudioStage.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

using namespace cc;
using std::string;

namespace {

using DamagedStudioFilesTest = StudioStage;

string repeated(const string& text, int times)
{
    string all;
    while (times--) all += text;
    return all;
}

TEST_F(DamagedStudioFilesTest, AreRejectedAndLogged)
{
    const std::pair<string, std::size_t> cases[]{// each text, and the number of log lines
        {"", 1}, {"{'widgetTree': {'classname': 'Panel'", 1}, {"\x89PNG", 1}, {"{'x': 1e999}", 1},
        {repeated("[", 100000), 1},
        {"{'widgetTree':" + repeated("{'classname': 'Panel', 'children': [", 5000) + repeated("]}", 5000) + "}", 1},
        {"null", 1}, {"[1]", 1},
        {"{'version': 3, 'classname': 4, 'textures': [5], 'widgetTree': [], 'Triggers': [6]}", 1}};
    for (const auto& [text, lines] : cases) {
        logged.clear();
        EXPECT_FALSE(loadLayout(text)) << text.substr(0, 80);
        EXPECT_FALSE(ccs::SceneReader::getInstance()->createNodeWithSceneFile("layout.json")) << text.substr(0, 80);
        EXPECT_EQ(2 * lines, logged.size()) << text.substr(0, 80);
    }
    EXPECT_FALSE(ccs::GUIReader::getInstance()->widgetFromJsonFile("missing.json"));
}

void forEachMember(
    rapidjson::Value& json, const std::function<void(const string& key, rapidjson::Value& value)>& function)
{
    if (json.IsArray())
        for (rapidjson::Value& element : json.GetArray()) forEachMember(element, function);
    if (!json.IsObject()) return;
    for (auto& [key, value] : json.GetObject()) {
        function(key.GetString(), value);
        forEachMember(value, function);
    }
}

/// Replaces the value of every fifth simple member, beginning with the member `first`.
string damage(const string& file, const string& value, int first)
{
    rapidjson::Document document, wrong;
    document.Parse(FileUtils::getInstance()->getStringFromFile(file).c_str());
    wrong.Parse(value.c_str());
    int count = 0;
    forEachMember(document, [&](const string& key, rapidjson::Value& member) {
        const bool holdsTheRest = member.IsObject() || member.IsArray() || key == "classname" || key == "version";
        if (!holdsTheRest && count++ % 5 == first) member.CopyFrom(wrong, document.GetAllocator());
    });
    rapidjson::StringBuffer text;
    rapidjson::Writer writer(text);
    document.Accept(writer);
    return text.GetString();
}

TEST_F(DamagedStudioFilesTest, DoNotCrashWithUnexpectedValues)
{
    for (const char* game : {"text", "widgets"})   // the layouts use fonts and images of these games
        std::filesystem::create_directory_symlink(games + game, folder / game);
    folder.write("studio/res/ui/wrong.json", "");
    for (const char* file : {"kit.plist", "kit.png"})
        std::filesystem::copy(games + "studio/res/" + file, folder / "studio/res/" + file);

    for (const string value : {"null", "true", "-1", "1e300", "-1e300", "\"..\"", "[{}]"})
        for (int first = 0; first < 5; ++first) {
            SCOPED_TRACE(value);
            for (const char* layout : {"ui/newer.json", "ui/older.json"}) {
                ui::Widget* root = loadLayout(damage(layout, value, first), "studio/res/ui/wrong.json");
                ASSERT_TRUE(root);
                stage.scene()->addChild(root);
            }
            for (const char* name : {"drop", "roll"})
                if (auto* animation = ccs::ActionManagerEx::getInstance()->playActionByName("wrong.json", name))
                    animation->updateToFrameByTime(0.3f);
            write("scene.json", damage("scene/meadow.json", value, first));
            stage.scene()->addChild(ccs::SceneReader::getInstance()->createNodeWithSceneFile("scene.json"));
            stage.steps(2);
            stage.scene()->removeAllChildren();
        }
}

}
