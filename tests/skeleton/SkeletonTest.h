#pragma once

#include "engine/file/FileUtils.h"
#include "engine/image/Image.h"
#include "engine/skeleton/SkeletonAnimation.h"
#include "engine/skeleton/spAtlas.h"
#include "tests/image/Pictures.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

/// A stage, and an atlas with two pages of 8 x 8 pixels. The first page has a region for each quarter: "red" and
/// "green" at the top, "blue" and "white" at the bottom. "all" is the whole page, and "turned" is the same with a
/// rotation. The second page has the region "other", which is white.
class SkeletonTest : public testing::Test {
protected:
    SkeletonTest()
    {
        cc::FileUtils::getInstance()->setSearchPaths({folder.path()});
        writePage("first.png", {cc::Color4B::RED, cc::Color4B::GREEN, cc::Color4B::BLUE, cc::Color4B::WHITE});
        writePage("second.png", {cc::Color4B::WHITE, cc::Color4B::WHITE, cc::Color4B::WHITE, cc::Color4B::WHITE});
        folder.write("test.atlas", page("first.png") + region("red", 1, 1, 2) + region("green", 5, 1, 2) +
                                       region("blue", 1, 5, 2) + region("white", 5, 5, 2) + region("all", 0, 0, 8) +
                                       region("turned", 0, 0, 8, "true") + page("second.png") +
                                       region("other", 1, 1, 2));
    }

    static std::string page(const std::string& name)
    {
        return "\n" + name + "\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n";
    }
    static std::string region(const std::string& name, int x, int y, int side, const std::string& rotate = "false")
    {
        const auto pair = [](int a, int b) { return std::to_string(a) + ", " + std::to_string(b) + "\n"; };
        return name + "\n rotate: " + rotate + "\n xy: " + pair(x, y) + " size: " + pair(side, side) +
               " orig: " + pair(side, side) + " offset: 0, 0\n index: -1\n";
    }

    /// Converts single quotes to double quotes, so that JSON is easier to write in tests.
    static std::string json(std::string text)
    {
        std::ranges::replace(text, '\'', '"');
        return text;
    }

    /// Shows a skeleton in the middle of the stage.
    sp::SkeletonAnimation* show(const std::string& text, float scale = 1)
    {
        folder.write("test.json", json(text));
        auto* node = sp::SkeletonAnimation::createWithFile("test.json", "test.atlas", scale);
        if (!node) throw std::runtime_error("The skeleton can't be read");
        node->setPosition(50, 50);
        stage.scene()->addChild(node);
        return node;
    }

    test::Stage stage{100, 100};
    TemporaryFolder folder;
    test::LogLines log;

private:
    void writePage(const std::string& name, std::array<cc::Color4B, 4> quarters)
    {
        std::array<cc::Color4B, 64> pixels;
        for (int i = 0; i < 64; ++i) pixels[i] = quarters[i / 32 * 2 + i % 8 / 4];
        cc::Image image;
        image.initWithRawData({&pixels[0].r, sizeof pixels}, 8, 8, 8, false);
        image.saveToFile(folder / name, false);
    }
};
