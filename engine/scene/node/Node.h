#pragma once

#include "engine/base/Callback.h"
#include "engine/base/ScriptEngine.h"
#include "engine/base/Selector.h"
#include "engine/base/Vector.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

#include <functional>
#include <memory>
#include <string>

namespace cc {

class Action;
class ActionManager;
class Component;
class ComponentContainer;
class EventDispatcher;
class GLProgram;
class GLProgramState;
class PhysicsBody;
class Renderer;
class Scene;
class Scheduler;
class Touch;

/// Changes of a node that concern its physics body, or the bodies of its descendants.
enum class NodeChange { ADDED, ENTERED, MOVED, ROTATED, REMOVED, DESTROYED };

/// Base class of everything in a scene. A node draws itself and its children. They move, rotate and scale with it, and
/// it owns them.
class Node : public Ref {
public:
    static constexpr int INVALID_TAG = -1;

    static Node* create();
    Node();
    ~Node() override;
    virtual bool init() { return true; }
    virtual std::string getDescription() const;

    // ---- the tree (Node.cpp)
    void addChild(Node* child);
    void addChild(Node* child, int localZOrder);
    virtual void addChild(Node* child, int localZOrder, int tag);   // removes the child from its former parent
    virtual Node* getChildByTag(int tag) const;
    virtual const Vector<Node*>& getChildren() const { return _children; }
    virtual std::ptrdiff_t getChildrenCount() const { return _children.size(); }
    /// Calls the function for each child, including the internal ones that getChildren doesn't return.
    virtual void forEachChild(const std::function<void(Node*)>& function) const;
    virtual void setParent(Node* parent);
    Node* getParent() const { return _parent; }
    bool isWithin(const Node* other) const;   // whether this node is `other` or one of its descendants
    void removeFromParent() { removeFromParentAndCleanup(true); }
    /// Also ends the actions and update functions of the node and its children, unless `cleanup` is false. Pass false
    /// only if you add the node again: until then, its actions keep it in memory.
    void removeFromParentAndCleanup(bool cleanup);
    virtual void removeChild(Node* child, bool cleanup = true);   // `cleanup` as in removeFromParent
    void removeChildByTag(int tag, bool cleanup = true);          // `cleanup` as in removeFromParent
    void removeAllChildren() { removeAllChildrenWithCleanup(true); }
    virtual void removeAllChildrenWithCleanup(bool cleanup);   // `cleanup` as in removeFromParent
    virtual void reorderChild(Node* child, int localZOrder);
    virtual void sortAllChildren();   // puts the children into drawing order; called before they are drawn
    virtual bool isDrawnBefore(const Node* a, const Node* b) const;   // whether child a is drawn before child b

    void setLocalZOrder(int localZOrder);   // siblings with a higher value are drawn in front
    void _setLocalZOrder(int localZOrder) { _localZOrder = localZOrder; }
    int getLocalZOrder() const { return _localZOrder; }
    void setZOrder(int localZOrder) { setLocalZOrder(localZOrder); }
    int getZOrder() const { return getLocalZOrder(); }
    /// A node with a higher global Z order is drawn in front of all others, and gets touches before them, whatever their
    /// parents are. The children of the node keep their own value, by default 0. The picture and the text of a widget
    /// are such children, so add the widget to a node in front instead.
    void setGlobalZOrder(float globalZOrder);
    float getGlobalZOrder() const { return _globalZOrder; }
    /// Among siblings with the same Z order, a lower value is drawn first. A change takes effect when the siblings are
    /// sorted the next time, for example after another one was added.
    void setOrderOfArrival(std::int64_t orderOfArrival) { _orderOfArrival = orderOfArrival; }
    std::int64_t getOrderOfArrival() const { return _orderOfArrival; }

    int getTag() const { return _tag; }
    void setTag(int tag) { _tag = tag; }
    void* getUserData() const { return _userData; }
    void setUserData(void* userData) { _userData = userData; }
    Ref* getUserObject() const { return _userObject; }
    void setUserObject(Ref* userObject) { _userObject = userObject; }
    virtual Scene* getScene();

    // ---- life cycle (Node.cpp)
    bool isRunning() const { return _running; }
    virtual void onEnter();
    virtual void onEnterTransitionDidFinish();
    virtual void onExitTransitionDidStart();
    virtual void onExit();
    virtual void cleanup();
    virtual void pause();   // pauses the actions, timers and listeners of this node, but not of its children
    virtual void resume();

