#pragma once

#include "engine/builder/NodeLoader.h"

namespace ccb {

/// The loaders, by the class names that scene files use.
class NodeLoaderLibrary : public cc::Ref {
public:
    static NodeLoaderLibrary* getInstance();   // has the default loaders, and is never destroyed

    void registerDefaultNodeLoaders();
    /// Does nothing if the name is already registered.
    void registerNodeLoader(const std::string& className, NodeLoader* loader);
    NodeLoader* getNodeLoader(const std::string& className) const;   // null when there is none
    void purge() { _loaders.clear(); }

private:
    std::map<std::string, cc::RefPtr<NodeLoader>> _loaders;
};

}
