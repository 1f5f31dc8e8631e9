#include "engine/text/LabelBMFont.h"
#include "engine/text/LabelTTF.h"
#include "tests/text/TextTest.h"

using namespace cc;

using LabelHolderTest = TextTest;

TEST_F(LabelHolderTest, IsAsLargeAsItsLabel)
{
    auto* bitmap = LabelBMFont::create("two words", pictures);
    auto* system = LabelTTF::create("two words", "Sans", 24);
    for (LabelHolder* label : {(LabelHolder*)bitmap, (LabelHolder*)system}) {
        label->setPosition(100, 50);
        const Size size = label->getContentSize();
        EXPECT_GT(size.width, 100);
        EXPECT_EQ(Rect(100 - size.width / 2, 50 - size.height / 2, size.width, size.height), label->getBoundingBox());
        label->setString("two");
        EXPECT_LT(label->getBoundingBox().size.width, size.width);
    }
    bitmap->setString("two words");
    const Size size = bitmap->getContentSize();
    bitmap->setWidth(100);
    EXPECT_EQ(size.height * 2, bitmap->getContentSize().height);
    EXPECT_EQ(TextHAlignment::CENTER, system->getHorizontalAlignment());
}

TEST_F(LabelHolderTest, HasItsAnchorPointInTheMiddleOfANewText)
{
    const auto check = [](auto* label) {
        label->setPosition(100, 50);
        label->setString("two words");
        EXPECT_EQ(Vec2(100, 50), label->convertToWorldSpaceAR({}));
        label->setString("two");
        const float middle = label->getAnchorPointInPoints().x;
        EXPECT_EQ(label->getContentSize().width / 2, middle);
    };
    check(Label::createWithSystemFont("", "Sans", 24));
    check(LabelBMFont::create("", pictures));
    check(LabelTTF::create("", "Sans", 24));
}

TEST_F(LabelHolderTest, MirrorsInPlace)
{
    auto* label = LabelTTF::create("F", "Sans", 40);
    Picture text = look(label);
    label->setFlippedX(true);
    const Picture mirrored = look(label);
    EXPECT_FALSE(text == mirrored);
    for (int y = 0; y < height; ++y) std::reverse(text.begin() + y * width, text.begin() + (y + 1) * width);
    EXPECT_TRUE(isAlike(text, mirrored));
}

TEST_F(LabelHolderTest, LogsMissingFonts)
{
    EXPECT_EQ(nullptr, LabelBMFont::create("text", "nowhere.fnt"));
    auto* label = LabelBMFont::create("text", pictures);
    label->setFntFile("nowhere.fnt");
    EXPECT_EQ(pictures, label->getFntFile());
    label->setFntFile(pictures);
    EXPECT_TRUE(label->getLetter(0)) << "the font that it had can be set again";
    EXPECT_TRUE(LabelTTF::create("text", "No such font", 10));
}

TEST_F(LabelHolderTest, ColorsItsLetters)
{
    auto* system = LabelTTF::create("text", "Sans", 24);
    system->setColor(Color3B::RED);
    EXPECT_GT(count(look(system), Color4B::RED), 10);

    auto* label = LabelBMFont::create("text", pictures);
    const Picture text = look(label);
    label->setColor(Color3B::BLACK);
    EXPECT_EQ(Color3B::WHITE, label->getColor());
    EXPECT_EQ(0, countInk(look(label)));
    label->setColor(Color3B::WHITE);
    EXPECT_TRUE(text == look(label));
    label->getLetter(0)->setVisible(false);
    const int others = countInk(look(label));
    EXPECT_LT(others, countInk(text));
    EXPECT_EQ(label->getLetter(0), label->getChildByTag(0));

    label->setOpacity(0);
    for (int i = 1; i < 4; ++i) label->getLetter(i)->setOpacity(255);
    EXPECT_EQ(others, countInk(look(label))) << "they can fade in on a label that is transparent";
    stage.scene()->setCascadeOpacityEnabled(true);
    stage.scene()->setOpacity(0);
    EXPECT_EQ(0, countInk(look(label)));
}
