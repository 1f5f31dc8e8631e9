#include "engine/renderer/texture/ImageLoader.h"

namespace cc {

void ImageLoader::load(const std::string& path)
{
    {
        std::lock_guard lock(_mutex);
        _requests.push_back(path);
    }
    _wakeUp.notify_one();
}

std::optional<ImageLoader::Result> ImageLoader::takeResult()
{
    std::lock_guard lock(_mutex);
    if (_results.empty()) return {};
    std::optional result(std::move(_results.front()));
    _results.pop_front();
    return result;
}

void ImageLoader::run(std::stop_token stop)
{
    std::unique_lock lock(_mutex);
    while (_wakeUp.wait(lock, stop, [this] { return !_requests.empty(); }) && !stop.stop_requested()) {
        Result result{std::move(_requests.front()), {}};
        _requests.pop_front();
        lock.unlock();
        result.picture = loadPicture(result.path);
        lock.lock();
        _results.push_back(std::move(result));
    }
}

}
