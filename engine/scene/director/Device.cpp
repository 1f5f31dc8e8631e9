#include "engine/scene/director/Device.h"

#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"
#include "platform/Platform.h"

namespace cc {

int Device::getDPI()
{
    auto& machine = *platform::Platform::getInstance();
    return machine.surface().scale() * (machine.device().isTablet() ? 132 : 163);
}

float Device::getTapDistance(bool scrolls)
{
    const float inches = (scrolls ? 7 : 28) / 160.0f;
    const auto* view = Director::getInstance()->getOpenGLView();
    const float pixelsInPoint = view ? (view->getScaleX() + view->getScaleY()) / 2 : 1;
    return inches * getDPI() / pixelsInPoint;
}

}
