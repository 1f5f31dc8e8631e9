#include "engine/audio/simple/CDAudioInterruptTarget.h"

namespace ccaudio {

void CDAudioInterruptTargetGroup::addAudioInterruptTarget(CDAudioInterruptTarget* target)
{
    target->setMute(mute());
    target->setEnabled(enabled());
    _children.emplace_back(target);
}

void CDAudioInterruptTargetGroup::removeAudioInterruptTarget(CDAudioInterruptTarget* target)
{
    std::erase(_children, target);
}

void CDAudioInterruptTargetGroup::muteChanged()
{
    for (auto& child : _children) child->setMute(mute());
}

void CDAudioInterruptTargetGroup::enabledChanged()
{
    for (auto& child : _children) child->setEnabled(enabled());
}

}
