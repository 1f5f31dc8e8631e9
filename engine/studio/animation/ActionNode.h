#pragma once

#include "engine/2d/node/Node.h"
#include "engine/base/WeakPtr.h"
#include "engine/studio/animation/ActionFrame.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

namespace cc::ui {
class Widget;
}

namespace ccs {

/// What one widget does in a UI animation. It doesn't keep the widget alive, and does nothing without it.
class ActionNode : public cc::Ref {
public:
    using WidgetsByTag = std::unordered_map<int, cc::ui::Widget*>;
    void initWithDictionary(cc::Json node, const WidgetsByTag& widgets);
    cc::Node* getActionNode() const { return _target.get(); }
    bool isOnStage() const { return _target.get() && _target.get()->isRunning(); }
    void setUnitTime(float seconds);   // of a frame; counts from the next play on
    int getFirstFrameIndex() const;    // 0 without frames, like the last one
    int getLastFrameIndex() const;

    /// Begins anew. Each property obeys the animation that was played last; the next round of a loop takes none away.
    void playAction(bool isNextRound);
    void stopAction();
    bool isRunning() const { return std::ranges::any_of(_running, &cc::Action::getTarget); }
    bool isActionDoneOnce() const { return std::ranges::all_of(_running, &cc::Action::isDone); }   // not when stopped

    /// Shows the widget as it is at that time. A property whose last frame has passed stays as it is.
    void updateActionToTimeLine(float time);

private:
    using Frames = std::vector<std::unique_ptr<const ActionFrame>>;
    /// What one property does.
    struct Track {
        int tag;   // that its actions have, whatever animation they belong to
        Frames frames;
        cc::RefPtr<cc::ActionInterval> action;   // made when it is first played; none for a single frame
    };

    template<class Kind> void readFrames(cc::Json entries);
    cc::ActionInterval* createAction(const Frames& frames) const;
    float timeOf(const ActionFrame& frame) const { return float(frame.getFrameIndex()) * _unitTime; }
    float timeBetween(const ActionFrame& from, const ActionFrame& to) const;
    void showMoment(const Frames& frames, float time);
    void easingToFrame(const ActionFrame& frame, float share = 1, const ActionFrame* source = nullptr);

    cc::WeakPtr<cc::Node> _target;
    float _unitTime = 0.1f;
    std::vector<Track> _tracks;                             // none is empty
    std::vector<cc::RefPtr<cc::ActionInterval>> _running;   // what was played last
};

}
