#include "engine/renderer/TextureAtlas.h"

#include "tests/renderer/Drawing.h"

using namespace cc;

namespace {

class TextureAtlasTest : public test::Drawing {
protected:
    static V3F_C4B_T2F_Quad letter(char c)
    {
        V3F_C4B_T2F_Quad quad;
        quad.tl.texCoords.u = c;
        return quad;
    }
    static std::string content(TextureAtlas& atlas)
    {
        std::string text;
        for (std::ptrdiff_t i = 0; i < atlas.getTotalQuads(); ++i) text += char(atlas.getQuads()[i].tl.texCoords.u);
        return text;
    }

    RefPtr<Texture2D> white = texture();
};

TEST_F(TextureAtlasTest, InsertsMovesAndRemovesQuads)
{
    struct {
        const char *what, *result;
        void (*change)(TextureAtlas&);
    } const cases[]{
        {"insert in front", "xABCDE", [](TextureAtlas& a) { a.insertQuad(letter('x'), 0); }},
        {"insert at the end", "ABCDEx", [](TextureAtlas& a) { a.insertQuad(letter('x'), 5); }},
        {"insert beyond the end", "ABCDE", [](TextureAtlas& a) { a.insertQuad(letter('x'), 6); }},
        {"replace", "AxCDE", [](TextureAtlas& a) { a.updateQuad(letter('x'), 1); }},
        {"replace outside", "ABCDE",
            [](TextureAtlas& a) { a.updateQuad(letter('x'), -1), a.updateQuad(letter('x'), 5); }},
        {"remove", "ABDE", [](TextureAtlas& a) { a.removeQuadAtIndex(2); }},
        {"remove several", "AE", [](TextureAtlas& a) { a.removeQuadsAtIndex(1, 3); }},
        {"remove what isn't there", "ABCDE",
            [](TextureAtlas& a) { a.removeQuadAtIndex(-1), a.removeQuadAtIndex(5), a.removeQuadsAtIndex(3, 3); }},
        {"move down", "ADBCE", [](TextureAtlas& a) { a.moveQuadsFromIndex(3, 1, 1); }},
        {"move up", "ACDBE", [](TextureAtlas& a) { a.moveQuadsFromIndex(1, 1, 3); }},
        {"move a block", "CDEAB", [](TextureAtlas& a) { a.moveQuadsFromIndex(0, 2, 3); }},
        {"move too far", "ABCDE", [](TextureAtlas& a) { a.moveQuadsFromIndex(0, 2, 4); }},
        {"close a gap", "ADEDE", [](TextureAtlas& a) { a.moveQuadsFromIndex(3, 1); }},
        {"shrink", "AB", [](TextureAtlas& a) { a.resizeCapacity(2); }},
        {"impossible room", "ABCDE", [](TextureAtlas& a) { a.resizeCapacity(-1), a.resizeCapacity(1LL << 60); }},
    };
    for (auto& row : cases) {
        auto* atlas = TextureAtlas::createWithTexture(white, 0);
        for (char c : {'A', 'B', 'C', 'D', 'E'}) atlas->insertQuad(letter(c), atlas->getTotalQuads());
        atlas->resizeCapacity(5);
        row.change(*atlas);
        EXPECT_EQ(row.result, content(*atlas)) << row.what;
    }
}

TEST_F(TextureAtlasTest, DrawsAnyRangeOfItsQuads)
{
    constexpr int many = 20000;   // more than 16-bit indices can address
    RefPtr atlas = TextureAtlas::createWithTexture(white, many);
    for (int i = 0; i < many; ++i) atlas->updateQuad(quad(0, 0, 1), i);
    atlas->updateQuad(quad(40, 40, 8, Color4B::RED), many - 1);
    atlas->updateQuad(quad(20, 20, 8, Color4B::GREEN), 3);
    const auto drawRange = [&](std::ptrdiff_t number, std::ptrdiff_t start) {
        draw([&](Renderer& renderer) {
            renderer.addCommand(CustomCommand{0, atlas, [=, atlas = atlas.get()] {
                                                  state()->apply(Mat4::IDENTITY);
                                                  atlas->drawNumberOfQuads(number, start);
                                              }});
        });
    };
    drawRange(1, 3);   // uploads all quads
    EXPECT_EQ(Color4B::GREEN, pixel(24, 24));
    EXPECT_EQ(Color4B::BLACK, pixel(44, 44));
    drawRange(many, 0);
    EXPECT_EQ(Color4B::RED, pixel(44, 44));
    EXPECT_EQ(2, renderer.getDrawnBatches());
    drawRange(2, many - 1);
    EXPECT_EQ(0, renderer.getDrawnBatches());
}

TEST_F(TextureAtlasTest, IsDrawnByABatchCommand)
{
    auto* atlas = TextureAtlas::createWithTexture(white, 1);
    atlas->insertQuad(quad(0, 0, 8, Color4B::BLUE), 0);
    draw([&](Renderer& renderer) {
        Mat4 place;
        Mat4::createTranslation(30, 30, 0, &place);
        renderer.addCommand(BatchCommand{
            .texture = atlas->getTexture(),
            .glProgramState = state(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR),
            .quads = atlas->getQuadBuffer(),
            .quadCount = atlas->getTotalQuads(),
            .modelView = place,
        });
    });
    EXPECT_EQ(Color4B::BLUE, pixel(34, 34));
}

}
