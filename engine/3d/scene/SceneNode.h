#pragma once

#include "engine/3d/core/BoundingBox.h"
#include "engine/3d/device/OcclusionQuery.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace H3D {

enum class NodeType { Group = 1, Model, Mesh, Joint, Light, Camera, Emitter };

/// Base of all that has a place in the 3D scene. The SceneManager owns the nodes and arranges their tree.
class SceneNode {
public:
    enum Flag { NoDraw = 1, NoCastShadow = 2, NoRayQuery = 4 };
    enum Param { NameStr = 1, AttachmentStr };
    static constexpr int maxDepth = 512;   // of the tree, which is walked by recursion

    SceneNode(const SceneNode&) = delete;
    virtual ~SceneNode() = default;

    NodeType getType() const { return _type; }
    int getHandle() const { return _handle; }
    std::uint64_t getSerial() const { return _serial; }   // never given twice, unlike a handle
    const std::string& getName() const { return _name; }
    SceneNode* getParent() const { return _parent; }
    const std::vector<SceneNode*>& getChildren() const { return _children; }
    int getFlags() const { return _flags; }
    void setFlags(int flags, bool recursive);

    // ---- its place
    const Matrix4f& getRelTrans() const { return _relTrans; }
    void setTransform(const Matrix4f& matrix);
    void setReflection(bool reflected);    // mirrors it at its own x = 0, whatever transformation it gets
    bool checkTransformFlag(bool reset);   // whether it or a node above it has moved

    /// Works out what follows from the places of this node and of all below it. The next two are valid afterwards.
    void updateTree();
    const Matrix4f& getAbsTrans() const { return _absTrans; }
    const BoundingBox& getBBox() const { return _bBox; }   // in the world

    // ---- parameters by number: nothing, null or false for those that it does not have
    virtual std::optional<int> getParamI(int /*param*/) const { return {}; }
    virtual bool setParamI(int /*param*/, int /*value*/) { return false; }
    virtual float* findParamF(int /*param*/, int /*compIdx*/) { return nullptr; }
    bool setParamF(int param, int compIdx, float value);
    virtual std::string* findParamStr(int param);

    // ---- for rays and for the renderer
    /// The nearest point on the way from the origin.
    virtual std::optional<Vec3f> checkIntersection(const Vec3f& /*origin*/, const Vec3f& /*way*/) const { return {}; }
    virtual bool isRenderable() const { return false; }
    virtual int calcLodLevel(const Vec3f& /*viewPos*/) const { return 0; }
    OcclusionQuery& getOcclusionQuery(int occSet);   // each camera that culls has a set of its own

protected:
    explicit SceneNode(NodeType type) : _type(type) {}

    void markDirty();       // it has moved, and with it all below
    void requestUpdate();   // something else has changed

    virtual bool canAttach(const SceneNode& /*parent*/) const { return true; }
    virtual void onAttach() {}   // it has come to a parent, and so for the next one
    virtual void onDetach() {}
    virtual void onTransformSet() {}
    virtual void onParamFSet(int /*param*/, int /*compIdx*/) {}
    virtual void onPostUpdate() {}       // its absolute place is known, those of its children are not
    virtual void onFinishedUpdate() {}   // now they are

    Matrix4f _relTrans;
    BoundingBox _bBox;
    std::uint64_t _ownerCamera = 0;   // the serial of the camera that it was added below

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

    bool _dirty = true;         // it, or a node below it, needs an update; then all above it are dirty too
    bool _moved = true;         // its absolute place is out of date; then all below it have moved too
    bool _transformed = true;   // for scripts to ask and reset
    bool _reflected = false;

    static inline std::uint64_t s_lastSerial = 0;
};

/// Only holds others.
class GroupNode : public SceneNode {
public:
    GroupNode() : SceneNode(NodeType::Group) {}
};

}
