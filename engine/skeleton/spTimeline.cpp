#include "engine/skeleton/spTimeline.h"

#include "engine/math/Curve.h"
#include "engine/skeleton/spSkeleton.h"

#include <algorithm>

namespace sp {

using cc::Color4F;
using cc::Vec2;

namespace {

/// The same angle between -180 and 180 degrees.
float wrap(float degrees)
{
    if (std::fabs(degrees) <= 180) return degrees;
    degrees = std::fmod(degrees, 360.0f);
    return degrees > 180 ? degrees - 360 : degrees < -180 ? degrees + 360 : degrees;
}

// Interpolate between two angles, points or colours. An angle takes the shorter rotation.
float blend(float from, float to, float part) { return from + wrap(to - from) * part; }
Vec2 blend(const Vec2& from, const Vec2& to, float part) { return from + (to - from) * part; }
Color4F blend(const Color4F& from, const Color4F& to, float part)
{
    return {std::lerp(from.r, to.r, part), std::lerp(from.g, to.g, part), std::lerp(from.b, to.b, part),
        std::lerp(from.a, to.a, part)};
}

template<class Value> auto firstAfter(const Keys<Value>& keys, double time)
{
    return std::ranges::upper_bound(keys, time, {}, &Key<Value>::time);
}

/// The value of the last key up to this time. Null before the first key.
template<class Value> const Value* heldAt(const Keys<Value>& keys, double time)
{
    const auto next = firstAfter(keys, time);
    return next == keys.begin() ? nullptr : &next[-1].value;
}

/// The interpolated value at this time. None before the first key.
template<class Value> std::optional<Value> blendedAt(const Keys<Value>& keys, double time)
{
    const auto next = firstAfter(keys, time);
    if (next == keys.begin()) return {};
    const Key<Value>& last = next[-1];
    if (next == keys.end()) return last.value;
    const double percent = (time - last.time) / (next->time - last.time);
    return blend(last.value, next->value, last.curve.getCurvePercent(float(percent)));
}

}

float Curve::getCurvePercent(float percent) const
{
    if (kind == LINEAR) return percent;
    if (kind == STEPPED) return 0;

    constexpr int pieces = 10;   // straight pieces, like in the editor
    const auto point = [this](int i) {
        return cc::cubicBezierAt({0, 0}, control1, control2, {1, 1}, float(i) / pieces);
    };
    Vec2 from, to = point(1);
    for (int i = 2; i <= pieces && to.x < percent; ++i) {
        from = to;
        to = point(i);
    }
    return to.x == from.x ? from.y : from.y + (to.y - from.y) * (percent - from.x) / (to.x - from.x);
}

void spRotateTimeline::apply(spSkeleton& skeleton, const Step& step) const
{
    spBone& bone = skeleton.bones[boneIndex];
    if (const auto angle = blendedAt(frames, step.time))
        bone.rotation = blend(bone.rotation, bone.data->rotation + *angle, step.alpha);
}

void spTranslateTimeline::apply(spSkeleton& skeleton, const Step& step) const
{
    spBone& bone = skeleton.bones[boneIndex];
    if (const auto offset = blendedAt(frames, step.time)) {
        bone.x += (bone.data->x + offset->x - bone.x) * step.alpha;
        bone.y += (bone.data->y + offset->y - bone.y) * step.alpha;
    }
}

void spScaleTimeline::apply(spSkeleton& skeleton, const Step& step) const
{
    spBone& bone = skeleton.bones[boneIndex];
    if (const auto scale = blendedAt(frames, step.time)) {
        bone.scaleX += (bone.data->scaleX - 1 + scale->x - bone.scaleX) * step.alpha;
        bone.scaleY += (bone.data->scaleY - 1 + scale->y - bone.scaleY) * step.alpha;
    }
}

void spColorTimeline::apply(spSkeleton& skeleton, const Step& step) const
{
    spSlot& slot = skeleton.slots[slotIndex];
    if (const auto color = blendedAt(frames, step.time))
        slot.color = step.alpha < 1 ? blend(slot.color, *color, step.alpha) : *color;
}

void spAttachmentTimeline::apply(spSkeleton& skeleton, const Step& step) const
{
    if (const auto* key = heldAt(frames, step.time)) skeleton.setAttachment(slotIndex, *key);
}

void spEventTimeline::apply(spSkeleton&, const Step& step) const
{
    if (!step.events) return;
    const auto fire = [&](auto key, auto end) {
        for (; key < end; ++key) step.events->push_back(&key->value);
    };
    const auto begin = firstAfter(frames, step.lastTime), end = firstAfter(frames, step.time);
    if (step.lastTime > step.time) {
        fire(begin, frames.end());
        fire(frames.begin(), end);
    } else {
        fire(begin, end);
    }
}

void spDrawOrderTimeline::apply(spSkeleton& skeleton, const Step& step) const
{
    if (const auto* order = heldAt(frames, step.time)) skeleton.setDrawOrder(*order);
}

}
