#include "platform/desktop/DesktopSurface.h"

namespace platform {

void DesktopSurface::showKeyboard(bool show)
{
    if (show == _keyboardShown) return;

    const KeyboardFrame edge{0, float(_height), float(_width), 0};
    auto notify = [&](KeyboardPhase phase) {
        if (listener) listener->keyboard(phase, edge, edge, 0);
    };
    notify(show ? KeyboardPhase::willShow : KeyboardPhase::willHide);
    _keyboardShown = show;
    notify(show ? KeyboardPhase::didShow : KeyboardPhase::didHide);
}

}
