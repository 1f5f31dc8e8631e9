// Measures the steps of physics worlds with many bodies. Only compare times of the same run.
#include "bench/Times.h"
#include "engine/physics/PhysicsBody.h"
#include "engine/physics/PhysicsWorld.h"
#include "tests/support/Stage.h"

#include <cstdio>
#include <functional>

using namespace cc;

namespace {

constexpr int steps = 100, warmUp = 20, columns = 50;

PhysicsBody* makeTile() { return PhysicsBody::createBox({10, 10}); }
PhysicsBody* makeEdgeBox() { return PhysicsBody::createEdgeBox({10, 10}); }

/// Measures a world with `count` bodies in rows of 50, with this distance between neighbours.
void measure(const char* name, int count, float distance, bool dynamic, PhysicsBody* (*make)())
{
    const RefPtr scene = Scene::createWithPhysics();
    for (int i = 0; i < count; ++i) {
        Node* node = Node::create();
        node->setPosition(i % columns * distance, i / columns * distance);
        node->setPhysicsBody(make());
        node->getPhysicsBody()->setDynamic(dynamic);
        scene->addChild(node);
    }
    Times times;
    for (int step = -warmUp; step < steps; ++step) {
        const double start = milliseconds();
        scene->getPhysicsWorld()->update(1 / 60.0f);
        if (step >= 0) times.add(milliseconds() - start);
    }
    std::printf("%-36s %7.2f ms a step\n", name, times.part(0.5));
}

void measureShapes(int count)
{
    auto* body = PhysicsBody::create();
    const double start = milliseconds();
    for (int i = 0; i < count; ++i) body->addShape(PhysicsShapeCircle::create(5));
    std::printf(
        "%4d shapes for one body            %7.2f us a shape\n", count, (milliseconds() - start) * 1000 / count);
}

}

int main()
{
    const test::Stage stage(64, 64);
    measure("2000 static boxes apart", 2000, 20, false, makeTile);
    measure("2000 static boxes side by side", 2000, 10, false, makeTile);
    measure("2000 edge boxes side by side", 2000, 10, false, makeEdgeBox);
    measure("2000 falling boxes apart", 2000, 20, true, makeTile);
    measure("2000 falling boxes that touch", 2000, 10, true, makeTile);
    for (const int count : {500, 4000}) measureShapes(count);
}
