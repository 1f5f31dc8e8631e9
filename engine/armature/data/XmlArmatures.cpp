#include "engine/armature/data/ArmatureFile.h"
#include "engine/armature/data/TransformHelp.h"
#include "engine/file/Xml.h"

#include <cmath>

namespace ccs {

namespace {

using cc::RefPtr;
using Element = tinyxml2::XMLElement;
using Elements = std::vector<const Element*>;

Elements children(const Element* parent, const char* name)
{
    Elements found;
    for (auto* child = parent ? parent->FirstChildElement(name) : nullptr; child;
         child = child->NextSiblingElement(name))
        found.push_back(child);
    return found;
}

const char* text(const Element& xml, const char* name)
{
    const char* value = xml.Attribute(name);
    return value ? value : "";
}

float number(const Element& xml, const char* name, float def = 0)
{
    const float value = xml.FloatAttribute(name, def);
    return std::isfinite(value) ? value : def;
}

int frames(const Element& xml, const char* name, int def = 0) { return wholeFrames(xml.IntAttribute(name, def)); }

/// In these files, 2 stands for easing in and out. "NaN" is not read as a number, so it becomes 0, linear.
TweenType easing(const Element& xml)
{
    using namespace cc::tweenfunc;
    const int type = xml.IntAttribute("twE");
    return type == 2 ? tweenType(Curve::sine, Mode::inOut) : TweenType(type);
}

cc::BlendFunc blendFunc(int blendType)
{
    switch (blendType) {
    case 0: return cc::BlendFunc::ALPHA_NON_PREMULTIPLIED;
    case 3: return {GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA};   // multiply
    case 5: return {GL_ONE, GL_ONE_MINUS_SRC_COLOR};         // screen
    case 8: return cc::BlendFunc::ADDITIVE;
    default: return cc::BlendFunc::ALPHA_PREMULTIPLIED;
    }
}

/// Each channel is a percentage of white and an offset.
void decodeColor(const Element& xml, Pose& pose)
{
    const auto channel = [&](const char* percent, int defaultPercent, const char* offset, int defaultOffset) {
        const double value = 2.55 * xml.IntAttribute(percent, defaultPercent) + xml.IntAttribute(offset, defaultOffset);
        return int(std::clamp(value, 0.0, 255.0));
    };
    pose.colorUsed = true;
    pose.a = channel("aM", 100, "a", 0);
    pose.r = channel("rM", 100, "r", 0);
    pose.g = channel("gM", 100, "g", 0);
    pose.b = channel("bM", 0, "b", 100);
}

/// Finds the keyframe of the parent bone that is active at a given frame. The frames must be passed in ascending order.
class ParentCursor {
public:
    explicit ParentCursor(const Element* track) : _next(track ? track->FirstChildElement("f") : nullptr) {}

    const Element* advanceTo(int frame)
    {
        while (_next && (!_current || frame < _start || frame >= _start + _duration)) {
            _current = _next;
            _next = _next->NextSiblingElement("f");
            _start = wholeFrames(_start + _duration);
            _duration = frames(*_current, "dr", _duration);
        }
        return _current;
    }

private:
    const Element* _next;
    const Element* _current = nullptr;
    int _start = 0, _duration = 0;
};

/// In these files, y points down, angles are in degrees, and poses are relative to the armature, not to the parent
/// bone.
class XmlReader {
public:
    XmlReader(ArmatureFile& file, const ArmatureDatas* others) : _file(file), _others(others) {}
    void decodeFile(const Element& root);

private:
    RefPtr<ArmatureData> decodeArmature(const Element& xml);
    static RefPtr<BoneData> decodeBone(const Element& xml);
    static RefPtr<DisplayData> decodeBoneDisplay(const Element& xml);
    RefPtr<AnimationData> decodeAnimation(const Element& xml, const ArmatureData& armature);
    RefPtr<MovementData> decodeMovement(const Element& xml, const ArmatureData& armature);
    RefPtr<MovementBoneData> decodeMovementBone(const Element& xml, const Element* parentTrack) const;
    RefPtr<FrameData> decodeFrame(const Element& xml, const Element* parentKeyframe) const;
    Pose decodePose(const Element& xml) const;
    RefPtr<TextureData> decodeTexture(const Element& xml) const;
    static RefPtr<ContourData> decodeContour(const Element& xml);

