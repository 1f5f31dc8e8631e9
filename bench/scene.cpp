// Measures frames of the engine, as a ratio to a bare OpenGL loop that writes and draws as many quads. OpenGL runs in
// software here, so the sprites are small: the benchmark is about the work around the drawing. "visit" is the time for
// moving the nodes, visiting them and writing their quads. "GL" is the time from there until the image is finished.
#include "bench/Times.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramCache.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/node/LayerColor.h"
#include "engine/scene/sprite/Sprite.h"
#include "tests/support/Stage.h"

#include <cstdio>
#include <functional>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, frames = 300, warmUp = 10;
constexpr float side = 4;

Vec2 placeOf(int i, int frame) { return Vec2((i * 37 + frame) % (width - 4), (i * 61 + frame) % (height - 4)); }

RefPtr<Texture2D> makeTexture()
{
    const std::vector<std::uint8_t> white(16 * 4, 255);
    auto texture = makeRef<Texture2D>();
    texture->initWithData(white, PixelFormat::RGBA8888, 4, 4);
    return texture;
}

/// The baseline: the work that is necessary in any case.
class BareLoop {
public:
    BareLoop(int number, std::vector<RefPtr<Texture2D>> textures, bool interleaved)
        : _quads(number), _textures(std::move(textures)), _interleaved(interleaved)
    {
        std::vector<std::uint16_t> indices;
        for (int corner = 0; corner < quadsInCall * 4; corner += 4)
            for (int i : {0, 1, 2, 3, 2, 1}) indices.push_back(corner + i);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * 2, indices.data(), GL_STATIC_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    }

    void draw(int frame)
    {
        write(frame);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        auto* program =
            GLProgramCache::getInstance()->getGLProgram(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR_NO_MVP);
        program->use();
        program->setUniformsForBuiltins();
        GL::blendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        GL::enableVertexAttribs(GL::VERTEX_ATTRIB_FLAG_POS_COLOR_TEX);
        glBindBuffer(GL_ARRAY_BUFFER, _vertices);
        glBufferData(GL_ARRAY_BUFFER, _quads.size() * sizeof _quads[0], _quads.data(), GL_STREAM_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices);
        const int number = int(_quads.size());
        const int run = _interleaved ? 1 : std::min<int>(quadsInCall, number / _textures.size());
        for (int first = 0, texture = 0; first < number; first += run, ++texture)
            drawRun(first, std::min(run, number - first), _textures[texture % _textures.size()]);
        glBindBuffer(GL_ARRAY_BUFFER, 0);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    }

private:
    static constexpr int quadsInCall = 10922;

    void write(int frame)
    {
        for (int i = 0; i < int(_quads.size()); ++i) {
            const Vec2 position = placeOf(i, frame);
            const auto corner = [&](float u, float v) {
                return V3F_C4B_T2F{{position.x + u * side, position.y + side - v * side, 0}, Color4B::WHITE, {u, v}};
            };
            _quads[i] = {corner(0, 0), corner(0, 1), corner(1, 0), corner(1, 1)};
        }
    }
    void drawRun(int first, int number, Texture2D* texture)
    {
        GL::bindTexture2D(texture->getName());
        const auto* start = reinterpret_cast<const char*>(first * sizeof(V3F_C4B_T2F_Quad));
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, 24, start);
        glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, 24, start + 12);
        glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, 24, start + 16);
        glDrawElements(GL_TRIANGLES, number * 6, GL_UNSIGNED_SHORT, nullptr);
    }

    std::vector<V3F_C4B_T2F_Quad> _quads;
    std::vector<RefPtr<Texture2D>> _textures;
    bool _interleaved;
    GLBuffer _vertices, _indices;
};

class Bench {
public:
    Bench()
    {
        for (auto& texture : _textures) texture = makeTexture();
        _stage.director()->setProjection(Director::Projection::_2D);
        _stage.director()->getEventDispatcher()->addCustomEventListener(
            Director::EVENT_AFTER_VISIT, [this](EventCustom*) { _visited = milliseconds(); });
        std::puts("                                      frame  x floor  99th %   visit      GL   calls  allocations");
    }

