#pragma once

#include "engine/math/Color.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"
#include "engine/scene/node/Scene.h"

#include <string>

namespace test {

/// An off-screen window for tests that draw, with a Director and an empty running scene. One design unit is one pixel,
/// (0, 0) is the lower left corner, and time advances only when the test calls `step`. Each stage starts with default
/// settings, but in the GL context of the previous one:
///
///     test::Stage stage(100, 100);
///     stage.scene()->addChild(sprite);
///     stage.step();
///     EXPECT_EQ(cc::Color4B::RED, stage.pixel(50, 50));
class Stage {
public:
    /// Both sides are at most test::windowSize, unless this is the first stage.
    explicit Stage(int width = 480, int height = 320);
    ~Stage();
    Stage(const Stage&) = delete;

    cc::Director* director() const { return cc::Director::getInstance(); }
    cc::Scene* scene() const { return director()->getRunningScene(); }
    void run(cc::Scene* scene);   // replaces the running scene, and draws the first frame of the new one

    void step(float seconds = 1 / 60.0f) { steps(1, seconds); }   // advances the time and draws a frame
    void steps(int frames, float seconds = 1 / 60.0f);            // draws several frames, each after this time

    // Fingers are numbered from 0 to 9. No more than five can be down.
    void touchBegan(float x, float y, int finger = 0);
    void touchMoved(float x, float y, int finger = 0);
    void touchEnded(float x, float y, int finger = 0);
    void touchCancelled(float x, float y, int finger = 0);
    void tap(float x, float y);

    cc::Color4B pixel(int x, int y) const;         // as drawn by the last frame
    bool save(const std::string& pngFile) const;   // saves the last frame, for debugging

private:
    void touch(platform::TouchPhase phase, float x, float y, int finger);

    int _width, _height;
};

}
