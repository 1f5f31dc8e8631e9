#pragma once

#include "engine/base/Ref.h"

namespace ccaudio {

/// Base class of everything that plays sounds. While it is muted, its sounds go on silently. While it is disabled, it
/// plays no sounds.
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
