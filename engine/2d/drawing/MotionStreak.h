#pragma once

#include "engine/renderer/Vertex.h"
#include "engine/scene/node/Node.h"
#include "engine/scene/sprite/TextureProtocol.h"

namespace cc {

/// Draws a fading ribbon behind a moving point. `setPosition` moves this point; the node itself stays in place.
class MotionStreak : public Node, public TextureProtocol {
public:
    /// `fade` is the time in seconds until a point of the ribbon has disappeared, `stroke` the width of the ribbon, and
    /// `minSeg` the shortest distance between its points: -1 for a fifth of the width.
    static MotionStreak* create(float fade, float minSeg, float stroke, const Color3B& color, const std::string& path);
    static MotionStreak* create(float fade, float minSeg, float stroke, const Color3B& color, Texture2D* texture);
    bool initWithFade(float fade, float minSeg, float stroke, const Color3B& color, const std::string& path);
    bool initWithFade(float fade, float minSeg, float stroke, const Color3B& color, Texture2D* texture);

    void tintWithColor(const Color3B& color);   // also colours the visible ribbon
    void reset();
    bool isFastMode() const { return _fastMode; }
    /// Computes only the newest segment in each frame; on by default.
    void setFastMode(bool fastMode) { _fastMode = fastMode; }
    bool isStartingPositionInitialized() const { return _startingPositionInitialized; }
    void setStartingPositionInitialized(bool initialized) { _startingPositionInitialized = initialized; }
    void setTexture(Texture2D* texture) override;
    Texture2D* getTexture() const override { return _texture; }

    void setPosition(const Vec2& position) override;
    void setPosition(float x, float y) override { setPosition(Vec2(x, y)); }
    const Vec2& getPosition() const override { return _positionR; }
    void setPositionX(float x) override { setPosition(Vec2(x, _positionR.y)); }
    float getPositionX() const override { return _positionR.x; }
    void setPositionY(float y) override { setPosition(Vec2(_positionR.x, y)); }
    float getPositionY() const override { return _positionR.y; }
    void setOpacity(std::uint8_t) override {}   // has no effect, because the ribbon fades by itself
    std::uint8_t getOpacity() const override { return 0; }
    void onEnter() override;
    void update(float delta) override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    void fadePoints(float delta);
    void addPoint();

    struct Look {
        float state;   // 1 for a new point, 0 when it has faded
        Color3B color;
    };

    bool _fastMode = true;
    bool _startingPositionInitialized = false;
    RefPtr<Texture2D> _texture;
    Vec2 _positionR;
    float _stroke = 0, _fadeDelta = 0, _minSeg = 0;
    std::size_t _maxPoints = 0;

    // The points of the ribbon, oldest first. Each has two vertices, on both edges of the ribbon.
    std::vector<Vec2> _points, _vertices;
    std::vector<Look> _looks;
    std::vector<V3F_C4B_T2F_Quad> _quads;
};

}
