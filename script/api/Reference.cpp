#include "script/api/Reference.h"

#include "script/bind/bind.h"

#include <sstream>

namespace script {
namespace {

constexpr const char* head = R"(# What scripts can call

Made by `tools/reference.cpp` from the lists of classes. A function with a colon is called on an object, one with the name of
its table on the class: `local sprite = cc.Sprite:create('hero.png')`, then `sprite:setTexture('other.png')`. A class has the
functions of its base too. Brackets say what numbers mean, and `[nil]` that nil may stand for an object. Tables in braces have
fields of these names; a missing number reads as 0. [Numbers](numbers.md) tells of events, and of what else numbers stand for.
The log names the line of each call that doesn't fit. HTTP requests and WebSockets are used as the page on
[the network](../network.md) shows.
)";

std::string baseOf(const Class& added)
{
    return added.base == typeid(void) ? "" : ", based on " + textOf({"", &added.base});
}

/// What the numbers of a form mean, and whether nil may stand for an object.
std::string notesOn(const Form& form, bool allowsNil)
{
    std::string notes;
    const auto note = [&](const std::string& text) { notes += " [" + text + "]"; };
    bool takesObject = false;
    for (auto argument = form.arguments; *argument; ++argument) {
        if ((*argument)->values) note((*argument)->values());
        takesObject |= (*argument)->object && !*(*argument)->name;
    }
    if (form.result->values) note(form.result->values());
    if (allowsNil && takesObject) note("nil");
    return notes.empty() ? notes : "  " + notes;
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
        out << notesOn(*form, function.allowsNil) << "\n";
    }
}

}

std::string writeReference()
{
    std::ostringstream out;
    out << head << "\n";
    for (auto& [chapter, module] : openModules()) out << "- [" << chapter << "](#" << chapter << ")\n";
    for (auto& [chapter, module] : openModules()) {
        out << "\n## " << chapter << "\n";
        for (const Class& added : *module.classes) {
            const bool isGlobal = module.name == "_G";
            const std::string path = isGlobal ? added.name : module.name + "." + added.name;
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
