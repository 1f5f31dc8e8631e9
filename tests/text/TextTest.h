#pragma once

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <vector>

/// Provides a small stage, and the fonts of tests/games/text.
class TextTest : public testing::Test {
protected:
    static constexpr const char *ttf = "MicroHei.ttf", *pictures = "gold.fnt", *digits = "digits.plist";
    static constexpr int width = 320, height = 80;
    using Picture = std::vector<cc::Color4B>;

    TextTest()
    {
        stage.director()->setProjection(cc::Director::Projection::_2D);
        files->setSearchPaths({std::filesystem::absolute("games/text/res/fonts/")});
        logged.clear();
        cc::setLogSink([](std::string_view line) { logged += line; });
    }
    ~TextTest() override
    {
        cc::setLogSink(nullptr);
        files->setSearchPaths({});
    }

    /// Draws a frame with only this node on the stage.
    Picture look(cc::Node* node)
    {
        if (node->getParent() != stage.scene()) {
            stage.scene()->removeAllChildren();
            stage.scene()->addChild(node);
        }
        node->setPosition(width / 2, height / 2);
        stage.step();
        Picture picture(width * height);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.data());
        return picture;
    }
    static int count(const Picture& picture, const cc::Color4B& color) { return std::ranges::count(picture, color); }
    static int countInk(const Picture& picture) { return width * height - count(picture, cc::Color4B::BLACK); }

    /// Whether two images are the same, except for rounding errors.
    static bool isAlike(const Picture& a, const Picture& b)
    {
        return std::ranges::equal(a, b, [](const cc::Color4B& a, const cc::Color4B& b) {
            return std::abs(a.r - b.r) < 8 && std::abs(a.g - b.g) < 8 && std::abs(a.b - b.b) < 8;
        });
    }

    inline static std::string logged;
    cc::FileUtils* files = cc::FileUtils::getInstance();
    test::Stage stage{width, height};
};
