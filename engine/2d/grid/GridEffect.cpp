#include "engine/2d/grid/GridEffect.h"

#include <random>

namespace cc {

Vec3 shaken(const Vec3& corner, int range, bool shakesZ)
{
    static std::minstd_rand random;
    const auto any = [=] { return float(range) * std::uniform_real_distribution<float>(-1, 1)(random); };
    return {corner.x + any(), corner.y + any(), corner.z + (shakesZ ? any() : 0)};
}

}
