// The loaders of the classes that the editor offers. A game may derive its own from any of them.
#pragma once

#include "engine/builder/NodeLoader.h"

namespace ccb {

/// Adds the factory function `loader` to a loader class.
template<class Loader, class Base = NodeLoader> struct LoaderOf : Base {
    static Loader* loader() { return cc::autoreleased<Loader>(); }
};

struct LayerLoader : LoaderOf<LayerLoader> {
    LayerLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct LayerColorLoader : LoaderOf<LayerColorLoader, LayerLoader> {
    LayerColorLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct LayerGradientLoader : LoaderOf<LayerGradientLoader, LayerLoader> {
    LayerGradientLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct MenuLoader : LoaderOf<MenuLoader, LayerLoader> {
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct MenuItemLoader : NodeLoader {
    MenuItemLoader();
};

struct MenuItemImageLoader : LoaderOf<MenuItemImageLoader, MenuItemLoader> {
    MenuItemImageLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct SpriteLoader : LoaderOf<SpriteLoader> {
    SpriteLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct LabelTTFLoader : LoaderOf<LabelTTFLoader> {
    LabelTTFLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct LabelBMFontLoader : LoaderOf<LabelBMFontLoader> {
    LabelBMFontLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct Scale9SpriteLoader : LoaderOf<Scale9SpriteLoader> {
    Scale9SpriteLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct ScrollViewLoader : LoaderOf<ScrollViewLoader> {
    ScrollViewLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct ControlLoader : NodeLoader {
    ControlLoader();
};

struct ControlButtonLoader : LoaderOf<ControlButtonLoader, ControlLoader> {
    ControlButtonLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct ParticleSystemQuadLoader : LoaderOf<ParticleSystemQuadLoader> {
    ParticleSystemQuadLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

struct CCBFileLoader : LoaderOf<CCBFileLoader> {
    CCBFileLoader();
    cc::Node* createNode(cc::Node* parent, CCBContext& reader) override;
};

}
