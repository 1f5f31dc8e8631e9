#pragma once

#include "engine/2d/sprite/Sprite.h"
#include "engine/event/EventListener.h"
#include "engine/image/Movie.h"

#include <functional>

namespace cc::ui {

/// Shows a movie above the game. The video player that owns it hears what becomes of the movie.
class UIVideoViewWrapperIos : public Ref {
public:
    enum class PlayEvent { PLAYING, PAUSED, STOPPED, COMPLETED };

    explicit UIVideoViewWrapperIos(std::function<void(PlayEvent)> onPlayEvent);
    ~UIVideoViewWrapperIos() override;

    static constexpr int networkSource = 1;   // any other kind is a file
    void setURL(int sourceKind, const std::string& url);
    /// The path itself where there is no such file.
    static std::string fullPathFromRelativePath(const std::string& path);

    // ---- its place, in the units of the platform's view, from the upper left corner
    void setFrame(int left, int top, int width, int height) { _frame = Rect(left, top, width, height); }
    void setFullScreenEnabled(bool enabled) { _fullScreen = _movie && enabled; }
    bool isFullScreenEnabled() const { return _fullScreen; }
    void setKeepRatioEnabled(bool enabled) { _keepsRatio = enabled; }   // or it fills the frame
    void setVisible(bool hidden) { _sprite->setVisible(!hidden); }      // true hides it: players count on that

    // ---- these do nothing without a movie
    void play() { change(PlayEvent::PLAYING); }
    void pause();
    void resume();
    void stop();
    void seekTo(float seconds);

private:
    void change(PlayEvent state);
    void advance();
    void draw();
    Rect getBox() const;   // in the scene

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
