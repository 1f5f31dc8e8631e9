#pragma once

#include "engine/3d/core/Math.h"
#include "engine/3d/resource/Resource.h"

#include <functional>
#include <memory>

namespace H3D {

class SceneGraphResource;
class SceneNode;
class XMLNode;

/// The description of a node in a scene file, from which any number of nodes can be created.
struct SceneNodeTpl {
    std::function<std::unique_ptr<SceneNode>()> create{};
    RefPtr<SceneGraphResource> reference{};   // instead of `create`: the root of that scene becomes this node
    std::string name{}, attachment{};
    Transform transform{};
    std::vector<SceneNodeTpl> children{};
};

/// A tree of nodes from an XML file. Until it is loaded, it consists of one empty group.
class SceneGraphResource : public Resource {
public:
    static constexpr auto type = ResourceType::SceneGraph;

    SceneGraphResource(const std::string& name, int flags);

    const SceneNodeTpl& getRootNode() const { return _root; }

private:
    bool parse(std::string_view data) override;
    void initDefault() override;
    std::optional<SceneNodeTpl> parseNode(const XMLNode& element, int depth) const;

    SceneNodeTpl _root;
};

}
