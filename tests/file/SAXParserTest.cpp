#include "engine/file/SAXParser.h"
#include "tests/file/Folders.h"

namespace cc {

namespace {

struct Recorder : SAXDelegator {
    void startElement(const std::string& name, const ValueMap& attributes) override
    {
        events += "<" + name;
        for (auto& [key, value] : std::map(attributes.begin(), attributes.end()))
            events += " " + key + "=" + value.asString();
        events += ">";
    }
    void endElement(const std::string& name) override { events += "</" + name + ">"; }
    void textHandler(const std::string& text) override { events += "'" + text + "'"; }

    std::string events;
};

}

class SAXParserTest : public Folders {};

TEST_F(SAXParserTest, ReportsElementsAttributesAndText)
{
    const std::pair<const char*, const char*> documents[] = {
        {R"(<?xml version="1.0"?><!DOCTYPE map><map b="2" a="1"><!-- no --><tile/> x &amp; y </map>)",
            "<map a=1 b=2><tile></tile>' x & y '</map>"},
        {"<map><tile></map>", nullptr},
        {"", nullptr},
    };
    for (auto& [xml, events] : documents) {
        Recorder recorder;
        SAXParser parser;
        parser.setDelegator(&recorder);
        game.write("map.tmx", xml);
        EXPECT_EQ(parser.parse("map.tmx"), events != nullptr) << xml;
        EXPECT_EQ(recorder.events, events ? events : "");
    }
}

}
