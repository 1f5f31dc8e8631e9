#pragma once

#include "engine/2d/node/Node.h"
#include "engine/armature/display/ColliderDetector.h"

namespace ccs {

/// One of the things that a bone can show, with what belongs to it. Each member may be null.
class DecorativeDisplay : public cc::Ref {
public:
    cc::RefPtr<cc::Node> display;
    cc::RefPtr<DisplayData> displayData;
    cc::RefPtr<ColliderDetector> colliderDetector;
};

}
