#pragma once

#include "engine/base/Vector.h"
#include "engine/base/WeakPtr.h"
#include "engine/builder/CCBSequence.h"
#include "engine/builder/Connections.h"
#include "engine/builder/ScriptLists.h"

#include <map>

namespace cc {
class CallFunc;
class Sequence;
}

namespace ccb {

class CCBAnimationManagerDelegate {
public:
    virtual void sequenceDidComplete(const std::string& name) = 0;   // a chained sequence is already running then

protected:
    ~CCBAnimationManagerDelegate() = default;
};

/// Plays the timelines of one scene file, one at a time, as actions of its nodes. The root of the scene owns it as its
/// user object. If nodes are destroyed earlier, a timeline continues without them.
class CCBAnimationManager : public cc::Ref {
public:
    /// The keyframes for one node, by the ID of the sequence and the name of the property.
    using NodeSequences = std::map<int, std::map<std::string, cc::RefPtr<CCBSequenceProperty>>>;

    CCBAnimationManager();
    ~CCBAnimationManager() override;
    virtual bool init() { return true; }

    // ---- playing. This stops all other actions of the root and of the animated nodes. The nodes move to the start of
    // the sequence within `tweenDuration` seconds, or immediately if that is 0. Does nothing if there is no such
    // sequence.
    void runAnimationsForSequenceIdTweenDurationWithSpeed(int id, float tweenDuration, float speed);
    void runAnimationsForSequenceIdTweenDuration(int id, float tweenDuration);
    void runAnimationsForSequenceNamedTweenDurationWithSpeed(const std::string& name, float tweenDuration, float speed);
    void runAnimationsForSequenceNamedTweenDuration(const std::string& name, float tweenDuration);
    void runAnimationsForSequenceNamedWithSpeed(const std::string& name, float speed);
    void runAnimationsForSequenceNamed(const std::string& name);
    const char* getRunningSequenceName() const;   // null when none runs
    const std::string& getLastCompletedSequenceName() const { return _lastCompletedSequenceName; }
    void setDelegate(CCBAnimationManagerDelegate* delegate);   // retained if it is a Ref

    // ---- the timelines
    cc::Vector<CCBSequence*>& getSequences() { return _sequences; }
    void setSequences(const cc::Vector<CCBSequence*>& sequences) { _sequences = sequences; }
    CCBSequence* getSequence(int id) const;                     // null when there is none
    int getSequenceId(const std::string& name) const;           // or -1
    float getSequenceDuration(const std::string& name) const;   // or 0
    int getAutoPlaySequenceId() const { return _autoPlaySequenceId; }
    void setAutoPlaySequenceId(int id) { _autoPlaySequenceId = id; }
    // Null for a channel that does nothing.
    cc::Sequence* actionForCallbackChannel(CCBSequenceProperty* channel) const;
    cc::Sequence* actionForSoundChannel(CCBSequenceProperty* channel) const;

    // ---- the nodes
    cc::Node* getRootNode() const { return _rootNode.get(); }
    void setRootNode(cc::Node* root) { _rootNode = root; }
    const cc::Size& getRootContainerSize() const { return _rootContainerSize; }
    void setRootContainerSize(const cc::Size& size) { _rootContainerSize = size; }
    const cc::Size& getContainerSize(cc::Node* parent) const;   // for null, the size of the root's container
    void addNode(cc::Node* node, NodeSequences sequences);
    // The value that a property has in sequences without keyframes for it.
    void setBaseValue(const cc::Value& value, cc::Node* node, const std::string& name);
    void setObject(cc::Ref* object, cc::Node* node, const std::string& name);
    cc::Ref* getObject(cc::Node* node, const std::string& name) const;
    void moveAnimationsFromNode(cc::Node* from, cc::Node* to);

    // ---- callback keyframes. They call a native object, or an action that a script sets under a key such as
    // "1:onLanded".
    void setOwner(cc::Ref* owner);   // not retained, because it usually owns the scene
    void setJSControlled(bool byScripts) { _isJSControlled = byScripts; }
    void addKeyframeCallback(TargetType target, const std::string& name);
    const cc::ValueVector& getKeyframeCallbacks() const { return _keyframeCallbacks; }   // a key for each keyframe
    void setCallFunc(cc::CallFunc* callFunc, const std::string& key);   // applies when the next sequence starts

    // ---- named nodes and callbacks, for the script that controls the scene
    const std::string& getDocumentControllerName() const { return _documentControllerName; }
    void setDocumentControllerName(const std::string& name) { _documentControllerName = name; }
    ScriptLists& getDocumentLists() { return _documentLists; }
    void addDocumentOutletName(const std::string& name) { _documentLists.outletNames.emplace_back(name); }
    void addDocumentOutletNode(cc::Node* node) { _documentLists.outletNodes.add(node, getRootNode()); }
    const cc::ValueVector& getDocumentOutletNames() const { return _documentLists.outletNames; }
    cc::Vector<cc::Node*> getDocumentOutletNodes() const { return _documentLists.outletNodes.getLiving(); }
    void addDocumentCallbackName(const std::string& name) { _documentLists.callbackNames.emplace_back(name); }
    void addDocumentCallbackNode(cc::Node* node) { _documentLists.callbackNodes.add(node, getRootNode()); }
    void addDocumentCallbackControlEvents(int events) { _documentLists.callbackControlEvents.emplace_back(events); }
    const cc::ValueVector& getDocumentCallbackNames() const { return _documentLists.callbackNames; }
    cc::Vector<cc::Node*> getDocumentCallbackNodes() const { return _documentLists.callbackNodes.getLiving(); }
    const cc::ValueVector& getDocumentCallbackControlEvents() const { return _documentLists.callbackControlEvents; }

private:
    struct AnimatedNode {
        cc::WeakPtr<cc::Node> node;
        NodeSequences sequences;
        std::map<std::string, CCBKeyframe> bases;   // by the name of the property
    };

    AnimatedNode& entryOf(cc::Node& node);
    void start(const AnimatedNode& animated, int id, float tweenDuration, float speed);
    cc::Sequence* makeCompletion(float seconds);
    void sequenceCompleted();
    cc::CallFunc* makeCallback(TargetType target, const std::string& name) const;

    cc::Vector<CCBSequence*> _sequences;
    int _autoPlaySequenceId = 0;
    cc::WeakPtr<cc::Node> _rootNode;
    cc::Size _rootContainerSize;
    std::map<unsigned, AnimatedNode> _animatedNodes;   // by object ID, which is also the order in the file

    cc::RefPtr<CCBSequence> _runningSequence;
    unsigned _run = 0;   // counts the starts, so that only the last one can complete
    float _speed = 1;    // also for a chained sequence
    std::string _lastCompletedSequenceName;
    CCBAnimationManagerDelegate* _delegate = nullptr;
    cc::RefPtr<cc::Ref> _keptDelegate;

    bool _isJSControlled = false;
    cc::Ref* _owner = nullptr;
    cc::ValueVector _keyframeCallbacks;
    std::map<std::string, cc::RefPtr<cc::CallFunc>> _callFuncs;

    std::string _documentControllerName;
    ScriptLists _documentLists;
};

}
