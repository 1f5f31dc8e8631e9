#include "engine/2d/drawing/TouchTrailLayer.h"

#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/event/EventDispatcher.h"
#include "engine/scene/event/Touch.h"

#include <deque>
#include <functional>

namespace cc {

/// The ribbon behind one finger: pointed at the head, widest right behind it, and narrower towards the tail.
class Blade : public Node {
public:
    Blade(Texture2D* texture, const TouchTrailLayer::Style& style);
    void push(const Vec2& point);
    void finish() { _finished = true; }   // the ribbon removes itself as soon as it has disappeared
    void onEnter() override;
    void update(float delta) override;
    using Node::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

private:
    bool isRibbon() const { return _path.size() > 2; }

    RefPtr<Texture2D> _texture;
    TouchTrailLayer::Style _style;
    float _timer = 0;
    bool _finished = false;
    bool _moved = false;      // since the last update; the ribbon of a moving finger doesn't become shorter
    std::deque<Vec2> _path;   // the newest point first
    std::vector<V3F_C4B_T2F_Quad> _quads;
};

Blade::Blade(Texture2D* texture, const TouchTrailLayer::Style& style) : _texture(texture), _style(style)
{
    _style.width *= View::scale;
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programNameFor(texture, true)));
}

void Blade::onEnter()
{
    Node::onEnter();
    scheduleUpdate();   // in onEnter, because a scene that ends unschedules it
}

void Blade::push(const Vec2& point)
{
    constexpr float longestGap = 10;
    _moved = true;
    const Vec2 head = _path.empty() ? point : _path.front();
    const float distance = _style.interpolate ? head.distance(point) : 0;
    const int between = distance > longestGap ? int(std::fmin(distance / longestGap, 1e6f)) : 0;
    for (int i = std::max(1, between - _style.maxPoints); i <= between; ++i)
        _path.push_front(head + (point - head) * (float(i) / (between + 1)));
    _path.push_front(point);
    while (_path.size() > std::size_t(_style.maxPoints)) _path.pop_back();
}

void Blade::update(float delta)
{
    constexpr float frame = 1 / 60.0f;
    _timer += delta;
    int steps = int(std::floor(_timer / frame + 0.5f) * frame / _style.stepTime);
    _timer -= _style.stepTime * steps;
    const bool loses = !_moved && _style.autoDim && isRibbon();
    _moved = false;
    for (; steps > 0 && loses && !_path.empty(); --steps) {
        _path.pop_back();
        if (!isRibbon()) _path.clear();
    }
    if (_finished && !isRibbon()) removeFromParent();
}

void Blade::draw(Renderer* renderer, const Mat4& transform, bool)
{
    if (!isRibbon()) return;
    Color4B color(Color3B::WHITE, _displayedOpacity);
    if (_texture->hasPremultipliedAlpha()) color = premultiplied(color);
    const auto vertex = [&](const Vec2& position, float u, float v) {
        return V3F_C4B_T2F{{position.x, position.y, 0}, color, {u, v}};
    };
    const float length = _path.size();
    V3F_C4B_T2F left = vertex(_path.front(), 0, 0.5f), right = left;
    _quads.clear();
    const auto extend = [&](const V3F_C4B_T2F& nextLeft, const V3F_C4B_T2F& nextRight) {
        _quads.push_back({left, right, nextLeft, nextRight});
        left = nextLeft;
        right = nextRight;
    };
    for (std::size_t i = 1; i + 1 < _path.size(); ++i) {
        const Vec2 offset = _path[i] - _path[i - 1];
        const Vec2 direction = offset == Vec2::ZERO ? Vec2(1, 0) : offset.getNormalized();
        const float part = (i - 1) / length;
        const Vec2 edge = Vec2(-direction.y, direction.x) * (_style.width * (1 - part));
        const float u = i == 1 ? 0.1f : part;
        extend(vertex(_path[i] + edge, u, 1), vertex(_path[i] - edge, u, 0));
    }
    const auto tail = vertex(_path.back(), 0.9f, 0.5f);
    extend(tail, tail);
    renderer->addCommand(QuadCommand{
        .globalOrder = _globalZOrder,
        .texture = _texture,
        .glProgramState = _glProgramState,
        .blendFunc = blendFor(_texture),
        .quads = _quads,
        .modelView = transform,
    });
}

// ---- the layer

TouchTrailLayer* TouchTrailLayer::create(
    const std::string& textureFile, int maxPoints, float width, float stepTime, bool autoDim, bool interpolate)
{
    return createWithInit<TouchTrailLayer>(textureFile, Style{maxPoints, width, stepTime, autoDim, interpolate});
}

TouchTrailLayer::TouchTrailLayer() = default;
TouchTrailLayer::~TouchTrailLayer() = default;

bool TouchTrailLayer::init(const std::string& textureFile, const Style& style)
{
    _textureFile = textureFile;
    _style = style;
    _style.maxPoints = std::max(3, style.maxPoints);
    _style.stepTime = std::fmax(0.001f, style.stepTime);
    setCascadeOpacityEnabled(true);
    // The ribbons have their own listener. That of the layer is for scripts, which may cut fruit with the ribbon.
    auto* listener = EventListenerTouchAllAtOnce::create();
    listener->onTouchesBegan = std::bind_front(&TouchTrailLayer::startTrails, this);
    listener->onTouchesMoved = std::bind_front(&TouchTrailLayer::extendTrails, this);
    listener->onTouchesEnded = listener->onTouchesCancelled = std::bind_front(&TouchTrailLayer::finishTrails, this);
    _eventDispatcher->addEventListenerWithSceneGraphPriority(listener, this);
    return Layer::init();
}

void TouchTrailLayer::startTrails(Touches touches, Event* event)
{
    finishTrails(touches, event);   // the layer may have missed the end of former touches with these IDs
    for (Touch* touch : touches) begin(touch);
}

void TouchTrailLayer::begin(Touch* touch)
{
    if (!_multipleEnabled && !_blades.empty()) return;
    for (const Node* node = this; node; node = node->getParent())
        if (!node->isVisible()) return;   // otherwise, the hidden ribbon would appear all at once
    auto* texture = TextureCache::getInstance()->addImage(_textureFile);
    if (!texture) return;
    auto* blade = autoreleased<Blade>(texture, _style);
    _blades[touch->getID()] = blade;
    addChild(blade);
    blade->push(touch->getLocation());
}

void TouchTrailLayer::extendTrails(Touches touches, Event*)
{
    for (Touch* touch : touches)
        if (auto found = _blades.find(touch->getID()); found != _blades.end())
            found->second->push(touch->getLocation());
}

void TouchTrailLayer::finishTrails(Touches touches, Event*)
{
    for (Touch* touch : touches)
        if (auto blade = _blades.extract(touch->getID())) blade.mapped()->finish();
}

/// The layer won't get the end events of the current touches.
void TouchTrailLayer::onExit()
{
    for (auto& [finger, blade] : _blades) blade->finish();
    _blades.clear();
    Layer::onExit();
}

}
