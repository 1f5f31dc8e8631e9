#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace script {

/// What the source contains but the compiled program doesn't: the names of arguments, and the comments of functions and
/// classes. Reads the headers of the engine, and the lists that open its classes to scripts.
class Declarations {
public:
    struct Parameter {
        std::string type, name;   // the name may be empty
        bool hasDefault = false;
    };
    struct Function {
        std::vector<Parameter> parameters;
        std::string comment{};
        bool isEmpty = false;   // the body is empty or only returns a constant, so a call has no effect
    };
    using Functions = std::vector<Function>;

    explicit Declarations(const std::filesystem::path& project);

    /// The comment above a class.
    std::string getComment(const std::string& type) const;
    /// The values of an enumeration: "0 left, 1 right".
    std::string getValues(const std::string& type) const;
    /// All declarations that a function in the list of a class may refer to, the most likely first. A method has no
    /// parameter for its object.
    Functions find(const std::string& type, const std::string& list, const std::string& function, bool isMethod) const;

private:
    class Reader;
    struct Type {
        std::string scope, name, comment;
        std::vector<std::string> bases;
        std::multimap<std::string, Function> functions;
        std::map<int, std::string> enumerators;
        std::map<std::string, std::string> fields;   // comments by the names of data members
    };
    /// An entry of a list. It contains lambdas, or words that refer to other functions.
    struct Entry {
        Functions lambdas;
        std::vector<std::string> words;
    };

    void collect(const Type& type, const std::string& function, Functions& found) const;
    void collectSetting(const std::string& function, Functions& found) const;
    const Type* findType(std::string scope, const std::string& name) const;

    std::map<std::string, Type> _types;      // by their full names; "" has the functions outside of classes
    std::map<std::string, Entry> _entries;   // "Sprite.getFrame"
};

}
