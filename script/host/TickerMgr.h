#pragma once

#include "engine/base/Permanent.h"

#include <memory>
#include <vector>

/// A task that runs in every frame, whatever scene is shown.
class Ticker {
public:
    virtual ~Ticker() = default;
    virtual void tick(float dt) = 0;
};

/// Calls the tickers, the newest first.
class TickerMgr : public cc::Permanent<TickerMgr> {
public:
    static TickerMgr& instance() { return *getInstance(); }

    void init();   // starts to call the tickers in each frame
    void add_ticker(std::shared_ptr<Ticker> ticker) { _tickers.push_back(std::move(ticker)); }

private:
    void tick(float dt);

    std::vector<std::shared_ptr<Ticker>> _tickers;
};
