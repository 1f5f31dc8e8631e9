// Measures frames in which actions move many nodes, as a ratio to frames in which a plain loop moves as many.
#include "bench/Times.h"
#include "engine/scene/action/ActionEase.h"
#include "engine/scene/action/ActionManager.h"
#include "engine/scene/action/MotionAction.h"
#include "engine/scene/action/Sequence.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/Stage.h"

#include <cstdio>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, nodes = 10000, frames = 300, warmUp = 10;

Vec2 placeOf(int i, int frame = 0) { return Vec2((i * 37 + frame) % width, (i * 61 + frame) % height); }

Node* makeSprite()
{
    static const std::vector<std::uint8_t> white(4 * 4 * 4, 255);
    static const auto texture = makeRef<Texture2D>();
    if (!texture->getName()) texture->initWithData(white, PixelFormat::RGBA8888, 4, 4);
    return Sprite::createWithTexture(texture);
}

Node* addNodes(Scene* scene, Node* (*make)())
{
    auto* root = Node::create();
    scene->addChild(root);
    for (int i = 0; i < nodes; ++i) {
        Node* node = make();
        node->setPosition(placeOf(i));
        root->addChild(node);
    }
    return root;
}

/// Eased moves that return to the start. Each node takes a different time.
Action* makeMoves(int i)
{
    const float seconds = 0.2f + i % 100 * 0.01f;
    auto* sequence = Sequence::create(EaseSineInOut::create(MoveBy::create(seconds, {80, 0})),
        EaseBackOut::create(MoveBy::create(seconds, {0, 60})),
        EaseQuadraticActionIn::create(MoveBy::create(seconds, {-80, 0})),
        EaseBounceOut::create(MoveBy::create(seconds, {0, -60})));
    return RepeatForever::create(sequence);
}

void compare(const char* name, Node* (*make)())
{
    test::Stage stage(width, height);
    stage.director()->setProjection(Director::Projection::_2D);
    auto* manager = stage.director()->getActionManager();
    Node *moved = addNodes(stage.scene(), make), *acting = addNodes(stage.scene(), make);
    int i = 0;
    for (Node* node : acting->getChildren()) node->runAction(makeMoves(i++));

    Times loop, actions;
    for (int frame = 0; frame < warmUp + frames; ++frame) {   // in turn, so that a busy machine slows down both
        if (frame == warmUp) loop = actions = Times();
        moved->setVisible(true);
        acting->setVisible(false);
        const auto paused = manager->pauseAllRunningActions();
        loop.measure([&] {
            int i = 0;
            for (Node* node : moved->getChildren()) node->setPosition(placeOf(i++, frame));
            stage.step();
        });
        moved->setVisible(false);
        acting->setVisible(true);
        manager->resumeTargets(paused);
        actions.measure([&] { stage.step(); });
    }
    std::printf("%-20s %5.2f ms %8.2f ms %6.2f %12.1f\n", name, loop.part(0.5), actions.part(0.5),
        actions.part(0.5) / loop.part(0.5), actions.getAllocations());
}

}

int main()
{
    std::puts("                         loop     actions  ratio  allocations");
    compare("10000 sprites", makeSprite);
    compare("10000 plain nodes", [] { return Node::create(); });
}
