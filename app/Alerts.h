#pragma once

#include "engine/base/Shared.h"
#include "engine/scene/event/EventListener.h"
#include "engine/scene/node/LayerColor.h"

namespace app {

/// Shows short messages above the scene. The game goes on behind them, but gets no touches until the player has closed
/// each message with its button.
class Alerts : public cc::Shared<Alerts> {
public:
    void show(const std::string& title, const std::string& message, const std::string& button);

private:
    friend Shared;
    Alerts() = default;
    ~Alerts() { stopListening(); }

    void listen();
    void stopListening();
    void touchEnded(const cc::Touch& touch);

    std::vector<cc::RefPtr<cc::LayerColor>> _panels;   // only the last one is visible
    cc::RefPtr<cc::EventListener> _afterVisit, _touches;
};

}
