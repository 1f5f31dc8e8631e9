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
    if (auto* linear = dynamic_cast<const LinearLayoutParameter*>(model)) *this = *linear;
}

void RelativeLayoutParameter::copyProperties(const LayoutParameter* model)
{
    LayoutParameter::copyProperties(model);
    if (auto* relative = dynamic_cast<const RelativeLayoutParameter*>(model)) *this = *relative;
}

}
