#pragma once

#include "engine/3d/sprite/Mesh.h"
#include "engine/base/Shared.h"

#include <string>
#include <unordered_map>

namespace cc {

class Texture2D;

/// Keeps every model that was read, by its full path, until the engine ends.
class Sprite3DDataCache : public Shared<Sprite3DDataCache> {
public:
    bool addSprite3D(const std::string& fileName, Mesh* mesh, const std::string& texturePath);   // false when it has it
    Mesh* getSprite3DMesh(const std::string& fileName) const;
    Texture2D* getSprite3DTexture(const std::string& fileName) const;

private:
    struct Model {
        RefPtr<Mesh> mesh;
        std::string texturePath;   // the texture cache may let go of the picture meanwhile
    };
    const Model* find(const std::string& fileName) const;

    std::unordered_map<std::string, Model> _models;
};

}
