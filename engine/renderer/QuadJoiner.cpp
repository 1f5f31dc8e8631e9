#include "engine/renderer/QuadJoiner.h"

#include "engine/math/View.h"

#include <algorithm>

namespace cc {

std::uint32_t QuadJoiner::add(Kind kind, std::span<const V3F_C4B_T2F_Quad> quads)
{
    if (!kind.isClip && !_kinds.empty() && _kinds.back() == kind) {
        const auto last = std::uint32_t(_firstRun + _kinds.size() - 1);
        _waiting.push_back({last, quads});
        return last;
    }
    constexpr int maxRuns = 64;        // number of runs that are searched
    constexpr int maxFailures = 256;   // if that many quads overlap others, searching would only cost time
    if (_failures == maxFailures) return startRun(kind);
    const auto recent = std::span(_kinds).last(std::min<std::size_t>(_kinds.size(), maxRuns));
    const auto found = std::ranges::find(recent.rbegin(), recent.rend(), kind);
    if (found != recent.rend()) {
        if (_entries.empty()) _cells.fill(0);
        for (const Piece& piece : _waiting) enter(piece);
        _waiting.clear();
        const Piece joined{std::uint32_t(_firstRun + _kinds.size() - 1 - (found - recent.rbegin())), quads};
        if (isFree(joined)) {
            enter(joined);
            _failures = 0;
            return joined.run;
        }
        ++_failures;
    }
    const std::uint32_t run = startRun(kind);
    _waiting.push_back({run, quads});
    return run;
}

std::uint32_t QuadJoiner::addOther()
{
    const auto run = std::uint32_t(_firstRun + _kinds.size());
    clear();
    _firstRun = _floor = run + 1;
    return run;
}

void QuadJoiner::clear()
{
    _kinds.clear();
    _waiting.clear();
    _entries.clear();
    _firstRun = _floor = 0;
}

/// The bounding box of the quads. False if they have depth, or coordinates that aren't finite.
bool QuadJoiner::findBox(std::span<const V3F_C4B_T2F_Quad> quads, Box& box)
{
    const Vec3& first = quads.front().tl.vertices;
    Box found{first.x, first.y, first.x, first.y};   // stays in registers; `box` would be written for each corner
    for (const auto& quad : quads)
        for (const auto* corner : {&quad.tl, &quad.bl, &quad.tr, &quad.br}) {
            const auto& [x, y, z] = corner->vertices;
            if (!(z == 0 && x - x == 0 && y - y == 0)) return false;
            found = {
                std::min(found.left, x), std::min(found.bottom, y), std::max(found.right, x), std::max(found.top, y)};
        }
    box = found;
    return true;
}

/// The cells that the box covers. False if they are too many to be worth the time.
bool QuadJoiner::findCells(const Box& box, Cells& cells)
{
    constexpr int maxCells = side * side / 2;
    const Size& window = View::size;
    const auto cell = [](float position, float length) {
        return int(std::clamp(position / length, 0.0f, 0.999f) * side);
    };
    cells = {cell(box.left, window.width), cell(box.bottom, window.height), cell(box.right, window.width),
        cell(box.top, window.height)};
    return (cells.right - cells.left + 1) * (cells.top - cells.bottom + 1) <= maxCells;
}

std::uint32_t QuadJoiner::startRun(Kind kind)
{
    _kinds.push_back(kind);
    return std::uint32_t(_firstRun + _kinds.size() - 1);
}

void QuadJoiner::enter(const Piece& piece)
{
    constexpr std::size_t maxEntries = 1 << 14;
    Box box;
    Cells cells;
    if (_entries.size() > maxEntries || !findBox(piece.quads, box) || !findCells(box, cells)) {
        _floor = std::max(_floor, piece.run + isClip(piece.run));
        return;
    }
    for (int y = cells.bottom; y <= cells.top; ++y)
        for (int x = cells.left; x <= cells.right; ++x) {
            std::uint32_t& last = _cells[y * side + x];
            _entries.push_back({box, piece.run, last});
            last = std::uint32_t(_entries.size());
        }
}

/// Whether the piece overlaps no later run and, if it is a clip, no other clip of its own run.
bool QuadJoiner::isFree(const Piece& piece) const
{
    Box box;
    Cells cells;
    const std::uint32_t firstRun = piece.run + !isClip(piece.run);
    int left = 256;   // number of checks that take as long as a draw call
    if (piece.run < _floor || !findBox(piece.quads, box) || !findCells(box, cells)) return false;
    for (int y = cells.bottom; y <= cells.top; ++y)
        for (int x = cells.left; x <= cells.right; ++x)
            for (std::uint32_t i = _cells[y * side + x]; i; i = _entries[i - 1].next) {
                const auto& [other, run, next] = _entries[i - 1];
                const bool touches = other.left < box.right && box.left < other.right && other.bottom < box.top &&
                                     box.bottom < other.top;
                if ((run >= firstRun && touches) || --left == 0) return false;
            }
    return true;
}

}
