#pragma once

#include "engine/studio/layout/WidgetPropertiesReader.h"

namespace ccs {

/// Reads the older format of layout files, which has a fixed set of classes.
class WidgetPropertiesReader0250 : public WidgetPropertiesReader {
public:
    using WidgetPropertiesReader::WidgetPropertiesReader;

protected:
    cc::ui::Widget* createAlone(const std::string& className, cc::Json options) const override;
};

}
