#pragma once

#include "engine/base/Scheduler.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Configuration.h"
#include "engine/renderer/gl/Target.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"
#include "tests/support/Window.h"

#include <gtest/gtest.h>

#include <functional>

namespace test {

/// A small screen for tests that send commands to the renderer. There are no nodes and no Director.
class Drawing : public testing::Test {
protected:
    explicit Drawing(int side = 64)
    {
        openWindow(side, side);
        cc::View::reset();
        cc::View::size = cc::Size(side, side);
        cc::View::matrices.setOrthographic(cc::View::size);
        cc::GL::set({.viewport = {0, 0, side, side}});
        glClearColor(0, 0, 0, 1);
        cc::Configuration::getInstance()->gatherGPUInfo();
        scheduler->makeCurrent();
        textures->makeCurrent();
        renderer.makeCurrent();
        renderer.initGLView();
    }

    /// Draws one frame with the commands that `queue` adds.
    void draw(const std::function<void(cc::Renderer&)>& queue)
    {
        cc::GL::clear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
        queue(renderer);
        renderer.render();
    }
    static cc::Color4B pixel(int x, int y)   // as drawn by the last frame
    {
        cc::Color4B pixel;
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
        return pixel;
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

    const cc::RefPtr<cc::Scheduler> scheduler = cc::makeRef<cc::Scheduler>();
    const cc::RefPtr<cc::TextureCache> textures = cc::makeRef<cc::TextureCache>();
    cc::Renderer renderer;
};

}
