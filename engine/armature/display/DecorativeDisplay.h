#pragma once

#include "engine/2d/node/Node.h"
#include "engine/armature/display/ColliderDetector.h"

namespace ccs {

/// A display of a bone, with its description and its colliders. Each member may be null.
class DecorativeDisplay : public cc::Ref {
public:
    cc::RefPtr<cc::Node> display;
    cc::RefPtr<DisplayData> displayData;
    cc::RefPtr<ColliderDetector> colliderDetector;
};

}