    // ---- drawing (Node.cpp)
    virtual void visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated);
    // These draw the node outside of the scene's own visit, for example into a texture.
    void visit();
    void visit(const Mat4& parentTransform);
    virtual void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated);
    void draw();

    // ---- position and transform (NodeTransform.cpp)
    virtual void setPosition(const Vec2& position);
    virtual const Vec2& getPosition() const { return _position; }
    virtual void setPosition(float x, float y) { setPosition(Vec2(x, y)); }
    void getPosition(float* x, float* y) const { *x = getPosition().x, *y = getPosition().y; }
    virtual void setPositionX(float x) { setPosition(Vec2(x, _position.y)); }
    virtual float getPositionX() const { return _position.x; }
    virtual void setPositionY(float y) { setPosition(Vec2(_position.x, y)); }
    virtual float getPositionY() const { return _position.y; }
    void setPosition3D(const Vec3& position);
    Vec3 getPosition3D() const { return {_position.x, _position.y, _positionZ}; }
    void setPositionZ(float positionZ);   // also sets the global Z order
    float getPositionZ() const { return _positionZ; }
    void setVertexZ(float vertexZ) { setPositionZ(vertexZ); }
    float getVertexZ() const { return getPositionZ(); }

    virtual void setScaleX(float scaleX);
    virtual float getScaleX() const { return _scaleX; }
    virtual void setScaleY(float scaleY);
    virtual float getScaleY() const { return _scaleY; }
    void setScaleZ(float scaleZ);
    float getScaleZ() const { return _scaleZ; }
    virtual void setScale(float scale);
    virtual void setScale(float scaleX, float scaleY);
    virtual float getScale() const { return _scaleX; }

    /// In degrees, clockwise.
    void setRotation(float rotation);
    float getRotation() const { return _rotationSkewX; }
    /// In degrees. x and y rotate the node around its lower left corner, like a door. To rotate it around its centre,
    /// put it at the origin of a parent without a size, and rotate the parent.
    void setRotation3D(const Vec3& rotation);
    Vec3 getRotation3D() const { return {_rotation3DX, _rotation3DY, _rotationSkewX}; }
    void setRotationSkewX(float rotationX);
    float getRotationSkewX() const { return _rotationSkewX; }
    void setRotationSkewY(float rotationY);
    float getRotationSkewY() const { return _rotationSkewY; }
    void setRotationX(float rotationX) { setRotationSkewX(rotationX); }
    float getRotationX() const { return getRotationSkewX(); }
    void setRotationY(float rotationY) { setRotationSkewY(rotationY); }
    float getRotationY() const { return getRotationSkewY(); }
    void setSkewX(float skewX);
    float getSkewX() const { return _skewX; }
    void setSkewY(float skewY);
    float getSkewY() const { return _skewY; }

    /// (0, 0) is the lower left corner of the node, (1, 1) the upper right one.
    virtual void setAnchorPoint(const Vec2& anchorPoint);
    const Vec2& getAnchorPoint() const { return _anchorPoint; }
    virtual const Vec2& getAnchorPointInPoints() const { return _anchorPointInPoints; }
    /// Doesn't scale the picture of a sprite: call `setScale`. Widgets such as ccui.Button need `setSize`.
    virtual void setContentSize(const Size& contentSize);
    virtual const Size& getContentSize() const { return _contentSize; }
    void setVisible(bool visible);
    bool isVisible() const { return _visible; }
    /// If true, the position of the node is that of its lower left corner, not that of its anchor point. This is the
    /// default for layers and scenes.
    void ignoreAnchorPointForPosition(bool ignore);
    bool isIgnoreAnchorPointForPosition() const { return _ignoreAnchorPointForPosition; }

    virtual const Mat4& getNodeToParentTransform() const;
    void setNodeToParentTransform(const Mat4& transform);   // used until a property such as the position changes
    Mat4 getParentToNodeTransform() const;
    virtual Mat4 getNodeToWorldTransform() const;
    Mat4 getWorldToNodeTransform() const;
    AffineTransform getNodeToParentAffineTransform() const;
    AffineTransform getParentToNodeAffineTransform() const;
    AffineTransform getNodeToWorldAffineTransform() const;
    AffineTransform getWorldToNodeAffineTransform() const;
    AffineTransform nodeToParentTransform() const { return getNodeToParentAffineTransform(); }
    AffineTransform parentToNodeTransform() const { return getParentToNodeAffineTransform(); }
    AffineTransform nodeToWorldTransform() const { return getNodeToWorldAffineTransform(); }
    AffineTransform worldToNodeTransform() const { return getWorldToNodeAffineTransform(); }
    /// Applied before the node's own transform; null for none.
    void setAdditionalTransform(const Mat4* additionalTransform);
    void setAdditionalTransform(const AffineTransform& additionalTransform);
    void copyAdditionalTransform(const Node* other);
    virtual void updateTransform();

    virtual Rect getBoundingBox() const;   // in the parent's space
    Rect boundingBox() const { return getBoundingBox(); }
    Vec2 convertToNodeSpace(const Vec2& worldPoint) const;
    Vec2 convertToWorldSpace(const Vec2& nodePoint) const;
    Vec2 convertToNodeSpaceAR(const Vec2& worldPoint) const;   // relative to the anchor point
    Vec2 convertToWorldSpaceAR(const Vec2& nodePoint) const;
    Vec2 convertTouchToNodeSpace(Touch* touch) const;
    Vec2 convertTouchToNodeSpaceAR(Touch* touch) const;

    // ---- colour and opacity (NodeServices.cpp)
    virtual std::uint8_t getOpacity() const { return _realOpacity; }
    std::uint8_t getDisplayedOpacity() const { return _displayedOpacity; }
    /// From 0, which is invisible, to 255. A large node costs as much time at 0 as at 255, so hide it instead.
    virtual void setOpacity(std::uint8_t opacity);
    virtual void updateDisplayedOpacity(std::uint8_t parentOpacity);
    bool isCascadeOpacityEnabled() const { return _cascadeOpacityEnabled; }
    virtual void setCascadeOpacityEnabled(bool enabled);
    virtual const Color3B& getColor() const { return _realColor; }
    const Color3B& getDisplayedColor() const { return _displayedColor; }
    virtual void setColor(const Color3B& color);
    virtual void updateDisplayedColor(const Color3B& parentColor);
    bool isCascadeColorEnabled() const { return _cascadeColorEnabled; }
    virtual void setCascadeColorEnabled(bool enabled);
    virtual void setOpacityModifyRGB(bool) {}
    virtual bool isOpacityModifyRGB() const { return false; }

    // ---- services (NodeServices.cpp)
    GLProgramState* getGLProgramState() const { return _glProgramState; }
    void setGLProgramState(GLProgramState* glProgramState);
    GLProgram* getGLProgram() const;
    void setGLProgram(GLProgram* glProgram);

    virtual void setScheduler(Scheduler* scheduler);
    Scheduler* getScheduler() const { return _scheduler; }
    void scheduleUpdate() { scheduleUpdateWithPriority(0); }
    void scheduleUpdateWithPriority(int priority);
    /// Called by update in each frame; replaces the former function.
    void scheduleUpdateWithPriorityLua(const Callback<void(float)>& function, int priority);
    void unscheduleUpdate();   // also stops updates of the class itself: armatures and particles freeze
    void schedule(Selector selector, float interval = 0, unsigned repeat = REPEAT_FOREVER, float delay = 0);
    void scheduleOnce(Selector selector, float delay) { schedule(selector, 0, 0, delay); }
    void unschedule(Selector selector);
    void unscheduleAllSelectors();
    virtual void update(float delta);

    void setActionManager(ActionManager* actionManager);
    ActionManager* getActionManager() const { return _actionManager; }
    Action* runAction(Action* action);
    void stopAllActions();
    void stopAction(Action* action);
    void stopActionByTag(int tag);
    Action* getActionByTag(int tag) const;
    std::ptrdiff_t getNumberOfRunningActions() const;

    void setEventDispatcher(EventDispatcher* dispatcher);
    EventDispatcher* getEventDispatcher() const { return _eventDispatcher; }

    Component* getComponent(const std::string& name) const;
    bool addComponent(Component* component);
    bool removeComponent(const std::string& name);
    void removeAllComponents();

    // ---- physics (engine/physics/NodePhysics.cpp)
    void setPhysicsBody(PhysicsBody* body);
    PhysicsBody* getPhysicsBody() const;
    bool holdsBodies() const { return _holdsBodies; }   // this node or a descendant has a physics body, or had one

