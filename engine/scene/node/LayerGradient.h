#pragma once

#include "engine/scene/node/LayerColor.h"

namespace cc {

/// A rectangle with a linear colour gradient. It leads from the node's own colour to the end colour, along a vector.
class LayerGradient : public LayerColor {
public:
    static LayerGradient* create() { return createWithInit<LayerGradient>(); }
    static LayerGradient* create(const Color4B& start, const Color4B& end, const Vec2& vector = {0, -1});
    bool init() override;   // black
    bool initWithColor(const Color4B& start, const Color4B& end, const Vec2& vector = {0, -1});
    std::string getDescription() const override;

    void setStartColor(const Color3B& color) { setColor(color); }
    const Color3B& getStartColor() const { return _realColor; }
    void setEndColor(const Color3B& color);
    const Color3B& getEndColor() const { return _endColor; }
    void setStartOpacity(std::uint8_t opacity);
    std::uint8_t getStartOpacity() const { return _startOpacity; }
    void setEndOpacity(std::uint8_t opacity);
    std::uint8_t getEndOpacity() const { return _endOpacity; }
    void setVector(const Vec2& vector);
    const Vec2& getVector() const { return _alongVector; }
    /// Whether the rectangle shows both full colours at any angle of the gradient; otherwise, only along its diagonals.
    /// On by default.
    void setCompressedInterpolation(bool compressed);
    bool isCompressedInterpolation() const { return _compressedInterpolation; }
    void updateDisplayedColor(const Color3B& parentColor) override;

protected:
    void updateColor() override;

private:
    Color3B _endColor, _parentColor = Color3B::WHITE;
    std::uint8_t _startOpacity = 255, _endOpacity = 255;
    Vec2 _alongVector{0, -1};
    bool _compressedInterpolation = true;
};

}
