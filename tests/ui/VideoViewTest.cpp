#include "engine/ui/UIVideoViewWrapperIos.h"

#include "engine/file/FileUtils.h"
#include "tests/ui/WidgetStage.h"

#include <filesystem>

using namespace cc;
using namespace cc::ui;

namespace {

/// A movie of 20 x 10 pixels. It is red, green and blue for half a second each.
class VideoViewTest : public WidgetStage {
protected:
    VideoViewTest()
    {
        movie->setURL(2, std::filesystem::absolute("ui/files/colours.webp"));
        movie->setFrame(20, 40, 100, 100);   // y is measured from the top of the window
    }
    /// The colours in the middle of the frame and near its upper edge.
    std::string lookAfter(float seconds)
    {
        stage.step(seconds);
        return look({{70, 110}, {70, 155}});
    }

    std::string events;   // P, p, S and C for playing, paused, stopped and completed
    RefPtr<UIVideoViewWrapperIos> movie = RefPtr<UIVideoViewWrapperIos>::adopt(
        new UIVideoViewWrapperIos([this](auto event) { events += "PpSC"[int(event)]; }));
};

TEST_F(VideoViewTest, PlaysInFrontOfTheGame)
{
    EXPECT_EQ("..", lookAfter(0.1f));
    movie->play();
    EXPECT_EQ("rr", lookAfter(0.1f));
    EXPECT_EQ("gg", lookAfter(0.5f));
    movie->pause();
    EXPECT_EQ("gg", lookAfter(1));
    movie->setKeepRatioEnabled(true);
    EXPECT_EQ("g.", lookAfter(0));
    movie->setVisible(true);   // true hides the movie
    EXPECT_EQ("..", lookAfter(0));
    movie->setVisible(false);
    movie->resume();
    movie->seekTo(0);
    EXPECT_EQ("r.", lookAfter(0.1f));
    movie->setFullScreenEnabled(true);
    EXPECT_EQ("rr", look({{5, 100}, {195, 100}}));
    EXPECT_EQ("PpP", std::exchange(events, {}));
    EXPECT_EQ("..", lookAfter(2));
    EXPECT_EQ("CS", events);
}

TEST_F(VideoViewTest, DoesNothingWithoutAMovie)
{
    movie->resume();   // does nothing, because the movie isn't paused
    EXPECT_EQ("", events);
    for (const auto& [kind, file] : {std::pair(2, "missing.webp"), {2, "ui/VideoViewTest.cpp"}, {1, "colours.webp"}}) {
        movie->setURL(kind, file);
        movie->play();
        movie->seekTo(1);
        movie->setFullScreenEnabled(true);
        EXPECT_FALSE(movie->isFullScreenEnabled());
        EXPECT_EQ("..", lookAfter(1));
        EXPECT_EQ("", events);
    }
    EXPECT_EQ("missing.webp", UIVideoViewWrapperIos::fullPathFromRelativePath("missing.webp"));
}

}
