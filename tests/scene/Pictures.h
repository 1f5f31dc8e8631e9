#pragma once

#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/node/LayerColor.h"
#include "tests/support/Stage.h"

#include <string_view>
#include <vector>

namespace test {

inline cc::Color4B colorOf(char letter)
{
    switch (letter) {
    case 'r': return cc::Color4B::RED;
    case 'g': return cc::Color4B::GREEN;
    case 'b': return cc::Color4B::BLUE;
    case 'w': return cc::Color4B::WHITE;
    default: return cc::Color4B::BLACK;
    }
}

/// The opposite of colorOf: '.' for black, '?' for colours without a letter.
inline char letterOf(const cc::Color4B& color)
{
    for (char letter : {'r', 'g', 'b', 'w'})
        if (color == colorOf(letter)) return letter;
    return color == cc::Color4B::BLACK ? '.' : '?';
}

/// The colours on a stage of 32 x 32 pixels, as letters for 4 x 4 fields, row by row from the top.
inline std::string fieldsOf(const Stage& stage)
{
    std::string letters;
    for (int y = 28; y > 0; y -= 8) {
        for (int x = 4; x < 32; x += 8) letters += letterOf(stage.pixel(x, y));
        letters += '/';
    }
    return letters;
}

inline cc::Node* rectangle(float x, float y, float width, float height, cc::Color4B color = cc::Color4B::RED)
{
    auto* layer = cc::LayerColor::create(color, width, height);
    layer->setPosition(x, y);
    return layer;
}

/// Creates a texture with a square field for each letter, row by row from the top.
inline cc::RefPtr<cc::Texture2D> picture(std::string_view letters, int columns, int fieldSize = 8)
{
    const int rows = int(letters.size()) / columns, width = columns * fieldSize, height = rows * fieldSize;
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const auto color = colorOf(letters[y / fieldSize * columns + x / fieldSize]);
            pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
        }
    auto texture = cc::makeRef<cc::Texture2D>();
    texture->initWithData(pixels, cc::PixelFormat::RGBA8888, width, height);
    return texture;
}

}
