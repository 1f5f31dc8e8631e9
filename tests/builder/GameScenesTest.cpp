// Writes the scene files of games/builder. After changes here, run the tests with WRITE_SCENES=1.

#include "tests/builder/BuilderTest.h"

using namespace cc;
using namespace test;

namespace {

constexpr int root = 1, owner = 2;   // targets of callbacks
constexpr int easeInOut = 4, bounce = 9, back = 12;
constexpr int topLeft = 1, bottomRight = 3, percent = 4;   // position types

Fields sea(const std::string& picture) { return {"sea.plist", picture + ".png"}; }
Property at(double x, double y, int kind = 0) { return {POSITION, "position", {x, y, kind}}; }
const Property centred{POINT, "anchorPoint", {0.5, 0.5}};

Record text(const std::string& words, int size, const Property& position, const std::string& member = "")
{
    return {.className = "CCLabelTTF",
        .properties = {position, centred, {FONT_TTF, "fontName", {"Sans"}}, {FLOAT_SCALE, "fontSize", {size, 0}},
            {TEXT, "string", {words}}},
        .member = member};
}

/// A fish that wags its tail. The embedding file sets its colour.
SceneFile fish()
{
    Track wag{0, SPRITE_FRAME, "displayFrame", {}};
    for (int i = 0; i < 4; ++i) wag.keyframes.push_back({i * 0.15, sea("fish" + std::to_string(i + 1))});
    return {.root = {.properties = {{CHECK, "cascadeColorEnabled", {1}}},
                .children = {{"CCSprite", {{SPRITE_FRAME, "displayFrame", sea("fish1")}}, {wag}}},
                .extra = {{COLOR3, "color", {255, 255, 255}}}},
        .timelines = {{"wag", 0.6, 0}},
        .autoPlay = 0,
        .controller = "Fish"};
}

SceneFile aquarium()
{
    enum { arrive, idle, feed };
    const Property file{CCB_FILE, "ccbFile", {"fish.ccb"}};
    const auto school = [&](double x, double y, const Fields& color) {
        return Record{
            .className = "CCBFile", .properties = {at(x, y, percent), file}, .extra = {{COLOR3, "color", color}}};
    };

    const Record water{"CCLayerGradient", {{SIZE, "contentSize", {100, 100, 1}}, {COLOR3, "startColor", {90, 200, 235}},
                                              {COLOR3, "endColor", {10, 50, 110}}}};
    const Record hills{"CCSprite", {at(50, 0, percent), {POINT, "anchorPoint", {0.5, 0}},
                                       {SCALE_LOCK, "scale", {6, 3, 0}}, {SPRITE_FRAME, "displayFrame", sea("hills")}}};
    const Record bubbles{"CCParticleSystemQuad",
        {at(50, 0, percent), {POINT, "posVar", {460, 0}}, {FLOAT, "duration", {0.5}}, {FLOAT_VAR, "life", {1.2, 0.2}},
            {INTEGER, "totalParticles", {40}}, {FLOAT_VAR, "angle", {90, 5}}, {FLOAT_VAR, "speed", {170, 70}},
            {FLOAT_VAR, "startSize", {12, 6}}, {FLOAT_VAR, "endSize", {26, 6}},
            {COLOR4F_VAR, "startColor", {1, 1, 1, 1, 0, 0, 0, 0}}, {COLOR4F_VAR, "endColor", {1, 1, 1, 0, 0, 0, 0, 0}},
            {SPRITE_FRAME, "displayFrame", sea("bubble")}}};
    const Record title{"CCLabelBMFont",
        {at(50, 86, percent), centred, {FNT_FILE, "fntFile", {"fonts/gold.fnt"}}, {TEXT, "string", {"Feeding Time"}}},
        {{arrive, POSITION, "position", {{0, {50, 115}, bounce}, {1, {50, 86}}}}}};
    const Record star{"CCSprite",
        {at(50, 72, percent), {CHECK, "visible", {0}}, {SPRITE_FRAME, "displayFrame", sea("star")}},
        {{feed, CHECK, "visible", {{0, {1}}, {0.6, {0}}}}, {feed, DEGREES, "rotation", {{0, {0}}, {0.6, {400}}}}}};
    const Record hero{
        .properties = {at(50, 50, percent), {SCALE_LOCK, "scale", {1.5, 1.5, 0}}, {DEGREES, "rotation", {0}}},
        .tracks = {{arrive, POSITION, "position", {{0, {110, 40}, back}, {1, {50, 50}}}},
            {idle, POSITION, "position", {{0, {50, 50}, easeInOut, 2}, {1, {50, 54}, easeInOut, 2}, {2, {50, 50}}}},
            {feed, POSITION, "position", {{0, {50, 50}, easeInOut, 2}, {0.6, {54, 65}, easeInOut, 2}, {1.2, {50, 50}}}},
            {feed, DEGREES, "rotation", {{0, {0}}, {0.3, {45}}, {0.6, {45}}, {1.2, {360}}}}},
        .children = {{"CCBFile", {file}}},   // a separate node, because the timelines of the hero would stop the tail
        .member = "hero"};
    const Record panel{.className = "CCScale9Sprite",
        .properties = {at(20, 80, topLeft), {SPRITE_FRAME, "spriteFrame", {"", "panel.png"}},
            {SIZE, "preferedSize", {220, 60, 0}}, {COLOR3, "color", {30, 70, 120}}},
        .children = {text("", 24, at(50, 50, percent), "score")}};
    const Record button{.className = "CCControlButton",
        .properties = {at(50, 14, percent), centred, {STRING, "title|1", {"Feed"}}, {FONT_TTF, "titleTTF|1", {"Sans"}},
            {FLOAT_SCALE, "titleTTFSize|1", {30, 0}}, {SPRITE_FRAME, "backgroundSpriteFrame|1", {"", "button.png"}},
            {SPRITE_FRAME, "backgroundSpriteFrame|2", {"", "button_pressed.png"}},
            {SPRITE_FRAME, "backgroundSpriteFrame|3", {"", "button_disabled.png"}},
            {SIZE, "preferedSize", {200, 64, 0}}, {CHECK, "enabled", {0}},
            {BLOCK_CONTROL, "ccControl", {"onFeed", root, 32}}},
        .member = "button"};
    const Record shell{.className = "CCMenuItemImage",
        .properties = {at(70, 60, bottomRight), {SCALE_LOCK, "scale", {1.5, 1.5, 0}},
            {SPRITE_FRAME, "normalSpriteFrame", sea("shell-shut")},
            {SPRITE_FRAME, "selectedSpriteFrame", sea("shell-open")}, {BLOCK, "block", {"onAgain", owner}}},
        .member = "shell",
        .memberOf = TargetType::OWNER};

    return {
        .root = {.className = "CCLayer",
            .children = {water, hills, bubbles, school(18, 40, {255, 170, 200}), school(80, 62, {150, 255, 170}), title,
                star, hero, panel, button, {.className = "CCMenu", .properties = {at(0, 0)}, .children = {shell}}}},
        .timelines = {{"arrive", 1.1, idle, {{1, "onReady", root}}}, {"idle", 2, idle},
            {"feed", 1.3, idle, {{0.6, "onBite", root}, {1.2, "onReady", root}}, {{0.6, "blub.wav", 1, 0, 1}}}},
        .autoPlay = arrive,
        .controller = "Aquarium"};
}

using GameScenesTest = BuilderTest;

}

