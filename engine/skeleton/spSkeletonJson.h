#pragma once

#include "engine/skeleton/spSkeletonData.h"

#include <functional>
#include <memory>

namespace sp {

class Json;
class spAtlas;

/// Reads the skeleton files that the editor exports.
class spSkeletonJson {
public:
    static constexpr std::size_t maxNames = 4096;              // of bones, of slots and of events
    static constexpr std::size_t maxOrderedSlots = 16 << 20;   // in all draw order keys together

    /// Finds the atlas region for an image of a skin. Reading fails if it returns null.
    using FindRegion = std::function<const spAtlasRegion*(const spSkin& skin, const std::string& picture)>;

    // All lengths and positions are multiplied by `scale`.
    explicit spSkeletonJson(const spAtlas& atlas, float scale = 1);
    explicit spSkeletonJson(FindRegion findRegion, float scale = 1) : _findRegion(std::move(findRegion)), _scale(scale)
    {}

    // These functions return null when the file can't be used. They skip a faulty animation. Both are logged.
    std::unique_ptr<spSkeletonData> readSkeletonDataFile(const std::string& path);
    std::unique_ptr<spSkeletonData> readSkeletonData(std::string_view text, const std::string& name);
    const std::string& error() const { return _error; }   // the last error of the last read

private:
    bool readBone(Json bone);
    bool readSlot(Json slot);
    bool readSkin(Json skin);
    bool readAttachment(Json attachment, spSkin& skin, int slotIndex);
    Pose readPose(Json object) const;

    void readAnimation(Json animation);
    bool readBoneTimelines(Json bone, spAnimation& animation);
    bool readSlotTimelines(Json slot, spAnimation& animation);
    bool readEventTimeline(Json frames, spAnimation& animation);
    bool readDrawOrderTimeline(Json frames, spAnimation& animation);
    bool readDrawOrder(Json offsets, std::vector<int>& order);

    void setError(std::string_view message, std::string_view detail);
    bool fail(std::string_view message, std::string_view detail = {});   // logs the error, and returns false

    FindRegion _findRegion;
    float _scale;
    std::string _error;

    // The state of the current read.
    std::string _name;
    std::unique_ptr<spSkeletonData> _data;
    std::size_t _orderedSlots = 0;
};

}
