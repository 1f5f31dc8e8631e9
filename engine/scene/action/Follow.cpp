#include "engine/scene/action/Follow.h"

#include "engine/base/Complaint.h"
#include "engine/math/View.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/action/Shake3D.h"
#include "engine/scene/node/Scene.h"

#include <algorithm>

namespace cc {

Follow* Follow::create(Node* followedNode, const Rect& boundary)
{
    return followedNode ? autoreleased<Follow>(followedNode, boundary) : nullptr;
}

Follow::Follow(Node* followedNode, const Rect& boundary)
    : _followedNode(followedNode), _boundary(boundary), _boundarySet(!boundary.equals(Rect::ZERO))
{}
Follow::~Follow() = default;

Follow* Follow::clone() const { return autoreleased<Follow>(*this); }

bool Follow::isDone() const { return !_followedNode->isRunning(); }

void Follow::startWithTarget(Node* target)
{
    Action::startWithTarget(target);
    const Scene* scene = target->getScene();
    if (target->holdsBodies() && scene && scene != target && scene->getPhysicsWorld())
        complain("Bodies don't move along with their parent: run cc.Follow on the scene");
}

void Follow::step(float)
{
    if (!_followedNode->getParent()) return;
    _placed = _expected = getTargetPosition();
    Shake3D::setOwnPosition(*_target, _placed);
    _target->getActionManager()->catchUpLater(this);
}

void Follow::letMove(const Vec2& from, const Vec2& to)
{
    if (_expected == from) _expected = to;
}

void Follow::catchUp()
{
    if (!_target || isDone() || Shake3D::getOwnPosition(*_target) != _expected) return;
    // Add only the difference, so that other movements of the target in this frame, such as a shake, stay visible.
    Shake3D::setOwnPosition(*_target, _expected + (getTargetPosition() - _placed));
}

Vec2 Follow::getTargetPosition() const
{
    Vec2 eye = getFollowedPosition();   // the point of the world that will be in the centre of the window
    const Size& window = View::size;
    if (_boundarySet) {
        const auto [width, height] =
            RectApplyTransform(Rect(Vec2::ZERO, window), _target->getParentToNodeTransform()).size;
        // A world that is smaller than the window is centred.
        const auto clamp = [](float value, float low, float high, float visible) {
            return high - low < visible ? (low + high) / 2 : std::clamp(value, low + visible / 2, high - visible / 2);
        };
        eye.x = clamp(eye.x, _boundary.getMinX(), _boundary.getMaxX(), width);
        eye.y = clamp(eye.y, _boundary.getMinY(), _boundary.getMaxY(), height);
    }
    const Vec2 middle(window.width / 2, window.height / 2);
    return _target->getPosition() + middle - PointApplyTransform(eye, _target->getNodeToParentTransform());
}

Vec2 Follow::getFollowedPosition() const
{
    Vec2 position = _followedNode->getPosition();
    for (Node* above = _followedNode->getParent(); above != _target; above = above->getParent()) {
        // The target doesn't contain the followed node; it may be a background.
        if (!above) return _followedNode->getPosition();
        position = PointApplyTransform(position, above->getNodeToParentTransform());
    }
    return position;
}

}
