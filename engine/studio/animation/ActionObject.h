#pragma once

#include "engine/action/ActionInstant.h"
#include "engine/studio/animation/ActionNode.h"

namespace ccs {

/// One named animation of a layout, in which any number of its widgets take part.
class ActionObject : public cc::Ref {
public:
    ActionObject();
    ~ActionObject() override;
    void initWithDictionary(cc::Json animation, const ActionNode::WidgetsByTag& widgets);

    void setName(const std::string& name) { _name = name; }
    const std::string& getName() const { return _name; }
    void setLoop(bool loop) { _loop = loop; }
    bool getLoop() const { return _loop; }
    void setUnitTime(float seconds);   // of a frame
    float getUnitTime() const { return _unitTime; }
    float getTotalTime() const { return _totalTime; }          // by the unit time of the file
    void setCurrentTime(float time) { _currentTime = time; }   // only a note: playing neither reads nor advances it
    float getCurrentTime() const { return _currentTime; }

    void addActionNode(ActionNode* node);
    void removeActionNode(ActionNode* node);
    bool hasWidgets() const;   // that still live

    void play();                         // from the start
    void play(cc::CallFunc* callback);   // which is called each time it reaches its end, also in later plays
    void stop();                         // the widgets stay where they are
    void pause() {}                      // it goes on: nothing could resume it, and games wait for its end
    bool isPlaying() const { return _isPlaying; }
    void updateToFrameByTime(float time);   // shows that moment
    void simulationActionUpdate(float);     // looks each frame whether it has ended

private:
    void begin(bool isNextRound);
    void setPlaying(bool isPlaying);

    cc::Vector<ActionNode*> _nodes;
    std::string _name;
    bool _loop = false, _isPlaying = false;
    float _unitTime = 0.1f, _totalTime = 0, _currentTime = 0;
    unsigned _run = 0;   // counts plays and stops, to notice one that the callback has given
    cc::RefPtr<cc::CallFunc> _callback;
    cc::RefPtr<cc::Scheduler> _scheduler;
};

}
