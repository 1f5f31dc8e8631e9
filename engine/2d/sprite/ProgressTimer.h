#pragma once

#include "engine/2d/sprite/Sprite.h"

namespace cc {

/// Shows a part of a sprite, as large as a percentage says: a slice of a pie, or a bar.
class ProgressTimer : public Node {
public:
    enum class Type { RADIAL, BAR };

    static ProgressTimer* create(Sprite* sprite);   // null without one
    bool initWithSprite(Sprite* sprite);

    void setType(Type type) { _type = type; }
    Type getType() const { return _type; }
    void setMidpoint(const Vec2& midpoint);   // what a pie turns around, or a bar grows from; (1, 1) is the upper right
    const Vec2& getMidpoint() const { return _midpoint; }
    void setBarChangeRate(const Vec2& rate) { _barChangeRate = rate; }   // 0 for a side that is always full
    const Vec2& getBarChangeRate() const { return _barChangeRate; }
    /// Counter-clockwise; a bar shows what else it would hide.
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
    std::vector<V3F_C4B_T2F_Quad> _quads;   // of the current frame: the sprite may be animated
};

}
