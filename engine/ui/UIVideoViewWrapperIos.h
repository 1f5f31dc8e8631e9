#pragma once

#include "engine/image/Movie.h"
#include "engine/scene/event/EventListener.h"
#include "engine/scene/sprite/Sprite.h"

#include <functional>

namespace cc::ui {

/// Shows a movie in front of the game. Reports events to the video player that owns this object.
class UIVideoViewWrapperIos : public Ref {
public:
    enum class PlayEvent { PLAYING, PAUSED, STOPPED, COMPLETED };

    explicit UIVideoViewWrapperIos(std::function<void(PlayEvent)> onPlayEvent);
    ~UIVideoViewWrapperIos() override;

    static constexpr int networkSource = 1;   // any other `sourceKind` means a file
    void setURL(int sourceKind, const std::string& url);
    /// Returns `path` unchanged if there is no such file.
    static std::string fullPathFromRelativePath(const std::string& path);

    // ---- position, in units of the platform's view, from its upper left corner
    void setFrame(int left, int top, int width, int height) { _frame = Rect(left, top, width, height); }
    void setFullScreenEnabled(bool enabled) { _fullScreen = _movie && enabled; }
    bool isFullScreenEnabled() const { return _fullScreen; }
    void setKeepRatioEnabled(bool enabled) { _keepsRatio = enabled; }   // otherwise, the movie fills the frame
    void setVisible(bool hidden) { _sprite->setVisible(!hidden); }      // true hides the movie, as video players expect

    // ---- playback; without a movie, these functions do nothing
    void play() { change(PlayEvent::PLAYING); }
    void pause();
    void resume();
    void stop();
    void seekTo(float seconds);

private:
    void change(PlayEvent state);
    void advance();
    void draw();
    Rect getBox() const;   // in scene coordinates

    const std::function<void(PlayEvent)> _onPlayEvent;
    RefPtr<EventListener> _afterUpdate, _afterVisit;
    std::unique_ptr<Movie> _movie;
    const RefPtr<Sprite> _sprite;
    Rect _frame;
    bool _fullScreen = false, _keepsRatio = false;
    PlayEvent _state = PlayEvent::STOPPED;
    float _seconds = 0;
};

}
