#pragma once

#include "engine/file/FileUtils.h"
#include "engine/ui/Scale9Sprite.h"
#include "tests/ui/WidgetStage.h"

#include <filesystem>

/// A window for controls. It uses the images of tests/games/controls.
class ControlStage : public WidgetStage {
protected:
    ControlStage() { useFiles("games/controls/res/"); }

    static void useFiles(const char* folder)
    {
        cc::FileUtils::getInstance()->setSearchPaths({std::filesystem::absolute(folder)});
    }
    static cc::Sprite* sprite(const std::string& name) { return cc::Sprite::createWithSpriteFrameName(name + ".png"); }
    static cc::extension::Scale9Sprite* background(const std::string& name)
    {
        return cc::extension::Scale9Sprite::createWithSpriteFrameName(name + ".png");
    }
};
