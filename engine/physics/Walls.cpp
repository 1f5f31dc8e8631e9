#include "engine/physics/Walls.h"

#include "engine/physics/Chipmunk.h"

#include <algorithm>
#include <span>

namespace cc {

namespace {

/// What nothing moves, where a body touches it.
struct Wall {
    cpArbiter& arbiter;
    const bool isSecond;   // of the two in the arbiter

    const cpBody& body() const { return isSecond ? *arbiter.body_b : *arbiter.body_a; }
    const cpShape* shape() const { return isSecond ? arbiter.b : arbiter.a; }
    std::span<const cpContact> contacts() const { return {arbiter.contacts, std::size_t(arbiter.count)}; }
    cpVect inwards() const { return isSecond ? arbiter.n : -arbiter.n; }
    /// Where a contact is, from the middle of the wall and of the other body.
    cpVect fromHere(const cpContact& contact) const { return isSecond ? contact.r2 : contact.r1; }
    cpVect fromOther(const cpContact& contact) const { return isSecond ? contact.r1 : contact.r2; }

    /// Whether this one ends where the other goes on, so that nothing can meet it there.
    bool isHiddenBy(const Wall& other) const
    {
        constexpr double near = 0.2;   // bodies at rest overlap by 0.1
        return &arbiter != &other.arbiter && std::ranges::all_of(contacts(), [&](auto& contact) {
            return cpShapePointQuery(other.shape(), body().p + fromHere(contact), nullptr) < near;
        });
    }
};

template<class F> void forEachWall(cpBody& body, const F& act)
{
    for (cpArbiter* arbiter = body.arbiterList; arbiter;) {
        const bool isFirst = arbiter->body_a == &body;
        const Wall wall{*arbiter, isFirst};
        if (arbiter->count > 0 && wall.body().m_inv == 0) act(wall);
        arbiter = isFirst ? arbiter->thread_a.next : arbiter->thread_b.next;
    }
}

cpVect velocityAt(cpVect place, cpVect velocity, cpFloat turn) { return velocity + cpvperp(place) * turn; }

}

void stopAtWalls(cpBody& body)
{
    cpVect motion = body.v;
    cpFloat bounce = 0;
    bool isBlocked = true;
    for (int pass = 0; isBlocked && pass < 8; ++pass) {   // in a corner, the way along one wall leads into the other
        isBlocked = false;
        forEachWall(body, [&](const Wall& wall) {
            for (const cpContact& contact : wall.contacts()) {
                const cpVect way = velocityAt(wall.fromOther(contact), motion, body.w) -
                                   velocityAt(wall.fromHere(contact), wall.body().v, wall.body().w);
                const cpFloat speed = cpvdot(way, wall.inwards());
                if (speed < 1e-6) continue;
                isBlocked = true;
                bounce = std::max(bounce, wall.arbiter.e);
                motion = motion - wall.inwards() * speed;
            }
        });
    }
    const cpVect back = (motion - body.v) * bounce;
    body.v = motion + back;
    body.v_bias = body.v_bias - back;   // it bounces from the next step on: who runs at a wall would tremble
}

void passSeams(cpBody& body)
{
    forEachWall(body, [&](const Wall& wall) {
        bool isHidden = false;
        forEachWall(body, [&](const Wall& other) { isHidden = isHidden || wall.isHiddenBy(other); });
        if (isHidden) wall.arbiter.count = 0;
    });
}

}
