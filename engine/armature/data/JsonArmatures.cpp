#include "engine/armature/data/ArmatureFile.h"
#include "engine/file/Json.h"

namespace ccs {

namespace {

using cc::RefPtr;

using cc::Json;

int frames(Json json, const char* key, int def = 0) { return wholeFrames(json.integer(key, def)); }

class JsonReader {
public:
    explicit JsonReader(ArmatureFile& file) : _file(file) {}
    void decodeFile(Json json);

private:
    RefPtr<ArmatureData> decodeArmature(Json json);
    RefPtr<BoneData> decodeBone(Json json) const;
    RefPtr<DisplayData> decodeBoneDisplay(Json json) const;
    RefPtr<AnimationData> decodeAnimation(Json json) const;
    RefPtr<MovementData> decodeMovement(Json json) const;
    RefPtr<MovementBoneData> decodeMovementBone(Json json) const;
    RefPtr<FrameData> decodeFrame(Json json) const;
    static RefPtr<TextureData> decodeTexture(Json json);
    static RefPtr<ContourData> decodeContour(Json json);
    void decodeNode(Json json, Pose& pose) const;
    void decodePose(Json json, Pose& pose, float defaultSkew) const;

    bool hasDurations() const { return _version < 0.3f; }   // instead of frame indices
    bool hasWrappedSkews() const { return _version < 1.0f; }
    bool hasNamedColor() const { return _version >= 1.1f; }

