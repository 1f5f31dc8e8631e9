#include "engine/3d/resource/SceneGraphResource.h"

#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/resource/ResourceManager.h"
#include "engine/3d/scene/CameraNode.h"
#include "engine/3d/scene/EmitterNode.h"
#include "engine/3d/scene/JointNode.h"
#include "engine/3d/scene/LightNode.h"
#include "engine/3d/scene/MeshNode.h"
#include "engine/3d/scene/ModelNode.h"

namespace H3D {

namespace {

std::optional<SceneNodeTpl> readGroup(const XMLNode&)
{
    return SceneNodeTpl{[] { return std::make_unique<GroupNode>(); }};
}

std::optional<SceneNodeTpl> readReference(const XMLNode& element)
{
    if (!*element.text("sceneGraph")) return {};
    return SceneNodeTpl{.reference = Modules::resMan().add<SceneGraphResource>(element.text("sceneGraph"))};
}

template<class Node, class Tpl> std::optional<SceneNodeTpl> read(const XMLNode& element)
{
    const std::optional<Tpl> settings = Tpl::parse(element);
    if (!settings) return {};
    return SceneNodeTpl{[settings] { return std::make_unique<Node>(*settings); }};
}

/// Add new types of nodes here. Visible nodes also need a case in Renderer::drawRenderables.
constexpr struct Element {
    std::string_view name;
    std::optional<SceneNodeTpl> (*read)(const XMLNode&);   // nothing if an attribute is missing
} elements[] = {{"Group", readGroup}, {"Reference", readReference}, {"Model", read<ModelNode, ModelNodeTpl>},
    {"Mesh", read<MeshNode, MeshNodeTpl>}, {"Joint", read<JointNode, JointNodeTpl>},
    {"Light", read<LightNode, LightNodeTpl>}, {"Camera", read<CameraNode, CameraNodeTpl>},
    {"Emitter", read<EmitterNode, EmitterNodeTpl>}};

void parseBaseAttributes(const XMLNode& element, SceneNodeTpl& tpl)
{
    tpl.name = element.text("name");
    tpl.attachment = element.child("Attachment").toXML();
    tpl.transform = {{element.number("tx"), element.number("ty"), element.number("tz")},
        {element.number("rx"), element.number("ry"), element.number("rz")},
        {element.number("sx", 1), element.number("sy", 1), element.number("sz", 1)}};
}

}

SceneGraphResource::SceneGraphResource(const std::string& name, int flags) : Resource(type, "SceneGraph", name, flags)
{
    SceneGraphResource::initDefault();
}

bool SceneGraphResource::parse(std::string_view data)
{
    const XMLDoc document(data);
    if (document.isMalformed()) {
        excludeFromQueries();
        return raiseError("XML parsing error");
    }
    if (!document.root()) return false;
    if (auto root = parseNode(document.root(), 1)) _root = std::move(*root);
    return true;
}

void SceneGraphResource::initDefault()
{
    _root = *readGroup(XMLNode());
    _root.name = getName();
}

std::optional<SceneNodeTpl> SceneGraphResource::parseNode(const XMLNode& element, int depth) const
{
    if (depth > SceneNode::maxDepth) {
        Modules::log().write(
            LogMessage::Warning, "SceneGraph resource '%s': Nodes are nested too deeply", getName().c_str());
        return {};
    }
    const auto* kind = std::ranges::find(elements, element.name(), &Element::name);
    auto tpl = kind == std::end(elements) ? std::nullopt : kind->read(element);
    if (!tpl) {
        Modules::log().write(LogMessage::Warning,
            "SceneGraph resource '%s': Unknown node type or missing attribute for '%s'", getName().c_str(),
            std::string(element.name()).c_str());
        return {};
    }
    parseBaseAttributes(element, *tpl);
    for (const XMLNode& child : element.children()) {
        if (child.name() == "Attachment") continue;
        if (auto childTpl = parseNode(child, depth + 1)) tpl->children.push_back(std::move(*childTpl));
    }
    return tpl;
}

}
