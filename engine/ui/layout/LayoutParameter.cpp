#include "engine/ui/layout/LayoutParameter.h"

namespace cc::ui {

LayoutParameter* LayoutParameter::clone() const
{
    LayoutParameter* copy = createCloneInstance();
    copy->copyProperties(this);
    return copy;
}

void LinearLayoutParameter::copyProperties(const LayoutParameter* model)
{
    LayoutParameter::copyProperties(model);
    if (auto* linear = dynamic_cast<const LinearLayoutParameter*>(model)) _gravity = linear->_gravity;
}

void RelativeLayoutParameter::copyProperties(const LayoutParameter* model)
{
    LayoutParameter::copyProperties(model);
    auto* relative = dynamic_cast<const RelativeLayoutParameter*>(model);
    if (!relative) return;
    _align = relative->_align;
    _relativeName = relative->_relativeName;
    _relativeToWidgetName = relative->_relativeToWidgetName;
}

}