    void run()
    {
        const auto still = [](Node*, int) {};
        const auto moveChildren = [](Node* root, int frame) {
            int i = 0;
            for (Node* child : root->getChildren()) child->setPosition(placeOf(i++, frame));
        };
        const auto moveRoot = [](Node* root, int frame) { root->setPosition(frame % 100, 0); };

        compare("20000 moving sprites", 20000, 1, false, sprites(20000, 1, false), moveChildren);
        compare("20000 still sprites", 20000, 1, false, sprites(20000, 1, false), still);
        compare("2000 sprites, 20 textures in turn", 2000, 20, false, sprites(2000, 20, false), moveChildren);
        compare("2000 sprites, 20 textures mixed", 2000, 20, true, sprites(2000, 20, true), moveChildren);
        compare("5000 sprites 10 deep, root moving", 5000, 1, false, chains(500, 10), moveRoot);
        compare("500 sprites, 100 colour layers", 600, 1, false, spritesAndLayers(500, 5), moveChildren);
        compare("2000 sprites made each frame", 2000, 1, false, Node::create(), [this](Node* root, int frame) {
            root->removeAllChildren();
            for (int i = 0; i < 2000; ++i) addSprite(root, 0, placeOf(i, frame));
        });
    }

private:
    void compare(const char* name, int quads, int textures, bool interleaved, Node* root,
        const std::function<void(Node* root, int frame)>& update)
    {
        BareLoop floor(quads, {_textures.begin(), _textures.begin() + textures}, interleaved);
        _stage.scene()->addChild(root);
        Times bare, engine, visit, gl;
        for (int frame = 0; frame < warmUp + frames; ++frame) {   // in turn, so that a busy machine slows down both
            if (frame == warmUp) bare = engine = visit = gl = Times();
            bare.measure([&] { floor.draw(frame); });
            engine.measure([&] {
                const double start = milliseconds();
                update(root, frame);
                _stage.step();
                visit.add(_visited - start);
            });
            gl.add(milliseconds() - _visited);
        }
        std::printf("%-34s %5.2f ms %8.2f %7.2f %7.2f %7.2f %7td %12.1f\n", name, engine.part(0.5),
            engine.part(0.5) / bare.part(0.5), engine.part(0.99), visit.part(0.5), gl.part(0.5),
            _stage.director()->getRenderer()->getDrawnBatches(), engine.getAllocations());
        root->removeFromParent();
    }

    Sprite* addSprite(Node* parent, int texture, const Vec2& position)
    {
        auto* sprite = Sprite::createWithTexture(_textures[texture]);
        sprite->setAnchorPoint(Vec2::ZERO);
        sprite->setPosition(position);
        parent->addChild(sprite);
        return sprite;
    }
    Node* sprites(int number, int textures, bool interleaved)
    {
        auto* root = Node::create();
        for (int i = 0; i < number; ++i)
            addSprite(root, interleaved ? i % textures : i * textures / number, placeOf(i, 0));
        return root;
    }
    Node* chains(int number, int length)
    {
        auto* root = Node::create();
        for (int i = 0; i < number; ++i) {
            Node* parent = addSprite(root, 0, placeOf(i, 0));
            for (int depth = 1; depth < length; ++depth) parent = addSprite(parent, 0, {1, 1});
        }
        return root;
    }
    Node* spritesAndLayers(int number, int spritesBetween)
    {
        auto* root = Node::create();
        for (int i = 0; i < number; ++i) {
            addSprite(root, 0, placeOf(i, 0));
            if (i % spritesBetween == 0) root->addChild(LayerColor::create(Color4B::RED, side, side));
        }
        return root;
    }

    test::Stage _stage{width, height};
    std::array<RefPtr<Texture2D>, 20> _textures;
    double _visited = 0;
};

}

int main() { Bench().run(); }
