// Measures how long it takes to add, remove and reorder the sprites of a batch, in nanoseconds for each sprite. The
// batch is sorted as it is before drawing: either once after all changes, or after each change, as in a game that
// changes a few sprites per frame.
#include "bench/Times.h"
#include "engine/scene/sprite/SpriteBatchNode.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <cstdio>
#include <functional>
#include <random>

using namespace cc;

namespace {

constexpr int number = 10000, fewFrames = 100;

class Batch {
public:
    explicit Batch(int familySize)
    {
        for (int i = 0; i < number; ++i) _sprites.emplace_back(Sprite::createWithTexture(_white));
        for (int i = 0; i < number; ++i) {
            const int parent = i - i % familySize;
            if (parent != i) _sprites[parent]->addChild(_sprites[i]);
            else _parents.push_back(_sprites[i]);
        }
    }
    void fill()
    {
        for (Sprite* sprite : _parents) _batch->addChild(sprite);
    }
    void settle()
    {
        _batch->sortAllChildren();
        _batch->updateTransform();
        _batch->getTextureAtlas();
    }
    Node& node() { return *_batch; }
    std::vector<Sprite*> order(int which) const   // 0: from the front, 1: from the back, 2: at random
    {
        auto order = _parents;
        if (which == 1) std::ranges::reverse(order);
        if (which == 2) std::ranges::shuffle(order, std::minstd_rand());
        return order;
    }

private:
    RefPtr<Texture2D> _white = test::picture("w", 1);
    RefPtr<SpriteBatchNode> _batch = SpriteBatchNode::createWithTexture(_white);
    std::vector<RefPtr<Sprite>> _sprites;
    std::vector<Sprite*> _parents;
};

/// Not a template, so that a profiler can count the instructions of each call.
[[gnu::noinline]] void measure(const char* name, std::size_t times, const std::function<void()>& work)
{
    const double start = milliseconds();
    work();
    std::printf("  %-28s %8.0f\n", name, (milliseconds() - start) * 1e6 / double(times));
}

void measureBatch(int familySize)
{
    std::printf("%d sprites in families of %d\n", number, familySize);
    Batch batch(familySize);
    const std::size_t families = number / familySize;
    measure("come", families, [&] { batch.fill(), batch.settle(); });
    measure("stay", 1, [&] { batch.settle(); });

    const char* const leave[] = {"leave, the first first", "leave, the last first", "leave at random"};
    const char* const leaveSlowly[] = {"a frame, the first leaves", "a frame, the last leaves", "a frame, any leaves"};
    for (int which = 0; which < 3; ++which) {
        const auto order = batch.order(which);
        measure(leaveSlowly[which], fewFrames, [&] {
            for (int i = 0; i < fewFrames; ++i) order[i]->removeFromParent(), batch.settle();
        });
        measure(leave[which], families - fewFrames, [&] {
            for (std::size_t i = fewFrames; i < families; ++i) order[i]->removeFromParent();
            batch.settle();
        });
        batch.fill(), batch.settle();
    }

    const auto order = batch.order(2);
    measure("a frame, one takes turns", fewFrames, [&] {
        for (int i = 0; i < fewFrames; ++i) {
            order[i]->removeFromParent();
            batch.node().addChild(order[i]);
            batch.settle();
        }
    });
    measure("a frame, one goes below", fewFrames, [&] {
        for (int i = 0; i < fewFrames; ++i) order[i]->setLocalZOrder(-1), batch.settle();
    });
    measure("go anywhere", families, [&] {
        for (std::size_t i = 0; i < families; ++i) order[i]->setLocalZOrder(int(i));
        batch.settle();
    });
    measure("leave at once", families, [&] { batch.node().removeAllChildren(), batch.settle(); });
}

}

int main()
{
    test::Stage stage;
    for (const int familySize : {1, 10}) measureBatch(familySize);
}
