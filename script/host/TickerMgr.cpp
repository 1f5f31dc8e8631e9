#include "script/host/TickerMgr.h"

#include "engine/base/Scheduler.h"

void TickerMgr::init()
{
    cc::Scheduler::getInstance()->schedulePerFrame([this](float dt) { tick(dt); }, this, 0, false);
}

void TickerMgr::tick(float dt)
{
    for (auto i = _tickers.size(); i-- > 0;) _tickers[i]->tick(dt);
}
