#include "engine/3d/sprite/Sprite3D.h"

#include "engine/3d/sprite/ObjLoader.h"
#include "engine/3d/sprite/Sprite3DDataCache.h"
#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

namespace {

bool refuse(const std::string& path, const std::string& reason)
{
    log("%s: %s", path.c_str(), reason.c_str());
    return false;
}

/// Loads the model into the cache.
bool loadFromObj(const std::string& path)
{
    if (!path.ends_with(".obj")) return refuse(path, "the name of a model must end in .obj");
    const std::string fullPath = FileUtils::getInstance()->fullPathForFilename(path);
    const std::string folder = StringUtils::folderOf(fullPath);
    ObjLoader::shapes_t model;
    if (const std::string error = ObjLoader::LoadObj(model, fullPath, folder); !error.empty())
        return refuse(path, error);

    std::vector<std::uint16_t> indices;
    for (const auto& shape : model.shapes) indices.insert(indices.end(), shape.indices.begin(), shape.indices.end());
    Mesh* mesh = Mesh::create(model.positions, model.normals, model.texcoords, indices);
    if (!mesh) return refuse(path, "it is missing or has no faces");

    const std::string& picture = model.shapes.front().material->diffuse_texture;
    return Sprite3DDataCache::getInstance()->addSprite3D(path, mesh, picture.empty() ? "" : folder + picture);
}

}

Sprite3D* Sprite3D::create(const std::string& modelPath)
{
    return cc::create<Sprite3D>([&](Sprite3D& sprite) { return sprite.initWithFile(modelPath); });
}

Sprite3D* Sprite3D::create(const std::string& modelPath, const std::string& texturePath)
{
    Sprite3D* sprite = create(modelPath);
    if (sprite) sprite->setTexture(texturePath);
    return sprite;
}

bool Sprite3D::initWithFile(const std::string& path)
{
    const Sprite3DDataCache* cache = Sprite3DDataCache::getInstance();
    if (!cache->getSprite3DMesh(path) && !loadFromObj(path)) return false;
    _mesh = cache->getSprite3DMesh(path);
    _texture = cache->getSprite3DTexture(path);
    if (!_blendFuncSet) _blendFunc = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    setGLProgram(getDefaultGLProgram(_mesh->hasVertexAttrib(GLProgram::VERTEX_ATTRIB_TEX_COORD)));
    return true;
}

void Sprite3D::setTexture(const std::string& path)
{
    if (Texture2D* texture = TextureCache::getInstance()->addImage(path)) setTexture(texture);
}

GLProgram* Sprite3D::getDefaultGLProgram(bool textured) const
{
    return GLProgramCache::getInstance()->getGLProgram(
        textured ? GLProgram::SHADER_3D_POSITION_TEXTURE : GLProgram::SHADER_3D_POSITION);
}

void Sprite3D::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (!_mesh) return;

    const BlendFunc blend = _blendFuncSet || !_texture ? _blendFunc : blendFor(_texture);
    const float opacity = _displayedOpacity / 255.0f, light = blend.src == GL_ONE ? opacity : 1;   // premultiplied
    const Color4F color(_displayedColor);
    renderer->addCommand(MeshCommand{
        .globalOrder = _globalZOrder,
        .vertexSizeBytes = _mesh->getVertexSizeInBytes(),
        .vertexAttribs = _mesh->getMeshVertexAttribs(),
        .owner = _mesh,
        .texture = _texture ? _texture.get() : TextureCache::getInstance()->getWhiteTexture(),
        .glProgramState = _glProgramState,
        .blendFunc = blend,
        .vertexBuffer = _mesh->getVertexBuffer(),
        .indexBuffer = _mesh->getIndexBuffer(),
        .primitive = _mesh->getPrimitiveType(),
        .indexFormat = _mesh->getIndexFormat(),
        .indexCount = _mesh->getIndexCount(),
        .modelView = transform,
        .displayColor = {color.r * light, color.g * light, color.b * light, opacity},
        .cullFaceEnabled = true,
        .depthTestEnabled = true,
    });
}

}
