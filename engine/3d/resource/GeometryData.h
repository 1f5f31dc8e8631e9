#pragma once

#include "engine/3d/core/BoundingBox.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace H3D {

struct Joint {
    Matrix4f invBindMatrix;
};

struct MorphDiff {
    std::uint32_t vertexIndex = 0;
    Vec3f position, normal, tangent;
};

struct MorphTarget {
    std::string name;
    std::vector<MorphDiff> diffs;
};

// VertexDataTan and VertexDataStatic are uploaded to the GPU in this layout.
struct VertexDataTan {
    Vec3f normal, tangent;
    float handedness = 1;
};
struct VertexDataStatic {
    std::array<float, 2> texCoords0{};
    std::array<float, 4> joints{}, weights{1, 0, 0, 0};
    std::array<float, 2> texCoords1{};
};

/// The content of a geometry file. The arrays `positions`, `tangents` and `statics` are equally long, and every index
/// is valid for them.
struct GeometryData {
    /// Returns an error message, or null. `name` is used in warnings.
    const char* read(std::string_view file, const std::string& name);

    std::vector<Vec3f> positions;
    std::vector<VertexDataTan> tangents;
    std::vector<VertexDataStatic> statics;   // data that morphing and skinning don't change
    std::vector<std::uint32_t> indices;
    std::vector<Joint> joints;
    std::vector<MorphTarget> morphTargets;
    BoundingBox skeletonBox;   // around the origin and the joints in their rest pose
};

}
