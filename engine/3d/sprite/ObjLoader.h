#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace cc {

/// Reads models in the Wavefront OBJ format: positions, normals, texture coordinates, faces, groups and materials.
class ObjLoader {
public:
    static constexpr std::size_t maxVertices = 1 << 16;   // limit of 16-bit indices

    struct material_t {
        std::string name;
        std::array<float, 3> ambient{}, diffuse{}, specular{}, transmittance{}, emission{};
        float shininess = 1, ior = 1, dissolve = 1;
        int illum = 0;
        std::string ambient_texture, diffuse_texture, specular_texture, normal_texture;
        std::map<std::string, std::string> unknown_parameters;
    };
    using Materials = std::map<std::string, std::shared_ptr<const material_t>, std::less<>>;

    /// A group of faces, with the material that was in use at its end.
    struct shape_t {
        std::string name;
        std::shared_ptr<const material_t> material;   // never null
        std::vector<std::uint16_t> indices;           // three for each triangle
    };

    /// All shapes share the vertices. If only some vertices have a normal or a texture coordinate, the others have
    /// zeros.
    struct shapes_t {
        std::vector<float> positions, normals, texcoords;
        std::vector<shape_t> shapes;
    };

    /// Returns an error message, or an empty text. A missing file results in an empty model.
    static std::string LoadObj(shapes_t& shapes, const std::string& filename, const std::string& mtlBasePath = {});
};

/// Reads a library of materials. Returns an error message, or an empty text.
std::string LoadMtl(ObjLoader::Materials& materials, const std::string& filename, const std::string& mtlBasePath = {});

}
