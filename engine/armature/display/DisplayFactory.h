#pragma once

#include "engine/armature/display/DecorativeDisplay.h"

namespace ccs {

class Bone;

/// Creates the nodes that bones show, and connects nodes from scripts with a bone.
namespace DisplayFactory {

/// Creates the node that slot.displayData describes. It stays null if the sprite frame, armature or file is missing.
void createDisplay(Bone& bone, DecorativeDisplay& slot);
/// Replaces the display by a new one that `displayData` describes. Does nothing if its type is unknown.
void addDisplay(Bone& bone, DecorativeDisplay& slot, const DisplayData& displayData);
/// Disconnects the display from the bone, so that it can be used elsewhere.
void release(Bone& bone, DecorativeDisplay& slot);
/// Uses an existing node as the display, and fills in its description. `skinData` is the pose of a Skin; other nodes
/// ignore it.
void addDisplay(Bone& bone, DecorativeDisplay& slot, cc::Node* display, const Pose& skinData);

}

}
