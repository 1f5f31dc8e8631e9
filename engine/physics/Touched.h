#pragma once

#include "engine/physics/Chipmunk.h"

#include <span>

namespace cc {

inline constexpr double steep = 0.26;   // how much a normal of 75 degrees leans

/// Where a body falls to. Nowhere for what flies, or is seen from above.
cpVect downOf(const cpBody& body);

/// How far a shape reaches that way, which is along an axis.
cpFloat reach(const cpShape& shape, cpVect way);

inline std::span<cpContact> contactsOf(const cpArbiter& arbiter)
{
    return {arbiter.contacts, std::size_t(arbiter.count)};
}

/// Another body, where one touches it.
struct Touched {
    cpArbiter& arbiter;
    const bool isSecond;   // of the two in the arbiter

    const cpBody& body() const { return isSecond ? *arbiter.body_b : *arbiter.body_a; }
    cpBody& toucher() const { return isSecond ? *arbiter.body_a : *arbiter.body_b; }
    const cpShape& shape() const { return isSecond ? *arbiter.b : *arbiter.a; }
    const cpShape& own() const { return isSecond ? *arbiter.a : *arbiter.b; }   // of the one that touches it
    cpVect outwards() const { return isSecond ? -arbiter.n : arbiter.n; }
    cpVect placeOf(const cpContact& contact) const { return body().p + (isSecond ? contact.r2 : contact.r1); }
    cpVect ownPlaceOf(const cpContact& contact) const { return toucher().p + (isSecond ? contact.r1 : contact.r2); }
};

/// How fast the game has moved both bodies along a normal: a kinematic one, and the other one by its position.
cpFloat speedShared(const Touched& kinematic, cpVect normal);

template<class F> void forEachTouched(cpBody& body, const F& act)
{
    for (cpArbiter* arbiter = body.arbiterList; arbiter;) {
        const bool isFirst = arbiter->body_a == &body;
        act(Touched{*arbiter, isFirst});
        arbiter = isFirst ? arbiter->thread_a.next : arbiter->thread_b.next;
    }
}

/// Only what nothing moves, and no seam that the body has passed.
template<class F> void forEachWall(cpBody& body, const F& act)
{
    forEachTouched(body, [&](const Touched& touched) {
        if (touched.body().m_inv == 0 && touched.arbiter.count > 0) act(touched);
    });
}

}