TEST_F(GameScenesTest, AreUpToDate)
{
    for (const auto& [name, scene] : {std::pair{"fish", fish()}, {"aquarium", aquarium()}}) {
        const std::string path = std::string("games/builder/res/") + name + ".ccbi";
        if (std::getenv("WRITE_SCENES")) std::ofstream(path) << write(scene);
        const Data stored = FileUtils::getInstance()->getDataFromFile(std::filesystem::absolute(path));
        EXPECT_TRUE(write(scene) == stored.text()) << name;
    }
}

// The sanitisers detect reads and writes outside of allocated memory.
TEST_F(GameScenesTest, DoNotCrashIfTheyAreDamaged)
{
    for (const char* game : {"builder", "scene", "widgets"})
        FileUtils::getInstance()->addSearchPath(std::filesystem::current_path() / "games" / game / "res");
    const std::string whole = write(aquarium());
    ASSERT_TRUE(read(whole));
    EXPECT_EQ("", takeLog());

    for (std::size_t i = 0; i < whole.size(); ++i) {
        EXPECT_FALSE(read(whole.substr(0, i))) << i;
        std::string wrong = whole;
        wrong[i] ^= char(1 << i % 8);
        if (Node* scene = read(wrong)) {
            scene->setVisible(i % 16 == 0);   // hides most scenes, because drawing takes long
            stage.scene()->addChild(scene);
            if (managerOf(scene)) managerOf(scene)->runAnimationsForSequenceIdTweenDuration(i % 3, i % 2 * 0.1f);
        }
        stage.steps(2, 0.2f);
        stage.scene()->removeAllChildren();
    }
}
