#include "engine/skeleton/SkeletonAnimation.h"
#include "script/api/common.h"
#include "script/host/tables.h"

namespace script {

using namespace cc;
using namespace sp;
using std::string;

namespace {

/// The table that a handler gets.
struct Notification {
    spEventType type;
    int trackIndex;
    string animation;
    int loopCount;
    const spEvent* event;
};
int give(Lua& lua, const Notification& data)
{
    static constexpr const char* typeNames[]{"start", "end", "complete", "event"};
    const char* type = std::size_t(data.type) < std::size(typeNames) ? typeNames[int(data.type)] : "";
    giveTable(
        lua, "type", type, "trackIndex", data.trackIndex, "animation", data.animation, "loopCount", data.loopCount);
    if (const spEvent* event = data.event) {
        giveTable(lua, "name", event->data->name, "intValue", event->intValue, "floatValue", event->floatValue,
            "stringValue", event->stringValue());
        lua_setfield(lua.state, -2, "eventData");
    }
    return 1;
}

void callHandler(SkeletonAnimation* node, int trackIndex, spEventType type, const spEvent* event, int loopCount)
{
    const Callback handler = ScriptHandlerMgr::getInstance()->getObjectHandler(node, HandlerType::SKELETON);
    if (!handler) return;
    const spTrackEntry* entry = node->getCurrent(trackIndex);
    handler(Notification{type, trackIndex, entry ? entry->animation->name : "", loopCount, event});
}

SkeletonAnimation* createSkeleton(const string& skeletonDataFile, const string& atlasFile, float scale = 1)
{
    auto* node = SkeletonAnimation::createWithFile(skeletonDataFile, atlasFile, scale);
    if (node) node->setAnimationListener(callHandler);
    return node;
}

/// A method that raises an error under this name when self or an argument is of the wrong kind.
template<auto engine, class... A> constexpr Function strict(const char* name)
{
    return Function(name, onSelfOrNil<SkeletonAnimation>(calls<engine>, with<A...>)).orError(name);
}

template<auto field, class T> void store(SkeletonAnimation& self, T value) { self.*field = value; }
template<auto field, class T> constexpr Function setter(const char* name) { return strict<store<field, T>, T>(name); }

}

const Classes skeletons = {
    CLASS(Skeleton, Node, PLAIN(setToSetupPose, setBonesToSetupPose, setSlotsToSetupPose, setSkin, onDraw),
        FN(getBlendFunc, with<>), FN(setBlendFunc, with<BlendFunc>)),

    CLASS(SkeletonAnimation, Skeleton, PLAIN(setMix, clearTracks), FN(clearTrack, with<>, with<int>),
        {"create", function([](auto&... a) { return createSkeleton(a...); }, with<string, string>,
                       with<string, string, OrEmpty<float>>)},
        {"setAnimation",
            [](SkeletonAnimation& self, int track, string name, bool loop) { self.setAnimation(track, name, loop); }},
        {"addAnimation", method<T>([](auto& self, auto&... a) { self.addAnimation(a...); }, with<int, string, bool>,
                             with<int, string, bool, float>)},
        {"onAnimationStateEvent",
            [](SkeletonAnimation& self, int track, spEventType type, Any /*event*/, int loopCount) {
                self.onAnimationStateEvent(track, type, nullptr, loopCount);   // scripts have no events to pass
            }},
        {"setBlendFunc", calls<setBlendFunc<T>>},
        strict<addHandler<HandlerType::SKELETON>, OnlyFunction>("registerSpEventHandler"),
        strict<removeHandler<HandlerType::SKELETON>>("unregisterSpEventHandler").orError("unregisterScriptHandler"),
        setter<&T::timeScale, float>("setTimeScale"), setter<&T::debugSlots, bool>("setDebugSlots"),
        setter<&T::debugBones, bool>("setDebugBones"), setter<&T::premultipliedAlpha, bool>("setPremultipliedAlpha")),
};

}