    Elements namedChildren(const Element* parent, const char* name);
    const ArmatureData* findArmature(const std::string& name);
    float coordinate(const Element& xml, const char* name, float def = 0) const;

    ArmatureFile& _file;
    ArmatureDatas _own;
    const ArmatureDatas* _others;
    bool _hasPrefixes = false;
};

void XmlReader::decodeFile(const Element& root)
{
    _hasPrefixes = number(root, "version") >= 2;
    for (auto* armature : namedChildren(root.FirstChildElement("armatures"), "armature"))
        _file.addArmature(decodeArmature(*armature));
    for (ArmatureData* armature : _file.armatures) _own.insert(armature->name, armature);

    for (auto* animation : namedChildren(root.FirstChildElement("animations"), "animation"))
        if (auto* armature = findArmature(text(*animation, "name")))
            _file.animations.pushBack(decodeAnimation(*animation, *armature));

    for (auto* texture : namedChildren(root.FirstChildElement("TextureAtlas"), "SubTexture"))
        _file.textures.pushBack(decodeTexture(*texture));
}

RefPtr<ArmatureData> XmlReader::decodeArmature(const Element& xml)
{
    const auto armature = cc::makeRef<ArmatureData>();
    armature->name = text(xml, "name");
    for (auto* bone : namedChildren(&xml, "b")) {
        if (armature->hasTooManyBones()) break;
        armature->addBoneData(decodeBone(*bone));
    }
    return armature;
}

RefPtr<BoneData> XmlReader::decodeBone(const Element& xml)
{
    const auto bone = cc::makeRef<BoneData>();
    bone->name = text(xml, "name");
    bone->parentName = text(xml, "parent");
    bone->zOrder = xml.IntAttribute("z");
    for (auto* display : children(&xml, "d")) bone->addDisplayData(decodeBoneDisplay(*display));
    return bone;
}

RefPtr<DisplayData> XmlReader::decodeBoneDisplay(const Element& xml)
{
    RefPtr<DisplayData> display;
    if (xml.IntAttribute("isArmature") != 0) display = cc::makeRef<ArmatureDisplayData>();
    else display = cc::makeRef<SpriteDisplayData>();
    display->displayName = text(xml, "name");
    return display;
}

RefPtr<AnimationData> XmlReader::decodeAnimation(const Element& xml, const ArmatureData& armature)
{
    const auto animation = cc::makeRef<AnimationData>();
    animation->name = text(xml, "name");
    for (auto* movement : namedChildren(&xml, "mov")) animation->addMovement(decodeMovement(*movement, armature));
    return animation;
}

RefPtr<MovementData> XmlReader::decodeMovement(const Element& xml, const ArmatureData& armature)
{
    const auto movement = cc::makeRef<MovementData>();
    movement->name = text(xml, "name");
    movement->duration = frames(xml, "dr");
    movement->durationTo = frames(xml, "to");
    movement->durationTween = frames(xml, "drTW");
    movement->loop = xml.IntAttribute("lp", 1) != 0;
    movement->tweenEasing = easing(xml);

    std::unordered_map<std::string, const Element*> tracks;   // the first of each name
    for (auto* track : namedChildren(&xml, "b")) tracks.try_emplace(text(*track, "name"), track);
    for (const auto& [name, track] : tracks) {
        const BoneData* bone = armature.getBoneData(name);
        if (!bone) {
            _file.complain("a movement moves a bone that its armature lacks");
            continue;
        }
        const auto parent = bone->parentName.empty() ? tracks.end() : tracks.find(bone->parentName);
        movement->addMovementBoneData(decodeMovementBone(*track, parent == tracks.end() ? nullptr : parent->second));
    }
    return movement;
}

RefPtr<MovementBoneData> XmlReader::decodeMovementBone(const Element& xml, const Element* parentTrack) const
{
    const auto track = cc::makeRef<MovementBoneData>();
    track->name = text(xml, "name");
    track->scale = number(xml, "sc", 1);
    track->delay = number(xml, "dl");
    if (track->delay > 0) track->delay -= 1;

    ParentCursor parent(parentTrack);
    for (auto* keyframe : children(&xml, "f"))
        appendAfterDurations(*track, decodeFrame(*keyframe, parent.advanceTo(track->duration)));
    unwrapSkews(*track);
    closeTrack(*track);
    return track;
}

RefPtr<FrameData> XmlReader::decodeFrame(const Element& xml, const Element* parentKeyframe) const
{
    const auto keyframe = cc::makeRef<FrameData>();
    keyframe->setPose(decodePose(xml));
    keyframe->scaleX = number(xml, "cX", 1);
    keyframe->scaleY = number(xml, "cY", 1);
    if (parentKeyframe) TransformHelp::transformFromParent(*keyframe, decodePose(*parentKeyframe));
    keyframe->zOrder = xml.IntAttribute("z");
    keyframe->tweenRotate = number(xml, "twR");
    if (auto* color = xml.FirstChildElement("colorTransform")) decodeColor(*color, *keyframe);

    keyframe->duration = frames(xml, "dr", 1);
    keyframe->displayIndex = xml.IntAttribute("dI");
    keyframe->blendFunc = blendFunc(xml.IntAttribute("bd"));
    keyframe->isTween = xml.BoolAttribute("tweenFrame", true);
    keyframe->tweenEasing = easing(xml);
    keyframe->eventName = text(xml, "evt");
    keyframe->movementName = text(xml, "mov");
    keyframe->soundName = text(xml, "sd");
    keyframe->soundEffectName = text(xml, "sdE");
    return keyframe;
}

Pose XmlReader::decodePose(const Element& xml) const
{
    return {
        .x = coordinate(xml, "x"),
        .y = -coordinate(xml, "y"),
        .skewX = number(xml, "kX") * cc::degreesToRadians,
        .skewY = -number(xml, "kY") * cc::degreesToRadians,
    };
}

RefPtr<TextureData> XmlReader::decodeTexture(const Element& xml) const
{
    const auto texture = cc::makeRef<TextureData>();
    texture->name = text(xml, "name");
    const float width = texture->width = number(xml, "width");
    const float height = texture->height = number(xml, "height");
    if (width != 0) texture->pivotX = coordinate(xml, "pX", width / 2) / width;
    if (height != 0) texture->pivotY = (height - coordinate(xml, "pY", height / 2)) / height;
    for (auto* contour : children(&xml, "con")) texture->addContourData(decodeContour(*contour));
    return texture;
}

RefPtr<ContourData> XmlReader::decodeContour(const Element& xml)
{
    const auto contour = cc::makeRef<ContourData>();
    for (auto* vertex : children(&xml, "con_vt")) contour->addVertex({number(*vertex, "x"), -number(*vertex, "y")});
    return contour;
}

Elements XmlReader::namedChildren(const Element* parent, const char* name)
{
    Elements found = children(parent, name);
    const auto hasNoName = [](const Element* child) { return !child->Attribute("name"); };
    if (std::erase_if(found, hasNoName) > 0) _file.complain("an element lacks its \"name\"");
    return found;
}

const ArmatureData* XmlReader::findArmature(const std::string& name)
{
    const ArmatureData* armature = _own.at(name);
    if (!armature && _others) armature = _others->at(name);
    if (!armature) _file.needsOtherArmatures = true;
    return armature;
}

/// From version 2 on, the attribute's name has a prefix: the name of the exporter and an underscore.
float XmlReader::coordinate(const Element& xml, const char* name, float def) const
{
    if (!_hasPrefixes) return number(xml, name, def);
    const std::string ending = std::string("_") + name;
    for (auto* attribute = xml.FirstAttribute(); attribute; attribute = attribute->Next())
        if (std::string_view(attribute->Name()).ends_with(ending)) return number(xml, attribute->Name(), def);
    return def;
}

}

ArmatureFile readXmlArmatures(std::string_view text, const std::string& path, const ArmatureDatas* others)
{
    ArmatureFile file(path);
    tinyxml2::XMLDocument document;
    if (!cc::parseXml(document, text, path)) return file;
    if (auto* root = document.RootElement()) XmlReader(file, others).decodeFile(*root);
    else file.complain("no XML element");
    return file;
}

}
