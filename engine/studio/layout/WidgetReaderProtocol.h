#pragma once

#include "engine/file/Json.h"

namespace cc::ui {
class Widget;
}

namespace ccs {

/// Applies the options in a layout file to a new widget. The ObjectFactory has the reader of a widget class under the
/// name of the class followed by "Reader".
class WidgetReaderProtocol {
public:
    virtual ~WidgetReaderProtocol() = default;
    virtual void setPropsFromJsonDictionary(cc::ui::Widget* widget, const cc::Json& options) = 0;
};

}
