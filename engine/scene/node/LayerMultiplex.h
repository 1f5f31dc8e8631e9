#pragma once

#include "engine/scene/node/Layer.h"

namespace cc {

/// Shows one of several layers at a time.
class LayerMultiplex : public Layer {
public:
    static LayerMultiplex* createWithArray(const Vector<Layer*>& layers);
    ~LayerMultiplex() override;
    bool initWithArray(const Vector<Layer*>& layers);
    std::string getDescription() const override;

    void addLayer(Layer* layer) { _layers.push_back(layer); }
    void switchTo(int index);
    void switchToAndReleaseMe(int index);   // also releases the layer that was shown before

private:
    std::vector<RefPtr<Layer>> _layers;   // null where a layer was released
    int _enabledLayer = 0;
};

}
