#pragma once

#include "engine/audio/simple/CDAudioInterruptTarget.h"

#include <vector>

namespace ccaudio {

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
