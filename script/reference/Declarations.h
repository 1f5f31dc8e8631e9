#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace script {

/// What the source says of functions, and the compiler forgets: the names of their arguments, and the comments beside
/// them. Reads the headers of the engine, and the lists that open its classes to scripts.
class Declarations {
public:
    struct Parameter {
        std::string type, name;   // the name may be empty
        bool hasDefault = false;
    };
    struct Function {
        std::vector<Parameter> parameters;
        std::string comment{};
        bool isEmpty = false;   // scripts may call it, and nothing happens
    };
    using Functions = std::vector<Function>;

    explicit Declarations(const std::filesystem::path& house);

    /// What stands above a class.
    std::string getComment(const std::string& type) const;
    /// The values of an enumeration: "0 left, 1 right".
    std::string getValues(const std::string& type) const;
    /// All that a function in the list of a class can mean, the likeliest first; a method without its object.
    Functions find(const std::string& type, const std::string& list, const std::string& function, bool isMethod) const;

private:
    class Reader;
    struct Type {
        std::string scope, name, comment;
        std::vector<std::string> bases;
        std::multimap<std::string, Function> functions;
        std::map<int, std::string> enumerators;
    };
    /// How a list makes a function: by a lambda, or with words that name another function.
    struct Entry {
        Functions lambdas;
        std::vector<std::string> words;
    };

    void collect(const Type& type, const std::string& function, Functions& found) const;
    const Type* findType(std::string scope, const std::string& name) const;

    std::map<std::string, Type> _types;      // by their full names; functions of no class are those of ""
    std::map<std::string, Entry> _entries;   // "Sprite.getFrame"
};

}
