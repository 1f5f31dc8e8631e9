#include "engine/studio/scene/InputDelegate.h"

#include "engine/director/Device.h"
#include "engine/director/Director.h"
#include "engine/event/EventDispatcher.h"

namespace ccs {

using namespace cc;

InputDelegate::InputDelegate() : _input(*this, Director::getInstance()->getEventDispatcher()) {}

InputDelegate::~InputDelegate() { setAccelerometerEnabled(false); }

void InputDelegate::setAccelerometerEnabled(bool enabled)
{
    if (enabled == isAccelerometerEnabled()) return;
    Device::setAccelerometerEnabled(enabled);
    _input.setEnabled(InputListeners::ACCELEROMETER, enabled);
}

}
