#include "engine/2d/transition/TransitionEffects.h"

#include "engine/2d/grid/Grid3DEffects.h"
#include "engine/2d/grid/NodeGrid.h"
#include "engine/2d/grid/WindowPicture.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/Target.h"
#include "engine/scene/action/PropertyAction.h"
#include "engine/scene/sprite/ProgressTimer.h"

#include <algorithm>
#include <limits>

namespace cc {

namespace {

/// Makes the texture into which it is drawn opaque, as the window is. Otherwise the other scene would be visible where
/// this scene is empty or half-transparent.
class Opaque : public Node {
public:
    using Node::draw;
    void draw(Renderer* renderer, const Mat4&, bool) override
    {
        renderer->addCommand(CustomCommand{.globalOrder = std::numeric_limits<float>::max(), .func = fillAlpha});
    }

private:
    static void fillAlpha()
    {
        GL::Target target = GL::getTarget();
        target.colorMask = {false, false, false, true};
        const GL::Target outer = GL::set(target);
        GL::clear({.flags = GL_COLOR_BUFFER_BIT, .color = {0, 0, 0, 1}});
        GL::set(outer);
    }
};

}

void TransitionGrid::bend(Scene* scene, ActionInterval* effect)
{
    auto* grid = NodeGrid::create();
    grid->setTarget(scene);
    grid->addChild(autoreleased<Opaque>());
    addChild(grid);
    _shown = {scene == _inScene ? _outScene : _inScene};
    run(grid, effect);
}

Size TransitionGrid::gridSize() const
{
    constexpr float cells = 12;   // along the shorter side
    const Size& window = getContentSize();
    const float cell = std::min(window.width, window.height) / cells;
    return {std::round(window.width / cell), std::round(window.height / cell)};
}

bool TransitionPageTurn::initWithDuration(float duration, Scene* scene, bool backwards)
{
    _backwards = backwards;
    return TransitionScene::initWithDuration(duration, scene);
}

ActionInterval* TransitionPageTurn::actionWithSize(const Size& size)
{
    auto* turn = PageTurn3D::create(_duration, size);
    return _backwards ? turn->reverse() : turn;
}

void TransitionPageTurn::start() { bend(_backwards ? _inScene : _outScene, actionWithSize(gridSize() * 2)); }

Sprite* TransitionPicture::takePicture()
{
    _shown = {_inScene};
    auto* picture = createWindowPicture();
    if (!picture) return Sprite::create();   // without a picture, the new scene appears at once
    picture->beginWithClear(0, 0, 0, 1, 1, 0);
    _outScene->visit();
    autoreleased<Opaque>()->visit();
    picture->end();
    Texture2D* texture = picture->getSprite()->getTexture();
    texture->setAliasTexParameters();   // not filtered, because each pixel is drawn at its own place on the screen
    auto* sprite = Sprite::createWithTexture(texture);
    sprite->setFlippedY(true);
    return sprite;
}

void TransitionPicture::show(Node* picture, FiniteTimeAction* action)
{
    const Size &window = getContentSize(), &size = picture->getContentSize();
    picture->setPosition(window.width / 2, window.height / 2);
    picture->setScale(window.width / size.width, window.height / size.height);
    addChild(picture);
    run(picture, action);
}

void TransitionCrossFade::start() { show(takePicture(), FadeOut::create(_duration)); }

void TransitionProgress::wipe(Pattern pattern)
{
    static constexpr struct {
        ProgressTimer::Type type;
        Vec2 midpoint, barChangeRate;
        bool isReverse;   // see ProgressTimer::setReverseDirection
    } patterns[] = {
        {ProgressTimer::Type::RADIAL, {0.5f, 0.5f}, {}, false},
        {ProgressTimer::Type::RADIAL, {0.5f, 0.5f}, {}, true},
        {ProgressTimer::Type::BAR, {1, 0}, {1, 0}, false},
        {ProgressTimer::Type::BAR, {0, 0}, {0, 1}, false},
        {ProgressTimer::Type::BAR, {0.5f, 0.5f}, {1, 1}, true},
        {ProgressTimer::Type::BAR, {0.5f, 0.5f}, {1, 1}, false},
    };
    const auto& [type, midpoint, barChangeRate, isReverse] = patterns[pattern];
    auto* timer = ProgressTimer::create(takePicture());
    timer->setType(type);
    timer->setMidpoint(midpoint);
    timer->setBarChangeRate(barChangeRate);
    timer->setReverseDirection(isReverse);
    if (pattern != inOut) timer->setPercentage(100);
    show(timer, ProgressTo::create(_duration, pattern == inOut ? 100 : 0));
}

}
