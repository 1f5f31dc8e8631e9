// Writes scene files in the format of the editor. The engine can only read them.
#pragma once

#include "engine/builder/PropertyValue.h"

#include <string>
#include <vector>

namespace test {

using ccb::PropertyType;
using ccb::TargetType;

/// A number or a text. The type of the property determines how it is written.
struct Field {
    Field(double number) : number(number) {}
    Field(int number) : number(number) {}
    Field(const char* text) : text(text) {}
    Field(std::string text) : text(std::move(text)) {}

    double number = 0;
    std::string text;
};
using Fields = std::vector<Field>;

struct Property {
    PropertyType type;
    std::string name;
    Fields value;
    int platform = 0;
};

struct Keyframe {
    double time;
    Fields value;
    int easing = 1;
    double option = 0;
};

struct Track {
    int sequence;
    PropertyType type;
    std::string name;
    std::vector<Keyframe> keyframes;
};

struct Record {
    std::string className = "CCNode";
    std::vector<Property> properties{};
    std::vector<Track> tracks{};
    std::vector<Record> children{};
    std::vector<Property> extra{};
    std::string member{};   // none when it is empty
    TargetType memberOf = TargetType::DOCUMENT_ROOT;
};

struct Timeline {
    std::string name;
    double duration;
    int chained = -1;
    std::vector<Fields> callbacks{};   // time, name, target
    std::vector<Fields> sounds{};      // time, file, pitch, pan, gain
};

struct SceneFile {
    Record root{};
    std::vector<Timeline> timelines{};   // their IDs are 0, 1, ...
    int autoPlay = -1;
    std::string controller{};   // empty for a scene that scripts don't control
};

std::string write(const SceneFile& scene);
std::string unsignedCode(unsigned number);

}
