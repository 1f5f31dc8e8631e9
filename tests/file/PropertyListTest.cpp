#include "engine/file/PropertyList.h"
#include "engine/base/LegacyContainers.h"
#include "tests/file/Folders.h"

namespace cc {

namespace {

/// The value in one line, with sorted keys.
std::string shown(const Value& value)
{
    std::string text;
    switch (value.getType()) {
    case Value::Type::VECTOR:
        for (auto& element : value.asValueVector()) text += shown(element) + " ";
        return "[ " + text + "]";
    case Value::Type::MAP: {
        const std::map<std::string, Value> sorted(value.asValueMap().begin(), value.asValueMap().end());
        for (auto& [key, element] : sorted) text += key + ":" + shown(element) + " ";
        return "{ " + text + "}";
    }
    case Value::Type::STRING: return "'" + value.asString() + "'";
    case Value::Type::DOUBLE: return std::to_string(value.asDouble());
    default: return value.asString();
    }
}

std::string repeated(const std::string& text, int times)
{
    std::string result;
    while (times-- > 0) result += text;
    return result;
}

}

TEST(PropertyList, ReadsValuesAndSkipsInvalidElements)
{
    const std::string rows[][2] = {
        {"<dict><key>a</key><integer>3</integer><key>b</key><string>hi &amp; ho</string><key>c</key><true/>"
         "<key>d</key><array><real>0.5</real><string>x</string></array></dict>",
            "{ a:3 b:'hi & ho' c:true d:[ 0.500000 'x' ] }"},
        {"<array><dict><key>a</key><array><false/></array></dict><dict/></array>", "[ { a:[ false ] } { } ]"},
        {"<dict><key>a</key><string/><key>b</key><integer>12abc</integer><key>c</key><integer>x</integer></dict>",
            "{ a:'' b:12 c:0 }"},
        {"<dict><key>a</key><integer>99999999999</integer></dict>", "{ a:2147483647 }"},
        {"<dict><key>a</key><true/><key>a</key><false/></dict>", "{ a:false }"},
        {"<dict><key>a</key><true/><key/><false/></dict>", "{ :false a:true }"},
        {"<dict><key>a</key><true/><key>b</key><date>2015-01-01</date><key>c</key><data>AA</data><key>d</key><true/></"
         "dict>",
            "{ a:true d:true }"},
        {"<dict><key>a</key><string>one<!-- not two --> and<![CDATA[ <three>]]></string></dict>",
            "{ a:'one and <three>' }"},
        {"<dict><key>a</key></dict>", "{ }"},
        {"", ""},
        {"<date/>", ""},
        {"<dict><key>a</key><true/>", ""},
        {repeated("<array>", 100000), ""},
        {repeated("<array>", 100000) + repeated("</array>", 100000), ""},
    };
    for (auto& [xml, value] : rows)
        EXPECT_EQ(shown(readPropertyList("<plist version=\"1.0\">" + xml + "</plist>", "test")), value)
            << xml.substr(0, 200);
    for (auto* text : {"", " ", "no xml", "<", "<!DOCTYPE x [<!ENTITY a \"&a;&a;\">]><x>&a;</x>", "\xFF\xFE<\0a"})
        EXPECT_TRUE(readPropertyList(text, "test").isNull()) << text;
}

TEST(PropertyList, ReadsItsOwnOutput)
{
    const ValueMap list{{"integer", -3}, {"float", 1.5f}, {"double", 0.1}, {"yes", true}, {"no", false},
        {"text", "a < b & \"c\"\n\xC3\xA9"}, {"blank", "  "}, {"empty", ""}, {" key ", 1},
        {"list", ValueVector{1, ValueMap{{"a", "b"}}, ValueVector{}}}, {"none", Value()},
        {"numbered", ValueMapIntKey{{1, 2}}}};
    const std::string xml = writePropertyList(list);
    EXPECT_NE(xml.find("<real>1.5000000</real>"), std::string::npos);
    EXPECT_EQ(shown(readPropertyList(xml, "test")),
        "{  key :1 blank:'  ' double:0.100000 empty:'' float:1.500000 integer:-3 list:[ 1 { a:'b' } [ ] ] no:false "
        "text:'a < b & \"c\"\n\xC3\xA9' yes:true }");
}

class PropertyListFileTest : public Folders {};

TEST_F(PropertyListFileTest, LoadsOnlyTheRequestedTypeOfContainer)
{
    game.write("list.plist", "<plist><array><string>a</string><integer>5</integer></array></plist>");
    EXPECT_EQ(files->getValueVectorFromFile("list.plist").size(), 2u);
    EXPECT_TRUE(files->getValueMapFromFile("list.plist").empty());
    EXPECT_TRUE(files->getValueVectorFromFile("missing.plist").empty());

    const auto* array = __Array::createWithContentsOfFile("list.plist");
    ASSERT_EQ(array->count(), 2);
    EXPECT_TRUE(__String::create("5")->isEqual(array->getLastObject()));
    EXPECT_EQ(__String::createWithContentsOfFile("list.plist")->getCString(), game.read("list.plist"));
}

}
