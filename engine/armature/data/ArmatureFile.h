#pragma once

#include "engine/armature/data/AnimationData.h"
#include "engine/base/StringUtils.h"

#include <string_view>

namespace ccs {

/// What one file of the editor holds. The two readers touch nothing else, so any thread may run them. They leave out
/// what is damaged, with one line in the log for the file.
class ArmatureFile {
public:
    explicit ArmatureFile(std::string path) : path(std::move(path)) {}
    std::string getFolder() const { return cc::StringUtils::folderOf(path); }
    void complain(const char* what);   // only the first time
    void addArmature(ArmatureData* armature);

    std::string path;
    cc::Vector<ArmatureData*> armatures;
    cc::Vector<AnimationData*> animations;
    cc::Vector<TextureData*> textures;
    std::vector<std::string> sheets;       // the paths of its sprite sheets, without extension
    std::string imageExtension = ".png";   // of their pictures
    bool needsOtherArmatures = false;      // it animates one that it doesn't hold, and the reader was not given

private:
    bool _hasComplained = false;
};

using ArmatureDatas = cc::Map<std::string, ArmatureData*>;

// In JsonArmatures.cpp and XmlArmatures.cpp. An XML animation needs its armature, which may be among `others`.
ArmatureFile readJsonArmatures(std::string_view text, const std::string& path);
ArmatureFile readXmlArmatures(std::string_view text, const std::string& path, const ArmatureDatas* others);

// ---- what both readers do to the tracks of older files

/// Appends a keyframe that starts where the ones before it end.
void appendAfterDurations(MovementBoneData& track, FrameData* keyframe);
/// Lets the last of such keyframes last for its duration, by a copy at its end.
void closeTrack(MovementBoneData& track);
/// Angles were stored within one turn: adds whole ones, so that the bone turns the shorter way from key to key.
void unwrapSkews(MovementBoneData& track);

}
