#include "engine/action/Follow.h"

#include "engine/2d/node/Node.h"
#include "engine/director/Director.h"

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

void Follow::step(float)
{
    const Size& window = Director::getInstance()->getWinSize();
    Vec2 position = Vec2(window.width / 2, window.height / 2) - _followedNode->getPosition();
    if (_boundarySet) {
        // A world smaller than the window rests in its middle.
        auto clamp = [](float position, float lowest, float highest) {
            return lowest > highest ? (lowest + highest) / 2 : std::clamp(position, lowest, highest);
        };
        position.x = clamp(position.x, window.width - _boundary.getMaxX(), -_boundary.getMinX());
        position.y = clamp(position.y, window.height - _boundary.getMaxY(), -_boundary.getMinY());
    }
    _target->setPosition(position);
}

}
