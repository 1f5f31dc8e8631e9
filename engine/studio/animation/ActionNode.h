#pragma once

#include "engine/base/WeakPtr.h"
#include "engine/scene/node/Node.h"
#include "engine/studio/animation/ActionFrame.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

namespace cc::ui {
class Widget;
}

namespace ccs {

/// The part of a UI animation that changes one widget. It doesn't own the widget, and does nothing once the widget is
/// destroyed.
class ActionNode : public cc::Ref {
public:
    using WidgetsByTag = std::unordered_map<int, cc::ui::Widget*>;
    void initWithDictionary(cc::Json node, const WidgetsByTag& widgets);
    cc::Node* getActionNode() const { return _target.get(); }
    bool isOnStage() const { return _target.get() && _target.get()->isRunning(); }
    void setUnitTime(float seconds);   // the duration of a frame; applies to the next play
    int getFirstFrameIndex() const;    // 0 without frames
    int getLastFrameIndex() const;

    /// Starts from the beginning. Of several animations for the same property, the last one that was played controls
    /// it. The next round of a loop doesn't take control from another animation.
    void playAction(bool isNextRound);
    void stopAction();
    bool isRunning() const { return std::ranges::any_of(_running, &cc::Action::getTarget); }
    bool isActionDoneOnce() const { return std::ranges::all_of(_running, &cc::Action::isDone); }   // false if stopped

    /// Shows the widget at this time of the animation. Doesn't change a property whose last frame is earlier.
    void updateActionToTimeLine(float time);

private:
    using Frames = std::vector<std::unique_ptr<const ActionFrame>>;
    /// The animation of one property.
    struct Track {
        int tag;   // the tag of all actions that change this property, in any animation
        Frames frames;
        cc::RefPtr<cc::ActionInterval> action;   // created at the first play; null if there is only one frame
    };

    template<class Kind> void readFrames(cc::Json entries);
    cc::ActionInterval* createAction(const Frames& frames) const;
    float timeOf(const ActionFrame& frame) const { return float(frame.getFrameIndex()) * _unitTime; }
    float timeBetween(const ActionFrame& from, const ActionFrame& to) const;
    void showMoment(const Frames& frames, float time);
    void easingToFrame(const ActionFrame& frame, float share = 1, const ActionFrame* source = nullptr);

    cc::WeakPtr<cc::Node> _target;
    float _unitTime = 0.1f;
    std::vector<Track> _tracks;                             // each has at least one frame
    std::vector<cc::RefPtr<cc::ActionInterval>> _running;   // the actions of the last play
};

}
