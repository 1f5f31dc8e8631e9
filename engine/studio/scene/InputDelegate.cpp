#include "engine/studio/scene/InputDelegate.h"

#include "engine/scene/event/CCAccelerometerDispatcher.h"
#include "engine/scene/event/EventDispatcher.h"

namespace ccs {

using namespace cc;

InputDelegate::InputDelegate() : _input(*this, EventDispatcher::getInstance()) {}

InputDelegate::~InputDelegate() { setAccelerometerEnabled(false); }

void InputDelegate::setAccelerometerEnabled(bool enabled)
{
    if (enabled == isAccelerometerEnabled()) return;
    CCAccelerometerDispatcher::sharedAccelerometerDispather()->setAccelerometerEnabled(enabled);
    _input.setEnabled(InputListeners::ACCELEROMETER, enabled);
}

}
