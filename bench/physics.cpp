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
/// Makes a tile that reports its contacts with the hero. Contacts with other tiles aren't reported.
PhysicsBody* makeTileForHero()
{
    auto* tile = makeTile();
    tile->setCategoryBitmask(1);
    tile->setContactTestBitmask(2);
    return tile;
}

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

/// Measures a heap of boxes or balls that lie still between four walls.
void measureHeap(int count, bool areBalls)
{
    const RefPtr scene = Scene::createWithPhysics();
    scene->getPhysicsWorld()->setGravity({0, -900});
    Node* room = Node::create();
    room->setPhysicsBody(PhysicsBody::createEdgeBox({float(count) * 4 + 200, 4000}, PHYSICSBODY_MATERIAL_DEFAULT, 5));
    room->setPosition(0, 2000);
    scene->addChild(room);
    const int width = std::max(count / 8, 8);
    for (int i = 0; i < count; ++i) {
        Node* node = Node::create();
        node->setPosition((i % width - width / 2) * 25.0f + i / width, 20 + i / width * 25.0f);
        node->setPhysicsBody(areBalls ? PhysicsBody::createCircle(10) : PhysicsBody::createBox({20, 20}));
        scene->addChild(node);
    }
    Times times;
    for (int step = -600; step < steps; ++step) {
        const double start = milliseconds();
        scene->getPhysicsWorld()->update(1 / 60.0f);
        if (step >= 0) times.add(milliseconds() - start);
    }
    std::printf(
        "%4d %-31s %7.2f ms a step\n", count, areBalls ? "balls in a room" : "boxes in a room", times.part(0.5));
}

float stairs(int tile) { return 10.0f * tile; }
float pits(int tile) { return tile % 2 * 50.0f; }

/// 200 characters run to the right over tiles of these heights, one on each second tile.
void measureCharacters(const char* name, float (*heightOf)(int tile), float sensorRadius, float gravity = -900)
{
    const RefPtr scene = Scene::createWithPhysics();
    scene->getPhysicsWorld()->setGravity({0, gravity});
    const auto add = [&](PhysicsBody* body, float x, float y) {
        Node* node = Node::create();
        node->setPosition(x, y);
        node->setPhysicsBody(body);
        scene->addChild(node);
        return body;
    };
    std::vector<PhysicsBody*> characters;
    for (int i = 0; i < 430; ++i) {
        add(PhysicsBody::createBox({32, 64}), 32.0f * i, heightOf(i) - 32)->setDynamic(false);
        if (i >= 400 || i % 2 != 0) continue;
        auto* character = add(PhysicsBody::createCircle(12), 32.0f * i, heightOf(i) + 13);
        character->addShape(PhysicsShapeBox::create({24, 24}, PHYSICSSHAPE_MATERIAL_DEFAULT, {0, 12}));
        if (sensorRadius > 0) character->addShape(PhysicsShapeCircle::create(sensorRadius))->setCollisionBitmask(0);
        character->setRotationEnable(false);
        characters.push_back(character);
    }
    Times times;
    for (int step = -warmUp; step < steps; ++step) {
        float speed = 80;   // different speeds, or all characters would climb in the same steps
        for (PhysicsBody* character : characters) character->setVelocity({speed += 0.2f, character->getVelocity().y});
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
    measure("500 tiles with contact masks", 500, 10, false, makeTileForHero);
    measure("2000 falling boxes apart", 2000, 20, true, makeTile);
    measure("2000 falling boxes that touch", 2000, 10, true, makeTile);
    for (const bool areBalls : {false, true})
        for (const int count : {100, 500}) measureHeap(count, areBalls);
    measureCharacters("200 characters on stairs", stairs, 0);
    measureCharacters("200 characters at a wall", pits, 0);
    measureCharacters("200 characters at a wall, from above", pits, 0, 0);
    measureCharacters("200 characters with sensors", stairs, 60);
    for (const int count : {500, 4000}) measureShapes(count);
}
