#include "engine/scene/node/LayerMultiplex.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"

namespace cc {

LayerMultiplex* LayerMultiplex::createWithArray(const Vector<Layer*>& layers)
{
    return cc::create<LayerMultiplex>([&](LayerMultiplex& multiplex) { return multiplex.initWithArray(layers); });
}

LayerMultiplex::~LayerMultiplex()
{
    for (auto& layer : _layers)
        // Only the shown layer is a child, so nobody else stops the actions of the others.
        if (layer) layer->cleanup();
}

bool LayerMultiplex::initWithArray(const Vector<Layer*>& layers)
{
    if (!Layer::init()) return false;
    _layers.assign(layers.begin(), layers.end());
    if (!_layers.empty()) addChild(_layers.front());
    return true;
}

std::string LayerMultiplex::getDescription() const
{
    return StringUtils::format("<LayerMultiplex | Tag = %d, Layers = %td", _tag, getChildrenCount());
}

void LayerMultiplex::switchTo(int index)
{
    RefPtr<Layer> next = std::size_t(index) < _layers.size() ? _layers[index] : nullptr;
    if (!next) return log("%s: has no layer %d to show", getDescription().c_str(), index);
    const int previous = _enabledLayer;
    _enabledLayer = index;
    removeChild(_layers[previous], true);
    if (_enabledLayer == index) addChild(next);   // unless a handler has switched again
}

void LayerMultiplex::switchToAndReleaseMe(int index)
{
    const int previous = _enabledLayer;
    switchTo(index);
    if (_enabledLayer != previous) _layers[previous] = nullptr;
}

}
