#pragma once

#include "engine/action/Action.h"

namespace cc {

/// Moves its target, a layer with the whole world on it, so that one node of that world stays in the middle of the
/// window; if the target's parent is elsewhere, such as in a small view of the world, it takes that middle along. It ends
/// when that node leaves the stage.
class Follow : public Action {
public:
    /// With a boundary, nothing outside of that part of the world comes into sight.
    static Follow* create(Node* followedNode, const Rect& boundary = Rect::ZERO);   // null without a node
    Follow(Node* followedNode, const Rect& boundary);
    ~Follow() override;

    Follow* clone() const override;
    bool isDone() const override;
    void step(float dt) override;
    void letMove(const Vec2& from, const Vec2& to);   // the target, by another action
    void catchUp();                                   // with all that actions have moved since the step

    bool isBoundarySet() const { return _boundarySet; }
    void setBoundarySet(bool set) { _boundarySet = set; }

private:
    Vec2 getPlaceForTarget() const;
    Vec2 getPlaceInWorld() const;

    RefPtr<Node> _followedNode;
    Vec2 _placed;   // what it has given the target in this frame
    Vec2 _left;     // where actions have led that since: if it is elsewhere, the game has placed it
    Rect _boundary;
    bool _boundarySet;
};

}
