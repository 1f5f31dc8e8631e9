#pragma once

#include "engine/armature/Armature.h"
#include "engine/armature/ArmatureDataManager.h"
#include "engine/base/Log.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/scene/Pictures.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace test {

/// Converts single quotes to double quotes, so that JSON is easier to write in tests.
inline std::string json(std::string text)
{
    std::ranges::replace(text, '\'', '"');
    return text;
}

/// A stage of 32 x 32 points for armatures. It has sprite frames of 8 x 8 points, named "r", "g", "b" and "w" after
/// their colours.
class Rig : public testing::Test {
protected:
    Rig()
    {
        stage.director()->setProjection(cc::Director::Projection::_2D);
        for (std::string name : {"r", "g", "b", "w"})
            cc::SpriteFrameCache::getInstance()->addSpriteFrame(
                cc::SpriteFrame::createWithTexture(picture(name, 1), {0, 0, 8, 8}), name + ".png");
        logLines = 0;
        cc::setLogSink([](std::string_view) { ++logLines; });
    }
    ~Rig() override
    {
        ccs::ArmatureDataManager::destroyInstance();
        cc::setLogSink(nullptr);
    }

    static ccs::ArmatureDataManager* manager() { return ccs::ArmatureDataManager::getInstance(); }

    std::string write(const std::string& name, const std::string& text)
    {
        folder.write(name, json(text));
        return folder / name;
    }

    /// Adds a file with one armature.
    void define(
        const std::string& name, const std::string& bones, const std::string& movements, const std::string& more = "")
    {
        manager()->addArmatureFileInfo(write(name + ".json",
            "{'armature_data': [{'name': '" + name + "', 'version': 1.6, 'bone_data': [" + bones + "]}], " +
                "'animation_data': [{'name': '" + name + "', 'mov_data': [" + movements + "]}]" + more + "}"));
    }

    /// Adds an armature to the stage, and records its events.
    ccs::Armature* show(const std::string& name)
    {
        armature = ccs::Armature::create(name);
        stage.scene()->addChild(armature);
        animation = armature->getAnimation();
        animation->setFrameEventCallFunc(
            [this](ccs::Bone*, const std::string& event, int, int) { events += event + " "; });
        animation->setMovementEventCallFunc([this](ccs::Armature*, ccs::MovementEventType type, const std::string& id) {
            events += id + std::array{":start ", ":complete ", ":loop "}[type];
        });
        return armature;
    }

    /// Advances by whole frames, because the clock of the stage isn't exact enough.
    void pass(int frames)
    {
        for (int i = 0; i < frames; ++i) armature->update(1 / 60.0f);
    }
    std::string takeEvents() { return std::exchange(events, {}); }
    const ccs::Pose& pose(const std::string& bone) const { return *armature->getBone(bone)->getWorldInfo(); }
    std::string look()
    {
        stage.step();
        return fieldsOf(stage);
    }

    Stage stage{32, 32};
    TemporaryFolder folder;
    ccs::Armature* armature = nullptr;
    ccs::ArmatureAnimation* animation = nullptr;
    std::string events;
    static inline std::atomic<int> logLines;
};

/// A movement during which these bones keep their rest poses.
inline std::string standing(std::initializer_list<std::string> bones)
{
    std::string tracks;
    for (const auto& bone : bones)
        tracks += (tracks.empty() ? "{'name': '" : ", {'name': '") + bone + "', 'frame_data': [{}]}";
    return "{'name': 'stand', 'mov_bone_data': [" + tracks + "]}";
}

}
