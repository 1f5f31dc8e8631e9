#include "tests/skeleton/SkeletonTest.h"

namespace {

using namespace sp;

/// Both animations take a second. "walk" keeps the bone at x = 100, and "run" at x = 200.
class Playing : public SkeletonTest {
protected:
    Playing()
    {
        node->setAnimationListener(
            [this](SkeletonAnimation*, int track, spEventType type, const spEvent* event, int loops) {
                const std::string name = node->getCurrent(track) ? node->getCurrent(track)->animation->name : "";
                const std::string words[]{"start " + name, "end " + name, "complete " + std::to_string(loops),
                    event ? event->stringValue() : ""};
                const std::string& word = words[int(type)];
                _heard += (_heard.empty() ? "" : ", ") + word;
                if (answer) answer(word);
            });
    }

    /// Plays for so many quarters of a second. Returns the events since the last call.
    std::string heard(int quarters = 0)
    {
        while (quarters--) node->update(0.25f);
        return std::exchange(_heard, {});
    }
    float x() const { return node->getSkeleton().bones[0].x; }

    SkeletonAnimation* node = show(R"({'bones': [{'name': 'b'}], 'events': {'step': {'string': 'left'}}, 'animations': {
        'walk': {'bones': {'b': {'translate': [{'x': 100}, {'time': 1, 'x': 100}]}}, 'events': [{'name': 'step'},
            {'time': 0.5, 'name': 'step', 'string': 'right'}, {'time': 0.5, 'name': 'step', 'string': 'dust'}]},
        'run': {'bones': {'b': {'translate': [{'x': 200}, {'time': 1, 'x': 200}]}}}, 'still': {}}})");
    std::function<void(const std::string&)> answer;

private:
    std::string _heard;
};

TEST_F(Playing, LoopsSendEachEventInEachRound)
{
    node->setAnimation(0, "walk", true);
    EXPECT_EQ("start walk", heard());
    EXPECT_EQ("left, right, dust", heard(3));
    EXPECT_EQ("left, complete 1", heard(1));
    EXPECT_EQ("right, dust, left, complete 2", heard(4));
}

// After several days, the playing time in seconds is so large that a float can't represent its change by one frame.
TEST_F(Playing, LoopsKeepTheirSpeedForDays)
{
    node->setAnimation(0, "walk", true);
    constexpr int rounds = 1000000;   // almost twelve days
    node->update(rounds);
    heard();
    const auto play = [&](int frames) {
        while (frames--) node->update(1 / 60.0f);
        return heard();
    };
    EXPECT_EQ("", play(29));
    EXPECT_EQ("right, dust", play(2));
    EXPECT_EQ("", play(28));
    EXPECT_EQ("left, complete " + std::to_string(rounds + 1), play(2));
}

TEST_F(Playing, AnimationsWithoutALoopEnd)
{
    node->timeScale = 2;
    node->setAnimation(0, "run", false);
    EXPECT_EQ("start run, complete 1", heard(2));
    EXPECT_EQ("end run", heard(1));
    EXPECT_EQ(200, x());
    node->setAnimation(0, "still", false);
    EXPECT_EQ("start still, complete 0, end still", heard(3));
}

TEST_F(Playing, FinishedAnimationsSendNoEventsUntilTheNextOneStarts)
{
    node->addAnimation(0, "walk", false);
    node->addAnimation(0, "run", true, 3);
    EXPECT_EQ("left, right, dust, complete 1", heard(12));
    EXPECT_EQ("end walk, start run", heard(1));
}

TEST_F(Playing, AnimationsCrossFade)
{
    node->setMix("walk", "run", 0.5f);
    node->setAnimation(0, "walk", true);
    node->addAnimation(0, "run", true);
    EXPECT_EQ("start walk, left, right, dust, end walk, start run", heard(3));
    for (float expected : {150, 200}) EXPECT_EQ(expected, (heard(1), x()));

    node->addAnimation(0, "still", false);
    node->setAnimation(0, "walk", true);   // no cross-fade in this direction; the queue is cleared
    EXPECT_EQ(100, (heard(1), x()));
    EXPECT_EQ(std::string::npos, heard(12).find("still"));
}

TEST_F(Playing, HigherTracksOverrideLowerOnes)
{
    node->setAnimation(2000000000, "run", true);
    node->setAnimation(3, "walk", true);
    EXPECT_FALSE(node->setAnimation(-1, "walk", true) || node->addAnimation(-1, "walk", true));
    EXPECT_FALSE(node->setAnimation(3, "fly", true));
    EXPECT_EQ(std::vector<std::string>{"Sp: Animation not found: fly\n"}, log.lines);
    EXPECT_EQ(200, (heard(1), x()));
    node->clearTracks();
    EXPECT_EQ("end walk, end run", heard(8));
}

TEST_F(Playing, ListenersCanStartAnotherAnimation)
{
    const std::pair<std::string, std::string> cases[]{
        {"start walk", "end walk, start run"},
        {"right", "left, right, end walk, start run, dust"},
        {"complete 1", "left, right, dust, complete 1, end walk, start run"},
        {"end walk", "left, right, dust, complete 1, end walk, start run"},
    };
    for (auto& [cue, expected] : cases) {
        node->clearTracks();
        heard();
        answer = [&, cue = cue](const std::string& word) {
            if (word == cue) node->setAnimation(0, "run", true);
        };
        node->setAnimation(0, "walk", false);
        EXPECT_TRUE(heard(5).starts_with("start walk, " + expected)) << cue;
        EXPECT_EQ(200, x()) << cue;
    }
}

TEST_F(Playing, ListenersCanChangeTracksOrRemoveTheNode)
{
    const std::function<void()> deeds[]{
        [&] { node->setAnimation(0, "walk", false); },
        [&] { node->addAnimation(0, "walk", false); },
        [&] { node->clearTracks(); },
        [&] { node->update(0.3f); },
    };
    node->setMix("walk", "walk", 0.5f);
    for (auto& deed : deeds) {
        answer = [&](const std::string&) { deed(); };
        node->setAnimation(0, "walk", false);
        heard(6);
    }
    answer = nullptr;
    stage.step();   // now only the scene owns the node
    answer = [&](const std::string& word) {
        if (word == "left") node->removeFromParent();
    };
    node->setAnimation(0, "walk", true);
    stage.step(0.75f);
    EXPECT_EQ(0, stage.scene()->getChildrenCount());
}

TEST_F(Playing, UpdateFunctionsContinueWhenTheirSceneReturns)
{
    int calls = 0;
    node->scheduleUpdateWithPriorityLua([&](float) { ++calls; }, 1);
    stage.scene()->addChild(node);   // added again, so that it leaves the scene before the other nodes
    stage.director()->pushScene(cc::Scene::create());
    stage.step();
    EXPECT_EQ(1, calls);
    stage.step();
    EXPECT_EQ(1, calls);
    stage.director()->popScene();
    stage.steps(2);
    EXPECT_EQ(2, calls);
}

}
