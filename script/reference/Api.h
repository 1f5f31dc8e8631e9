#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace script {

/// All that scripts can use. It comes from the lists of open classes, and the names and comments from the source code.
/// The page for people and the definitions for editors both print this model.
struct Api {
    /// An argument or a result.
    struct Value {
        std::string name;     // empty for a result, and if the source has none
        std::string type;     // "number", "cc.Sprite" or "{x, y}"; empty for no result
        std::string values;   // the meaning of a number: "0 left, 1 right"
        bool operator==(const Value&) const = default;
    };
    /// An overload of a function.
    struct Call {
        std::vector<Value> arguments;
        std::size_t needed;   // the others are optional
        Value result;
        std::string comment;
    };
    struct Function {
        std::string name;
        bool isMethod;   // called on an object, not on the class
        std::vector<Call> calls;
    };
    struct Field {
        Value value;
        std::string comment;
    };
    struct Class {
        std::string path;     // "cc.Sprite", or "gl" for a global table
        std::string prefix;   // of its functions: "cc.Sprite:", "gl.", or nothing if they are global
        std::string base;     // the path of its base class, or nothing
        std::string comment;
        std::vector<Field> fields{};
        std::vector<Function> functions{};
        std::map<std::string, std::string> constants;   // "cc.PhysicsWorld.DEBUGDRAW_ALL" is "7"
    };

    /// Reads the source code below `project`.
    explicit Api(const std::filesystem::path& project);

    std::map<std::string, std::vector<Class>> chapters;
    std::string pixelFormats;   // the `values` of all pixel formats
};

}
