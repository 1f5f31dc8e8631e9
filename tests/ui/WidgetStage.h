#pragma once

#include "engine/scene/sprite/SpriteFrame.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/ui/Widget.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

/// A window of 200 x 200 points for tests of widgets. Each colour letter of Pictures.h is also the name of a sprite
/// frame with 40 x 20 points in this colour.
class WidgetStage : public testing::Test {
protected:
    static constexpr auto frame = cc::ui::Widget::TextureResType::PLIST;

    WidgetStage()
    {
        stage.director()->setProjection(cc::Director::Projection::_2D);
        for (const char letter : std::string("rgbw")) addFrame({letter}, std::string(2, letter), 2, 20);
    }

    void addFrame(const std::string& name, const std::string& letters, int columns, int fieldSize)
    {
        auto texture = test::picture(letters, columns, fieldSize);
        cc::SpriteFrameCache::getInstance()->addSpriteFrame(
            cc::SpriteFrame::createWithTexture(texture, {cc::Vec2::ZERO, texture->getContentSize()}), name + ".png");
    }

    template<class T> T* put(T* widget, float x = 100, float y = 100)
    {
        widget->setPosition(cc::Vec2(x, y));
        stage.scene()->addChild(widget);
        return widget;
    }

    /// The letters of the colours at these positions.
    std::string look(std::initializer_list<cc::Vec2> positions)
    {
        stage.step();
        std::string letters;
        for (const auto& position : positions) letters += test::letterOf(stage.pixel(int(position.x), int(position.y)));
        return letters;
    }

    /// Moves a touch from one point to another, in one step per frame.
    void drag(const cc::Vec2& from, const cc::Vec2& to, int steps = 6)
    {
        stage.touchBegan(from.x, from.y);
        for (int i = 1; i <= steps; ++i) {
            const cc::Vec2 point = from + (to - from) * (float(i) / steps);
            stage.step();
            stage.touchMoved(point.x, point.y);
        }
        stage.touchEnded(to.x, to.y);
    }

    test::Stage stage{200, 200};
};
