#pragma once

#include "engine/base/Ref.h"

namespace ccaudio {

/// What can be muted, and then plays on unheard, or disabled, and then does not play.
class CDAudioInterruptTarget : public cc::Ref {
public:
    bool mute() const { return _mute; }
    void setMute(bool mute)
    {
        if (std::exchange(_mute, mute) != mute) muteChanged();
    }

    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled)
    {
        if (std::exchange(_enabled, enabled) != enabled) enabledChanged();
    }

private:
    virtual void muteChanged() = 0;
    virtual void enabledChanged() = 0;

    bool _mute = false, _enabled = true;
};

}
