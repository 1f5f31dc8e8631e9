#include "engine/scene/event/Touch.h"
#include "engine/scene/node/Node.h"

#include <limits>

namespace cc {

// ---- properties

void Node::setPosition(const Vec2& position)
{
    if (position.equals(_position)) return;
    _position = position;
    markTransformDirty();
    if (_holdsBodies) s_updateBodies(*this, NodeChange::MOVED);
}

void Node::setPosition3D(const Vec3& position)
{
    change(_positionZ, position.z);
    setPosition(Vec2(position.x, position.y));
}

void Node::setPositionZ(float positionZ)
{
    if (positionZ == _positionZ) return;
    change(_positionZ, positionZ);
    setGlobalZOrder(positionZ);
}

void Node::setScaleX(float scaleX) { change(_scaleX, scaleX); }

void Node::setScaleY(float scaleY) { change(_scaleY, scaleY); }

void Node::setScaleZ(float scaleZ) { change(_scaleZ, scaleZ); }

void Node::setScale(float scale)
{
    change(_scaleX, scale);
    change(_scaleY, scale);
    change(_scaleZ, scale);
}

void Node::setScale(float scaleX, float scaleY)
{
    change(_scaleX, scaleX);
    change(_scaleY, scaleY);
}

void Node::setRotation(float rotation)
{
    if (rotation == _rotationSkewX && rotation == _rotationSkewY) return;
    _rotationSkewX = _rotationSkewY = rotation;
    markTransformDirty();
    if (_holdsBodies && _physicsBody) s_updateBodies(*this, NodeChange::ROTATED);
}

void Node::setRotation3D(const Vec3& rotation)
{
    change(_rotation3DX, rotation.x);
    change(_rotation3DY, rotation.y);
    setRotation(rotation.z);
}

void Node::setRotationSkewX(float rotationX) { change(_rotationSkewX, rotationX); }

void Node::setRotationSkewY(float rotationY) { change(_rotationSkewY, rotationY); }

void Node::setSkewX(float skewX) { change(_skewX, skewX); }

void Node::setSkewY(float skewY) { change(_skewY, skewY); }

void Node::setAnchorPoint(const Vec2& anchorPoint)
{
    const bool heldByBody = _physicsBody && !anchorPoint.equals(Vec2::ANCHOR_MIDDLE);
    if (heldByBody || anchorPoint.equals(_anchorPoint)) return;
    _anchorPoint = anchorPoint;
    updateAnchorPointInPoints();
}

void Node::setContentSize(const Size& contentSize)
{
    if (contentSize.equals(_contentSize)) return;
    _contentSize = contentSize;
    updateAnchorPointInPoints();
}

void Node::updateAnchorPointInPoints()
{
    _anchorPointInPoints = {_contentSize.width * _anchorPoint.x, _contentSize.height * _anchorPoint.y};
    markTransformDirty();
}

void Node::setVisible(bool visible) { change(_visible, visible); }

void Node::ignoreAnchorPointForPosition(bool ignore) { change(_ignoreAnchorPointForPosition, ignore); }

void Node::setAdditionalTransform(const Mat4* additionalTransform)
{
    if (!additionalTransform) _additionalTransform = nullptr;
    else if (_additionalTransform) *_additionalTransform = *additionalTransform;
    else _additionalTransform = std::make_unique<Mat4>(*additionalTransform);
    markTransformDirty();
}

void Node::setAdditionalTransform(const AffineTransform& additionalTransform)
{
    Mat4 transform;
    CGAffineToGL(additionalTransform, transform.m);
    setAdditionalTransform(&transform);
}

void Node::copyAdditionalTransform(const Node* other)
{
    if (_additionalTransform || other->_additionalTransform) setAdditionalTransform(other->_additionalTransform.get());
}

// ---- matrices

namespace {

struct Turn {
    float cos = 1, sin = 0;

