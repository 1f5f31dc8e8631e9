#pragma once

#include "engine/studio/layout/WidgetPropertiesReader.h"

namespace ccs {

/// Reads the newer form of a layout file. Widgets and their readers come from the ObjectFactory, so there may be classes
/// of the game's own among them.
class WidgetPropertiesReader0300 : public WidgetPropertiesReader {
public:
    using WidgetPropertiesReader::WidgetPropertiesReader;

protected:
    cc::ui::Widget* createAlone(const std::string& className, cc::Json options) const override;
    void attach(cc::ui::Widget& parent, cc::ui::Widget& child) const override;
};

}
