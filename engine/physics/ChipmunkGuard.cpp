#include "engine/physics/ChipmunkGuard.h"

#include <vector>

namespace cc {

static std::vector<ChipmunkGuard::News> waiting;
int ChipmunkGuard::s_depth = 0;

ChipmunkGuard::~ChipmunkGuard()
{
    if (s_depth == 1 && !waiting.empty()) {
        for (std::size_t i = 0; i < waiting.size(); ++i) {   // listeners may add more
            News news = std::move(waiting[i]);
            news();
        }
        waiting.clear();
    }
    --s_depth;
}

void ChipmunkGuard::tell(News news)
{
    const ChipmunkGuard guard;
    waiting.push_back(std::move(news));
}

}
