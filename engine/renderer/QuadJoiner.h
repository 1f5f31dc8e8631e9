#pragma once

#include "engine/math/Color.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace cc {

/// Finds quads that can be drawn with earlier ones of their material, since nothing between them touches them. So a screen of
/// buttons takes one call for all pictures and one for all letters, not two for each button.
class QuadJoiner {
public:
    struct Kind {
        std::uint32_t number;   // of the material, or for clips anything that tells them apart
        bool isClip = false;    // these must not touch each other either
        bool operator==(const Kind&) const = default;
    };

    /// The quads of a command, whose corners the program puts where they are. Answers the run that they belong to: runs are
    /// drawn one after the other, as they are numbered.
    std::uint32_t add(Kind kind, std::span<const V3F_C4B_T2F_Quad> quads);
    /// Something else, which may cover everything. It is a run of its own.
    std::uint32_t addOther();
    void clear();   // for another queue
    void startFrame() { _failures = 0; }

private:
    struct Box {
        float left, bottom, right, top;
    };
    struct Piece {
        std::uint32_t run;
        std::span<const V3F_C4B_T2F_Quad> quads;
    };
    struct Entry {
        Box box;
        std::uint32_t run, next;   // in the same cell
    };
    struct Cells {
        int left, bottom, right, top;
    };

    static bool findBox(std::span<const V3F_C4B_T2F_Quad> quads, Box& box);
    static bool findCells(const Box& box, Cells& cells);
    std::uint32_t startRun(Kind kind);
    void enter(const Piece& piece);
    bool isFree(const Piece& piece) const;
    bool isClip(std::uint32_t run) const { return _kinds[run - _firstRun].isClip; }

    static constexpr int side = 32;            // cells along each side of the window
    std::vector<Kind> _kinds;                  // of the runs since the last other thing
    std::uint32_t _firstRun = 0, _floor = 0;   // no earlier run than the floor can be joined
    int _failures = 0;                         // to join anything, one after the other
    std::vector<Piece> _waiting;               // to be entered into the cells: only if a material comes again
    std::vector<Entry> _entries;
    std::array<std::uint32_t, side * side> _cells;   // the last entry of each, plus 1
};

}
