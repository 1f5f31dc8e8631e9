#include "engine/3d/sprite/Sprite3DDataCache.h"

#include "engine/file/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

bool Sprite3DDataCache::addSprite3D(const std::string& fileName, Mesh* mesh, const std::string& texturePath)
{
    return _models.try_emplace(FileUtils::getInstance()->fullPathForFilename(fileName), mesh, texturePath).second;
}

Mesh* Sprite3DDataCache::getSprite3DMesh(const std::string& fileName) const
{
    const Model* model = find(fileName);
    return model ? model->mesh.get() : nullptr;
}

Texture2D* Sprite3DDataCache::getSprite3DTexture(const std::string& fileName) const
{
    const Model* model = find(fileName);
    return model && !model->texturePath.empty() ? TextureCache::getInstance()->addImage(model->texturePath) : nullptr;
}

const Sprite3DDataCache::Model* Sprite3DDataCache::find(const std::string& fileName) const
{
    const auto found = _models.find(FileUtils::getInstance()->fullPathForFilename(fileName));
    return found == _models.end() ? nullptr : &found->second;
}

}
