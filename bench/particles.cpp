// Measures frames with 50000 particles, as a ratio to as many squares that don't change in an OpenGL buffer.
#include "bench/Times.h"
#include "engine/2d/particle/ParticleBatchNode.h"
#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "engine/scene/director/Director.h"
#include "tests/support/Stage.h"

#include <cstdio>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, number = 50000, frames = 100, warmUp = 10;
constexpr float side = 4;

/// The baseline: the drawing that is necessary in any case.
class StillSquares : public Node {
public:
    explicit StillSquares(Texture2D* texture) : _texture(texture)
    {
        std::vector<V3F_C4B_T2F_Quad> quads;
        for (int i = 0; i < number; ++i) {
            const Vec2 position(i * 37 % width, i * 61 % height);
            const auto corner = [&](float u, float v) {
                return V3F_C4B_T2F{{position.x + u * side, position.y + side - v * side, 0}, Color4B::WHITE, {u, v}};
            };
            quads.push_back({corner(0, 0), corner(0, 1), corner(1, 0), corner(1, 1)});
        }
        glBindBuffer(GL_ARRAY_BUFFER, _buffer);
        glBufferData(GL_ARRAY_BUFFER, quads.size() * sizeof quads[0], quads.data(), GL_STATIC_DRAW);
        glBindBuffer(GL_ARRAY_BUFFER, 0);
    }
    void draw(Renderer* renderer, const Mat4&, bool) override
    {
        renderer->addCommand(CustomCommand{.func = [this, renderer] {
            auto* program =
                GLProgramCache::getInstance()->getGLProgram(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP);
            program->use();
            program->setUniformsForBuiltins(Mat4::IDENTITY);
            _texture->bind();
            GL::blendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
            renderer->drawQuads(_buffer, 0, number);
        }});
    }

private:
    RefPtr<Texture2D> _texture;
    GLBuffer _buffer;
};

class Bench {
public:
    Bench()
    {
        const std::vector<std::uint8_t> white(16 * 4, 255);
        _texture->initWithData(white, PixelFormat::RGBA8888, 4, 4);
        _floor = RefPtr<Node>::adopt(new StillSquares(_texture));
        _stage.director()->setProjection(Director::Projection::_2D);
        std::puts("                                     frame   x floor  99th %   calls  allocations");
    }

    void run()
    {
        const auto nothing = [](Node*) {};
        compare("in one system", systems(Node::create(), 1), nothing);
        auto* restless = systems(Node::create(), 1);
        EmitterSettings& settings = static_cast<ParticleSystem*>(restless->getChildren().front())->getSettings();
        settings.endSpin.mean = 360;
        settings.amplitudeX.mean = settings.amplitudeXEx.mean = 5;
        settings.amplitudeY.mean = settings.amplitudeYEx.mean = 5;
        compare("turning, with four swings", restless, nothing);
        compare("in 100 systems", systems(Node::create(), 100), nothing);
        auto* away = systems(Node::create(), 100);
        away->setPosition(2 * width, 0);
        compare("in 100 systems out of sight", away, nothing);
        compare("in 100 systems of a batch", systems(ParticleBatchNode::createWithTexture(_texture), 100), nothing);
        compare("born in every frame", systems(Node::create(), 1), [](Node* root) {
            auto* system = static_cast<ParticleSystem*>(root->getChildren().front());
            system->resetSystem();
            system->updateWithNoTime();   // removes the old particles
            while (system->addParticle()) {}
        });
    }

private:
    Node* systems(Node* root, int count)
    {
        for (int i = 0; i < count; ++i) {
            auto* system = ParticleSystemQuad::createWithTotalParticles(number / count);
            system->setTexture(_texture);
            system->setPosition(width / 2, height / 2);
            EmitterSettings& settings = system->getSettings();
            settings.duration = EmitterSettings::endless;
            settings.life.mean = 2;
            settings.emissionRate = float(system->getTotalParticles()) / settings.life.mean;
            settings.accumulateTime = settings.life.mean;
            settings.posVar = {width / 2, height / 2};
            settings.speed = {20, 10};
            settings.angle.variance = 180;
            settings.startSize.mean = settings.endSize.mean = side;
            settings.startColor.mean = {1, 1, 1, 1};
            root->addChild(system);
        }
        return root;
    }

    void compare(const char* name, Node* root, void (*update)(Node* root))
    {
        Times floor, times;
        const RefPtr keep(root);
        std::ptrdiff_t calls = 0;
        for (int frame = 0; frame < warmUp + frames; ++frame) {   // in turn, so that a busy machine slows down both
            if (frame == warmUp) floor = times = Times();
            measure(floor, _floor, [](Node*) {});
            measure(times, root, update);
            calls = _stage.director()->getRenderer()->getDrawnBatches();
        }
        std::printf("%-34s %5.2f ms %8.2f %7.2f %7td %12.1f\n", name, times.part(0.5),
            times.part(0.5) / floor.part(0.5), times.part(0.99), calls, times.getAllocations());
    }

    void measure(Times& times, Node* root, void (*update)(Node* root))
    {
        _stage.scene()->removeAllChildrenWithCleanup(false);
        _stage.scene()->addChild(root);
        times.measure([&] {
            update(root);
            _stage.step();
        });
    }

    test::Stage _stage{width, height};
    RefPtr<Texture2D> _texture = makeRef<Texture2D>();
    RefPtr<Node> _floor;
};

}

int main() { Bench().run(); }
