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

/// A widget class in layout files. The table in WidgetClass.cpp lists all of them. A game registers its own classes in
/// the ObjectFactory, and reads their additional options in a function for GUIReader::setParseCallBack.
struct WidgetClass {
    const char* name;
    std::array<std::string_view, 2> olderNames;   // in the older file format; the newer format still uses some of them
    cc::Ref* (*create)();
    bool (*fits)(const cc::ui::Widget& widget);
    /// Applies the options that only this class has.
    void (*apply)(const WidgetOptions& options, cc::ui::Widget& widget);

    static std::span<const WidgetClass> all();
    static const WidgetClass* of(const cc::ui::Widget& widget);   // the most derived class that matches, or null
    static const WidgetClass* findByOlderName(std::string_view name);
};

}
