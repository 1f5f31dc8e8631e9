#pragma once

#include "engine/image/Picture.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace cc {

/// Reads and decodes pictures on a thread of its own, in the order in which they are asked for.
class ImageLoader {
public:
    struct Result {
        std::string path;
        std::optional<Picture> picture;   // nothing when the file can't be shown
    };

    ImageLoader() : _thread([this](std::stop_token stop) { run(stop); }) {}
    void load(const std::string& path);
    std::optional<Result> takeResult();   // the oldest that nobody took

private:
    void run(std::stop_token stop);

    std::mutex _mutex;
    std::condition_variable_any _wakeUp;
    std::deque<std::string> _requests;
    std::deque<Result> _results;
    std::jthread _thread;   // last: it ends before what it uses
};

}
