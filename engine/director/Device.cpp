#include "engine/director/Device.h"

#include "platform/Platform.h"

namespace cc {

int Device::getDPI()
{
    auto& machine = *platform::Platform::getInstance();
    return machine.surface().scale() * (machine.device().isTablet() ? 132 : 163);
}

}
