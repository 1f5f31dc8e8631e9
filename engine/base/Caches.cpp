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
    for (auto& purge : std::vector(purges)) purge();   // of a copy: one may make a cache that registers itself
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
