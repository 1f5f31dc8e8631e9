// Measures frames with 200 walking skeletons, and frames with the same images as sprites that don't move. Also measures
// how long it takes to create a skeleton. Run it in the root folder of the project.
#include "bench/Comparison.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/skeleton/SkeletonAnimation.h"
#include "engine/skeleton/spAtlas.h"

#include <cstdio>
#include <filesystem>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, figures = 200;

sp::SkeletonAnimation* makeWalker()
{
    static const std::string folder = std::filesystem::absolute("tests/games/skeleton/res/");
    return sp::SkeletonAnimation::createWithFile(folder + "walker.json", folder + "walker.atlas", 0.25f);
}

void addAsSprites(sp::SkeletonAnimation& walker, Node& parent)
{
    for (const sp::spSlot* slot : walker.getSkeleton().drawOrder) {
        if (!slot->region()) continue;
        const sp::spAtlasRegion& region = *slot->region()->region;
        auto* sprite =
            Sprite::createWithTexture(region.page->texture, Rect(region.x, region.y, region.width, region.height));
        sprite->setPosition(walker.getPosition() + Vec2(slot->bone->worldX, slot->bone->worldY));
        sprite->setScale(0.25f);
        parent.addChild(sprite);
    }
}

}

int main()
{
    test::Stage stage(width, height);
    const RefPtr walking = Scene::create(), still = Scene::create();
    const double start = milliseconds();
    const RefPtr first = makeWalker();
    const double read = milliseconds();
    for (int i = 0; i < figures; ++i) {
        auto* walker = makeWalker();
        walker->setPosition(24 + i % 20 * 48, i / 20 * 64);
        walker->setAnimation(0, "walk", true);
        walking->addChild(walker);
    }
    std::printf(
        "the first skeleton %.2f ms, each of the others %.3f ms\n\n", read - start, (milliseconds() - read) / figures);

    stage.run(walking);
    stage.step();
    for (Node* walker : walking->getChildren()) addAsSprites(static_cast<sp::SkeletonAnimation&>(*walker), *still);
    compareFrames(stage, {{"sprites", still}, {"skeletons", walking}});
}
