#include "script/reference/Declarations.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <set>

namespace script {
namespace {

struct Token {
    std::string text;
    int line;

    bool operator==(const char* other) const { return text == other; }
    bool isComment() const { return text.starts_with("//"); }
    bool isWord() const { return std::isalpha(static_cast<unsigned char>(text[0])) || text[0] == '_'; }
};
using Tokens = std::vector<Token>;
using Cursor = Tokens::const_iterator;

bool isInWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

/// The end of the token that begins at `at`: a word, a string, a comment, "::", "/*", or a single character.
std::size_t endOfToken(const std::string& line, std::size_t at)
{
    std::size_t end = at + 1;
    if (line.compare(at, 2, "//") == 0) return line.size();
    for (const char* pair : {"::", "/*", "*/"})
        if (line.compare(at, 2, pair) == 0) return at + 2;
    if (line[at] == '"' || (line[at] == '\'' && line.find('\'', end) <= at + 3)) {
        while (end < line.size() && line[end] != line[at]) end += line[end] == '\\' ? 2 : 1;
        return end + 1;
    }
    while (isInWord(line[at]) && end < line.size() && isInWord(line[end])) ++end;
    return end;
}

Tokens tokensOf(const std::filesystem::path& file)
{
    Tokens tokens;
    std::ifstream in(file);
    std::string line;
    bool isDirective = false;
    for (int number = 1; std::getline(in, line); ++number) {
        isDirective |= line.starts_with('#');
        for (std::size_t at = 0, end; at < line.size() && !isDirective; at = end) {
            end = endOfToken(line, at);
            const std::string text = line.substr(at, end - at);
            // Without these marks, the comment in `float /*time*/` becomes the name of the parameter.
            if (text != " " && text != "/*" && text != "*/") tokens.push_back({text, number});
        }
        isDirective &= line.ends_with('\\');
    }
    return tokens;
}

/// The position after the bracket that closes the one at `at`.
Cursor pass(Cursor at, Cursor end)
{
    constexpr std::string_view open = "({[<", close = ")}]>";
    const char opening = at->text[0], closing = close[open.find(opening)];
    for (int depth = 0; at != end; ++at)
        if (at->text[0] == opening) ++depth;
        else if (at->text[0] == closing && --depth == 0) return at + 1;
    return end;
}

bool opens(const Token& token) { return token == "(" || token == "{" || token == "[" || token == "<"; }

/// Parses a parameter: "const Vec2& position = {}" has the type Vec2, the name position, and a default. A parameter
/// that is only forwarded gets no name.
Declarations::Parameter parameterOf(Cursor at, Cursor end)
{
    const Cursor value = std::find(at, end, "=");
    Declarations::Parameter parameter{"", "", value != end};
    end = value;
    const bool isNamed = end - at > 1 && (end - 1)->isWord() && *(end - 2) != "::" && *(end - 2) != "const";
    if (isNamed) parameter.name = (--end)->text;
    for (; at != end; ++at)
        if (*at != "const") parameter.type += at->text;
    const bool isPack = parameter.type.ends_with("...") && parameter.name.size() == 1;
    if (isPack || parameter.type.ends_with("&&") || parameter.type == "Lua&") parameter.name.clear();
    return parameter;
}

/// Parses the parameters in the brackets at `at`.
std::vector<Declarations::Parameter> parametersOf(Cursor at, Cursor end)
{
    std::vector<Declarations::Parameter> parameters;
    end = pass(at, end) - 1;
    for (Cursor begin = ++at; at < end; begin = ++at) {
        while (at < end && *at != ",") at = opens(*at) ? pass(at, end) : at + 1;
        parameters.push_back(parameterOf(begin, std::min(at, end)));
    }
    return parameters;
}

/// Whether a function has no effect: its body is empty or only returns a constant.
bool isEmpty(Cursor body, Cursor end)
{
    std::string code;
    for (; body != end && code.size() < 16; ++body) code += body->text;
    return std::ranges::any_of(std::initializer_list{"{}", "{returntrue;}", "{returnfalse;}", "{return\"\";}"},
        [&](const char* start) { return code.starts_with(start); });
}

std::string textOf(const std::string& comment)
{
    return comment.substr(std::min(comment.find_first_not_of("/ "), comment.size()));
}

}

/// Reads the declarations in one file.
class Declarations::Reader {
public:
    Reader(Declarations& all, const std::filesystem::path& file) : _all(all), _tokens(tokensOf(file))
    {
        readScope(_tokens.begin(), _tokens.end(), "", _all._types[""]);
        if (file.extension() == ".cpp") readLists();
    }

private:
    void readScope(Cursor at, Cursor end, const std::string& scope, Type& type);
    std::string* readDeclaration(Cursor at, Cursor head, Cursor end, const std::string& scope, Type& type);
    static Function* readFunction(Cursor at, Cursor end, Type& type);
    static void readFields(Cursor at, Cursor end, Type& type);
    void readEnumeration(Cursor at, Cursor head, Cursor end, const std::string& scope);
    void readLists();
    static Entry readEntry(Cursor at, Cursor end);

