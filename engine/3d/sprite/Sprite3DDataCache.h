#pragma once

#include "engine/3d/sprite/Mesh.h"
#include "engine/base/Shared.h"

#include <string>
#include <unordered_map>

namespace cc {

class Texture2D;

/// Keeps every model that was loaded, by its full path, until the engine ends.
class Sprite3DDataCache : public Shared<Sprite3DDataCache> {
public:
    /// False if the model is in the cache already.
    bool addSprite3D(const std::string& fileName, Mesh* mesh, const std::string& texturePath);
    Mesh* getSprite3DMesh(const std::string& fileName) const;
    Texture2D* getSprite3DTexture(const std::string& fileName) const;

private:
    struct Model {
        RefPtr<Mesh> mesh;
        std::string texturePath;   // a path, so that the texture cache can release the texture
    };
    const Model* find(const std::string& fileName) const;

    std::unordered_map<std::string, Model> _models;
};

}
