#pragma once

#include "engine/2d/node/Scene.h"
#include "engine/director/Director.h"
#include "engine/director/GLView.h"
#include "engine/math/Color.h"

#include <string>

namespace test {

/// An off-screen window for tests that draw, with a Director and an empty scene that runs. One design unit is one
/// pixel, (0, 0) is the lower left corner, and time passes only when the test says so. Every stage starts afresh, in the
/// GL context of the one before:
///
///     test::Stage stage(100, 100);
///     stage.scene()->addChild(sprite);
///     stage.step();
///     EXPECT_EQ(cc::Color4B::RED, stage.pixel(50, 50));
class Stage {
public:
    static constexpr int maxSize = 512;   // of each side, if the first stage is no larger

    explicit Stage(int width = 480, int height = 320);
    ~Stage();
    Stage(const Stage&) = delete;

    cc::Director* director() const { return cc::Director::getInstance(); }
    cc::Scene* scene() const { return director()->getRunningScene(); }
    void run(cc::Scene* scene);   // instead of the one before; draws its first frame

    void step(float seconds = 1 / 60.0f) { steps(1, seconds); }   // lets time pass and draws a frame
    void steps(int frames, float seconds = 1 / 60.0f);            // so many, each that long

    // Fingers are numbered from 0 to 9. No more than five can be down.
    void touchBegan(float x, float y, int finger = 0);
    void touchMoved(float x, float y, int finger = 0);
    void touchEnded(float x, float y, int finger = 0);
    void touchCancelled(float x, float y, int finger = 0);
    void tap(float x, float y);

    cc::Color4B pixel(int x, int y) const;         // as drawn by the last frame
    bool save(const std::string& pngFile) const;   // to be looked at

private:
    using TouchHandler = void (cc::GLViewProtocol::*)(cc::GLViewProtocol::TouchPoints points);
    void touch(TouchHandler handler, float x, float y, int finger);

    int _width, _height;
};

}
