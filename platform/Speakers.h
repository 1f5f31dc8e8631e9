#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <span>

namespace platform {

/// What the player listens to: the speakers that the system has chosen. Any thread may open them, one pair at a time.
class Speakers {
public:
    /// Fills in what comes next, from -1 to 1, left and right in turn. Runs on a thread of the system.
    using Source = std::function<void(std::span<float> samples)>;

    static std::unique_ptr<Speakers> open(int sampleRate, Source source);   // null on a machine that has none
    ~Speakers();
    Speakers(const Speakers&) = delete;

    /// False once they are gone. Most ask for samples nevertheless, at the same pace.
    bool areConnected() const;

private:
    explicit Speakers(Source source) : _source(std::move(source)) {}
    bool connect(int sampleRate);

    const Source _source;
    std::atomic<double> _lastAsked = 0;
    unsigned _device = 0;
};

}
