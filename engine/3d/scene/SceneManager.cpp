#include "engine/3d/scene/SceneManager.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/scene/CameraNode.h"
#include "engine/3d/scene/ModelNode.h"

namespace H3D {

namespace {

constexpr std::size_t maxSceneNesting = 64;

int depthOf(const SceneNode& node)
{
    int depth = 0;
    for (const SceneNode* above = node.getParent(); above; above = above->getParent()) ++depth;
    return depth;
}

int heightOf(const SceneNode& node)
{
    int height = 1;
    for (const SceneNode* child : node.getChildren()) height = std::max(height, 1 + heightOf(*child));
    return height;
}

/// Whether the node can move below `parent` without a cycle, and without exceeding maxDepth.
bool fitsBelow(const SceneNode& node, const SceneNode& parent)
{
    for (const SceneNode* above = &parent; above; above = above->getParent())
        if (above == &node) return false;
    return depthOf(parent) + heightOf(node) <= SceneNode::maxDepth;
}

}

SceneManager::SceneManager()
{
    auto root = std::make_unique<GroupNode>();
    root->_name = "RootNode";
    root->_handle = rootHandle;
    _nodes.add(std::move(root));
}

void SceneManager::onGeometryLoaded(GeometryResource& geometry)
{
    for (const auto& node : _nodes.slots())
        if (node && node->_type == NodeType::Model) static_cast<ModelNode&>(*node).onGeometryLoaded(geometry);
}

SceneNode* SceneManager::addNode(std::unique_ptr<SceneNode> newNode, const std::string& name, SceneNode& parent)
{
    SceneNode& node = *newNode;
    if (!node.canAttach(parent) || !fitsBelow(node, parent) || _nodes.size() >= maxNodes) {
        Modules::log().write(
            LogMessage::DebugInfo, "Can't attach node '%s' to parent '%s'", name.c_str(), parent._name.c_str());
        return nullptr;
    }
    node._name = name;
    node._ownerCamera = parent._ownerCamera;
    node._handle = _nodes.add(std::move(newNode));
    _spatialGraph.addNode(node);
    attach(node, parent);
    return &node;
}

SceneNode* SceneManager::addNodes(SceneNode& parent, const SceneGraphResource& scene)
{
    if (std::ranges::count(_scenesInProgress, &scene) || _scenesInProgress.size() >= maxSceneNesting) {
        Modules::log().write(
            LogMessage::Warning, "SceneGraph resource '%s': References form a cycle", scene.getName().c_str());
        return nullptr;
    }
    _scenesInProgress.push_back(&scene);
    SceneNode* top = parseNode(scene.getRootNode(), parent);
    _scenesInProgress.pop_back();
    return top;
}

bool SceneManager::relocateNode(SceneNode& node, SceneNode& parent)
{
    if (!node._parent) return false;
    if (!node.canAttach(parent) || !fitsBelow(node, parent)) {
        Modules::setError("Can't attach node to parent in h3dSetNodeParent");
        return false;
    }
    detach(node);
    attach(node, parent);
    if (parent._ownerCamera) node.joinCamera(parent._ownerCamera);   // otherwise, the node keeps its owner
    parent.markDirty();
    return true;
}

void SceneManager::removeNode(SceneNode& node)
{
    if (SceneNode* parent = node._parent) {
        detach(node);
        destroy(node);
        return parent->markDirty();
    }
    for (SceneNode* child : std::exchange(node._children, {})) destroy(*child);
    node.markDirty();
}

int SceneManager::findNodes(const SceneNode& start, std::string_view name, int type)
{
    _findResults.clear();
    collectNodes(start, name, type);
    return _findResults.size();
}

int SceneManager::castRay(const SceneNode& start, const Vec3f& origin, const Vec3f& direction, int maxResults)
{
    updateNodes();
    _rayResults.clear();
    collectHits(start, origin, direction);
    if (maxResults > 0 && std::ssize(_rayResults) > maxResults) _rayResults.resize(maxResults);
    return _rayResults.size();
}

int SceneManager::checkNodeVisibility(SceneNode& node, const CameraNode& camera, bool checkOcclusion, bool calcLod)
{
    updateNodes();
    if (checkOcclusion && camera.getOccSet() >= 0 && node.getOcclusionQuery(camera.getOccSet()).wasHidden()) return -1;
    if (camera.getFrustum().cullBox(node.getBBox())) return -1;
    return calcLod ? node.calcLodLevel(translationOf(camera.getAbsTrans())) : 0;
}

SceneNode* SceneManager::parseNode(const SceneNodeTpl& tpl, SceneNode& parent)
{
    SceneNode* node = tpl.reference ? addNodes(parent, *tpl.reference) : addNode(tpl.create(), tpl.name, parent);
    if (!node) return nullptr;
    node->_name = tpl.name;
    node->_attachment = tpl.attachment;
    node->setTransform(tpl.transform.toMatrix());
    for (const SceneNodeTpl& child : tpl.children) {
        if (_nodes.size() >= maxNodes) break;
        parseNode(child, *node);
    }
    return node;
}

void SceneManager::attach(SceneNode& node, SceneNode& parent)
{
    node._parent = &parent;
    parent._children.push_back(&node);
    node.onAttach();
    node.markDirty();
}

void SceneManager::detach(SceneNode& node)
{
    node.onDetach();
    std::erase(node._parent->_children, &node);
}

void SceneManager::destroy(SceneNode& node)
{
    for (SceneNode* child : node._children) destroy(*child);
    _spatialGraph.removeNode(node);
    _nodes.remove(node._handle);
}

void SceneManager::collectNodes(const SceneNode& node, std::string_view name, int type)
{
    if ((type == 0 || type == int(node._type)) && (name.empty() || name == node._name))
        _findResults.push_back(node._handle);
    for (const SceneNode* child : node._children) collectNodes(*child, name, type);
}

void SceneManager::collectHits(const SceneNode& node, const Vec3f& origin, const Vec3f& direction)
{
    if (node._flags & SceneNode::NoRayQuery) return;
    if (const auto point = node.checkIntersection(origin, direction)) {
        const float distance = (*point - origin).length();
        const auto farther = std::ranges::upper_bound(_rayResults, distance, {}, &CastRayResult::distance);
        _rayResults.insert(farther, {node._handle, distance, *point});
    }
    for (const SceneNode* child : node._children) collectHits(*child, origin, direction);
}

}
