#include "script/api/Reference.h"

#include "script/api/api.h"

#include <sstream>

namespace script {
namespace {

constexpr const char* head = R"(# What scripts can call

Made by `tools/reference.cpp` from the lists in `script/api/`. A function with a colon is called on an object, one with the
name of its table on the class: `local sprite = cc.Sprite:create('hero.png')`, then `sprite:setTexture('other.png')`. A class
has the functions of its base too. `[nil]` says that nil may stand for an object. Tables in braces have fields of these names; a
missing number reads as 0. [Numbers](numbers.md) names the constants. The log names the line of each call that doesn't fit.
HTTP requests and WebSockets are used as the page on [the network](../network.md) shows.
)";

std::string baseOf(const Class& added)
{
    return added.base == typeid(void) ? "" : ", based on " + textOf({"", &added.base});
}

/// One line for each form.
void writeFunction(std::ostream& out, const std::string& path, const Class& owner, const Function& function)
{
    const char* separator = owner.is ? ":" : path.empty() ? "" : ".";
    const std::string name = (function.way.isSelf ? "" : path) + separator + function.name;
    if (!function.way.forms) out << name << "(...)\n";
    for (const Form* form = function.way.forms; form && form->arguments; ++form) {
        out << name << argumentsOf(*form);
        if (const std::string result = textOf(*form->result); !result.empty()) out << " -> " << result;
        const auto takesObject = [&] {
            for (auto argument = form->arguments; *argument; ++argument)
                if ((*argument)->object && !*(*argument)->name) return true;
            return false;
        };
        out << (function.allowsNil && takesObject() ? "   [nil]\n" : "\n");
    }
}

}

std::string writeReference()
{
    std::ostringstream out;
    out << head << "\n";
    for (const Module& module : modules()) out << "- [" << module.name << "](#" << module.name << ")\n";
    for (const Module& module : modules()) {
        out << "\n## " << module.name << "\n";
        for (const Class& added : *module.classes) {
            const bool isGlobal = module.table == std::string("_G");
            const std::string path = isGlobal ? added.name : module.table + (std::string(".") + added.name);
            out << "\n**" << path << "**" << baseOf(added) << "\n";
            if (!added.functions->name) continue;
            out << "\n```\n";
            for (const Function* f = added.functions; f->name; ++f)
                writeFunction(out, isGlobal && path == "_G" ? "" : path, added, *f);
            out << "```\n";
        }
    }
    return out.str();
}

}
