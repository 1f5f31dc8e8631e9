#pragma once

#include "engine/armature/data/AnimationData.h"
#include "engine/base/StringUtils.h"

#include <string_view>

namespace ccs {

/// The content of an armature file. readJsonArmatures and readXmlArmatures change no shared data, so any thread may
/// call them. They skip damaged parts, with one line in the log for each file.
class ArmatureFile {
public:
    explicit ArmatureFile(std::string path) : path(std::move(path)) {}
    std::string getFolder() const { return cc::StringUtils::folderOf(path); }
    void complain(const char* problem);   // logs only the first problem of the file
    void addArmature(ArmatureData* armature);

    std::string path;
    cc::Vector<ArmatureData*> armatures;
    cc::Vector<AnimationData*> animations;
    cc::Vector<TextureData*> textures;
    std::vector<std::string> sheets;       // the paths of its sprite sheets, without extension
    std::string imageExtension = ".png";   // of the sprite sheets' textures
    /// True if an animation belongs to an armature that is neither in the file nor in `others`.
    bool needsOtherArmatures = false;

private:
    bool _hasComplained = false;
};

using ArmatureDatas = cc::Map<std::string, ArmatureData*>;

// In JsonArmatures.cpp and XmlArmatures.cpp. An XML animation needs its armature, which may be in another file:
// `others` contains the armatures of all other files.
ArmatureFile readJsonArmatures(std::string_view text, const std::string& path);
ArmatureFile readXmlArmatures(std::string_view text, const std::string& path, const ArmatureDatas* others);

// ---- helpers of both readers, for the tracks of older files

/// Appends a keyframe that starts where the ones before it end.
void appendAfterDurations(MovementBoneData& track, FrameData* keyframe);
/// Appends a copy of the last keyframe at the end of the track, so that the last keyframe keeps its duration.
void closeTrack(MovementBoneData& track);
/// Files store angles within one turn. Adds full turns, so that the bone takes the shorter rotation between keyframes.
void unwrapSkews(MovementBoneData& track);

}
