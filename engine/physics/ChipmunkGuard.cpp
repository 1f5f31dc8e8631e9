#include "engine/physics/ChipmunkGuard.h"

#include <vector>

namespace cc {

static std::vector<ChipmunkGuard::Change> changes;
int ChipmunkGuard::s_depth = 0;

ChipmunkGuard::~ChipmunkGuard()
{
    if (s_depth == 1 && !changes.empty()) {
        for (std::size_t i = 0; i < changes.size(); ++i) {   // a change may bring more
            Change change = std::move(changes[i]);
            change();
        }
        changes.clear();
    }
    --s_depth;
}

void ChipmunkGuard::change(Change change)
{
    ChipmunkGuard guard;
    changes.push_back(std::move(change));
}

}
