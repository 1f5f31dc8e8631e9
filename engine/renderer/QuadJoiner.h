#pragma once

#include "engine/renderer/Vertex.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace cc {

/// Finds quads that can be drawn together with earlier quads of the same material, because nothing that is drawn
/// between them overlaps them. So a screen of buttons takes one draw call for all images and one for all letters, not
/// two for each button.
class QuadJoiner {
public:
    struct Kind {
        std::uint32_t number;   // index of the material, or the kind of clip
        bool isClip = false;    // clips of one run must not overlap each other either
        bool operator==(const Kind&) const = default;
    };

    /// Adds the quads of a command. Their program must not move the corners. Returns the number of the run that they
    /// belong to. Runs are drawn in the order of their numbers.
    std::uint32_t add(Kind kind, std::span<const V3F_C4B_T2F_Quad> quads);
    /// Adds any other command. It may cover the whole screen, so it gets a run of its own, and quads after it can't
    /// join the runs before it.
    std::uint32_t addOther();
    void clear();   // call it before each new queue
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
        std::uint32_t run, next;   // `next`: index of the cell's next entry, plus 1; or 0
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
    std::vector<Kind> _kinds;                  // of the runs since the last addOther
    std::uint32_t _firstRun = 0, _floor = 0;   // quads can't join runs before _floor
    int _failures = 0;                         // consecutive quads that could not join an earlier run
    std::vector<Piece> _waiting;               // entered into the cells only when a material occurs again
    std::vector<Entry> _entries;
    std::array<std::uint32_t, side * side> _cells;   // index of the first entry of each cell, plus 1; or 0
};

}
