#pragma once

#include "engine/ui/Widget.h"

namespace cc::ui {

/// Finds widgets in a tree, from the root down, the first branch first. What lies below a plain node is not found.
struct Helper {
    static Widget* seekWidgetByTag(Widget* root, int tag);
    static Widget* seekWidgetByName(Widget* root, const std::string& name);
    static Widget* seekActionWidgetByActionTag(Widget* root, int tag);
};

}
