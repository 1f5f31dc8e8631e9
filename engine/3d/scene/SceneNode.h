#pragma once

#include "engine/3d/core/BoundingBox.h"
#include "engine/3d/device/OcclusionQuery.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace H3D {

enum class NodeType { Group = 1, Model, Mesh, Joint, Light, Camera, Emitter };

/// Base of all nodes in the 3D scene. The SceneManager owns the nodes and arranges their tree.
class SceneNode {
public:
    enum Flag { NoDraw = 1, NoCastShadow = 2, NoRayQuery = 4 };
    enum Param { NameStr = 1, AttachmentStr };
    static constexpr int maxDepth = 512;   // of the tree, since many functions are recursive

    SceneNode(const SceneNode&) = delete;
    virtual ~SceneNode() = default;

    NodeType getType() const { return _type; }
    int getHandle() const { return _handle; }
    std::uint64_t getSerial() const { return _serial; }   // unique, while handles are reused
    const std::string& getName() const { return _name; }
    SceneNode* getParent() const { return _parent; }
    const std::vector<SceneNode*>& getChildren() const { return _children; }
    int getFlags() const { return _flags; }
    void setFlags(int flags, bool recursive);

    // ---- transformation
    const Matrix4f& getRelTrans() const { return _relTrans; }
    void setTransform(const Matrix4f& matrix);
    void setReflection(bool reflected);    // mirrors the node at its own x = 0, independent of its transformation
    bool checkTransformFlag(bool reset);   // whether the node or one above it has moved

    /// Updates this node and all nodes below it. getAbsTrans and getBBox are valid afterwards.
    void updateTree();
    const Matrix4f& getAbsTrans() const { return _absTrans; }
    const BoundingBox& getBBox() const { return _bBox; }   // in world coordinates

    // ---- parameters by number: the result is empty, null or false if the node has no such parameter
    virtual std::optional<int> getParamI(int /*param*/) const { return {}; }
    virtual bool setParamI(int /*param*/, int /*value*/) { return false; }
    virtual float* findParamF(int /*param*/, int /*compIdx*/) { return nullptr; }
    bool setParamF(int param, int compIdx, float value);
    virtual std::string* findParamStr(int param);

    // ---- for rays and for the renderer
    /// The point where the ray first hits the node. The ray is as long as its direction.
    virtual std::optional<Vec3f> checkIntersection(const Vec3f& /*origin*/, const Vec3f& /*direction*/) const
    {
        return {};
    }
    virtual bool isRenderable() const { return false; }
    virtual int calcLodLevel(const Vec3f& /*viewPos*/) const { return 0; }
    OcclusionQuery& getOcclusionQuery(int occSet);   // each camera with occlusion culling has its own set

protected:
    explicit SceneNode(NodeType type) : _type(type) {}

    void markDirty();       // the node has moved, and with it all nodes below
    void requestUpdate();   // other data of the node have changed

    virtual bool canAttach(const SceneNode& /*parent*/) const { return true; }
    virtual void onAttach() {}   // the node has a new parent
    virtual void onDetach() {}
    virtual void onTransformSet() {}
    virtual void onParamFSet(int /*param*/, int /*compIdx*/) {}
    virtual void onPostUpdate() {}       // its absolute transformation is known, but not yet those of its children
    virtual void onFinishedUpdate() {}   // the update of its children is complete, too

    Matrix4f _relTrans;
    BoundingBox _bBox;
    std::uint64_t _ownerCamera = 0;   // serial number of the owner camera above it, or 0

private:
    friend class SceneManager;
    friend class SpatialGraph;

    void joinCamera(std::uint64_t owner);
    void markMoved();
    void updateSubtree();
    void mirror();

    NodeType _type;
    int _handle = 0, _sgHandle = 0;
    std::uint64_t _serial = ++s_lastSerial;
    int _flags = 0;
    std::string _name, _attachment;
    SceneNode* _parent = nullptr;
    std::vector<SceneNode*> _children;
    Matrix4f _absTrans;
    std::vector<OcclusionQuery> _occlusionQueries;

    bool _dirty = true;         // the node or one below it needs an update; implies that all nodes above it are dirty
    bool _moved = true;         // its absolute transformation is out of date; implies the same for all nodes below
    bool _transformed = true;   // read and reset by scripts
    bool _reflected = false;

    static inline std::uint64_t s_lastSerial = 0;
};

/// A node that only groups its children.
class GroupNode : public SceneNode {
public:
    GroupNode() : SceneNode(NodeType::Group) {}
};

}
