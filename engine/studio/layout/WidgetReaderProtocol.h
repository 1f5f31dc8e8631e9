#pragma once

#include "engine/file/Json.h"

namespace cc::ui {
class Widget;
}

namespace ccs {

/// Gives a new widget the properties that a layout file has for it. A class of widgets enters its reader in the
/// ObjectFactory under its own name with "Reader" at the end.
class WidgetReaderProtocol {
public:
    virtual ~WidgetReaderProtocol() = default;
    virtual void setPropsFromJsonDictionary(cc::ui::Widget* widget, const cc::Json& options) = 0;
};

}
