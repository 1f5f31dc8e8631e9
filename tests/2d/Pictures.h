#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/texture/Texture2D.h"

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

/// What colorOf turns back: '.' for black, '?' for anything that has no letter.
inline char letterOf(const cc::Color4B& color)
{
    for (char letter : {'r', 'g', 'b', 'w'})
        if (color == colorOf(letter)) return letter;
    return color == cc::Color4B::BLACK ? '.' : '?';
}

/// A texture with a square field for each letter, row by row from the top.
inline cc::RefPtr<cc::Texture2D> picture(std::string_view letters, int columns, int fieldSize = 8)
{
    const int rows = int(letters.size()) / columns, width = columns * fieldSize, height = rows * fieldSize;
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const auto color = colorOf(letters[y / fieldSize * columns + x / fieldSize]);
            pixels.insert(pixels.end(), {color.r, color.g, color.b, color.a});
        }
    auto texture = cc::RefPtr<cc::Texture2D>::adopt(new cc::Texture2D);
    texture->initWithData(pixels, cc::PixelFormat::RGBA8888, width, height);
    return texture;
}

}
