#include "engine/base/Scheduler.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/action/Action.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/event/Touch.h"
#include "engine/scene/node/Component.h"
#include "engine/scene/node/ParallaxNode.h"
#include "engine/scene/node/Scene.h"
#include "engine/scene/sprite/AtlasNode.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

namespace {

// With a transform, a node is drawn as its parent would draw it. The argument for the renderer isn't used, because
// there is only one renderer.
void visit(Node& self) { self.visit(); }
void visit(Node& self, Any, const Mat4& transform, bool) { self.visit(transform); }
void draw(Node& self) { self.draw(); }
void draw(Node& self, Any, const Mat4& transform, bool isTransformUpdated)
{
    self.draw(Renderer::getInstance(), transform, isTransformUpdated);
}

void setContentSize(Node& self, const Size& contentSize) { self.setContentSize(contentSize); }
void setContentSize(Node& self, float width, float height) { self.setContentSize(Size(width, height)); }
void setAnchorPoint(Node& self, const Vec2& anchorPoint) { self.setAnchorPoint(anchorPoint); }
void setAnchorPoint(Node& self, float x, float y) { self.setAnchorPoint(Vec2(x, y)); }

void setAdditionalTransform(Node& self, const AffineTransform& transform) { self.setAdditionalTransform(transform); }
void setAdditionalTransform(Node& self, Nil) { self.setAdditionalTransform(nullptr); }

/// Nil removes the node from its parent. The node then exists until the end of the frame, so that another parent can
/// take it. For any other value, use addChild instead.
void setParent(Node& self, Node* parent)
{
    if (parent && parent != self.getParent()) warn("Node:setParent does nothing: call addChild of the parent");
    if (parent) return;
    self.retain();
    self.autorelease();
    self.removeFromParentAndCleanup(false);
}

/// Accepts only nil or the node that has this component, because a component doesn't retain its owner.
void setOwner(Component& self, Node* owner)
{
    if (!owner || owner->getComponent(self.getName()) == &self) self.setOwner(owner);
    else warn("Component:setOwner does nothing: call addComponent of the node");
}

}

const Classes nodes = {
    CLASS(Node, Ref,
        PLAIN(create, getDescription, getChildByTag, getChildren, getChildrenCount, getParent, getScene, reorderChild,
            sortAllChildren, cleanup, pause, resume, isRunning),
        FN(addChild, with<Node*>, with<Node*, int, int>, with<Node*, int>),
        FN(removeChild, with<Node*, bool>, with<Node*>), FN(removeChildByTag, with<int, bool>, with<int>),
        // (a && ...) is true if the script leaves out `cleanup`
        {"removeAllChildren",
            method<T>([](T& self, auto... a) { self.removeAllChildrenWithCleanup((a && ...)); }, with<>, with<bool>)},
        {"removeFromParent",
            method<T>([](T& self, auto... a) { self.removeFromParentAndCleanup((a && ...)); }, with<>, with<bool>)},
        {"setParent", calls<setParent>},

        PLAIN(getTag, setTag, setUserObject, getLocalZOrder, setLocalZOrder, _setLocalZOrder, getGlobalZOrder,
            setGlobalZOrder, getOrderOfArrival, setOrderOfArrival, isVisible, setVisible),

        FN(setPosition, with<float, float>, with<Vec2>),
        {"getPosition",
            method<T>([](Node& self, auto&...) { return std::pair(self.getPositionX(), self.getPositionY()); }, with<>,
                with<Any>, with<Any, Any>)},
        {"setContentSize", method<T>([](auto&... a) { setContentSize(a...); }, with<float, float>, with<Size>)},
        {"setAnchorPoint", method<T>([](auto&... a) { setAnchorPoint(a...); }, with<float, float>, with<Vec2>)},
        FN(setScale, with<float>, with<float, float>),
        PLAIN(getPositionX, setPositionX, getPositionY, setPositionY, getPositionZ, setPositionZ, getPosition3D,
            setPosition3D, getScale, getScaleX, setScaleX, getScaleY, setScaleY, getScaleZ, setScaleZ, getRotation,
            setRotation, getRotation3D, setRotation3D, getRotationSkewX, setRotationSkewX, getRotationSkewY,
            setRotationSkewY, getSkewX, setSkewX, getSkewY, setSkewY, getAnchorPoint, getAnchorPointInPoints,
            getContentSize, ignoreAnchorPointForPosition, isIgnoreAnchorPointForPosition, getBoundingBox),

        PLAIN(getNodeToParentTransform, setNodeToParentTransform, getParentToNodeTransform, getNodeToWorldTransform,
            getWorldToNodeTransform, getNodeToParentAffineTransform, getParentToNodeAffineTransform,
            getNodeToWorldAffineTransform, getWorldToNodeAffineTransform, copyAdditionalTransform, updateTransform,
            convertToNodeSpace, convertToWorldSpace, convertToNodeSpaceAR, convertToWorldSpaceAR,
            convertTouchToNodeSpace, convertTouchToNodeSpaceAR),
        {"setAdditionalTransform",
            method<T>([](auto&... a) { setAdditionalTransform(a...); }, with<AffineTransform>, with<Nil>)},
        {"visit", method<T>([](auto&... a) { visit(a...); }, with<Any, Mat4, bool>, with<>)},
        {"draw", method<T>([](auto&... a) { draw(a...); }, with<Any, Mat4, bool>, with<>)},

        PLAIN(getOpacity, setOpacity, getDisplayedOpacity, updateDisplayedOpacity, isCascadeOpacityEnabled,
            setCascadeOpacityEnabled, getColor, setColor, getDisplayedColor, updateDisplayedColor,
            isCascadeColorEnabled, setCascadeColorEnabled, isOpacityModifyRGB, setOpacityModifyRGB, getGLProgramState,
            setGLProgramState, getGLProgram, setGLProgram),

        PLAIN(getScheduler, setScheduler, getActionManager, setActionManager, runAction, stopAllActions, stopAction,
            stopActionByTag, getActionByTag, getNumberOfRunningActions, getEventDispatcher, setEventDispatcher,
            getComponent, addComponent, removeComponent, removeAllComponents, getPhysicsBody, setPhysicsBody, update,
            unscheduleUpdate),
        {"scheduleUpdateWithPriorityLua",
            [](Node& self, Callback function, int priority) {
                // Logged even if the call removes a function, because scripts do that with unscheduleUpdate.
                if (!function) warn("Node:scheduleUpdateWithPriorityLua gets no function, and will call nothing");
                self.scheduleUpdateWithPriorityLua(function, priority);
            }},
        {"registerScriptHandler", calls<addHandler<HandlerType::NODE>>},
        {"unregisterScriptHandler", calls<removeHandler<HandlerType::NODE>>}),

    CLASS(Scene, Node, PLAIN(create, createWithPhysics, getPhysicsWorld)),

    CLASS(Component, Ref, PLAIN(create, init, getName, setName, isEnabled, setEnabled, getOwner, update),
        {"setOwner", calls<setOwner>}),

    CLASS(AtlasNode, Node,
        PLAIN(create, updateAtlasValues, getTexture, setTexture, getTextureAtlas, setTextureAtlas, getQuadsToDraw,
            setQuadsToDraw),
        {"setBlendFunc", calls<setBlendFunc<AtlasNode>>}),

    CLASS(ParallaxNode, Node, PLAIN(create, removeAllChildrenWithCleanup), FN(addChild, with<Node*, int, Vec2, Vec2>),
        {"setParallaxArray", [](ParallaxNode&, Ignored) {}}),
};

}
