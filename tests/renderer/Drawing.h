#pragma once

#include "engine/2d/node/Node.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/Texture2D.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

#include <functional>

namespace test {

/// A small screen for tests that send commands to the renderer without nodes.
class Drawing : public testing::Test {
protected:
    using Queue = std::function<void(cc::Renderer&)>;

    explicit Drawing(int side = 64) : stage(side, side)
    {
        stage.director()->setProjection(cc::Director::Projection::_2D);
    }

    /// Draws one frame with the commands that `queue` adds during the visit.
    void draw(Queue queue)
    {
        struct Painter : cc::Node {
            Queue queue;
            void draw(cc::Renderer* renderer, const cc::Mat4&, bool) override { queue(*renderer); }
        };
        auto painter = cc::makeRef<Painter>();
        painter->queue = std::move(queue);
        stage.scene()->addChild(painter);
        stage.step();
        painter->removeFromParent();
    }

    static cc::V3F_C4B_T2F_Quad quad(float x, float y, float size, cc::Color4B color = cc::Color4B::WHITE)
    {
        const auto corner = [&](float u, float v) {
            return cc::V3F_C4B_T2F{{x + u * size, y + (1 - v) * size, 0}, color, {u, v}};
        };
        return {corner(0, 0), corner(0, 1), corner(1, 0), corner(1, 1)};
    }

    static cc::RefPtr<cc::Texture2D> texture(cc::Color4B color = cc::Color4B::WHITE)
    {
        auto texture = cc::makeRef<cc::Texture2D>();
        EXPECT_TRUE(texture->initWithData({&color.r, 4}, cc::PixelFormat::RGBA8888, 1, 1));
        return texture;
    }

    static cc::GLProgramState* state(const char* program = cc::GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP)
    {
        return cc::GLProgramState::getOrCreateWithGLProgramName(program);
    }

    Stage stage;
};

}
