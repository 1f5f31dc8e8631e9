#include "engine/2d/menu/Menu.h"
#include "engine/2d/menu/MenuItemFont.h"
#include "engine/2d/menu/MenuItemImage.h"
#include "engine/2d/menu/MenuItemToggle.h"
#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/builder/CCBReader.h"
#include "engine/builder/NodeLoaderLibrary.h"
#include "engine/controls/ControlButton.h"
#include "engine/scene/action/ActionInstant.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/node/LayerGradient.h"
#include "engine/text/Label.h"
#include "script/api/common.h"

namespace script {

using namespace cc;
using namespace cc::extension;
using ccb::CCBAnimationManager, ccb::CCBReader;
using std::string;

namespace {

using Owner = OrEmpty<Ref*>;
using AnyNode = OrEmpty<Node*>;

CCBReader* newReader(CCBReader* parent) { return made<CCBReader>(parent); }
/// Scripts can't create a library or helpers, so they can only pass nil.
CCBReader* newReader(std::same_as<Nil> auto...) { return made<CCBReader>(); }

/// Creates readers for scripts. It can also be the owner of a scene, because a script itself can't.
class CCBProxy : public Layer {
public:
    static CCBProxy* create() { return createWithInit<CCBProxy>(); }

    CCBReader* createCCBReader() { return autoreleased<CCBReader>(ccb::NodeLoaderLibrary::getInstance()); }

    Node* readCCBFromFile(const string& file, CCBReader* reader, bool asOwner = true)
    {
        return reader ? reader->readNodeGraphFromFile(file, asOwner ? this : nullptr) : nullptr;
    }

    const char* getNodeTypeName(Node* node)
    {
        // Derived classes come before their bases.
        static constexpr std::pair<bool (*)(const Object*), const char*> names[] = {
            {is<Label>, "cc.Label"},
            {is<Sprite>, "cc.Sprite"},
            {is<ControlButton>, "cc.ControlButton"},
            {is<LayerGradient>, "cc.LayerGradient"},
            {is<LayerColor>, "cc.LayerColor"},
            {is<Scale9Sprite>, "cc.Scale9Sprite"},
            {is<Menu>, "cc.Menu"},
            {is<MenuItemAtlasFont>, "cc.MenuItemAtlasFont"},
            {is<MenuItemFont>, "cc.MenuItemFont"},
            {is<MenuItemLabel>, "cc.MenuItemLabel"},
            {is<MenuItemImage>, "cc.MenuItemImage"},
            {is<MenuItemToggle>, "cc.MenuItemToggle"},
            {is<MenuItemSprite>, "cc.MenuItemSprite"},
            {is<MenuItem>, "cc.MenuItem"},
            {is<Layer>, "cc.Layer"},
            {is<ParticleSystemQuad>, "cc.ParticleSystemQuad"},
        };
        for (const auto& [fits, name] : names)
            if (fits(node)) return name;
        return node ? "No Support" : nullptr;
    }

    void setCallback(Node* node, const Callback& handler, int controlEvents = Control::TOUCH_DOWN)
    {
        const auto add = [&](HandlerType type) {
            ScriptHandlerMgr::getInstance()->addObjectHandler(node, handler, type);
        };
        if (is<MenuItem>(node)) add(HandlerType::MENU_CLICKED);
        else if (is<Control>(node)) ScriptHandlerMgr::forEachControlEvent(controlEvents, add);
    }
};

}

const Classes builder = {
    CLASS(CCBAnimationManager, Ref, {"new", calls<made<T>>},
        PLAIN(init, runAnimationsForSequenceNamed, runAnimationsForSequenceNamedTweenDuration,
            runAnimationsForSequenceNamedWithSpeed, runAnimationsForSequenceNamedTweenDurationWithSpeed,
            runAnimationsForSequenceIdTweenDuration, runAnimationsForSequenceIdTweenDurationWithSpeed,
            getRunningSequenceName, getLastCompletedSequenceName, getSequences, setSequences, getSequenceId,
            getSequenceDuration, getAutoPlaySequenceId, setAutoPlaySequenceId),
        PLAIN(getRootNode, setRootNode, getRootContainerSize, setRootContainerSize, setBaseValue, setObject,
            moveAnimationsFromNode, getKeyframeCallbacks),
        PLAIN(getDocumentControllerName, setDocumentControllerName, addDocumentOutletName, addDocumentOutletNode,
            getDocumentOutletNames, getDocumentOutletNodes, addDocumentCallbackName, addDocumentCallbackNode,
            addDocumentCallbackControlEvents, getDocumentCallbackNames, getDocumentCallbackNodes,
            getDocumentCallbackControlEvents),
        PLAIN(getContainerSize).orNil(), PLAIN(actionForCallbackChannel).orNil(), PLAIN(actionForSoundChannel).orNil(),
        {"setCallFuncForLuaCallbackNamed",
            [](T& self, CallFunc* call, const OrEmpty<string>& key) { self.setCallFunc(call, key); }},
        {"debug", [](T&) {}}),

    CLASS(CCBReader, Ref,
        script::Function("new", function([](auto&... a) { return newReader(a...); }, with<>, with<T*>, with<Nil, Nil>,
                                    with<Nil, Nil, Nil>, with<Nil, Nil, Nil, Nil>))
            .orNil(),
        {"load", method<T>([](T& self, auto&... a) { return self.readNodeGraphFromFile(a...); }, with<string>,
                     with<string, Owner>, with<string, Owner, Size>)},
        PLAIN(setResolutionScale, getCCBRootPath, setCCBRootPath, getNodesWithAnimationManagers,
            getAnimationManagersForNodes, addOwnerOutletName, addOwnerOutletNode, getOwnerOutletNames,
            getOwnerOutletNodes, addOwnerCallbackControlEvents, getOwnerCallbackNames, getOwnerCallbackNodes,
            getOwnerCallbackControlEvents, addDocumentCallbackControlEvents),
        {"getActionManager", calls<&T::getAnimationManager>}, {"setActionManager", calls<&T::setAnimationManager>},
        // These functions do nothing: scripts can't run while a file is being read, and there is nothing to read at
        // other times.
        {"readUTF8", [](T&) { return ""; }},
        {"readCallbackKeyframesForSeq", [](T&, Any /*sequence*/) { return false; }},
        {"readSoundKeyframesForSeq", [](T&, Any /*sequence*/) { return false; }}),

    CLASS(CCBProxy, Layer, PLAIN(create, createCCBReader),
        FN(readCCBFromFile, with<OrEmpty<string>, OrEmpty<CCBReader*>>,
            with<OrEmpty<string>, OrEmpty<CCBReader*>, LuaBoolean>),
        FN(getNodeTypeName, with<AnyNode>),
        FN(setCallback, with<AnyNode, Callback>, with<AnyNode, Callback, OrEmpty<int>>)),
};

}
