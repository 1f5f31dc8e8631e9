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

// The GPU gets these two as they are.
struct VertexDataTan {
    Vec3f normal, tangent;
    float handedness = 1;
};
struct VertexDataStatic {
    std::array<float, 2> texCoords0{};
    std::array<float, 4> joints{}, weights{1, 0, 0, 0};
    std::array<float, 2> texCoords1{};
};

/// What a geometry file holds. The three arrays of the vertices are equally long, and every index points into them.
struct GeometryData {
    /// Null, or what is wrong with the file. The name is for warnings.
    const char* read(std::string_view file, const std::string& name);

    std::vector<Vec3f> positions;
    std::vector<VertexDataTan> tangents;
    std::vector<VertexDataStatic> statics;   // what morphing and skinning leave alone
    std::vector<std::uint32_t> indices;
    std::vector<Joint> joints;
    std::vector<MorphTarget> morphTargets;
    BoundingBox skeletonBox;   // around the origin and the joints at rest
};

}
