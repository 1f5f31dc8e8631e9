#include "engine/3d/Layer3D.h"
#include "engine/3d/sprite/Sprite3D.h"
#include "script/api/common.h"
#include "script/host/tables.h"

namespace cc {

static int give(script::Lua& lua, const MeshVertexAttrib& attrib)
{
    return script::giveTable(lua, "size", attrib.size, "type", attrib.type, "vertexAttrib", attrib.vertexAttrib,
        "attribSizeBytes", attrib.attribSizeBytes);
}

}

namespace script {

using namespace cc;
using std::string;

const Classes models = {
    CLASS(Mesh, Ref,
        PLAIN(create, restore, getMeshVertexAttribCount, getMeshVertexAttribute, hasVertexAttrib, getVertexSizeInBytes,
            getIndexCount, getPrimitiveType, getIndexFormat, getVertexBuffer, getIndexBuffer)),
    CLASS(Sprite3D, Node, PLAIN(getMesh), STATIC(create, with<string>, with<string, string>),
        FN(setTexture, with<Texture2D*>, with<string>), FN(getBlendFunc, with<>), FN(setBlendFunc, with<BlendFunc>)),
    CLASS(Layer3D, Node, PLAIN(create, get_camera), {"new", calls<made<T>>}),
};

}
