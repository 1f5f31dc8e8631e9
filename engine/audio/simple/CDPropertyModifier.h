#pragma once

#include "engine/audio/simple/CDLongAudioSource.h"
#include "engine/audio/simple/CDSoundSource.h"

namespace ccaudio {

/// Interpolates between two numbers.
struct CDFloatInterpolator {
    enum class Type { linear, smooth, exponential };

    float interpolate(float progress) const;   // the progress is from 0 to 1

    Type interpolationType = Type::linear;
    float start = 0, end = 1;
};

/// Gradually changes the volume, pan or pitch of a sound. The caller sets the progress. The target isn't destroyed
/// before the modifier.
class CDPropertyModifier {
public:
    virtual ~CDPropertyModifier() = default;

    void modify(float progress)   // from 0 to 1
    {
        setTargetProperty(interpolator.interpolate(progress));
        if (!(progress < 1) && stopTargetWhenComplete) stopTarget();
    }
    virtual float targetProperty() const = 0;

    CDFloatInterpolator interpolator;
    bool stopTargetWhenComplete = false;

private:
    virtual void setTargetProperty(float value) = 0;
    virtual void stopTarget() = 0;
};

/// The modifier of one property of one class.
template<class Target, auto get, auto set, auto stop> class ModifierOf : public CDPropertyModifier {
public:
    ModifierOf(Target* target, CDFloatInterpolator values) : _target(target) { interpolator = values; }
    float targetProperty() const override { return std::invoke(get, *_target); }

private:
    void setTargetProperty(float value) override { std::invoke(set, *_target, value); }
    void stopTarget() override { std::invoke(stop, *_target); }

    const cc::RefPtr<Target> _target;
};

template<auto get, auto set> using SourceModifier = ModifierOf<CDSoundSource, get, set, &CDSoundSource::stop>;

using CDSoundSourceFader = SourceModifier<&CDSoundSource::gain, &CDSoundSource::setGain>;
using CDSoundSourcePanner = SourceModifier<&CDSoundSource::pan, &CDSoundSource::setPan>;
using CDSoundSourcePitchBender = SourceModifier<&CDSoundSource::pitch, &CDSoundSource::setPitch>;
using CDSoundEngineFader =
    ModifierOf<CDSoundEngine, &CDSoundEngine::masterGain, &CDSoundEngine::setMasterGain, &CDSoundEngine::stopAllSounds>;
using CDLongAudioSourceFader =
    ModifierOf<CDLongAudioSource, &CDLongAudioSource::volume, &CDLongAudioSource::setVolume, &CDLongAudioSource::pause>;

}