protected:
    /// Draws the node and its children. Before, `visit` has checked the visibility and computed the matrix.
    virtual void visitContent(Renderer* renderer, const Mat4& transform, bool transformUpdated);
    virtual void markTransformDirty() { _transformDirty = _transformUpdated = true; }
    virtual void updateColor() {}   // called when the displayed colour or opacity has changed
    // The factors by which the colour and the opacity of a child are multiplied.
    virtual Color3B getColorFor(const Node* child) const;
    virtual std::uint8_t getOpacityFor(const Node* child) const;
    void updateCascadeOpacity();
    void disableCascadeOpacity();
    void updateCascadeColor();
    void disableCascadeColor();

    // For subclasses with further lists of children. They must override forEachChild to include these.
    /// False if the node can't become a child, or if an event handler has removed it again.
    bool attachChild(Vector<Node*>& list, Node* child, int localZOrder, int tag);
    void detachChild(Vector<Node*>& list, Node* child, bool cleanup);
    void detachAllChildren(Vector<Node*>& list, bool cleanup);
    static void sortByZOrder(Vector<Node*>& list);
    static std::int64_t s_globalOrderOfArrival;   // 32 bits would last four days in a game that sorts 100 nodes a frame

    // The members are sorted by use, because a large scene doesn't fit into the processor's cache. Moving a node needs
    // only this first group. Together with the members of Ref, it has the size of a cache line.
    Vec2 _position;
    float _rotationSkewX = 0, _rotationSkewY = 0;
    bool mutable _transformDirty = true;
    bool _transformUpdated = true;   // the transform has changed since the last visit
    bool _holdsBodies = false;
    bool _ignoreAnchorPointForPosition = false;
    bool _visible = true;
    bool _visiting = false;   // prevents endless visits: stencils and shared sprites could lead back to this node
    bool _running = false;
    bool _reorderChildDirty = false;

    // Visits also need this group.
    float _positionZ = 0;
    float _scaleX = 1, _scaleY = 1, _scaleZ = 1;
    float _skewX = 0, _skewY = 0, _rotation3DX = 0, _rotation3DY = 0;
    Vec2 _anchorPoint, _anchorPointInPoints;
    Size _contentSize;
    std::unique_ptr<Mat4> _additionalTransform;
    Mat4 mutable _transform;
    Mat4 _modelViewTransform;
    int _localZOrder = 0;
    float _globalZOrder = 0;
    std::int64_t _orderOfArrival = 0;   // drawing order among siblings with the same Z order
    RefPtr<GLProgramState> _glProgramState;
    Vector<Node*> _children;

    Color3B _displayedColor = Color3B::WHITE, _realColor = Color3B::WHITE;
    std::uint8_t _displayedOpacity = 255, _realOpacity = 255;
    bool _cascadeColorEnabled = false, _cascadeOpacityEnabled = false;
    bool _isTransitionFinished = false;
    bool _isExitStarted = false;   // onExitTransitionDidStart was called, and onExit hasn't yet
    bool _leaving = false;         // the parent is removing this node
    /// Incremented by each life cycle event, such as onEnter, so that notifyChildren can stop when a handler has caused a
    /// newer event.
    std::uint16_t _lifeStep = 0;
    int _timesParent = 0;   // number of nodes that have this one as their parent, in all lists of children
    Node* _parent = nullptr;
    int _tag = INVALID_TAG;
    ScriptType _scriptType;
    Callback<void(float)> _scriptUpdate;
    std::unique_ptr<ComponentContainer> _componentContainer;
    RefPtr<Scheduler> _scheduler;
    RefPtr<ActionManager> _actionManager;
    RefPtr<EventDispatcher> _eventDispatcher;
    RefPtr<Ref> _physicsBody;
    RefPtr<Ref> _userObject;
    void* _userData = nullptr;

private:
    friend bool nodeComparisonLess(const Node* a, const Node* b);
    Vector<Node*> childrenNow() const;
    void leave(bool cleanup);
    template<class IsDue> bool notifyChildren(void (Node::*event)(), IsDue isDue);
    void markHoldingBodies();   // also marks all ancestors
    void updateAnchorPointInPoints();
    template<class T> void change(T& property, T value)
    {
        if (property == value) return;
        property = value;
        markTransformDirty();
    }
    void sendNodeEvent(ScriptNodeAction action);

    /// Called for each NodeChange. Null until a node gets a physics body: then setPhysicsBody sets it, because nodes must
    /// not depend on engine/physics.
    static inline void (*s_updateBodies)(Node& node, NodeChange change) = nullptr;
};

/// Whether sibling a is drawn before sibling b.
bool nodeComparisonLess(const Node* a, const Node* b);

}
