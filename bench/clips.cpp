// Measures 200 small images that are clipped to a circle, as a ratio to as many in panels that clip to their box. Also
// measures 5000 sprites whose shared program has a uniform, as a ratio to plain sprites.
#include "bench/Times.h"
#include "engine/2d/drawing/ClippingNode.h"
#include "engine/2d/drawing/DrawNode.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/ui/layout/Layout.h"
#include "tests/support/Stage.h"

#include <cstdio>

using namespace cc;

namespace {

constexpr int width = 960, height = 640, frames = 200, warmUp = 10;
constexpr float side = 20;

Vec2 placeOf(int i) { return {i % 40 * 24.0f, i / 40 % 25 * 24.0f}; }

template<class Make> RefPtr<Node> many(int number, const Make& make)
{
    RefPtr<Node> root = Node::create();
    for (int i = 0; i < number; ++i) {
        Node* node = make();
        node->setPosition(placeOf(i));
        root->addChild(node);
    }
    return root;
}

Sprite* picture(float scale = 1)
{
    static const RefPtr<Texture2D> texture = [] {
        const std::vector<std::uint8_t> white(4 * 4 * 4, 255);
        auto texture = makeRef<Texture2D>();
        texture->initWithData(white, PixelFormat::RGBA8888, 4, 4);
        return texture;
    }();
    auto* sprite = Sprite::createWithTexture(texture);
    sprite->setScale(scale);
    return sprite;
}

Node* portrait()
{
    auto* shape = DrawNode::create();
    shape->drawDot({}, side / 2, Color4F::WHITE);
    auto* node = ClippingNode::create(shape);
    node->addChild(picture(side / 4));
    return node;
}

Node* panel()
{
    auto* node = ui::Layout::create();
    node->setContentSize({side, side});
    node->setClippingEnabled(true);
    auto* content = picture(side / 4);
    content->setPosition(side / 2, side / 2);
    node->addChild(content);
    return node;
}

void compare(test::Stage& stage, const char* name, Node* ours, Node* floor)
{
    Times times[2];
    std::ptrdiff_t calls = 0;
    for (int frame = 0; frame < warmUp + frames; ++frame)   // in turn, so that a busy machine slows down both
        for (Node* root : {floor, ours}) {
            Times& time = times[root == ours];
            if (frame == warmUp) time = {};
            stage.scene()->addChild(root);
            time.measure([&] { stage.step(); });
            calls = stage.director()->getRenderer()->getDrawnBatches();
            root->removeFromParent();
        }
    const double median = times[1].part(0.5);
    std::printf("%-34s %5.2f ms %8.2f %7td\n", name, median, median / times[0].part(0.5), calls);
}

}

int main()
{
    test::Stage stage(width, height);
    std::puts("                                      frame  x floor   calls");
    compare(stage, "200 round portraits", many(200, portrait), many(200, panel));

    auto* state =
        GLProgramState::getOrCreateWithGLProgramName(GLProgram::SHADER_NAME_POSITION_TEXTURE_ALPHA_TEST_NO_MV);
    const auto shaded = [state] {
        auto* node = picture();
        node->setGLProgramState(state);
        return node;
    };
    compare(stage, "5000 sprites with one state", many(5000, shaded), many(5000, [] { return picture(); }));
}
