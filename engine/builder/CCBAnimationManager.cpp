#include "engine/builder/CCBAnimationManager.h"

#include "engine/2d/particle/ParticleSystem.h"
#include "engine/base/Complaint.h"
#include "engine/builder/AnimatedProperty.h"
#include "engine/builder/CCBActions.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/action/Speed.h"

namespace ccb {

using namespace cc;

namespace {

void run(Node& node, ActionInterval* action, float speed)
{
    if (!action) return;
    if (speed == 1) node.runAction(action);
    else node.runAction(Speed::create(action, speed));
}

void resetParticlesBelow(const Node& node)
{
    for (Node* child : node.getChildren()) {
        if (auto* particles = dynamic_cast<ParticleSystem*>(child)) particles->resetSystem();
        resetParticlesBelow(*child);
    }
}

/// Waits for each keyframe, and then runs the action for its value, if there is one.
Sequence* actionForChannel(const CCBSequenceProperty* channel, auto actionFor)
{
    if (!channel) return nullptr;
    Vector<FiniteTimeAction*> actions;
    float lastTime = 0;
    for (const CCBKeyframe& keyframe : channel->keyframes) {
        const float gap = keyframe.time - lastTime;
        lastTime = keyframe.time;
        if (gap > 0) actions.pushBack(DelayTime::create(gap));
        if (FiniteTimeAction* action = actionFor(keyframe.value)) actions.pushBack(action);
    }
    return Sequence::create(actions);
}

std::string keyOf(TargetType target, const std::string& name) { return std::to_string(int(target)) + ":" + name; }

}

CCBAnimationManager::CCBAnimationManager() = default;

CCBAnimationManager::~CCBAnimationManager()
{
    if (Node* root = getRootNode()) root->stopAllActions();
    // A node that was removed from the scene still has the paused actions of a timeline, which would keep it alive
    // forever.
    for (const auto& [_, animated] : _animatedNodes) {
        Node* node = animated.node.get();
        if (node && !node->getParent() && !animated.sequences.empty()) node->stopAllActions();
    }
}

// ---- playing

void CCBAnimationManager::runAnimationsForSequenceIdTweenDurationWithSpeed(int id, float tweenDuration, float speed)
{
    const RefPtr keep(this);   // the root's actions may hold the last reference to the root, which owns this object
    const RefPtr root(getRootNode());
    CCBSequence* sequence = getSequence(id);
    if (!root || !sequence) return;

    root->stopAllActions();
    resetParticlesBelow(*root);
    // The root's actions start last: so its callbacks find all nodes at the same time of the sequence, even at its end.
    for (const bool isRoot : {false, true})
        for (const auto& [_, animated] : _animatedNodes)
            if ((animated.node.get() == root) == isRoot) start(animated, id, tweenDuration, speed);
    run(*root, actionForCallbackChannel(sequence->callbackChannel), speed);
    run(*root, actionForSoundChannel(sequence->soundChannel), speed);
    // Last, because it may stop all other actions.
    run(*root, makeCompletion(sequence->duration + tweenDuration), speed);
    _runningSequence = sequence;
    _speed = speed;
}

void CCBAnimationManager::runAnimationsForSequenceIdTweenDuration(int id, float tweenDuration)
{
    runAnimationsForSequenceIdTweenDurationWithSpeed(id, tweenDuration, 1);
}

void CCBAnimationManager::runAnimationsForSequenceNamedTweenDurationWithSpeed(
    const std::string& name, float tweenDuration, float speed)
{
    const int id = getSequenceId(name);
    if (id == CCBSequence::none) return complain("CCBAnimationManager: there is no sequence '" + name + "'");
    runAnimationsForSequenceIdTweenDurationWithSpeed(id, tweenDuration, speed);
}

void CCBAnimationManager::runAnimationsForSequenceNamedTweenDuration(const std::string& name, float tweenDuration)
{
    runAnimationsForSequenceNamedTweenDurationWithSpeed(name, tweenDuration, 1);
}

void CCBAnimationManager::runAnimationsForSequenceNamedWithSpeed(const std::string& name, float speed)
{
    runAnimationsForSequenceNamedTweenDurationWithSpeed(name, 0, speed);
}

void CCBAnimationManager::runAnimationsForSequenceNamed(const std::string& name)
{
    runAnimationsForSequenceNamedWithSpeed(name, 1);
}

const char* CCBAnimationManager::getRunningSequenceName() const
{
    return _runningSequence ? _runningSequence->name.c_str() : nullptr;
}

void CCBAnimationManager::setDelegate(CCBAnimationManagerDelegate* delegate)
{
    _delegate = delegate;
    _keptDelegate = dynamic_cast<Ref*>(delegate);
}

// ---- the timelines

CCBSequence* CCBAnimationManager::getSequence(int id) const
{
    const auto found = std::ranges::find(_sequences, id, &CCBSequence::sequenceId);
    return id == CCBSequence::none || found == _sequences.end() ? nullptr : *found;
}

int CCBAnimationManager::getSequenceId(const std::string& name) const
{
    const auto found = std::ranges::find(_sequences, name, &CCBSequence::name);
    return found == _sequences.end() ? CCBSequence::none : (*found)->sequenceId;
}

float CCBAnimationManager::getSequenceDuration(const std::string& name) const
{
    const CCBSequence* sequence = getSequence(getSequenceId(name));
    return sequence ? sequence->duration : 0;
}

Sequence* CCBAnimationManager::actionForCallbackChannel(CCBSequenceProperty* channel) const
{
    return actionForChannel(channel, [this](const Value& callback) {
        return makeCallback(TargetType(elementOf(callback, 1).asInt()), elementOf(callback, 0).asString());
    });
}

Sequence* CCBAnimationManager::actionForSoundChannel(CCBSequenceProperty* channel) const
{
    return actionForChannel(channel, [](const Value& sound) {
        const auto number = [&](std::size_t index) { return elementOf(sound, index).asFloat(); };
        return CCBSoundEffect::actionWithSoundFile(elementOf(sound, 0).asString(), number(1), number(2), number(3));
    });
}

// ---- the nodes

const Size& CCBAnimationManager::getContainerSize(Node* parent) const
{
    return parent ? parent->getContentSize() : _rootContainerSize;
}

void CCBAnimationManager::addNode(Node* node, NodeSequences sequences)
{
    if (node) entryOf(*node).sequences = std::move(sequences);
}

void CCBAnimationManager::setBaseValue(const Value& value, Node* node, const std::string& name)
{
    if (node) entryOf(*node).bases[name].value = value;
}

void CCBAnimationManager::setObject(Ref* object, Node* node, const std::string& name)
{
    if (node) entryOf(*node).bases[name].object = object;
}

Ref* CCBAnimationManager::getObject(Node* node, const std::string& name) const
{
    const auto animated = node ? _animatedNodes.find(node->getObjectID()) : _animatedNodes.end();
    if (animated == _animatedNodes.end()) return nullptr;
    const auto base = animated->second.bases.find(name);
    return base == animated->second.bases.end() ? nullptr : base->second.object.get();
}

void CCBAnimationManager::moveAnimationsFromNode(Node* from, Node* to)
{
    if (!from || !to) return;
    auto moved = _animatedNodes.extract(from->getObjectID());
    if (!moved) return;
    moved.mapped().node = to;
    entryOf(*to) = std::move(moved.mapped());
}

// ---- callback keyframes

void CCBAnimationManager::setOwner(Ref* owner)
{
    // Keep only an owner that handles callbacks. Any other object may be destroyed without notice.
    _owner = dynamic_cast<CCBSelectorResolver*>(owner) ? owner : nullptr;
}

void CCBAnimationManager::addKeyframeCallback(TargetType target, const std::string& name)
{
    _keyframeCallbacks.emplace_back(keyOf(target, name));
}

void CCBAnimationManager::setCallFunc(CallFunc* callFunc, const std::string& key) { _callFuncs[key] = callFunc; }

// ----

CCBAnimationManager::AnimatedNode& CCBAnimationManager::entryOf(Node& node)
{
    AnimatedNode& animated = _animatedNodes[node.getObjectID()];
    animated.node = &node;
    return animated;
}

void CCBAnimationManager::start(const AnimatedNode& animated, int id, float tweenDuration, float speed)
{
    const RefPtr node(animated.node.get());
    if (!node || animated.sequences.empty()) return;
    node->stopAllActions();

    static const CCBKeyframe noBase;
    static const NodeSequences::mapped_type noProperties;
    const auto& properties = animated.sequences.contains(id) ? animated.sequences.at(id) : noProperties;
    const Size container = getContainerSize(node->getParent());

    for (const auto& [name, track] : properties) {
        const CCBKeyframe& base = animated.bases.contains(name) ? animated.bases.at(name) : noBase;
        const AnimatedProperty property(*node, name, base.value, container);
        const auto& keyframes = track->keyframes;
        float toStart = tweenDuration;
        // A fast sequence may leave the first keyframe before the end of the tween. Then both would change the property
        // at the same time, and it would end with a wrong value.
        if (speed > 1 && keyframes.size() > 1)
            toStart = std::min(toStart, (tweenDuration + keyframes.front().time) / speed);
        if (!keyframes.empty()) property.goTo(keyframes.front(), toStart);
        else if (&base != &noBase) property.goTo(base, tweenDuration);
        run(*node, property.actionThrough(keyframes, tweenDuration), speed);
    }
    for (const auto& [name, base] : animated.bases)   // reset the properties that only other sequences animate
        if (!properties.contains(name)) AnimatedProperty(*node, name, base.value, container).goTo(base, tweenDuration);
}

Sequence* CCBAnimationManager::makeCompletion(float seconds)
{
    return Sequence::create(DelayTime::create(seconds), CallFunc::create([weak = WeakPtr(this), run = ++_run] {
        CCBAnimationManager* manager = weak.get();
        if (manager && manager->_run == run) manager->sequenceCompleted();
    }));
}

void CCBAnimationManager::sequenceCompleted()
{
    const RefPtr keep(this);
    const RefPtr<CCBSequence> completed = std::exchange(_runningSequence, nullptr);
    if (!completed) return;   // a script has run the action a second time
    _lastCompletedSequenceName = completed->name;
    runAnimationsForSequenceIdTweenDurationWithSpeed(completed->chainedSequenceId, 0, _speed);
    const RefPtr keepDelegate(_keptDelegate);
    if (_delegate) _delegate->sequenceDidComplete(completed->name);
}

CallFunc* CCBAnimationManager::makeCallback(TargetType targetType, const std::string& name) const
{
    if (_isJSControlled) {
        const auto found = _callFuncs.find(keyOf(targetType, name));
        return found != _callFuncs.end() && found->second ? found->second->clone() : nullptr;
    }

    Ref* target = chooseTarget(targetType, getRootNode(), _owner);
    auto* resolver = dynamic_cast<CCBSelectorResolver*>(target);
    const auto handler = resolver && !name.empty() ? resolver->resolveCallFuncSelector(target, name) : nullptr;
    if (!handler) return nullptr;
    CallFunc* call = CallFuncN::create(handler);
    call->setTargetCallback(target);
    return call;
}

}
