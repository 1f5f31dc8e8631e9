#include "engine/studio/animation/ActionManagerEx.h"
#include "engine/studio/layout/GUIReader.h"
#include "engine/studio/scene/ComAttribute.h"
#include "engine/studio/scene/ComAudio.h"
#include "engine/studio/scene/ComController.h"
#include "engine/studio/scene/ComRender.h"
#include "engine/studio/scene/SceneReader.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using namespace ccs;
using std::string;

const Classes studio = {
    CLASS(GUIReader, Ref, PLAIN(getInstance, destroyInstance, widgetFromJsonFile, getFilePath, getVersionInteger)),

    CLASS(ActionObject, Ref,
        PLAIN(setName, getName, setLoop, getLoop, setUnitTime, getUnitTime, getTotalTime, setCurrentTime,
            getCurrentTime, stop, pause, isPlaying, updateToFrameByTime, simulationActionUpdate, addActionNode,
            removeActionNode),
        FN(play, with<>, with<CallFunc*>).orNil(), {"new", calls<made<T>>}),
    CLASS(ActionManagerEx, Ref,
        PLAIN(getInstance, destroyInstance, getActionByName, releaseActionsByJsonName, releaseActions),
        FN(playActionByName, with<string, string>, with<string, string, CallFunc*>).orNil()),

    CLASS(SceneReader, void,
        PLAIN(getInstance, destroyInstance, sceneReaderVersion, getAttachComponentType, getNodeByTag),
        FN(createNodeWithSceneFile, with<string>, with<string, T::AttachComponentType>),
        // Does nothing, because the function would get raw JSON.
        {"setTarget", [](SceneReader& self, Any) { self.setTarget(nullptr); }}),

    CLASS(ComAttribute, Component, PLAIN(create, createInstance, parse, setInt, setFloat, setBool, setString),
        FN(getInt, with<string>, with<string, int>), FN(getFloat, with<string>, with<string, float>),
        FN(getBool, with<string>, with<string, bool>), FN(getString, with<string>, with<string, string>)),
    CLASS(ComAudio, Component,
        PLAIN(create, createInstance, setFile, getFile, setLoop, isLoop, preloadBackgroundMusic, pauseBackgroundMusic,
            resumeBackgroundMusic, rewindBackgroundMusic, willPlayBackgroundMusic, isBackgroundMusicPlaying,
            getBackgroundMusicVolume, setBackgroundMusicVolume, preloadEffect, unloadEffect, pauseEffect, resumeEffect,
            stopEffect, pauseAllEffects, resumeAllEffects, stopAllEffects, getEffectsVolume, setEffectsVolume, end),
        FN(playBackgroundMusic, with<>, with<string>, with<string, bool>), FN(stopBackgroundMusic, with<>, with<bool>),
        FN(playEffect, with<>, with<string>, with<string, bool>)),
    CLASS(ComController, Component, PLAIN(create, createInstance)),
    CLASS(ComRender, Component, PLAIN(createInstance, getNode, setNode),
        STATIC(create, with<>, with<Node*, string>).orNil()),
};

}
