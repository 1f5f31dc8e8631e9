#include "engine/3d/sprite/ObjLoader.h"
#include "tests/platform/TemporaryFolder.h"

#include <gtest/gtest.h>

namespace {

using Indices = std::vector<std::uint16_t>;
using Floats = std::vector<float>;

class ObjLoaderTest : public testing::Test {
protected:
    /// Loads a file that has this text after four positions and two texture coordinates.
    std::string load(const std::string& text)
    {
        folder.write("a.obj", "v 0 0 0\nv 1 0\r\n\t v +1 1e0 x\nv\t0 1 0\n#v 9 9 9\nvt 0.5 1\nvt 1 0.25\n" + text);
        return cc::ObjLoader::LoadObj(model, folder / "a.obj", folder / "");
    }

    TemporaryFolder folder;
    cc::ObjLoader::shapes_t model;
};

TEST_F(ObjLoaderTest, SplitsFacesIntoTrianglesWithSharedVertices)
{
    const std::pair<std::string, Indices> cases[]{
        {"f 1 2 3 4", {0, 1, 2, 0, 2, 3}},
        {"f 1 2 3 \r\nf -4 -3 -2\nf 0 2 3", {0, 1, 2, 0, 1, 2, 0, 1, 2}},
        {"f 1/1 2/2 3/1\nf 1/1 3/2 2/2", {0, 1, 2, 0, 3, 1}},
        {"f 1 2\nf \n#" + std::string(10000, 'x') + "\nf 4 3 2", {0, 1, 2}},
    };
    for (auto& [text, indices] : cases) {
        ASSERT_EQ("", load(text));
        EXPECT_EQ(indices, model.shapes.at(0).indices) << text;
    }
}

TEST_F(ObjLoaderTest, FillsInMissingNormalsAndTextureCoordinates)
{
    ASSERT_EQ("", load("vn 0 0 1\nf 1/2 2//1 3"));
    EXPECT_EQ((Floats{0, 0, 0, 1, 0, 0, 1, 1, 0}), model.positions);
    EXPECT_EQ((Floats{0, 0, 0, 0, 0, 1, 0, 0, 0}), model.normals);
    EXPECT_EQ((Floats{1, 0.25f, 0, 0, 0, 0}), model.texcoords);
}

TEST_F(ObjLoaderTest, GivesAGroupItsLastMaterial)
{
    folder.write(
        "my a.mtl", "newmtl oak 2\r\nKd 1 0.5 0\r\nTr 0.5\r\nmap_Kd .\\old oak.png\r\nbump b.png\nnewmtl oak 2\nd 0\n");
    ASSERT_EQ("", load("mtllib my a.mtl\r\no empty\ng top lid\nf 1 2 3\nusemtl oak 2\r\no leg\nusemtl ash\nf 1 2 4\n"));
    ASSERT_EQ(2u, model.shapes.size());
    const auto& oak = *model.shapes[0].material;
    EXPECT_EQ("top", model.shapes[0].name);
    EXPECT_EQ("./old oak.png", oak.diffuse_texture);
    EXPECT_EQ(std::pair(0.5f, 0.5f), std::pair(oak.diffuse[1], oak.dissolve));
    EXPECT_EQ("b.png", oak.unknown_parameters.at("bump"));
    EXPECT_EQ("", model.shapes[1].material->diffuse_texture);
    EXPECT_EQ((Indices{0, 1, 3}), model.shapes[1].indices);

    ASSERT_EQ("", load("mtllib missing.mtl\nusemtl oak\nf 1 2 3"));
    EXPECT_EQ(1u, model.shapes.size());
}

TEST_F(ObjLoaderTest, ReadsNamesWithQuotesOptionsAndComments)
{
    for (const std::string picture : {"map_Kd \"old oak.png\"", "map_Kd -s 1 1 1 -o 0.5 -0 0 old oak.png",
             "map_Kd -clamp on -bm 2 \"old oak.png\" ", "map_Kd -mm 0 1\t-blendu off old oak.png\r"}) {
        folder.write("my a.mtl", "newmtl \"oak\"\n" + picture);
        folder.write("b.mtl", "newmtl ash 1\t# pale\nmap_Kd -ash.png\nnewmtl oak\nmap_Kd other.png");
        for (const std::string libraries : {"my a.mtl b.mtl", "\"my a.mtl\" \"b.mtl\"\r", "my a.mtl \"b.mtl\" # old"}) {
            ASSERT_EQ("", load("mtllib " + libraries + "\nusemtl oak # 2\nf 1 2 3\ng b\nusemtl \"ash 1\"\nf 1 2 4"));
            EXPECT_EQ("old oak.png", model.shapes.at(0).material->diffuse_texture) << picture << libraries;
            EXPECT_EQ("-ash.png", model.shapes.at(1).material->diffuse_texture);
        }
    }
}

TEST_F(ObjLoaderTest, RejectsInvalidIndicesAndTooManyVertices)
{
    std::string full;   // together with the first four, the maximum number of vertices
    for (std::size_t i = 4; i < cc::ObjLoader::maxVertices; ++i) full += "v 0 0 0\nf 1 2 3 4 -1\n";
    EXPECT_EQ("", load(full));
    for (const std::string& text : std::vector<std::string>{
             "f 1 2 5", "f 1 2 -5", "f 1 2 -2147483648", "f 1 2 3/3", "f 1 2 3/-3", "f 1 2 3//1", full + "f 1 2 3/1"}) {
        EXPECT_NE("", load(text)) << text.substr(0, 20);
        EXPECT_TRUE(model.shapes.empty() && model.positions.empty());
    }
}

}
