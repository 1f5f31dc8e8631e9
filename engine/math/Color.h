#pragma once

#include <cstdint>

namespace cc {

struct Color4B;
struct Color4F;

struct Color3B {
    std::uint8_t r = 0, g = 0, b = 0;

    constexpr Color3B() = default;
    constexpr Color3B(std::uint8_t r, std::uint8_t g, std::uint8_t b) : r(r), g(g), b(b) {}
    explicit constexpr Color3B(const Color4B& color);
    bool operator==(const Color3B&) const = default;

    static const Color3B WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;
};

struct Color4B {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr Color4B() = default;
    constexpr Color4B(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a) : r(r), g(g), b(b), a(a) {}
    explicit constexpr Color4B(const Color3B& color, std::uint8_t a = 255) : r(color.r), g(color.g), b(color.b), a(a) {}
    explicit constexpr Color4B(const Color4F& color);
    bool operator==(const Color4B&) const = default;

    static const Color4B WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;
};
constexpr bool operator==(const Color3B& a, const Color4B& b) { return Color4B(a) == b; }

/// Multiplies two colours, to tint one with the other.
constexpr Color3B tinted(const Color3B& color, const Color3B& light)
{
    const auto tint = [](int channel, int light) { return std::uint8_t(channel * light / 255); };
    return {tint(color.r, light.r), tint(color.g, light.g), tint(color.b, light.b)};
}

/// The colour multiplied by its alpha, for blending with premultiplied alpha.
constexpr Color4B premultiplied(const Color4B& color)
{
    const auto darken = [&](int channel) { return std::uint8_t(channel * color.a / 255); };
    return {darken(color.r), darken(color.g), darken(color.b), color.a};
}

struct Color4F {
    float r = 0, g = 0, b = 0, a = 0;

    constexpr Color4F() = default;
    constexpr Color4F(float r, float g, float b, float a) : r(r), g(g), b(b), a(a) {}
    explicit constexpr Color4F(const Color3B& c) : r(c.r / 255.0f), g(c.g / 255.0f), b(c.b / 255.0f), a(1) {}
    explicit constexpr Color4F(const Color4B& c) : r(c.r / 255.0f), g(c.g / 255.0f), b(c.b / 255.0f), a(c.a / 255.0f) {}
    bool operator==(const Color4F&) const = default;

    static const Color4F WHITE, YELLOW, GREEN, BLUE, RED, MAGENTA, BLACK, ORANGE, GRAY;
};

constexpr Color3B::Color3B(const Color4B& color) : r(color.r), g(color.g), b(color.b) {}
constexpr Color4B::Color4B(const Color4F& c)
    : r(std::uint8_t(int(c.r * 255))),
      g(std::uint8_t(int(c.g * 255))),
      b(std::uint8_t(int(c.b * 255))),
      a(std::uint8_t(int(c.a * 255)))
{}

inline constexpr Color3B Color3B::WHITE{255, 255, 255}, Color3B::YELLOW{255, 255, 0}, Color3B::GREEN{0, 255, 0},
    Color3B::BLUE{0, 0, 255}, Color3B::RED{255, 0, 0}, Color3B::MAGENTA{255, 0, 255}, Color3B::BLACK{0, 0, 0},
    Color3B::ORANGE{255, 127, 0}, Color3B::GRAY{166, 166, 166};
inline constexpr Color4B Color4B::WHITE{Color3B::WHITE}, Color4B::YELLOW{Color3B::YELLOW},
    Color4B::GREEN{Color3B::GREEN}, Color4B::BLUE{Color3B::BLUE}, Color4B::RED{Color3B::RED},
    Color4B::MAGENTA{Color3B::MAGENTA}, Color4B::BLACK{Color3B::BLACK}, Color4B::ORANGE{Color3B::ORANGE},
    Color4B::GRAY{Color3B::GRAY};
inline constexpr Color4F Color4F::WHITE{1, 1, 1, 1}, Color4F::YELLOW{1, 1, 0, 1}, Color4F::GREEN{0, 1, 0, 1},
    Color4F::BLUE{0, 0, 1, 1}, Color4F::RED{1, 0, 0, 1}, Color4F::MAGENTA{1, 0, 1, 1}, Color4F::BLACK{0, 0, 0, 1},
    Color4F::ORANGE{1, 0.5f, 0, 1}, Color4F::GRAY{0.65f, 0.65f, 0.65f, 1};

}
