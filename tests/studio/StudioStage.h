#pragma once

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/studio/animation/ActionManagerEx.h"
#include "engine/studio/layout/GUIReader.h"
#include "engine/studio/scene/SceneReader.h"
#include "engine/ui/Helper.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

/// A stage, a folder for editor files, and the resources of the sample games. In the files, ' stands for ".
class StudioStage : public testing::Test {
protected:
    StudioStage()
    {
        std::filesystem::copy(games + "widgets/res/star.png", folder / "star.png");   // 64 x 64 pixels
        cc::FileUtils::getInstance()->setSearchPaths(
            {folder.path(), games + "studio/res", games + "effects/res", games + "../../game/res"});
        logged.clear();
        cc::setLogSink([](std::string_view line) { logged.emplace_back(line); });
    }
    ~StudioStage() override
    {
        cc::setLogSink(nullptr);
        ccs::ActionManagerEx::destroyInstance();
        ccs::GUIReader::destroyInstance();
        ccs::SceneReader::destroyInstance();
    }

    std::string write(const std::string& file, std::string json)
    {
        std::ranges::replace(json, '\'', '"');
        folder.write(file, json);
        return file;
    }
    cc::ui::Widget* loadLayout(const std::string& json, const std::string& file = "layout.json")
    {
        return ccs::GUIReader::getInstance()->widgetFromJsonFile(write(file, json));
    }
    template<class T = cc::ui::Widget> static T* find(cc::ui::Widget* root, const std::string& name)
    {
        return dynamic_cast<T*>(cc::ui::Helper::seekWidgetByName(root, name));
    }

    const std::string games = std::filesystem::current_path() / "games/";
    static inline std::vector<std::string> logged;
    TemporaryFolder folder;
    test::Stage stage{200, 100};
};
