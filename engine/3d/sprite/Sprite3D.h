#pragma once

#include "engine/3d/sprite/Mesh.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/node/Node.h"
#include "engine/scene/sprite/BlendProtocol.h"

namespace cc {

/// Shows a model from an OBJ file, without lighting and with one texture: that of the first group in the file. Without
/// a texture, it is white. Sprites of the same file share their mesh.
class Sprite3D : public Node, public BlendProtocol {
public:
    static Sprite3D* create(const std::string& modelPath);
    static Sprite3D* create(const std::string& modelPath, const std::string& texturePath);
    bool initWithFile(const std::string& path);

    Mesh* getMesh() const { return _mesh; }
    Texture2D* getTexture() const { return _texture; }
    void setTexture(Texture2D* texture) { _texture = texture; }
    void setTexture(const std::string& path);   // changes nothing if the image can't be loaded
    virtual GLProgram* getDefaultGLProgram(bool textured) const;

    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    RefPtr<Mesh> _mesh;
    RefPtr<Texture2D> _texture;
};

}