    explicit Turn(float degreesClockwise)
    {
        if (degreesClockwise == 0) return;
        const float radians = -degreesClockwise * degreesToRadians;
        cos = std::cos(radians);
        sin = std::sin(radians);
    }
};

AffineTransform affine(const Mat4& transform)
{
    AffineTransform result;
    GLToCGAffine(transform.m, &result);
    return result;
}

}

const Mat4& Node::getNodeToParentTransform() const
{
    if (!_transformDirty) return _transform;
    _transformDirty = false;

    const Turn x(_rotationSkewX);
    const Turn y = _rotationSkewY == _rotationSkewX ? x : Turn(_rotationSkewY);
    const Vec2 anchor = _anchorPointInPoints;
    const bool isSkewed = _skewX != 0 || _skewY != 0;
    Vec2 origin = _position;
    if (_ignoreAnchorPointForPosition) origin += anchor;
    if (!isSkewed) {
        origin.x += x.sin * anchor.y * _scaleY - y.cos * anchor.x * _scaleX;
        origin.y += -y.sin * anchor.x * _scaleX - x.cos * anchor.y * _scaleY;
    }
    using Column = Mat4::Column;
    _transform.set(Column{y.cos * _scaleX, y.sin * _scaleX, 0, 0}, Column{-x.sin * _scaleY, x.cos * _scaleY, 0, 0},
        Column{0, 0, _scaleZ, 0}, Column{origin.x, origin.y, _positionZ, 1});

    // These rotate around the lower left corner, not around the anchor point.
    Mat4 rotation;
    if (_rotation3DY != 0) {
        Mat4::createRotationY(_rotation3DY * degreesToRadians, &rotation);
        _transform.multiply(rotation);
    }
    if (_rotation3DX != 0) {
        Mat4::createRotationX(_rotation3DX * degreesToRadians, &rotation);
        _transform.multiply(rotation);
    }
    if (isSkewed) {
        Mat4 skew;
        skew.m[1] = std::tan(_skewX * degreesToRadians);
        skew.m[4] = std::tan(_skewY * degreesToRadians);
        _transform.multiply(skew);
        float* m = _transform.m;
        m[12] -= m[4] * anchor.y + m[0] * anchor.x;
        m[13] -= m[5] * anchor.y + m[1] * anchor.x;
    }
    if (_additionalTransform) _transform.multiply(*_additionalTransform);
    return _transform;
}

void Node::setNodeToParentTransform(const Mat4& transform)
{
    markTransformDirty();
    _transform = transform;
    _transformDirty = false;
}

Mat4 Node::getParentToNodeTransform() const { return getNodeToParentTransform().getInversed(); }

Mat4 Node::getNodeToWorldTransform() const
{
    Mat4 transform = getNodeToParentTransform();
    for (const Node* node = _parent; node; node = node->_parent)
        transform = node->getNodeToParentTransform() * transform;
    return transform;
}

Mat4 Node::getWorldToNodeTransform() const { return getNodeToWorldTransform().getInversed(); }

AffineTransform Node::getNodeToParentAffineTransform() const { return affine(getNodeToParentTransform()); }

AffineTransform Node::getParentToNodeAffineTransform() const { return affine(getParentToNodeTransform()); }

AffineTransform Node::getNodeToWorldAffineTransform() const
{
    AffineTransform transform = getNodeToParentAffineTransform();
    for (const Node* node = _parent; node; node = node->_parent)
        transform = AffineTransformConcat(transform, node->getNodeToParentAffineTransform());
    return transform;
}

AffineTransform Node::getWorldToNodeAffineTransform() const
{
    return AffineTransformInvert(getNodeToWorldAffineTransform());
}

void Node::updateTransform()
{
    for (Node* child : _children) child->updateTransform();
}

// ---- coordinates

Rect Node::getBoundingBox() const
{
    return RectApplyAffineTransform(Rect(Vec2::ZERO, getContentSize()), getNodeToParentAffineTransform());
}

Vec2 Node::convertToNodeSpace(const Vec2& worldPoint) const
{
    // Ignore the depth, so that a node that is rotated about x or y is touched where it is seen.
    const auto [a, b, c, d, left, bottom] = affine(getNodeToWorldTransform());
    const double x = worldPoint.x - left, y = worldPoint.y - bottom, area = double(a) * d - double(b) * c;
    // A node that is scaled to 0 has no area, and no touch may hit it.
    constexpr float nowhere = std::numeric_limits<float>::infinity();
    return area != 0 ? Vec2((d * x - c * y) / area, (a * y - b * x) / area) : Vec2(nowhere, nowhere);
}

Vec2 Node::convertToWorldSpace(const Vec2& nodePoint) const
{
    return PointApplyTransform(nodePoint, getNodeToWorldTransform());
}

Vec2 Node::convertToNodeSpaceAR(const Vec2& worldPoint) const
{
    return convertToNodeSpace(worldPoint) - _anchorPointInPoints;
}

Vec2 Node::convertToWorldSpaceAR(const Vec2& nodePoint) const
{
    const Mat4 transform = getNodeToWorldTransform();   // a label lays out its text here, which moves its anchor point
    return PointApplyTransform(nodePoint + _anchorPointInPoints, transform);
}

Vec2 Node::convertTouchToNodeSpace(Touch* touch) const { return convertToNodeSpace(touch->getLocation()); }

Vec2 Node::convertTouchToNodeSpaceAR(Touch* touch) const { return convertToNodeSpaceAR(touch->getLocation()); }

}
