#include "script/host/TickerMgr.h"

#include "engine/base/Scheduler.h"
#include "engine/director/Director.h"

TickerMgr& TickerMgr::instance()
{
    static TickerMgr manager;
    return manager;
}

void TickerMgr::init()
{
    cc::Director::getInstance()->getScheduler()->schedulePerFrame([this](float dt) { tick(dt); }, this, 0, false);
}

void TickerMgr::tick(float dt)
{
    for (auto i = _tickers.size(); i-- > 0;) _tickers[i]->tick(dt);
}
