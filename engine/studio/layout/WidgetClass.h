#pragma once

#include <array>
#include <span>
#include <string_view>

namespace cc {
class Ref;
namespace ui {
class Widget;
}
}

namespace ccs {

class WidgetOptions;

/// A class of widgets that layout files know: the place to enter a new one. A game enters its own in the ObjectFactory,
/// and reads what they add in a function for GUIReader::setParseCallBack.
struct WidgetClass {
    const char* name;
    std::array<std::string_view, 2> olderNames;   // in files of the older form; the newer one has some of them too
    cc::Ref* (*create)();
    bool (*fits)(const cc::ui::Widget& widget);
    void (*apply)(const WidgetOptions& options, cc::ui::Widget& widget);   // what the class adds to every widget's

    static std::span<const WidgetClass> all();
    static const WidgetClass* of(const cc::ui::Widget& widget);   // the nearest one, or null
    static const WidgetClass* findByOlderName(std::string_view name);
};

}
