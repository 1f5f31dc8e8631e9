#include "engine/3d/scene/BreathEffect.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/scene/SceneManager.h"

#include <numbers>

namespace H3D {

std::optional<BreathEffect> BreathEffect::create(std::span<const float> data)
{
    if (data.size() != 5) {
        Modules::log().write(LogMessage::Error, "Invalid Breath Custom Data");
        return {};
    }
    BreathEffect effect;
    effect._color = {data[0], data[1], data[2]};
    effect._frequency = data[3];
    effect._base = data[4];
    effect._start = Modules::sceneMan().getTime();
    return effect;
}

Vec4f BreathEffect::getValue() const { return getValueAt((Modules::sceneMan().getTime() - _start) * 1000); }

/// Each wave takes one second. The frequency determines how often it restarts.
Vec4f BreathEffect::getValueAt(double milliseconds) const
{
    const double period = std::trunc(1000.0 / _frequency);
    const double phase = std::fabs(period) >= 1 ? std::fmod(milliseconds, period) : milliseconds;
    const float pulse = (std::sin(phase / 1000 * 2 * std::numbers::pi) + 1) / 2;
    const Vec3f color = _color * ((1 - _base) * pulse);
    return {color.x, color.y, color.z, _base};
}

}
