// Measures frames with 200 walking armatures, and frames with the same images as sprites that don't move. Run it in the
// root folder of the project.
#include "engine/armature/Armature.h"
#include "bench/Comparison.h"
#include "engine/armature/ArmatureDataManager.h"
#include "engine/scene/sprite/Sprite.h"

#include <filesystem>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, figures = 200;

void addAsSprites(const ccs::Armature& armature, Node& parent)
{
    for (const ccs::Bone* bone : armature.getBones()) {
        if (bone->getChildArmature()) addAsSprites(*bone->getChildArmature(), parent);
        const auto* skin = dynamic_cast<Sprite*>(bone->getDisplayRenderNode());
        if (!skin) continue;
        auto* sprite = Sprite::createWithSpriteFrame(skin->getSpriteFrame());
        parent.addChild(sprite);
        sprite->setNodeToParentTransform(skin->getNodeToWorldTransform());
    }
}

}

int main()
{
    test::Stage stage(width, height);
    ccs::ArmatureDataManager::getInstance()->addArmatureFileInfo(
        std::filesystem::absolute("tests/games/armature/res/bolt.ExportJson"));
    const RefPtr walking = Scene::create(), still = Scene::create();
    for (int i = 0; i < figures; ++i) {
        auto* armature = ccs::Armature::create("bolt");
        armature->setPosition(24 + i % 20 * 48, i / 20 * 64);
        armature->setScale(0.25f);
        armature->getAnimation()->play("walk");
        walking->addChild(armature);
        addAsSprites(*armature, *still);
    }

    compareFrames(stage, {{"sprites", still}, {"armatures", walking}});
}
