#include "engine/skeleton/spSkeletonJson.h"

#include "engine/base/Complaint.h"
#include "engine/file/FileUtils.h"
#include "engine/skeleton/spAtlas.h"
#include "engine/skeleton/spJson.h"

#include <charconv>

namespace sp {

using std::ranges::all_of;

namespace {

constexpr std::size_t longestError = 255;

std::string nameIn(Json object, const char* key) { return object.getString(key).value_or(""); }

/// From "rrggbbaa". A channel that can't be read is -1.
cc::Color4F readColor(Json object)
{
    const std::string digits = object.getString("color").value_or("ffffffff");
    const auto channel = [&](int index) {
        if (digits.size() != 8) return -1.0f;
        const char* pair = &digits[index * 2];
        unsigned level = 0;
        return std::from_chars(pair, pair + 2, level, 16).ptr == pair + 2 ? level / 255.0f : -1;
    };
    return {channel(0), channel(1), channel(2), channel(3)};
}

cc::Vec2 readXY(Json object) { return {object.getFloat("x"), object.getFloat("y")}; }

spEventData readEventData(Json event)
{
    return {event.name(), event.getInt("int"), event.getFloat("float"), event.getString("string").value_or("")};
}

spEvent readEvent(Json frame, const spEventData& data)
{
    return {
        &data, frame.getInt("int", data.intValue), frame.getFloat("float", data.floatValue), frame.getString("string")};
}

Curve readCurve(Json curve)
{
    if (curve.asText() == "stepped") return {Curve::STEPPED};
    const auto numbers = curve.elements();
    if (numbers.size() < 4) return {};
    return {
        Curve::BEZIER, {numbers[0].asNumber(), numbers[1].asNumber()}, {numbers[2].asNumber(), numbers[3].asNumber()}};
}

template<class ReadValue> auto readKeys(Json frames, ReadValue readValue)
{
    using Value = decltype(readValue(frames));
    Keys<Value> keys;
    for (Json frame : frames.elements())
        keys.push_back({frame.getFloat("time"), readValue(frame), readCurve(frame.getItem("curve"))});
    std::ranges::stable_sort(keys, {}, &Key<Value>::time);
    return keys;
}

}

spSkeletonJson::spSkeletonJson(const spAtlas& atlas, float scale)
    : spSkeletonJson([&atlas](const spSkin&, const std::string& picture) { return atlas.findRegion(picture); }, scale)
{}

std::unique_ptr<spSkeletonData> spSkeletonJson::readSkeletonDataFile(const std::string& path)
{
    const cc::Data file = cc::FileUtils::getInstance()->getDataFromFile(path);
    if (!file.isNull()) return readSkeletonData(file.text(), path);
    setError("Unable to read skeleton file: ", path);
    cc::complain(_error);
    return nullptr;
}

std::unique_ptr<spSkeletonData> spSkeletonJson::readSkeletonData(std::string_view text, const std::string& name)
{
    _error.clear();
    _name = name;
    _data = std::make_unique<spSkeletonData>();
    _orderedSlots = 0;

    const std::string json = toStrictJson(text);
    std::size_t faultOffset = 0;
    const auto document = cc::parseJson(json, name, &faultOffset);
    if (!document) {
        setError("Invalid skeleton JSON: ", std::string_view(json).substr(faultOffset));
        return nullptr;
    }
    const Json root(document);
    const auto bones = root.getItem("bones").elements(), slots = root.getItem("slots").elements();
    const auto skins = root.getItem("skins").members(), events = root.getItem("events").members();
    if (bones.empty()) {
        fail("Skeleton has no bones");
        return nullptr;
    }
    if (std::max({bones.size(), slots.size(), events.size()}) > maxNames) {
        fail("Too many bones, slots or events");
        return nullptr;
    }

    if (!all_of(bones, [this](Json bone) { return readBone(bone); }) ||
        !all_of(slots, [this](Json slot) { return readSlot(slot); }) ||
        !all_of(skins, [this](Json skin) { return readSkin(skin); }))
        return nullptr;
    if (!root.getItem("skins").elements().empty()) fail("The file is for a newer runtime, so the figure is invisible");
    for (Json event : events) _data->events.push_back(readEventData(event));
    for (Json animation : root.getItem("animations").members()) readAnimation(animation);
    return std::move(_data);
}

bool spSkeletonJson::readBone(Json bone)
{
    const auto parentName = bone.getString("parent");
    const int parent = parentName ? _data->findBoneIndex(*parentName) : -1;
    if (parentName && parent < 0) return fail("Parent bone not found: ", *parentName);
    _data->bones.push_back({readPose(bone), nameIn(bone, "name"), parent, bone.getFloat("length") * _scale,
        bone.getInt("inheritScale", 1) != 0, bone.getInt("inheritRotation", 1) != 0});
    return true;
}

bool spSkeletonJson::readSlot(Json slot)
{
    const int boneIndex = _data->findBoneIndex(nameIn(slot, "bone"));
    if (boneIndex < 0) return fail("spSlot bone not found: ", nameIn(slot, "bone"));
    _data->slots.push_back({
        .name = nameIn(slot, "name"),
        .boneIndex = boneIndex,
        .attachmentName = slot.getString("attachment"),
        .color = readColor(slot),
        .additiveBlending = slot.getInt("additive") != 0,
    });
    return true;
}

bool spSkeletonJson::readSkin(Json skin)
{
    spSkin& added = _data->skins.emplace_back(skin.name());
    for (Json slot : skin.members()) {
        // -1 if there is no such slot; then its attachments are never shown.
        const int slotIndex = _data->findSlotIndex(slot.name());
        for (Json attachment : slot.members())
            if (!readAttachment(attachment, added, slotIndex)) return false;
    }
    return true;
}

bool spSkeletonJson::readAttachment(Json attachment, spSkin& skin, int slotIndex)
{
    const std::string key = attachment.name(), type = attachment.getString("type").value_or("region");
    if (type == "boundingbox") {
        spBoundingBoxAttachment box;
        for (Json number : attachment.getItem("vertices").elements())
            box.vertices.push_back(number.asNumber() * _scale);
        skin.addAttachment(slotIndex, key, std::move(box));
        return true;
    }
    if (type != "region") return fail("Unknown attachment type: ", type == "regionsequence" ? "1" : type);

    const std::string picture = attachment.getString("name").value_or(key);
    const spAtlasRegion* region = _findRegion(skin, picture);
    if (!region) return fail("Region not found: ", picture);
    const cc::Size size(attachment.getFloat("width", 32), attachment.getFloat("height", 32));
    skin.addAttachment(slotIndex, key, spRegionAttachment(*region, readPose(attachment), size * _scale));
    return true;
}

Pose spSkeletonJson::readPose(Json object) const
{
    const cc::Vec2 position = readXY(object) * _scale;
    return {position.x, position.y, object.getFloat("rotation"), object.getFloat("scaleX", 1),
        object.getFloat("scaleY", 1)};
}

void spSkeletonJson::readAnimation(Json animation)
{
    spAnimation read{animation.name()};
    if (all_of(animation.getItem("bones").members(), [&](Json bone) { return readBoneTimelines(bone, read); }) &&
        all_of(animation.getItem("slots").members(), [&](Json slot) { return readSlotTimelines(slot, read); }) &&
        readEventTimeline(animation.getItem("events"), read) &&
        readDrawOrderTimeline(animation.getItem("draworder"), read))
        _data->animations.push_back(std::move(read));
}

bool spSkeletonJson::readBoneTimelines(Json bone, spAnimation& animation)
{
    const int index = _data->findBoneIndex(bone.name());
    if (index < 0) return fail("spBone not found: ", bone.name());
    const auto readAngle = [](Json frame) { return frame.getFloat("angle"); };
    const auto readOffset = [this](Json frame) { return readXY(frame) * _scale; };
    for (Json frames : bone.members()) {
        const std::string_view type = frames.name();
        if (type == "rotate") animation.addTimeline(spRotateTimeline{readKeys(frames, readAngle), index});
        else if (type == "translate") animation.addTimeline(spTranslateTimeline{readKeys(frames, readOffset), index});
        else if (type == "scale") animation.addTimeline(spScaleTimeline{readKeys(frames, readXY), index});
        else return fail("Invalid timeline type for a bone: ", type);
    }
    return true;
}

bool spSkeletonJson::readSlotTimelines(Json slot, spAnimation& animation)
{
    const int index = _data->findSlotIndex(slot.name());
    if (index < 0) return fail("Slot not found: ", slot.name());
    const auto readName = [](Json frame) { return frame.getString("name"); };
    for (Json frames : slot.members()) {
        const std::string_view type = frames.name();
        if (type == "color") animation.addTimeline(spColorTimeline{readKeys(frames, readColor), index});
        else if (type == "attachment") animation.addTimeline(spAttachmentTimeline{readKeys(frames, readName), index});
        else return fail("Invalid timeline type for a slot: ", type);
    }
    return true;
}

bool spSkeletonJson::readEventTimeline(Json frames, spAnimation& animation)
{
    const auto kindOf = [this](Json frame) { return _data->findEvent(nameIn(frame, "name")); };
    for (Json frame : frames.elements())
        if (!kindOf(frame)) return fail("Event not found: ", nameIn(frame, "name"));
    auto keys = readKeys(frames, [&](Json frame) { return readEvent(frame, *kindOf(frame)); });
    if (frames) animation.addTimeline(spEventTimeline{std::move(keys)});
    return true;
}

bool spSkeletonJson::readDrawOrderTimeline(Json frames, spAnimation& animation)
{
    const std::size_t orderedSlots = _orderedSlots + frames.elements().size() * _data->slots.size();
    if (orderedSlots > maxOrderedSlots) return fail("Too many draw order keys: ", animation.name);
    _orderedSlots = orderedSlots;

    bool isSound = true;
    auto keys = readKeys(frames, [&](Json frame) {
        std::vector<int> order;
        if (const Json offsets = frame.getItem("offsets")) isSound = isSound && readDrawOrder(offsets, order);
        return order;
    });
    if (frames) animation.addTimeline(spDrawOrderTimeline{std::move(keys)});
    return isSound;
}

/// Moves the named slots. The others fill the gaps in their setup order.
bool spSkeletonJson::readDrawOrder(Json offsets, std::vector<int>& order)
{
    constexpr int gap = -1;
    order.assign(_data->slots.size(), gap);
    std::vector<bool> isMoved(order.size());
    for (Json offset : offsets.elements()) {
        const std::string name = nameIn(offset, "slot");
        const int slot = _data->findSlotIndex(name);
        if (slot < 0) return fail("Slot not found: ", name);
        const std::int64_t index = std::int64_t(slot) + offset.getInt("offset");
        if (index < 0 || index >= std::ssize(order) || order[index] != gap || isMoved[slot])
            return fail("Invalid draw order offset for slot: ", name);
        order[index] = slot;
        isMoved[slot] = true;
    }
    int next = 0;
    for (int& slot : order) {
        if (slot != gap) continue;
        while (isMoved[next]) ++next;
        slot = next++;
    }
    return true;
}

void spSkeletonJson::setError(std::string_view message, std::string_view detail)
{
    _error = message;
    _error += detail.substr(0, longestError - message.size());
}

bool spSkeletonJson::fail(std::string_view message, std::string_view detail)
{
    setError(message, detail);
    cc::log("%s: %s", _name.c_str(), _error.c_str());
    return false;
}

}
