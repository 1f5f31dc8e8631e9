#pragma once

#include "engine/scene/action/Action.h"

namespace cc {

/// Moves its target, a layer with the whole game world, so that one node of this world stays in the centre of the
/// window. If the target's parent is elsewhere, for example to show a small view of the world, the centre moves with
/// the parent. The action ends when the followed node leaves the scene. If an update function moves the node, call
/// `follow:step(0)` at its end. Otherwise the view is one frame late, and the node trembles.
class Follow : public Action {
public:
    /// With a boundary, only this part of the world can be seen. Null without a node.
    static Follow* create(Node* followedNode, const Rect& boundary = Rect::ZERO);
    Follow(Node* followedNode, const Rect& boundary);
    ~Follow() override;

    Follow* clone() const override;
    void startWithTarget(Node* target) override;
    bool isDone() const override;
    void step(float dt) override;
    void letMove(const Vec2& from, const Vec2& to);   // called after another action has moved the target
    void catchUp();                                   // follows movements by other actions since the step

    bool isBoundarySet() const { return _boundarySet; }
    void setBoundarySet(bool set) { _boundarySet = set; }

private:
    Vec2 getTargetPosition() const;
    Vec2 getFollowedPosition() const;

    RefPtr<Node> _followedNode;
    Vec2 _placed;   // position of the target that this action has set in this frame
    /// `_placed` with later movements by other actions. If the target is elsewhere, a script has moved it.
    Vec2 _expected;
    Rect _boundary;
    bool _boundarySet;
};

}
