#pragma once

#include "engine/ui/Widget.h"

namespace cc::ui {

/// Searches a tree of widgets depth-first, beginning with the root. Children of nodes that aren't widgets are not
/// found.
struct Helper {
    static Widget* seekWidgetByTag(Widget* root, int tag);
    static Widget* seekWidgetByName(Widget* root, const std::string& name);
    static Widget* seekActionWidgetByActionTag(Widget* root, int tag);
};

}
