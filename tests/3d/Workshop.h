// A new 3D engine for each test, and functions that create small files for it.
#pragma once

#include "engine/3d/H3D.h"
#include "engine/3d/H3DEngine.h"
#include "engine/3d/core/Modules.h"
#include "engine/math/Vec.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <cstring>
#include <vector>

namespace test3d {

using cc::Vec3;

enum ResourceType { SceneGraph = 1, Geometry, Animation, Material, Code, Shader, Texture, ParticleEffect, Pipeline };
constexpr int root = 1;

template<class T> std::string bytesOf(std::initializer_list<T> values)
{
    return {reinterpret_cast<const char*>(values.begin()), values.size() * sizeof(T)};
}
inline std::string words(std::initializer_list<std::uint32_t> values) { return bytesOf(values); }
inline std::string floats(std::initializer_list<float> values) { return bytesOf(values); }
inline std::string nameField(std::string name) { return name.resize(256), name; }

/// The file with these 32-bit words replaced, given by their offsets.
inline std::string patched(std::string file, std::initializer_list<std::pair<int, std::uint32_t>> changes)
{
    for (const auto& [offset, value] : changes) file.replace(offset, 4, words({value}));
    return file;
}

/// A geometry file with a square from -10 to 10 that faces +z. All vertices belong to one joint. The optional morph
/// target "wide" moves the right side outwards.
inline std::string square(bool hasMorphTarget = false)
{
    const std::string target = nameField("wide") + words({2, 1, 2, 1, 0, 12}) + floats({20, 0, 0, 20, 0, 0});
    return "H3DG" + words({5, 0, 2, 4, 0, 12}) + floats({-10, -10, 0, 10, -10, 0, 10, 10, 0, -10, 10, 0}) +
           words({6, 8}) + floats({0, 0, 1, 0, 1, 1, 0, 1}) + words({6, 0, 1, 2, 2, 3, 0, hasMorphTarget}) +
           (hasMorphTarget ? target : "");
}

/// An animation file that moves these nodes along x, with one position for each frame.
inline std::string walk(const std::vector<std::string>& nodes, const std::vector<float>& places)
{
    std::string file = "H3DA" + words({2, std::uint32_t(nodes.size()), std::uint32_t(places.size())});
    for (const std::string& node : nodes) {
        file += nameField(node);
        for (const float x : places) file += floats({0, 0, 0, 1, x, 0, 0, 1, 1, 1});
    }
    return file;
}

class Workshop : public testing::Test {
protected:
    Workshop()
    {
        h3dRelease();
        cc::H3DEngine::getInstance()->init();
        h3dSetOption(H3D::EngineConfig::DumpFailedShaders, false);
        takeMessages();
    }
    ~Workshop() override
    {
        stage.scene()->removeAllChildren();
        h3dRelease();
        EXPECT_EQ(GLenum(GL_NO_ERROR), glGetError());
    }

    static bool loadInto(int res, const std::string& file)
    {
        // Without spare capacity, so that the sanitizer detects reads beyond the end.
        const std::vector exact(file.begin(), file.end());
        return h3dLoadResource(res, exact.data(), exact.size());
    }
    static int load(int type, const std::string& name, const std::string& file, int flags = 0)
    {
        const int res = h3dAddResource(type, name.c_str(), flags);
        EXPECT_TRUE(loadInto(res, file)) << takeMessages();
        return res;
    }

    /// Removes all messages from the log, and returns those above the level Info as lines.
    static std::string takeMessages()
    {
        std::string lines;
        testing::internal::CaptureStdout();
        while (const auto message = H3D::Modules::log().getMessage())
            if (message->level != H3D::LogMessage::Info) lines += message->text + '\n';
        testing::internal::GetCapturedStdout();
        return lines;
    }

    static void move(int node, float x, float y = 0, float z = 0)
    {
        h3dSetNodeTransform(node, x, y, z, 0, 0, 0, 1, 1, 1);
    }
    static Vec3 placeOf(int node)
    {
        const float* matrix = nullptr;
        h3dGetNodeTransMats(node, nullptr, &matrix);
        return {matrix[12], matrix[13], matrix[14]};
    }

    /// Adds a model with one mesh, which is its first child.
    static int addSquare(int parent, int material = h3dAddResource(Material, "plain", 0), bool hasMorphTarget = false)
    {
        const int geometry = h3dAddResource(Geometry, hasMorphTarget ? "soft square" : "square", 0);
        loadInto(geometry, square(hasMorphTarget));
        const int model = h3dAddModelNode(parent, "model", geometry);
        h3dAddMeshNode(model, "mesh", material, 0, 6, 0, 3);
        return model;
    }

    test::Stage stage{100, 100};
};

}
