#include "engine/studio/scene/SceneReader.h"

#include "engine/base/Log.h"
#include "engine/studio/layout/ObjectFactory.h"
#include "engine/studio/scene/ComAttribute.h"
#include "engine/studio/scene/ComAudio.h"
#include "engine/studio/scene/ComController.h"
#include "engine/studio/scene/ComRender.h"
#include "engine/studio/scene/TriggerMng.h"

namespace ccs {

using namespace cc;

namespace {

/// The lists of a game object end at their first null.
auto untilNull(auto list)
{
    return std::views::take_while(list, [](Json entry) { return !entry.isNull(); });
}

void setPropertyFromJsonDict(Json object, Node& node)
{
    node.setPosition(object.point("x", "y"));
    node.setVisible(object.integer("visible", 1) != 0);
    node.setTag(object.integer("objecttag", Node::INVALID_TAG));
    node.setLocalZOrder(object.integer("zorder"));
    node.setScaleX(object.number("scalex", 1));
    node.setScaleY(object.number("scaley", 1));
    node.setRotation(object.number("rotation"));
}

Node* findByTag(Node* node, int tag)
{
    if (!node || node->getTag() == tag) return node;
    for (Node* child : node->getChildren())
        if (Node* found = findByTag(child, tag)) return found;
    return nullptr;
}

}

SceneReader::SceneReader()
{
    auto* factory = ObjectFactory::getInstance();
    factory->registerType({"ComAttribute", ComAttribute::createInstance});
    factory->registerType({"ComAudio", ComAudio::createInstance});
    factory->registerType({"ComController", ComController::createInstance});
    factory->registerType({"ComRender", ComRender::createInstance});
}

void SceneReader::destroyInstance()
{
    TriggerMng::destroyInstance();
    ccaudio::SimpleAudioEngine::end();
    Shared::destroyInstance();
}

Node* SceneReader::createNodeWithSceneFile(const std::string& fileName, AttachComponentType type)
{
    _root = nullptr;
    const JsonDocument document = readJson(fileName);
    if (!document) return nullptr;
    Node* root = createObject(document, nullptr, type);
    if (!root) log("%s: not a scene, because its \"classname\" isn't \"CCNode\"", fileName.c_str());
    _root = root;
    TriggerMng::getInstance()->parse(document);   // last: it calls a script, which may destroy this reader
    return root;
}

Node* SceneReader::getNodeByTag(int tag) const { return findByTag(_root.get(), tag); }

Node* SceneReader::createObject(Json object, Node* parent, AttachComponentType type) const
{
    if (object.text("classname") != "CCNode") return nullptr;
    auto [render, components] = createComponents(object);
    if (!parent) render = nullptr;   // the root can't be a sprite or another visible node

    const bool isRenderNode = render && type != AttachComponentType::EMPTY_NODE;
    Node* node = isRenderNode ? render->getNode() : Node::create();
    if (render && !isRenderNode) components.push_back(render);
    if (parent) parent->addChild(node);

    setPropertyFromJsonDict(object, *node);
    for (Component* component : components) node->addComponent(component);
    for (Json child : untilNull(object.list("gameobjects"))) createObject(child, node, type);
    return node;
}

SceneReader::Components SceneReader::createComponents(Json object) const
{
    Components components;
    for (Json entry : untilNull(object.list("components"))) {
        Component* component = ObjectFactory::getInstance()->createComponent(entry.text("classname"));
        if (component && component->serialize(entry)) {
            if (auto* render = dynamic_cast<ComRender*>(component)) components.render = render;
            else components.others.push_back(component);
        }
        if (const Target target = _target) target(component, entry);
    }
    return components;
}

}