    Declarations& _all;
    Tokens _tokens;
};

/// Reads the content of a namespace or a class. The functions of a namespace belong to the type without a name.
void Declarations::Reader::readScope(Cursor at, Cursor end, const std::string& scope, Type& type)
{
    std::string above;                // the comment on the lines above
    std::string* comment = nullptr;   // the comment of the last declaration
    for (Cursor next; at != end; at = next) {
        next = at + 1;
        if (at->isComment()) {
            if (comment && (at - 1)->line == at->line) *comment = textOf(at->text);
            else if (!at->text.starts_with("///")) above.clear();
            else if (at->text != "///" && !at->text.starts_with("///     "))   // indented lines are code in C++
                above += (above.empty() ? "" : " ") + textOf(at->text);
        } else if (*at == "public" || *at == "protected" || *at == "private") {
            ++next;
        } else {
            if (*at == "template") at = *next == "<" ? pass(next, end) : next;   // no "<" in explicit instantiations
            Cursor head = at;   // ends before the body, or the semicolon
            while (head != end && *head != ";" && *head != "{") head = *head == "(" ? pass(head, end) : head + 1;
            next = head == end ? end : *head == "{" ? pass(head, end) : head + 1;
            comment = readDeclaration(at, head, next, scope, type);
            if (comment) *comment = above;
            above.clear();
        }
    }
}

/// Reads a namespace, a class, an alias or a function. A body begins at `head`. Returns where the comment is stored.
std::string* Declarations::Reader::readDeclaration(
    Cursor at, Cursor head, Cursor end, const std::string& scope, Type& type)
{
    if (*at == "enum") {
        readEnumeration(at, head, end, scope);
        return nullptr;
    }
    const bool isNamespace = *at == "namespace" || *at == "extern", isAlias = *at == "using";
    if (!isNamespace && !isAlias && *at != "class" && *at != "struct") {
        Function* function = readFunction(at, head, type);
        return function ? &function->comment : nullptr;
    }
    const bool hasBody = end - head > 1;
    if (!hasBody && !isAlias) return nullptr;
    std::string name = scope;
    while (++at != head && *at != ":" && *at != "=" && *at != "final")
        if (at->isWord()) name += (name.empty() ? "" : "::") + at->text;
    if (isNamespace) {
        readScope(head + 1, end - 1, name, type);
        return nullptr;
    }

    Type& inner = _all._types[name];
    inner.scope = scope;
    inner.name = name.substr(name.rfind(':') + 1);
    for (; at != head; ++at) {
        // Add all names, because template arguments may be base classes, too.
        if (*at == "::" && !inner.bases.empty()) inner.bases.back() += "::" + (++at)->text;
        else if (at->isWord()) inner.bases.push_back(at->text);
    }
    if (hasBody) {
        readScope(head + 1, end - 1, name, inner);
        readFields(head + 1, end - 1, inner);
    }
    return &inner.comment;
}

Declarations::Function* Declarations::Reader::readFunction(Cursor at, Cursor end, Type& type)
{
    const Cursor begin = at;
    while (at != end && *at != "(" && *at != "=") at = *at == "<" ? pass(at, end) : at + 1;
    if (at == end || *at == "=" || at == begin) return nullptr;
    return &type.functions.insert({(at - 1)->text, {parametersOf(at, end), ""}})->second;
}

/// Reads the comments behind data members, which are recognised by their initial values. Members on the same line share
/// its comment: `int width = 0, height = 0;   // in points`.
void Declarations::Reader::readFields(Cursor at, Cursor end, Type& type)
{
    for (const Cursor begin = at; at != end; ++at) {
        if (!at->isComment()) continue;
        for (Cursor next = at; next != begin && (next - 1)->line == at->line; --next)
            if ((next - 1)->isWord() && (*next == "{" || *next == "="))
                type.fields[(next - 1)->text] = textOf(at->text);
    }
}

/// Reads an enumeration such as `enum class Name : int { first = 1, second, third = 1 << 4 }`.
void Declarations::Reader::readEnumeration(Cursor at, Cursor head, Cursor end, const std::string& scope)
{
    ++at;
    if (*at == "class") ++at;
    if (at == head || end - head < 2) return;
    auto& enumerators = _all._types[(scope.empty() ? "" : scope + "::") + at->text].enumerators;
    int value = 0;
    for (at = head + 1; at != end; ++at) {
        if (!at->isWord()) continue;
        const std::string& name = at->text;
        std::string number;
        while (++at != end - 1 && *at != ",")
            if (!at->isComment()) number += at->text;
        int shift = 0;
        // Skip a second name for an earlier value.
        if (!number.empty() && std::sscanf(number.c_str(), "=%i<<%i", &value, &shift) < 1) continue;
        value <<= shift;
        enumerators.emplace(value, name);
        ++value;
    }
}

/// Reads the lists of classes. `CLASS(Sprite, Node, ...)` contains entries such as `{"getFrame",
/// calls<&T::getSpriteFrame>}`. A `TABLE` has no C++ class, so the comment above it is stored under its own name.
void Declarations::Reader::readLists()
{
    const Cursor end = _tokens.end();
    for (Cursor at = _tokens.begin(); at != end; ++at) {
        if (*at != "CLASS" && *at != "TABLE") continue;
        const std::string name = (at + 2)->text, table = name + ".";
        if (*at == "TABLE" && (at - 1)->text.starts_with("///")) _all._types[name].comment = textOf((at - 1)->text);
        const Cursor last = pass(at + 1, end);
        for (; at != last; ++at)
            if (at->text[0] == '"' && (*(at - 1) == "{" || *(at - 2) == "Function"))
                _all._entries[table + at->text.substr(1, at->text.size() - 2)] = readEntry(at, pass(at - 1, last));
    }
}

Declarations::Entry Declarations::Reader::readEntry(Cursor at, Cursor end)
{
    Entry entry;
    for (; at != end; ++at) {
        if (at->isWord()) entry.words.push_back(at->text);
        if (*at != "[" || *pass(at, end) != "(") continue;
        const Cursor parameters = pass(at, end), body = pass(parameters, end);
        entry.lambdas.push_back({parametersOf(parameters, end), "", isEmpty(body, end)});
    }
    return entry;
}

Declarations::Declarations(const std::filesystem::path& project)
{
    std::set<std::filesystem::path> files;   // sorted, so that the page is the same on all machines
    for (const char* folder : {"engine", "script/api", "script/host", "app"})
        for (auto& file : std::filesystem::recursive_directory_iterator(project / folder))
            if (file.path().extension() == ".h" || folder != std::string_view("engine")) files.insert(file);
    // If a function is in both kinds of files, the comment for readers is in the header.
    for (const char* kind : {".h", ".cpp"})
        for (auto& file : files)
            if (file.extension() == kind) Reader(*this, file);
}

std::string Declarations::getComment(const std::string& type) const
{
    const auto found = _types.find(type);
    return found == _types.end() ? "" : found->second.comment;
}

std::string Declarations::getValues(const std::string& type) const
{
    std::string list;
    const auto found = _types.find(type);
    if (found == _types.end()) return list;
    for (auto [value, name] : found->second.enumerators) {
        name.erase(0, name.find_first_not_of('_'));
        const bool isLoud = std::none_of(name.begin(), name.end(), [](char c) { return std::islower(c); });
        list += (list.empty() ? "" : ", ") + std::to_string(value) + ' ';
        for (const char c : name) list += c == '_' ? ' ' : isLoud ? char(std::tolower(c)) : c;
    }
    return list;
}

Declarations::Functions Declarations::find(
    const std::string& type, const std::string& list, const std::string& function, bool isMethod) const
{
    Functions found;
    const auto withoutSelf = [&](Functions functions) {
        for (Function& each : functions) {
            auto& parameters = each.parameters;
            if (!parameters.empty() && (isMethod || parameters[0].name == "self")) parameters.erase(parameters.begin());
            found.push_back(each);
        }
    };
    const Type* owner = findType("", type);
    std::vector<const Type*> helpers{&_types.at("")};
    if (const auto entry = _entries.find(list + "." + function); entry != _entries.end()) {
        withoutSelf(entry->second.lambdas);
        for (const std::string& word : entry->second.words) {
            if (owner) collect(*owner, word, found);
            for (const Type* helper : helpers) {
                Functions free;
                collect(*helper, word, free);
                withoutSelf(free);
            }
            if (const Type* helper = findType("script", word)) helpers.push_back(helper);
        }
    }
    if (owner) collect(*owner, function, found);
    if (owner && function == "create")
        collect(*owner, "new", found);   // `create` may only pass its arguments to the constructor
    if (type == "cc::ParticleSystem" && found.empty()) collectSetting(function, found);
    return found;
}

/// Adds the functions of that name in the class, then those in its bases. "new" means the constructors.
void Declarations::collect(const Type& type, const std::string& function, Functions& found) const
{
    const auto [first, last] = type.functions.equal_range(function == "new" ? type.name : function);
    for (auto at = first; at != last; ++at) found.push_back(at->second);
    for (const std::string& base : type.bases)
        if (const Type* known = findType(type.scope, base); known && known != &type) collect(*known, function, found);
}

/// Adds the setting of a particle system that `function` gets or sets.
void Declarations::collectSetting(const std::string& function, Functions& found) const
{
    const auto& settings = _types.at("cc::EmitterSettings").fields;
    std::string name = function.substr(3);
    name[0] = char(std::tolower(name[0]));
    if (const auto setting = settings.find(name); setting != settings.end())
        found.push_back({{{"", name}}, setting->second});
}

/// Looks for the type in a class or namespace, and then in those around it.
const Declarations::Type* Declarations::findType(std::string scope, const std::string& name) const
{
    while (true) {
        const auto type = _types.find(scope.empty() ? name : scope + "::" + name);
        if (type != _types.end()) return &type->second;
        if (scope.empty()) return nullptr;
        const auto end = scope.rfind("::");
        scope.resize(end == std::string::npos ? 0 : end);
    }
}

}
