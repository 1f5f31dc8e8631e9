#include "engine/scene/sprite/Sprite.h"
#include "engine/text/FontDefinition.h"
#include "tests/text/TextTest.h"

using namespace cc;

using TextTextureTest = TextTest;

TEST_F(TextTextureTest, DrawsTextAtTheContentScaleFactor)
{
    auto texture = makeRef<Texture2D>();
    const auto init = [&](const std::string& text) {
        return texture->initWithString(text, "", 20, Size::ZERO, TextHAlignment::LEFT, TextVAlignment::TOP);
    };
    ASSERT_TRUE(init("III"));
    const Size size = texture->getContentSize();
    EXPECT_TRUE(texture->hasPremultipliedAlpha());
    EXPECT_GT(countInk(look(Sprite::createWithTexture(texture))), 0);
    stage.director()->setContentScaleFactor(2);
    ASSERT_TRUE(init("III"));
    EXPECT_NEAR(size.width, texture->getContentSize().width, 2);
    EXPECT_GT(texture->getPixelsWide(), size.width * 1.5f);
    EXPECT_FALSE(init(""));
}
