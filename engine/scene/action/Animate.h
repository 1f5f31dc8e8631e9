#pragma once

#include "engine/scene/action/Action.h"
#include "engine/scene/action/Running.h"
#include "engine/scene/sprite/Animation.h"

namespace cc {

/// Plays an animation on a sprite.
class Animate : public ActionInterval {
public:
    /// The user data of the event EVENT_FRAME_DISPLAYED, which is sent for each frame with user information.
    struct DisplayedFrame {
        Node* target;
        const ValueMap* userInfo;
    };
    static constexpr const char* EVENT_FRAME_DISPLAYED = "CCAnimationFrameDisplayedNotification";

    static Animate* create(Animation* animation) { return animation ? autoreleased<Animate>(animation) : nullptr; }
    explicit Animate(Animation* animation) { setAnimation(animation); }
    Animate* clone() const override { return autoreleased<Animate>(*this); }
    Animate* reverse() const override;
    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float time) override;

    Animation* getAnimation() const { return _animation; }
    void setAnimation(Animation* animation);

private:
    std::int64_t frameAt(float time) const;

    RefPtr<Animation> _animation;
    RefPtr<SpriteFrame> _originalFrame;   // shown again at the end; null if the animation doesn't restore it
    std::int64_t _shown = -1;             // index of the last frame that was shown, counted across all loops
    bool _isPlaying = false;
    Running<Animate> _running;
};

}
