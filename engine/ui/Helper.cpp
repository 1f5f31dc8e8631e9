#include "engine/ui/Helper.h"

namespace cc::ui {

namespace {

template<class Condition> Widget* seek(Widget* root, const Condition& condition)
{
    if (!root || condition(*root)) return root;
    for (Node* child : root->getChildren())
        if (Widget* found = seek(dynamic_cast<Widget*>(child), condition)) return found;
    return nullptr;
}

}

Widget* Helper::seekWidgetByTag(Widget* root, int tag)
{
    return seek(root, [=](const Widget& widget) { return widget.getTag() == tag; });
}

Widget* Helper::seekWidgetByName(Widget* root, const std::string& name)
{
    return seek(root, [&](const Widget& widget) { return widget.getName() == name; });
}

Widget* Helper::seekActionWidgetByActionTag(Widget* root, int tag)
{
    return seek(root, [=](const Widget& widget) { return widget.getActionTag() == tag; });
}

}
