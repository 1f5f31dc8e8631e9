#include "engine/armature/data/ArmatureFile.h"
#include "engine/file/DictionaryHelper.h"

namespace ccs {

namespace {

using cc::RefPtr;

// Short names for what every line below does.
constexpr auto elements = DictionaryHelper::getArray_json;
constexpr auto flag = DictionaryHelper::getBooleanValue_json;
int integer(const Json& json, const char* key, int def = 0)
{
    return DictionaryHelper::getIntValue_json(json, key, def);
}
int frames(const Json& json, const char* key, int def = 0) { return wholeFrames(integer(json, key, def)); }
float number(const Json& json, const char* key, float def = 0)
{
    return DictionaryHelper::getFloatValue_json(json, key, def);
}
const char* text(const Json& json, const char* key, const char* def = "")
{
    return DictionaryHelper::getStringValue_json(json, key, def);
}

class JsonReader {
public:
    explicit JsonReader(ArmatureFile& file) : _file(file) {}
    void decodeFile(const Json& json);

private:
    RefPtr<ArmatureData> decodeArmature(const Json& json);
    RefPtr<BoneData> decodeBone(const Json& json) const;
    RefPtr<DisplayData> decodeBoneDisplay(const Json& json) const;
    RefPtr<AnimationData> decodeAnimation(const Json& json) const;
    RefPtr<MovementData> decodeMovement(const Json& json) const;
    RefPtr<MovementBoneData> decodeMovementBone(const Json& json) const;
    RefPtr<FrameData> decodeFrame(const Json& json) const;
    static RefPtr<TextureData> decodeTexture(const Json& json);
    static RefPtr<ContourData> decodeContour(const Json& json);
    void decodeNode(const Json& json, Pose& pose) const;
    void decodePlace(const Json& json, Pose& pose, float defaultSkew) const;

    bool hasDurations() const { return _version < 0.3f; }   // instead of frame indices
    bool hasWrappedSkews() const { return _version < 1.0f; }
    bool hasNamedColor() const { return _version >= 1.1f; }

