#include "engine/3d/scene/SceneNode.h"

namespace H3D {

void SceneNode::setFlags(int flags, bool recursive)
{
    _flags = flags;
    if (!recursive) return;
    for (SceneNode* child : _children) child->setFlags(flags, true);
}

void SceneNode::setTransform(const Matrix4f& matrix)
{
    _relTrans = matrix;
    if (_reflected) mirror();
    onTransformSet();
    markDirty();
}

void SceneNode::setReflection(bool reflected)
{
    if (reflected == _reflected) return;
    _reflected = reflected;
    mirror();
    markDirty();
}

bool SceneNode::checkTransformFlag(bool reset)
{
    if (!reset) return _transformed;
    updateTree();   // resets _moved, or the next movement would not set _transformed
    return std::exchange(_transformed, false);
}

void SceneNode::updateTree()
{
    SceneNode* top = this;
    while (top->_parent && top->_parent->_moved) top = top->_parent;
    top->updateSubtree();
}

bool SceneNode::setParamF(int param, int compIdx, float value)
{
    float* stored = findParamF(param, compIdx);
    if (!stored) return false;
    *stored = value;
    onParamFSet(param, compIdx);
    return true;
}

std::string* SceneNode::findParamStr(int param)
{
    return param == NameStr ? &_name : param == AttachmentStr ? &_attachment : nullptr;
}

OcclusionQuery& SceneNode::getOcclusionQuery(int occSet)
{
    if (occSet >= std::ssize(_occlusionQueries)) _occlusionQueries.resize(occSet + 1);
    return _occlusionQueries[occSet];
}

void SceneNode::markDirty()
{
    markMoved();
    requestUpdate();
}

void SceneNode::requestUpdate()
{
    _dirty = true;
    for (SceneNode* above = _parent; above && !above->_dirty; above = above->_parent) above->_dirty = true;
}

/// Makes a camera the owner of this node and all nodes below it. Cameras that own nodes themselves keep them.
void SceneNode::joinCamera(std::uint64_t owner)
{
    if (_ownerCamera == _serial) return;
    _ownerCamera = owner;
    for (SceneNode* child : _children) child->joinCamera(owner);
}

void SceneNode::markMoved()
{
    if (_moved) return;
    _dirty = _moved = _transformed = true;
    for (SceneNode* child : _children) child->markMoved();
}

void SceneNode::updateSubtree()
{
    if (!_dirty) return;
    if (_moved) _absTrans = _parent ? fastMult43(_parent->_absTrans, _relTrans) : _relTrans;
    _dirty = _moved = false;
    onPostUpdate();
    for (SceneNode* child : _children) child->updateSubtree();
    onFinishedUpdate();
}

void SceneNode::mirror() { _relTrans = fastMult43(_relTrans, compose({}, {}, {-1, 1, 1})); }

}