    ArmatureFile& _file;
    float _contentScale = 1;
    float _version = 0;   // of the last decoded armature
};

void JsonReader::decodeFile(Json json)
{
    _contentScale = json.number("content_scale", 1);
    _file.imageExtension = json.text("img_ext", ".png");
    for (Json armature : json.list("armature_data")) _file.addArmature(decodeArmature(armature));
    for (Json animation : json.list("animation_data")) _file.animations.pushBack(decodeAnimation(animation));
    for (Json texture : json.list("texture_data")) _file.textures.pushBack(decodeTexture(texture));
    for (Json sheet : json.list("config_file_path")) {
        if (!sheet.isText()) break;
        _file.sheets.push_back(_file.getFolder() + DisplayData::changeDisplayToTexture(std::string(sheet.asText())));
    }
}

RefPtr<ArmatureData> JsonReader::decodeArmature(Json json)
{
    const auto armature = cc::makeRef<ArmatureData>();
    armature->name = json.text("name");
    armature->dataVersion = _version = json.number("version", 0.1f);
    for (Json bone : json.list("bone_data")) {
        if (armature->hasTooManyBones()) break;
        armature->addBoneData(decodeBone(bone));
    }
    return armature;
}

RefPtr<BoneData> JsonReader::decodeBone(Json json) const
{
    const auto bone = cc::makeRef<BoneData>();
    decodeNode(json, *bone);
    bone->name = json.text("name");
    bone->parentName = json.text("parent");
    for (Json display : json.list("display_data")) bone->addDisplayData(decodeBoneDisplay(display));
    return bone;
}

RefPtr<DisplayData> JsonReader::decodeBoneDisplay(Json json) const
{
    const auto type = DisplayType(json.integer("displayType"));
    if (type == DisplayType::ARMATURE) {
        const auto armature = cc::makeRef<ArmatureDisplayData>();
        armature->displayName = json.text("name");
        return armature;
    }
    if (type == DisplayType::PARTICLE) {
        const auto particles = cc::makeRef<ParticleDisplayData>();
        particles->displayName = _file.getFolder() + json.text("plist");
        return particles;
    }
    const auto sprite = cc::makeRef<SpriteDisplayData>();
    sprite->displayType = type;
    if (type != DisplayType::SPRITE) return sprite;
    sprite->displayName = json.text("name");
    Json skin = json.at("skin_data").at(0);
    if (!skin.isNull()) decodePose(skin, sprite->skinData, 1);
    return sprite;
}

RefPtr<AnimationData> JsonReader::decodeAnimation(Json json) const
{
    const auto animation = cc::makeRef<AnimationData>();
    animation->name = json.text("name");
    for (Json movement : json.list("mov_data")) animation->addMovement(decodeMovement(movement));
    return animation;
}

RefPtr<MovementData> JsonReader::decodeMovement(Json json) const
{
    const auto movement = cc::makeRef<MovementData>();
    movement->name = json.text("name");
    movement->loop = json.flag("lp", true);
    movement->duration = frames(json, "dr");
    movement->durationTo = frames(json, "to");
    movement->durationTween = frames(json, "drTW");
    if (json.has("dr")) movement->scale = json.number("sc", 1);
    movement->tweenEasing = TweenType(json.integer("twE"));
    for (Json track : json.list("mov_bone_data")) movement->addMovementBoneData(decodeMovementBone(track));
    return movement;
}

RefPtr<MovementBoneData> JsonReader::decodeMovementBone(Json json) const
{
    const auto track = cc::makeRef<MovementBoneData>();
    track->name = json.text("name");
    track->delay = json.number("dl");
    for (Json keyframe : json.list("frame_data")) {
        if (hasDurations()) appendAfterDurations(*track, decodeFrame(keyframe));
        else track->addFrameData(decodeFrame(keyframe));
    }
    if (hasWrappedSkews()) unwrapSkews(*track);
    if (hasDurations()) closeTrack(*track);
    return track;
}

RefPtr<FrameData> JsonReader::decodeFrame(Json json) const
{
    const auto keyframe = cc::makeRef<FrameData>();
    decodeNode(json, *keyframe);
    if (hasDurations()) keyframe->duration = frames(json, "dr", 1);
    else keyframe->frameIndex = frames(json, "fi");
    keyframe->displayIndex = json.integer("dI");
    keyframe->blendFunc = {
        GLenum(json.integer("bd_src", GL_SRC_ALPHA)), GLenum(json.integer("bd_dst", GL_ONE_MINUS_SRC_ALPHA))};
    keyframe->eventName = json.text("evt");
    keyframe->isTween = json.flag("tweenFrame", true);
    keyframe->tweenEasing = TweenType(json.integer("twE"));
    for (Json parameter : json.list("twEP")) keyframe->easingParams.push_back(parameter.asNumber());
    return keyframe;
}

RefPtr<TextureData> JsonReader::decodeTexture(Json json)
{
    const auto texture = cc::makeRef<TextureData>();
    texture->name = json.text("name");
    texture->width = json.number("width");
    texture->height = json.number("height");
    texture->pivotX = json.number("pX");
    texture->pivotY = json.number("pY");
    for (Json contour : json.list("contour_data")) texture->addContourData(decodeContour(contour));
    return texture;
}

RefPtr<ContourData> JsonReader::decodeContour(Json json)
{
    const auto contour = cc::makeRef<ContourData>();
    for (Json vertex : json.list("vertex")) contour->addVertex({vertex.number("x"), vertex.number("y")});
    std::ranges::reverse(contour->vertexList);
    return contour;
}

void JsonReader::decodeNode(Json json, Pose& pose) const
{
    decodePose(json, pose, 0);
    pose.zOrder = json.integer("z");
    Json color = hasNamedColor() ? json.at("color") : json.at(0);
    if (color.isNull()) return;
    const auto channel = [&](const char* key) { return std::clamp(color.integer(key, 255), 0, 255); };
    pose.colorUsed = true;
    pose.a = channel("a");
    pose.r = channel("r");
    pose.g = channel("g");
    pose.b = channel("b");
}

void JsonReader::decodePose(Json json, Pose& pose, float defaultSkew) const
{
    pose.x = json.number("x") * _contentScale;
    pose.y = json.number("y") * _contentScale;
    pose.skewX = json.number("kX", defaultSkew);
    pose.skewY = json.number("kY", defaultSkew);
    pose.scaleX = json.number("cX", 1);
    pose.scaleY = json.number("cY", 1);
}

}

ArmatureFile readJsonArmatures(std::string_view text, const std::string& path)
{
    ArmatureFile file(path);
    if (const auto document = cc::parseJson(text, path)) JsonReader(file).decodeFile(document);
    return file;
}

}