    ArmatureFile& _file;
    float _contentScale = 1;
    float _version = 0;   // of the last armature so far
};

void JsonReader::decodeFile(const Json& json)
{
    _contentScale = number(json, "content_scale", 1);
    _file.imageExtension = text(json, "img_ext", ".png");
    for (const Json& armature : elements(json, "armature_data")) _file.addArmature(decodeArmature(armature));
    for (const Json& animation : elements(json, "animation_data"))
        _file.animations.pushBack(decodeAnimation(animation));
    for (const Json& texture : elements(json, "texture_data")) _file.textures.pushBack(decodeTexture(texture));
    for (const Json& sheet : elements(json, "config_file_path")) {
        if (!sheet.IsString()) break;
        _file.sheets.push_back(_file.getFolder() + DisplayData::changeDisplayToTexture(sheet.GetString()));
    }
}

RefPtr<ArmatureData> JsonReader::decodeArmature(const Json& json)
{
    const auto armature = cc::makeRef<ArmatureData>();
    armature->name = text(json, "name");
    armature->dataVersion = _version = number(json, "version", 0.1f);
    for (const Json& bone : elements(json, "bone_data")) {
        if (armature->hasTooManyBones()) break;
        armature->addBoneData(decodeBone(bone));
    }
    return armature;
}

RefPtr<BoneData> JsonReader::decodeBone(const Json& json) const
{
    const auto bone = cc::makeRef<BoneData>();
    decodeNode(json, *bone);
    bone->name = text(json, "name");
    bone->parentName = text(json, "parent");
    for (const Json& display : elements(json, "display_data")) bone->addDisplayData(decodeBoneDisplay(display));
    return bone;
}

RefPtr<DisplayData> JsonReader::decodeBoneDisplay(const Json& json) const
{
    const auto type = DisplayType(integer(json, "displayType"));
    if (type == DisplayType::ARMATURE) {
        const auto armature = cc::makeRef<ArmatureDisplayData>();
        armature->displayName = text(json, "name");
        return armature;
    }
    if (type == DisplayType::PARTICLE) {
        const auto particles = cc::makeRef<ParticleDisplayData>();
        particles->displayName = _file.getFolder() + text(json, "plist");
        return particles;
    }
    const auto sprite = cc::makeRef<SpriteDisplayData>();
    sprite->displayType = type;
    if (type != DisplayType::SPRITE) return sprite;
    sprite->displayName = text(json, "name");
    const Json& skin = DictionaryHelper::getSubDictionary_json(json, "skin_data", 0);
    if (!skin.IsNull()) decodePlace(skin, sprite->skinData, 1);
    return sprite;
}

RefPtr<AnimationData> JsonReader::decodeAnimation(const Json& json) const
{
    const auto animation = cc::makeRef<AnimationData>();
    animation->name = text(json, "name");
    for (const Json& movement : elements(json, "mov_data")) animation->addMovement(decodeMovement(movement));
    return animation;
}

RefPtr<MovementData> JsonReader::decodeMovement(const Json& json) const
{
    const auto movement = cc::makeRef<MovementData>();
    movement->name = text(json, "name");
    movement->loop = flag(json, "lp", true);
    movement->duration = frames(json, "dr");
    movement->durationTo = frames(json, "to");
    movement->durationTween = frames(json, "drTW");
    if (DictionaryHelper::checkObjectExist_json(json, "dr")) movement->scale = number(json, "sc", 1);
    movement->tweenEasing = TweenType(integer(json, "twE"));
    for (const Json& track : elements(json, "mov_bone_data")) movement->addMovementBoneData(decodeMovementBone(track));
    return movement;
}

RefPtr<MovementBoneData> JsonReader::decodeMovementBone(const Json& json) const
{
    const auto track = cc::makeRef<MovementBoneData>();
    track->name = text(json, "name");
    track->delay = number(json, "dl");
    for (const Json& keyframe : elements(json, "frame_data")) {
        if (hasDurations()) appendAfterDurations(*track, decodeFrame(keyframe));
        else track->addFrameData(decodeFrame(keyframe));
    }
    if (hasWrappedSkews()) unwrapSkews(*track);
    if (hasDurations()) closeTrack(*track);
    return track;
}

RefPtr<FrameData> JsonReader::decodeFrame(const Json& json) const
{
    const auto keyframe = cc::makeRef<FrameData>();
    decodeNode(json, *keyframe);
    if (hasDurations()) keyframe->duration = frames(json, "dr", 1);
    else keyframe->frameIndex = frames(json, "fi");
    keyframe->displayIndex = integer(json, "dI");
    keyframe->blendFunc = {
        GLenum(integer(json, "bd_src", GL_SRC_ALPHA)), GLenum(integer(json, "bd_dst", GL_ONE_MINUS_SRC_ALPHA))};
    keyframe->eventName = text(json, "evt");
    keyframe->isTween = flag(json, "tweenFrame", true);
    keyframe->tweenEasing = TweenType(integer(json, "twE"));
    for (int i = 0, count = DictionaryHelper::getArrayCount_json(json, "twEP"); i < count; ++i)
        keyframe->easingParams.push_back(DictionaryHelper::getFloatValueFromArray_json(json, "twEP", i));
    return keyframe;
}

RefPtr<TextureData> JsonReader::decodeTexture(const Json& json)
{
    const auto texture = cc::makeRef<TextureData>();
    texture->name = text(json, "name");
    texture->width = number(json, "width");
    texture->height = number(json, "height");
    texture->pivotX = number(json, "pX");
    texture->pivotY = number(json, "pY");
    for (const Json& contour : elements(json, "contour_data")) texture->addContourData(decodeContour(contour));
    return texture;
}

RefPtr<ContourData> JsonReader::decodeContour(const Json& json)
{
    const auto contour = cc::makeRef<ContourData>();
    for (const Json& vertex : elements(json, "vertex")) contour->addVertex({number(vertex, "x"), number(vertex, "y")});
    std::ranges::reverse(contour->vertexList);
    return contour;
}

void JsonReader::decodeNode(const Json& json, Pose& pose) const
{
    decodePlace(json, pose, 0);
    pose.zOrder = integer(json, "z");
    const Json& color = hasNamedColor() ? DictionaryHelper::getSubDictionary_json(json, "color")
                                        : DictionaryHelper::getSubDictionary_json(json, 0);
    if (color.IsNull()) return;
    const auto channel = [&](const char* key) { return std::clamp(integer(color, key, 255), 0, 255); };
    pose.colorUsed = true;
    pose.a = channel("a");
    pose.r = channel("r");
    pose.g = channel("g");
    pose.b = channel("b");
}

void JsonReader::decodePlace(const Json& json, Pose& pose, float defaultSkew) const
{
    pose.x = number(json, "x") * _contentScale;
    pose.y = number(json, "y") * _contentScale;
    pose.skewX = number(json, "kX", defaultSkew);
    pose.skewY = number(json, "kY", defaultSkew);
    pose.scaleX = number(json, "cX", 1);
    pose.scaleY = number(json, "cY", 1);
}

}

ArmatureFile readJsonArmatures(std::string_view text, const std::string& path)
{
    ArmatureFile file(path);
    if (rapidjson::Document document; cc::parseJson(document, text, path)) JsonReader(file).decodeFile(document);
    return file;
}

}
