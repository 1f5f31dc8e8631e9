#include "engine/scene/sprite/AnimationCache.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace cc {

namespace {

/// Format 1 lists the names of frames, format 2 has a dictionary for each frame. Unknown frames are skipped.
Vector<AnimationFrame*> readFrames(ValueVector& entries, int format)
{
    Vector<AnimationFrame*> frames;
    for (Value& entry : entries) {
        const bool named = format == 1;
        const std::string name = named ? entry.asString() : entry.asValueMap()["spriteframe"].asString();
        auto* spriteFrame = SpriteFrameCache::getInstance()->getSpriteFrameByName(name);
        if (!spriteFrame) continue;
        ValueMap& frame = entry.asValueMap();
        frames.pushBack(AnimationFrame::create(
            spriteFrame, named ? 1 : frame["delayUnits"].asFloat(), frame["notification"].asValueMap()));
    }
    return frames;
}

}

void AnimationCache::addAnimation(Animation* animation, const std::string& name)
{
    if (animation) _animations.insert(name, animation);
}

void AnimationCache::removeAnimation(const std::string& name) { _animations.erase(name); }

void AnimationCache::addAnimationsWithFile(const std::string& plist)
{
    auto* files = FileUtils::getInstance();
    addAnimationsWithDictionary(files->getValueMapFromFile(files->fullPathForFilename(plist)), plist);
}

void AnimationCache::addAnimationsWithDictionary(ValueMap dictionary, const std::string& plist)
{
    ValueMap& animations = dictionary["animations"].asValueMap();
    ValueMap& properties = dictionary["properties"].asValueMap();
    const int format = properties.empty() ? 1 : properties["format"].asInt();
    if (animations.empty() || format < 1 || format > 2) return log("%s: no animations of format 1 or 2", plist.c_str());
    for (const Value& sheet : properties["spritesheets"].asValueVector())
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(
            FileUtils::getInstance()->fullPathFromRelativeFile(sheet.asString(), plist));

    for (auto& [name, value] : animations) {
        ValueMap& animation = value.asValueMap();
        ValueVector& entries = animation["frames"].asValueVector();
        const auto frames = readFrames(entries, format);
        if (format == 1 ? frames.empty() : entries.empty()) continue;
        auto* result = Animation::create(frames, animation[format == 1 ? "delay" : "delayPerUnit"].asFloat());
        if (format == 2) {
            if (animation.contains("loops")) result->setLoops(animation["loops"].asInt());
            result->setRestoreOriginalFrame(animation["restoreOriginalFrame"].asBool());
        }
        addAnimation(result, name);
    }
}

}
