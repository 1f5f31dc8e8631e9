#include "engine/ui/UIVideoViewWrapperIos.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/texture/Texture2D.h"
#include "engine/scene/director/Director.h"
#include "engine/scene/director/GLView.h"
#include "engine/scene/event/EventDispatcher.h"

#include <limits>

namespace cc::ui {

UIVideoViewWrapperIos::UIVideoViewWrapperIos(std::function<void(PlayEvent)> onPlayEvent)
    : _onPlayEvent(std::move(onPlayEvent)), _sprite(Sprite::create())
{
    auto* events = Director::getInstance()->getEventDispatcher();
    _afterUpdate = events->addCustomEventListener(Director::EVENT_AFTER_UPDATE, [this](auto) { advance(); });
    _afterVisit = events->addCustomEventListener(Director::EVENT_AFTER_VISIT, [this](auto) { draw(); });
    _sprite->setGlobalZOrder(std::numeric_limits<float>::max());
}

UIVideoViewWrapperIos::~UIVideoViewWrapperIos()
{
    for (EventListener* listener : {_afterUpdate.get(), _afterVisit.get()})
        Director::getInstance()->getEventDispatcher()->removeEventListener(listener);
}

void UIVideoViewWrapperIos::setURL(int sourceKind, const std::string& url)
{
    _movie = nullptr;
    _state = PlayEvent::STOPPED;
    _seconds = 0;
    _fullScreen = false;
    _sprite->setVisible(true);
    if (sourceKind != networkSource)
        _movie = Movie::create(FileUtils::getInstance()->getDataFromFile(fullPathFromRelativePath(url)));
    if (!_movie) log("Can't play %s: a movie has to be a local file in the animated WebP format", url.c_str());
}

std::string UIVideoViewWrapperIos::fullPathFromRelativePath(const std::string& path)
{
    return FileUtils::getInstance()->fullPathForFilename(path);
}

// ---- playing

void UIVideoViewWrapperIos::pause()
{
    if (_state == PlayEvent::PLAYING) change(PlayEvent::PAUSED);
}

void UIVideoViewWrapperIos::resume()
{
    if (_state == PlayEvent::PAUSED) play();
}

void UIVideoViewWrapperIos::stop()
{
    _seconds = 0;
    change(PlayEvent::STOPPED);
}

void UIVideoViewWrapperIos::seekTo(float seconds)
{
    if (_movie) _seconds = std::max(seconds, 0.0f);
}

void UIVideoViewWrapperIos::change(PlayEvent state)
{
    if (!_movie || state == _state) return;
    _state = state;
    _onPlayEvent(state);
}

void UIVideoViewWrapperIos::advance()
{
    if (_state != PlayEvent::PLAYING) return;
    _seconds += Director::getInstance()->getDeltaTime();
    if (_seconds < _movie->getSeconds()) return;
    const RefPtr keep(this);   // the callback may release this object
    const Movie* movie = _movie.get();
    _onPlayEvent(PlayEvent::COMPLETED);
    if (_movie.get() == movie && _seconds >= movie->getSeconds()) stop();
}

// ---- drawing

void UIVideoViewWrapperIos::draw()
{
    if (_state == PlayEvent::STOPPED) return;
    const Size size(_movie->getWidth(), _movie->getHeight());
    if (const auto pixels = _movie->getPictureAt(_seconds); !pixels.empty()) {
        const auto texture = makeRef<Texture2D>();
        texture->initWithData(pixels, PixelFormat::RGBA8888, _movie->getWidth(), _movie->getHeight());
        _sprite->initWithTexture(texture);
    }
    const Rect box = getBox();
    Vec2 scale(box.size.width / _sprite->getContentSize().width, box.size.height / _sprite->getContentSize().height);
    if (_keepsRatio) scale.x = scale.y = std::min(scale.x, scale.y);
    _sprite->setScale(scale.x, scale.y);
    _sprite->setPosition(box.getMidX(), box.getMidY());
    _sprite->visit();
}

Rect UIVideoViewWrapperIos::getBox() const
{
    auto* director = Director::getInstance();
    auto* view = director->getOpenGLView();
    const float scale = _fullScreen ? 1 : view->getEAGLView()->getContentScaleFactor();
    const Rect frame = _fullScreen ? Rect(Vec2::ZERO, view->getFrameSize()) : _frame;
    const auto toScene = [&](float x, float y) {
        return director->convertToGL(view->toDesignUnits({.id = 0, .x = x * scale, .y = y * scale}));
    };
    const Vec2 lowerLeft = toScene(frame.getMinX(), frame.getMaxY()),
               upperRight = toScene(frame.getMaxX(), frame.getMinY());
    return {lowerLeft, Size(upperRight.x - lowerLeft.x, upperRight.y - lowerLeft.y)};
}

}
