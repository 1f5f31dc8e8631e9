#pragma once

#include "engine/armature/display/ColliderDetector.h"
#include "engine/scene/node/Node.h"

namespace ccs {

/// A display of a bone, with its description and its colliders. Each member may be null.
class DecorativeDisplay : public cc::Ref {
public:
    cc::RefPtr<cc::Node> display;
    cc::RefPtr<DisplayData> displayData;
    cc::RefPtr<ColliderDetector> colliderDetector;
};

}
