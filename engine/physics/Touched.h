#pragma once

#include "engine/physics/Chipmunk.h"

#include <ranges>
#include <span>

// Finds the bodies that a body touches, and the walls near it. Walls are bodies that can't be pushed: static ones, such
// as floors and lifts, and dynamic ones with infinite mass.

namespace cc {

/// The vertical part of the normal of a slope of 75 degrees. Characters can't walk up steeper slopes.
inline constexpr double steep = 0.26;

/// A tolerance for distances between bodies that touch: at rest, they overlap by 0.1.
inline constexpr double margin = 0.2;

/// The direction of gravity for a body. Zero for bodies without gravity, and in worlds that are seen from above.
cpVect downOf(const cpBody& body);

/// The part of a vector along the world's gravity. Zero in worlds that are seen from above.
cpVect alongGravity(const cpBody& body, cpVect vector);

/// How far a shape extends in a direction, which must be parallel to an axis. Measured from the origin of the scene.
cpFloat reach(const cpShape& shape, cpVect direction);

/// How deep a shape would overlap another one at an offset from its position, as a vector towards the other one.
cpVect overlapOf(cpShape& shape, const cpShape& other, cpVect offset = cpvzero);

template<class T> auto each(const cpArray& array)
{
    return std::span(array.arr, std::size_t(array.num)) |
           std::views::transform([](void* element) -> T& { return *static_cast<T*>(element); });
}

inline std::span<cpContact> contactsOf(const cpArbiter& arbiter)
{
    return {arbiter.contacts, std::size_t(arbiter.count)};
}

/// One of the two bodies of a chipmunk arbiter, as seen from the other body, which touches it.
struct Touched {
    cpArbiter& arbiter;
    const bool isSecond;   // whether it is body_b of the arbiter

    const cpBody& body() const { return isSecond ? *arbiter.body_b : *arbiter.body_a; }
    cpBody& toucher() const { return isSecond ? *arbiter.body_a : *arbiter.body_b; }
    const cpShape& shape() const { return isSecond ? *arbiter.b : *arbiter.a; }
    const cpShape& own() const { return isSecond ? *arbiter.a : *arbiter.b; }   // the toucher's shape
    cpVect normal() const { return isSecond ? -arbiter.n : arbiter.n; }         // towards the toucher
    cpVect pointOf(const cpContact& contact) const { return body().p + (isSecond ? contact.r2 : contact.r1); }
    cpVect ownPointOf(const cpContact& contact) const { return toucher().p + (isSecond ? contact.r1 : contact.r2); }
};

struct TouchedIterator {
    using value_type = Touched;
    using difference_type = std::ptrdiff_t;

    Touched operator*() const { return {*arbiter, arbiter->body_a == toucher}; }
    TouchedIterator& operator++()
    {
        arbiter = arbiter->body_a == toucher ? arbiter->thread_a.next : arbiter->thread_b.next;
        return *this;
    }
    void operator++(int) { ++*this; }
    bool operator==(const TouchedIterator&) const = default;

    cpBody* toucher;
    cpArbiter* arbiter;
};

/// The bodies that a body touches, once for each pair of shapes.
inline auto touchedBy(cpBody& body)
{
    return std::ranges::subrange(TouchedIterator{&body, body.arbiterList}, TouchedIterator{&body, nullptr});
}

/// The walls that a body touches, except for ghost collisions.
inline auto wallsOf(cpBody& body)
{
    return touchedBy(body) | std::views::filter([](const Touched& touched) {
        return touched.body().m_inv == 0 && touched.arbiter.count > 0;
    });
}

/// Prepares wallsIn. Call this in each step after the lifts have moved.
void findWalls(const cpSpace& space);
/// The walls in an area with which a shape can collide. Valid until the next call.
std::span<const cpShape* const> wallsIn(cpBB area, const cpShape& shape);

}
