#include "engine/builder/NodeLoaderLibrary.h"

#include "engine/builder/ClassLoaders.h"

namespace ccb {

NodeLoaderLibrary* NodeLoaderLibrary::getInstance()
{
    static NodeLoaderLibrary* const sSharedNodeLoaderLibrary = [] {
        auto* library = new NodeLoaderLibrary;
        library->registerDefaultNodeLoaders();
        return library;
    }();
    return sSharedNodeLoaderLibrary;
}

void NodeLoaderLibrary::registerDefaultNodeLoaders()
{
    registerNodeLoader("CCNode", NodeLoader::loader());
    registerNodeLoader("CCLayer", LayerLoader::loader());
    registerNodeLoader("CCLayerColor", LayerColorLoader::loader());
    registerNodeLoader("CCLayerGradient", LayerGradientLoader::loader());
    registerNodeLoader("CCSprite", SpriteLoader::loader());
    registerNodeLoader("CCLabelBMFont", LabelBMFontLoader::loader());
    registerNodeLoader("CCLabelTTF", LabelTTFLoader::loader());
    registerNodeLoader("CCScale9Sprite", Scale9SpriteLoader::loader());
    registerNodeLoader("CCScrollView", ScrollViewLoader::loader());
    registerNodeLoader("CCBFile", CCBFileLoader::loader());
    registerNodeLoader("CCMenu", MenuLoader::loader());
    registerNodeLoader("CCMenuItemImage", MenuItemImageLoader::loader());
    registerNodeLoader("CCControlButton", ControlButtonLoader::loader());
    registerNodeLoader("CCParticleSystemQuad", ParticleSystemQuadLoader::loader());
}

void NodeLoaderLibrary::registerNodeLoader(const std::string& className, NodeLoader* loader)
{
    if (loader) _loaders.try_emplace(className, loader);
}

NodeLoader* NodeLoaderLibrary::getNodeLoader(const std::string& className) const
{
    const auto found = _loaders.find(className);
    return found == _loaders.end() ? nullptr : found->second.get();
}

}
