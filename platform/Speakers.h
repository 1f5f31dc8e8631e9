#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <span>

namespace platform {

/// The system's default speakers or headphones. Any thread may open them, but only once at a time.
class Speakers {
public:
    /// Fills in the next samples, from -1 to 1, left and right in turn. It is called on a thread of the system.
    using Source = std::function<void(std::span<float> samples)>;

    static std::unique_ptr<Speakers> open(int sampleRate, Source source);   // null if the machine has no speakers
    ~Speakers();
    Speakers(const Speakers&) = delete;

    /// False after the speakers were disconnected. Most drivers still request samples then, at the same rate.
    bool areConnected() const;

private:
    explicit Speakers(Source source) : _source(std::move(source)) {}
    bool connect(int sampleRate);

    const Source _source;
    std::atomic<double> _lastAsked = 0;
    unsigned _device = 0;
};

}
