#pragma once

#include "engine/scene/action/ActionInstant.h"
#include "engine/studio/animation/ActionNode.h"

namespace ccs {

/// A named animation of a layout. It can change any number of widgets.
class ActionObject : public cc::Ref {
public:
    ActionObject();
    ~ActionObject() override;
    void initWithDictionary(cc::Json animation, const ActionNode::WidgetsByTag& widgets);

    void setName(const std::string& name) { _name = name; }
    const std::string& getName() const { return _name; }
    void setLoop(bool loop) { _loop = loop; }
    bool getLoop() const { return _loop; }
    void setUnitTime(float seconds);   // the duration of a frame
    float getUnitTime() const { return _unitTime; }
    float getTotalTime() const { return _totalTime; }          // in seconds, with the unit time of the file
    void setCurrentTime(float time) { _currentTime = time; }   // only stored: playing doesn't read or advance it
    float getCurrentTime() const { return _currentTime; }

    void addActionNode(ActionNode* node);
    void removeActionNode(ActionNode* node);
    bool hasWidgets() const;   // false if all animated widgets are destroyed

    void play();   // from the start
    /// `callback` is called at each end of the animation, also in later plays.
    void play(cc::CallFunc* callback);
    void stop();      // the widgets keep their current state
    void pause() {}   // does nothing, because there is no resume and games wait for the end
    bool isPlaying() const { return _isPlaying; }
    void updateToFrameByTime(float time);             // shows the animation at this time, in seconds
    void simulationActionUpdate(float /*seconds*/);   // checks in each frame whether the animation has ended

private:
    void begin(bool isNextRound);
    void setPlaying(bool isPlaying);

    cc::Vector<ActionNode*> _nodes;
    std::string _name;
    bool _loop = false, _isPlaying = false;
    float _unitTime = 0.1f, _totalTime = 0, _currentTime = 0;
    unsigned _run = 0;   // counts plays and stops, to detect that the callback has played or stopped it
    cc::RefPtr<cc::CallFunc> _callback;
    cc::RefPtr<cc::Scheduler> _scheduler;
};

}
