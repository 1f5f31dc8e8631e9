#pragma once

#include "engine/base/Ref.h"

#include <vector>

namespace ccaudio {

/// Base class of everything that plays sounds. While it is muted, its sounds go on silently. While it is disabled, it
/// plays no sounds.
class CDAudioInterruptTarget : public cc::Ref {
public:
    bool mute() const { return _mute; }
    void setMute(bool mute)
    {
        if (mute == _mute) return;
        _mute = mute;
        muteChanged();
    }

    bool enabled() const { return _enabled; }
    void setEnabled(bool enabled)
    {
        if (enabled == _enabled) return;
        _enabled = enabled;
        enabledChanged();
    }

private:
    virtual void muteChanged() = 0;
    virtual void enabledChanged() = 0;

    bool _mute = false, _enabled = true;
};

/// Mutes or disables all of its members at once.
class CDAudioInterruptTargetGroup : public CDAudioInterruptTarget {
public:
    void addAudioInterruptTarget(CDAudioInterruptTarget* target);   // mutes and enables the target like the group
    void removeAudioInterruptTarget(CDAudioInterruptTarget* target);

private:
    void muteChanged() override;
    void enabledChanged() override;

    std::vector<cc::RefPtr<CDAudioInterruptTarget>> _children;
};

}
