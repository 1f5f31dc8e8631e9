#include "engine/renderer/RenderQueue.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace cc {

void RenderQueue::push_back(const RenderCommand& command)
{
    const float order = std::isnan(command.globalOrder) ? 0 : command.globalOrder;   // NaN can't be sorted
    if (!_commands.empty()) {
        RenderCommand& last = _commands.back();
        const bool areQuads = command.type == RenderCommand::Type::QUADS && last.type == command.type;
        const bool continues = areQuads && last.index + last.quadCount == command.index;
        if (continues && last.material == command.material && last.globalOrder == order) {
            last.quadCount += command.quadCount;
            return;
        }
        if (order < last.globalOrder) _isSorted = false;
    }
    RenderCommand& added = _commands.emplace_back(command);
    added.globalOrder = order;
    added.arrival = std::uint32_t(_commands.size());
}

void RenderQueue::sort()
{
    if (_isSorted) return;
    _isSorted = true;
    // A stable sort would need no arrival numbers, but allocates memory.
    std::ranges::sort(_commands, {}, [](const RenderCommand& c) { return std::pair(c.globalOrder, c.arrival); });
}

void RenderQueue::gather()
{
    for (std::uint32_t i = 0; auto& command : _commands) command.arrival = i++;
    std::ranges::sort(_commands, {}, [](const RenderCommand& c) { return std::pair(c.run, c.arrival); });
}

void RenderQueue::take(RenderQueue& other)
{
    for (const RenderCommand& command : other._commands) push_back(command);
    other.clear();
}

void RenderQueue::clear()
{
    _commands.clear();
    _isSorted = true;
}

}
