#pragma once

#include "engine/armature/display/DecorativeDisplay.h"

namespace ccs {

class Bone;

/// Makes the nodes that bones show, and fits those of scripts to a bone.
namespace DisplayFactory {

/// From the description that it has. Without a node where the frame, the armature or the file is missing.
void createDisplay(Bone& bone, DecorativeDisplay& slot);
/// The same from a copy of another description. One of no known type changes nothing.
void addDisplay(Bone& bone, DecorativeDisplay& slot, const DisplayData& displayData);
/// Lets go of what it had, which can be used anywhere then.
void release(Bone& bone, DecorativeDisplay& slot);
/// Takes a node and describes it. `skinData` is for a skin.
void addDisplay(Bone& bone, DecorativeDisplay& slot, cc::Node* display, const Pose& skinData);

}

}
