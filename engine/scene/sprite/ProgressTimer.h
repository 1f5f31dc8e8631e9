#pragma once

#include "engine/renderer/Vertex.h"
#include "engine/scene/sprite/Sprite.h"

namespace cc {

/// Shows a percentage of a sprite, as a slice of a pie or as a bar.
class ProgressTimer : public Node {
public:
    enum class Type { RADIAL, BAR };

    static ProgressTimer* create(Sprite* sprite);   // null without a sprite
    bool initWithSprite(Sprite* sprite);

    void setType(Type type) { _type = type; }
    Type getType() const { return _type; }
    /// Centre of the pie, or the point from which the bar grows. (0, 0) is the lower left corner, (1, 1) the upper
    /// right one.
    void setMidpoint(const Vec2& midpoint);
    const Vec2& getMidpoint() const { return _midpoint; }
    /// How much of the width and of the height depends on the percentage: 1 for all of it, 0 for a side that is always
    /// full.
    void setBarChangeRate(const Vec2& rate) { _barChangeRate = rate; }
    const Vec2& getBarChangeRate() const { return _barChangeRate; }
    /// If true, a pie grows counter-clockwise, and a bar shows the part that it would hide otherwise.
    void setReverseDirection(bool reverse) { _reverseDirection = reverse; }
    void setReverseProgress(bool reverse) { setReverseDirection(reverse); }
    bool isReverseDirection() const { return _reverseDirection; }

    void setPercentage(float percentage) { _percentage = std::clamp(percentage, 0.f, 100.f); }
    float getPercentage() const { return _percentage; }
    void setSprite(Sprite* sprite);
    Sprite* getSprite() const { return _sprite; }

    void setColor(const Color3B& color) override;
    const Color3B& getColor() const override;
    void setOpacity(std::uint8_t opacity) override;
    std::uint8_t getOpacity() const override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    void addSlice();
    void addBar();
    void addQuad(const Vec2& tl, const Vec2& bl, const Vec2& tr, const Vec2& br);
    V3F_C4B_T2F vertexAt(Vec2 alpha) const;
    Color4B colorNow() const;

    Type _type = Type::RADIAL;
    Vec2 _midpoint, _barChangeRate;
    float _percentage = 0;
    bool _reverseDirection = false;
    RefPtr<Sprite> _sprite;
    std::vector<V3F_C4B_T2F_Quad> _quads;   // computed in each frame, because the sprite may be animated
};

}
