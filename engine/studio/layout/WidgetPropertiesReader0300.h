#pragma once

#include "engine/studio/layout/WidgetPropertiesReader.h"

namespace ccs {

/// Reads the newer format of layout files. Widgets and their readers come from the ObjectFactory, so a file can contain
/// classes of the game.
class WidgetPropertiesReader0300 : public WidgetPropertiesReader {
public:
    using WidgetPropertiesReader::WidgetPropertiesReader;

protected:
    cc::ui::Widget* createAlone(const std::string& className, cc::Json options) const override;
    void attach(cc::ui::Widget& parent, cc::ui::Widget& child) const override;
};

}
