#pragma once

#include <cstdint>
#include <vector>

namespace cc {

/// A queued command. Sorting moves it, so it is small: it holds only the index of its data in the DrawList.
struct RenderCommand {
    enum class Type { QUADS, FUNCTION, GROUP };

    Type type = Type::QUADS;
    float globalOrder = 0;
    std::uint32_t index = 0;   // of the first quad, the function or the group
    std::uint32_t quadCount = 0, material = 0;
    std::uint32_t run = 0;       // commands of one run are drawn together
    std::uint32_t arrival = 0;   // set by the queue; sorts commands with equal global order
};

/// The commands of a frame, or of a group in it.
class RenderQueue {
public:
    /// Adds a command. Quads that continue those of the last command are merged into it, so one command may draw
    /// thousands of sprites.
    void push_back(const RenderCommand& command);
    bool isSorted() const { return _isSorted; }
    void sort();                     // by global order, then by arrival
    void gather();                   // sorts by run
    void take(RenderQueue& other);   // moves all commands of `other` to this queue
    void pop_back() { _commands.pop_back(); }
    void clear();   // keeps the memory for the next frame
    bool empty() const { return _commands.empty(); }

    auto begin() { return _commands.begin(); }
    auto end() { return _commands.end(); }
    auto begin() const { return _commands.begin(); }
    auto end() const { return _commands.end(); }

private:
    std::vector<RenderCommand> _commands;
    bool _isSorted = true;
};

}
