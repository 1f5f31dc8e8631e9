#include "engine/armature/Armature.h"
#include "engine/armature/ArmatureDataManager.h"
#include "engine/armature/BatchNode.h"
#include "engine/armature/display/Skin.h"
#include "script/api/common.h"

namespace script {

using namespace ccs;
using cc::Node, cc::Ref, cc::Sprite, cc::Vec2;
using std::string, std::vector;

namespace {

// Records need no initialisation after their creation, so `init` only returns true.
template<class T> constexpr Function makes(const char* name) { return {name, calls<made<T>>}; }
template<class T> bool isReady(T&) { return true; }
template<class T> constexpr Function recordInit{"init", calls<isReady<T>>};

}

const Classes armatureRecords = {
    CLASS(BaseData, Ref, PLAIN(getColor, setColor), makes<T>("new"), makes<T>("create")),
    CLASS(DisplayData, Ref, PLAIN(copy, changeDisplayToTexture), makes<T>("new"), makes<T>("create")),
    CLASS(SpriteDisplayData, DisplayData, PLAIN(copy), makes<T>("new"), makes<T>("create")),
    CLASS(ArmatureDisplayData, DisplayData, makes<T>("create")),
    CLASS(ParticleDisplayData, DisplayData, makes<T>("create")),
    CLASS(
        BoneData, BaseData, PLAIN(addDisplayData, getDisplayData), recordInit<T>, makes<T>("new"), makes<T>("create")),
    CLASS(ArmatureData, Ref, PLAIN(addBoneData, getBoneData), recordInit<T>, makes<T>("new"), makes<T>("create")),
    CLASS(FrameData, BaseData, PLAIN(copy), makes<T>("new"), makes<T>("create")),
    CLASS(MovementBoneData, Ref, PLAIN(addFrameData, getFrameData), recordInit<T>, makes<T>("new"), makes<T>("create")),
    CLASS(MovementData, Ref, PLAIN(addMovementBoneData, getMovementBoneData), makes<T>("new"), makes<T>("create")),
    CLASS(AnimationData, Ref, PLAIN(addMovement, getMovement, getMovementCount), makes<T>("new"), makes<T>("create")),
    CLASS(ContourData, Ref, PLAIN(addVertex), recordInit<T>, makes<T>("new"), makes<T>("create")),
    CLASS(TextureData, Ref, PLAIN(addContourData, getContourData), recordInit<T>, makes<T>("new"), makes<T>("create")),
};

const Classes armatures = {
    CLASS(ArmatureDataManager, Ref,
        PLAIN(getInstance, destroyInstance, init, removeArmatureFileInfo, isAutoLoadSpriteFile, getArmatureData,
            getAnimationData, getTextureData, removeArmatureData, removeAnimationData, removeTextureData,
            getArmatureDatas, getAnimationDatas, getTextureDatas),
        FN(addArmatureFileInfo, with<string>, with<string, string, string>),
        FN(addArmatureFileInfoAsync, with<string, Callback>, with<string, string, string, Callback>),
        FN(addSpriteFrameFromFile, with<string, string>, with<string, string, string>),
        FN(addArmatureData, with<string, ArmatureData*>, with<string, ArmatureData*, string>),
        FN(addAnimationData, with<string, AnimationData*>, with<string, AnimationData*, string>),
        FN(addTextureData, with<string, TextureData*>, with<string, TextureData*, string>)),

    CLASS(Armature, Node, STATIC(create, with<>, with<string>, with<string, Bone*>).orNil(),
        FN(init, with<>, with<string>, with<string, Bone*>).orNil(),
        PLAIN(getName, setName, getVersion, setVersion, getArmatureData, setArmatureData, getAnimation, setAnimation,
            addBone, removeBone, changeBoneParent, getBone, getBoneDic, getBoneAtPoint, getParentBone, setParentBone,
            getBatchNode, setBatchNode, updateOffsetPoint, getArmatureTransformDirty, drawContour),
        {"new", calls<made<T>>}),
    CLASS(BatchNode, Node, PLAIN(create, init)),

    CLASS(ArmatureAnimation, void,
        PLAIN(create, init, getAnimationData, setAnimationData, getMovementCount, getCurrentMovementID,
            getCurrentFrameIndex, gotoAndPlay, gotoAndPause, pause, resume, stop, getSpeedScale, setSpeedScale, update),
        FN(play, with<string>, with<string, int>, with<string, int, int>),
        FN(playWithIndex, with<int>, with<int, int>, with<int, int, int>),
        FN(playWithNames, with<vector<string>>, with<vector<string>, int>, with<vector<string>, int, bool>),
        FN(playWithIndexes, with<vector<int>>, with<vector<int>, int>, with<vector<int>, int, bool>),
        PLAIN(setMovementEventCallFunc, setFrameEventCallFunc), {"new", calls<made<T>>}),
    CLASS(Tween, void, PLAIN(create, init, play, gotoAndPlay, gotoAndPause, getAnimation, setAnimation),
        {"new", calls<made<T>>}),

    CLASS(Bone, Node, STATIC(create, with<>, with<string>), FN(init, with<>, with<string>),
        PLAIN(getName, setName, getBoneData, setBoneData, getArmature, setArmature, addChildBone, removeChildBone,
            removeFromParent, getParentBone, setParentBone),
        FN(addDisplay, with<Node*, int>, with<DisplayData*, int>).orNil(),
        PLAIN(getDisplayManager, removeDisplay, changeDisplayWithIndex, changeDisplayWithName, getDisplayRenderNode,
            getDisplayRenderNodeType, getColliderDetector, getChildArmature, setChildArmature, isIgnoreMovementBoneData,
            isBlendDirty, setBlendDirty, updateColor, updateZOrder),
        {"getIgnoreMovementBoneData", calls<&T::isIgnoreMovementBoneData>},
        FN(setIgnoreMovementBoneData, with<LuaBoolean>),
        PLAIN(getTween, getTweenData, getWorldInfo, getNodeToArmatureTransform, isTransformDirty, setTransformDirty),
        {"new", calls<made<T>>}),
    CLASS(DisplayManager, Ref,
        PLAIN(create, init, removeDisplay, getDecorativeDisplayList, changeDisplayWithIndex, changeDisplayWithName,
            getCurrentDisplayIndex, isForceChangeDisplay, setForceChangeDisplay, getDisplayRenderNode,
            getDisplayRenderNodeType, isVisible, setVisible, getContentSize, getBoundingBox, getAnchorPoint,
            getAnchorPointInPoints),
        FN(addDisplay, with<Node*, int>, with<DisplayData*, int>).orNil(),
        FN(containPoint, with<Vec2>, with<float, float>), {"new", calls<made<T>>}),
    CLASS(Skin, Sprite, STATIC(create, with<>, with<string>), FN(initWithFile, with<string>),
        PLAIN(createWithSpriteFrameName, initWithSpriteFrameName, getDisplayName, getBone, setBone,
            updateArmatureTransform, getNodeToWorldTransformAR),
        {"new", calls<made<T>>}),
};

}
