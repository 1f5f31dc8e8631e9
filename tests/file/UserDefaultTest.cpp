#include "engine/file/UserDefault.h"
#include "tests/file/Folders.h"

namespace cc {

class UserDefaultTest : public Folders {
protected:
    ~UserDefaultTest() override { UserDefault::destroyInstance(); }
    static std::string oldFile()
    {
        return UserDefault::isXMLFileExist()
                   ? FileUtils::getInstance()->getStringFromFile(UserDefault::getXMLFilePath())
                   : "none";
    }
};

TEST_F(UserDefaultTest, StoresAndConvertsValuesOfAllTypes)
{
    auto* settings = UserDefault::getInstance();
    EXPECT_EQ(settings->getIntegerForKey("score", 7), 7);
    EXPECT_EQ(settings->getStringForKey("name"), "");
    settings->setIntegerForKey("score", 5);
    settings->setFloatForKey("volume", 0.5f);
    settings->setBoolForKey("sound", true);
    settings->setStringForKey("name", "12 monkeys");
    EXPECT_EQ(settings->getIntegerForKey("score", 7), 5);
    EXPECT_EQ(settings->getStringForKey("score"), "5");
    EXPECT_EQ(settings->getDoubleForKey("volume"), 0.5);
    EXPECT_TRUE(settings->getBoolForKey("sound"));
    EXPECT_EQ(settings->getIntegerForKey("name"), 12);
    EXPECT_EQ(settings->getStringForKey("volume"), "0.5");
    EXPECT_EQ(settings->getStringForKey("sound"), "1");
    for (auto [text, truth] :
        {std::pair{"", false}, {"no", false}, {"00", false}, {"YES", true}, {" true", true}, {"-02", true}}) {
        settings->setStringForKey("answer", text);
        EXPECT_EQ(settings->getBoolForKey("answer", !truth), truth) << text;
    }
}

TEST_F(UserDefaultTest, WritesItsFileWhenItIsFlushed)
{
    UserDefault::getInstance()->setIntegerForKey("score", 5);
    UserDefault::getInstance()->flush();
    EXPECT_EQ(R"({"score":{"int":5}})", data.read("settings.json"));
}

TEST_F(UserDefaultTest, StoresIntegersThatNeedMoreThan32Bits)
{
    std::ofstream(UserDefault::getXMLFilePath()) << "<r><old>3000000000</old></r>";
    auto* settings = UserDefault::getInstance();
    EXPECT_EQ(settings->getIntegerForKey("old"), 3'000'000'000);
    EXPECT_EQ(settings->getIntegerForKey("missing", 3'000'000'000), 3'000'000'000);
    for (const std::int64_t coins : {1LL << 31, -(1LL << 31) - 1, 1LL << 53, -(1LL << 53) + 1}) {
        settings->setIntegerForKey("coins", coins);
        EXPECT_EQ(settings->getIntegerForKey("coins"), coins);
        EXPECT_EQ(settings->getDoubleForKey("coins"), double(coins));
        EXPECT_EQ(settings->getStringForKey("coins"), std::to_string(coins));
    }
    settings->setDoubleForKey("coins", -2.9);
    EXPECT_EQ(settings->getIntegerForKey("coins"), -2);
    EXPECT_EQ(settings->getStringForKey("coins"), "-2.9");
}

TEST_F(UserDefaultTest, MovesValuesOutOfTheOldFileWhenTheyAreRead)
{
    std::ofstream(UserDefault::getXMLFilePath())
        << "<r><score>42</score><name>bob</name><sound>yes</sound><gone/><level>1</level></r>";
    auto* settings = UserDefault::getInstance();
    EXPECT_EQ(settings->getIntegerForKey("score"), 42);
    EXPECT_EQ(oldFile().find("score"), std::string::npos);
    EXPECT_NE(oldFile().find("bob"), std::string::npos);
    EXPECT_FALSE(settings->getBoolForKey("sound", true));
    EXPECT_EQ(settings->getIntegerForKey("gone", 3), 3);
    settings->setIntegerForKey("level", 9);
    EXPECT_EQ(settings->getStringForKey("name"), "bob");
    EXPECT_EQ(oldFile(), "none");
    EXPECT_EQ(settings->getIntegerForKey("level"), 9);
    EXPECT_EQ(settings->getIntegerForKey("score"), 42);
}

TEST_F(UserDefaultTest, KeepsTheOldFileUntilItsValuesAreSaved)
{
    std::ofstream(UserDefault::getXMLFilePath()) << "<r><score>42</score></r>";
    std::filesystem::create_directory(data / "settings.json");   // prevents saving, because it isn't a file
    EXPECT_EQ(UserDefault::getInstance()->getIntegerForKey("score"), 42);
    EXPECT_NE(oldFile().find("42"), std::string::npos);
}

TEST_F(UserDefaultTest, PrefersSavedValuesToThoseOfTheOldFile)
{
    const std::filesystem::path path = UserDefault::getXMLFilePath();
    const auto writeOld = [&] { std::ofstream(path) << "<r><score>42</score><name>bob</name></r>"; };
    writeOld();
    auto* settings = UserDefault::getInstance();
    std::filesystem::remove(path);
    create_directories(path / "in the way");
    EXPECT_EQ(settings->getIntegerForKey("score"), 42);
    settings->setIntegerForKey("score", 43);
    UserDefault::destroyInstance();

    remove_all(path);
    writeOld();
    EXPECT_EQ(UserDefault::getInstance()->getIntegerForKey("score"), 43);
    EXPECT_EQ(UserDefault::getInstance()->getStringForKey("name"), "bob");
    EXPECT_EQ(oldFile(), "none");
}

TEST_F(UserDefaultTest, IgnoresADamagedOldFile)
{
    for (auto* text : {"", "<r><score>42</r>", "<!-- nothing -->", "<r/>", "\xFF"}) {
        std::ofstream(UserDefault::getXMLFilePath()) << text;
        EXPECT_EQ(UserDefault::getInstance()->getIntegerForKey("score", 3), 3) << text;
        UserDefault::destroyInstance();
    }
}

}
