#pragma once

#include "engine/base/Map.h"
#include "engine/base/Shared.h"
#include "engine/scene/sprite/Animation.h"

namespace cc {

/// The animations of the game, by name.
class AnimationCache : public Ref, public Shared<AnimationCache> {
public:
    bool init() { return true; }

    void addAnimation(Animation* animation, const std::string& name);
    void removeAnimation(const std::string& name);
    Animation* getAnimation(const std::string& name) const { return _animations.at(name); }   // null when there is none

    void addAnimationsWithFile(const std::string& plist);
    /// Sprite sheets that the dictionary names are searched for relative to the file `plist`.
    void addAnimationsWithDictionary(ValueMap dictionary, const std::string& plist);

private:
    Map<std::string, Animation*> _animations;
};

}
