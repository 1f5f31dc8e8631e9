#include "engine/2d/grid/GridEffect.h"

#include <random>

namespace cc {

Vec3 shaken(const Vec3& corner, int range, bool shakesZ)
{
    static std::minstd_rand random;
    auto any = [=] { return std::uniform_real_distribution<float>(-range, range)(random); };
    return {corner.x + any(), corner.y + any(), corner.z + (shakesZ ? any() : 0)};
}

}
