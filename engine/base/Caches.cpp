#include "engine/base/Caches.h"

#include <utility>
#include <vector>

namespace cc::caches {

namespace {

std::vector<std::function<void()>> purges, ends;

}

void onPurge(std::function<void()> purge) { purges.push_back(std::move(purge)); }

void onEnd(std::function<void()> end) { ends.push_back(std::move(end)); }

void purge()
{
    // Iterate over a copy, because a purge may create a cache that registers itself.
    for (auto& purge : std::vector(purges)) purge();
}

void end()
{
    while (!ends.empty()) {
        auto end = std::move(ends.back());
        ends.pop_back();
        end();
    }
    purges.clear();
}

}
