#include "engine/scene/sprite/AnimationCache.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using std::string;

const Classes sprites = {
    CLASS(SpriteFrame, Ref,
        PLAIN(clone, getTexture, setTexture, isRotated, setRotated, getRect, setRect, getRectInPixels, setRectInPixels,
            getOffset, setOffset, getOffsetInPixels, setOffsetInPixels, getOriginalSize, setOriginalSize,
            getOriginalSizeInPixels, setOriginalSizeInPixels),
        STATIC(create, with<string, Rect>, with<string, Rect, bool, Vec2, Size>),
        STATIC(createWithTexture, with<Texture2D*, Rect>, with<Texture2D*, Rect, bool, Vec2, Size>).orNil(),
        FN(initWithTexture, with<Texture2D*, Rect>, with<Texture2D*, Rect, bool, Vec2, Size>),
        FN(initWithTextureFilename, with<string, Rect>, with<string, Rect, bool, Vec2, Size>)),

    CLASS(Sprite, Node,
        PLAIN(createWithSpriteFrameName, getTexture, getSpriteFrame, isFrameDisplayed, setDisplayFrameWithAnimationName,
            getTextureRect, isTextureRectRotated, setVertexRect, getOffsetPosition, isFlippedX, setFlippedX, isFlippedY,
            setFlippedY, setDisableDraw, removeAllChildrenWithCleanup, updateTransform, getBatchNode, setBatchNode,
            getTextureAtlas, getAtlasIndex, setAtlasIndex, isDirty, setDirty),
        {"setTextureAtlas", [](Sprite&, Nil) {}},   // a sprite always uses the atlas of its batch node
        STATIC(create, with<>, with<string, Rect>, with<string>),
        STATIC(createWithTexture, with<Texture2D*>, with<Texture2D*, Rect, bool>, with<Texture2D*, Rect>).orNil(),
        STATIC(createWithSpriteFrame, with<SpriteFrame*>).orNil(), FN(setTexture, with<Texture2D*>, with<string>),
        FN(setSpriteFrame, with<SpriteFrame*>, with<string>), FN(setTextureRect, with<Rect>, with<Rect, bool, Size>),
        {"setBlendFunc", calls<setBlendFunc<T>>}),

    CLASS(SpriteBatchNode, Node,
        PLAIN(appendChild, addSpriteWithoutQuad, reorderBatch, removeAllChildrenWithCleanup, lowestAtlasIndexInChild,
            atlasIndexForChild, setTextureAtlas, getTexture, increaseAtlasCapacity, getTextureAtlas,
            insertQuadFromSprite, setTexture, rebuildIndexInOrder, highestAtlasIndexInChild, removeChildAtIndex,
            removeSpriteFromAtlas, getDescendants),
        STATIC(create, with<string, std::ptrdiff_t>, with<string>),
        STATIC(createWithTexture, with<Texture2D*, std::ptrdiff_t>, with<Texture2D*>),
        {"setBlendFunc", calls<setBlendFunc<T>>}),

    CLASS(AnimationFrame, Ref,
        PLAIN(clone, getSpriteFrame, setSpriteFrame, getDelayUnits, setDelayUnits, getUserInfo, setUserInfo),
        STATIC(create, with<SpriteFrame*, float, ValueMap>).orNil()),
    CLASS(Animation, Ref,
        PLAIN(clone, addSpriteFrame, addSpriteFrameWithFile, addSpriteFrameWithTexture, getFrames, setFrames,
            getTotalDelayUnits, getDelayPerUnit, setDelayPerUnit, getDuration, getRestoreOriginalFrame,
            setRestoreOriginalFrame, getLoops),
        FN(setLoops, with<Times>),
        STATIC(create, with<>, with<Vector<AnimationFrame*>, float, Times>, with<Vector<AnimationFrame*>, float>),
        STATIC(createWithSpriteFrames, with<Vector<SpriteFrame*>, float, Times>, with<Vector<SpriteFrame*>, float>,
            with<Vector<SpriteFrame*>>)),

    CLASS(SpriteFrameCache, Ref,
        PLAIN(getInstance, destroyInstance, addSpriteFrame, removeSpriteFrames, removeUnusedSpriteFrames,
            removeSpriteFrameByName, removeSpriteFramesFromFile, removeSpriteFramesFromTexture, setSimulatePlatform),
        {"addSpriteFrames", method<T>([](auto& self, auto&... a) { self.addSpriteFramesWithFile(a...); },
                                with<string, string>, with<string>, with<string, Texture2D*>)},
        {"getSpriteFrame", [](SpriteFrameCache& self, const string& name) { return self.getSpriteFrameByName(name); }},
        {"init", [](SpriteFrameCache&) { return true; }}),
    CLASS(AnimationCache, Ref,
        PLAIN(getInstance, destroyInstance, init, getAnimation, addAnimation, removeAnimation,
            addAnimationsWithDictionary),
        {"addAnimations", calls<&T::addAnimationsWithFile>}, {"new", calls<made<T>>}),
};

}
