#include "engine/text/DistanceMap.h"

#include "engine/math/Geometry.h"
#include "engine/text/Font.h"

#include <algorithm>
#include <cmath>

namespace cc {

namespace {

constexpr int reach = 8;   // in pixels; a byte can't hold larger distances

/// The distance from the middle of a pixel to the edge of the letter. `direction` points into the letter, and `covered`
/// is the part of the pixel that the letter covers. The distance is negative if the edge is behind the middle.
float distanceToEdge(const Vec2& direction, float covered)
{
    const float x = std::max(std::fabs(direction.x), std::fabs(direction.y));
    const float y = std::min(std::fabs(direction.x), std::fabs(direction.y));
    if (y == 0) return 0.5f - covered;
    const float corner = 0.5f * y / x;   // if less is covered, the covered area is a triangle
    if (covered < corner) return 0.5f * (x + y) - std::sqrt(2 * x * y * covered);
    if (covered < 1 - corner) return (0.5f - covered) * x;
    return std::sqrt(2 * x * y * (1 - covered)) - 0.5f * (x + y);
}

}

void makeDistanceMap(GlyphPicture& letter)
{
    const auto& [width, height, pixels] = letter;
    std::vector<float> squares(pixels.size(), float(reach * reach));   // squared distances to the nearest edge
    const auto addEdge = [&](float x, float y) {
        const int left = std::max(int(x) - reach, 0), right = std::min(int(x) + reach + 1, width);
        const int top = std::max(int(y) - reach, 0), bottom = std::min(int(y) + reach + 1, height);
        for (int row = top; row < bottom; ++row) {
            float* square = &squares[row * width];
            const float rowSquare = (row - y) * (row - y);
            for (int i = left; i < right; ++i) square[i] = std::min(square[i], (i - x) * (i - x) + rowSquare);
        }
    };

    constexpr float diagonal = 1, straight = 1.4142136f;
    for (int y = 1; y < height - 1; ++y)
        for (int x = 1; x < width - 1; ++x) {
            const std::uint8_t* pixel = &pixels[y * width + x];
            const auto at = [&](int right, int down) { return float(pixel[down * width + right]); };
            if (*pixel == 0 || *pixel == 255) {   // an edge between two pixels
                if (std::abs(pixel[1] - *pixel) == 255) addEdge(x + 0.5f, y);
                if (std::abs(pixel[width] - *pixel) == 255) addEdge(x, y + 0.5f);
                continue;
            }
            Vec2 direction(
                diagonal * (at(1, -1) + at(1, 1) - at(-1, -1) - at(-1, 1)) + straight * (at(1, 0) - at(-1, 0)),
                diagonal * (at(-1, 1) + at(1, 1) - at(-1, -1) - at(1, -1)) + straight * (at(0, 1) - at(0, -1)));
            direction.normalize();
            const float distance = distanceToEdge(direction, *pixel / 255.0f);
            addEdge(x + direction.x * distance, y + direction.y * distance);
        }

    for (std::size_t i = 0; i < pixels.size(); ++i) {
        const float distance = std::sqrt(squares[i]);
        letter.pixels[i] = std::clamp(128 + 16 * (pixels[i] < 128 ? -distance : distance), 0.0f, 255.0f);
    }
}

}
