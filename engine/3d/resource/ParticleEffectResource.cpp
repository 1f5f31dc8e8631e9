#include "engine/3d/resource/ParticleEffectResource.h"

#include "engine/3d/core/XMLDoc.h"

#include <algorithm>

namespace H3D {

namespace {

constexpr int maxAnchors = 1024;

enum Elem { ParticleElem = 800, RandomRotationElem = 820, MoveToCenterElem };
enum Param { ChanEnabledF = 808, ChanAnchorF, PartLifeMinF, PartLifeMaxF, ChanStartMinF, ChanStartMaxF, ChanEndRateF };
enum AnchorComponent { Percent = 1, Value };

/// The names of the channels in files, and their numbers for scripts, in the order of ParticleChannel::Name.
constexpr struct ChannelName {
    const char* inFiles;
    int elem;
    bool isReadable = true;
} channelNames[] = {{"moveVel", 801}, {"rotVel", 802}, {"drag", 815}, {"size", 803}, {"colR", 804}, {"colG", 805},
    {"colB", 806}, {"colA", 807}, {"tangSpeed", 818, false}, {"radialSpeed", 819, false}, {"stretchScale", 816},
    {"resistFactor", 817, false}};

/// ParticleChannel::count if the element is no channel.
int findChannel(int elem) { return std::ranges::find(channelNames, elem, &ChannelName::elem) - channelNames; }

bool setAnchor(std::vector<anchorPair>& anchors, int index, int component, float value)
{
    if (index < 0 || index >= maxAnchors) return false;
    if (index >= std::ssize(anchors)) anchors.resize(index + 1);
    if (component == Percent) anchors[index].percent = value;
    if (component == Value) anchors[index].value = value;
    return true;
}

}

float ParticleChannel::colorAt(float start, float age) const
{
    if (!enabled || anchors.empty()) return at(start, age);
    for (std::size_t i = 1; i < anchors.size(); ++i) {
        const anchorPair &from = anchors[i - 1], &to = anchors[i];
        if (age >= from.percent && age <= to.percent && from.percent < to.percent)
            return from.value + (age - from.percent) * (to.value - from.value) / (to.percent - from.percent);
    }
    return anchors.back().value;
}

std::optional<int> ParticleEffectResource::getElemCount(int elem) const
{
    const bool isChannel = findChannel(elem) < ParticleChannel::count;
    if (isChannel || elem == ParticleElem || elem == RandomRotationElem || elem == MoveToCenterElem) return 1;
    return {};
}

bool ParticleEffectResource::setElemParamI(const ElemParam& which, int value)
{
    if (which.elem == RandomRotationElem) _settings.randomRotation = value >= 1;
    else if (which.elem == MoveToCenterElem) _settings.moveToCenter = value >= 1;
    else return false;
    return true;
}

std::optional<float> ParticleEffectResource::getElemParamF(const ElemParam& which) const
{
    if (which.is(ParticleElem, PartLifeMinF)) return _settings.lifeMin;
    if (which.is(ParticleElem, PartLifeMaxF)) return _settings.lifeMax;
    const int index = findChannel(which.elem);
    if (index == ParticleChannel::count || !channelNames[index].isReadable) return {};

    const ParticleChannel& channel = _settings.channels[index];
    const anchorPair* anchor = which.in(channel.anchors, which.elem, ChanAnchorF);
    if (anchor && which.component == Percent) return anchor->percent;
    if (anchor && which.component == Value) return anchor->value;
    switch (which.param) {
    case ChanEnabledF: return channel.enabled;
    case ChanStartMinF: return channel.startMin;
    case ChanStartMaxF: return channel.startMax;
    case ChanEndRateF: return channel.endRate;
    default: return {};
    }
}

bool ParticleEffectResource::setElemParamF(const ElemParam& which, float value)
{
    if (which.is(ParticleElem, PartLifeMinF)) {
        _settings.lifeMin = value;
        return true;
    }
    if (which.is(ParticleElem, PartLifeMaxF)) {
        _settings.lifeMax = value;
        return true;
    }
    const int index = findChannel(which.elem);
    if (index == ParticleChannel::count) return false;

    ParticleChannel& channel = _settings.channels[index];
    switch (which.param) {
    case ChanEnabledF: channel.enabled = value != 0; return true;
    case ChanAnchorF: return setAnchor(channel.anchors, which.index, which.component, value);
    case ChanStartMinF: channel.startMin = value; return true;
    case ChanStartMaxF: channel.startMax = value; return true;
    case ChanEndRateF: channel.endRate = value; return true;
    default: return false;
    }
}

bool ParticleEffectResource::parse(std::string_view data)
{
    const XMLDoc document(data);
    const XMLNode root = document.root();
    if (!root) return raiseError("XML parsing error");
    if (root.name() != "ParticleEffect") return raiseError("Not a particle effect resource file");

    _settings.lifeMin = root.number("lifeMin");
    _settings.lifeMax = root.number("lifeMax");
    for (const XMLNode& channel : root.children("ChannelOverLife")) readChannel(channel);
    for (const XMLNode& box : root.children("Checked")) {
        if (box.says("checkBox", "randomRotate")) _settings.randomRotation = box.number("CheckValue") >= 1;
        if (box.says("checkBox", "MoveToCenter")) _settings.moveToCenter = box.number("CheckValue") >= 1;
    }
    return true;
}

void ParticleEffectResource::readChannel(const XMLNode& element)
{
    const auto* name =
        std::ranges::find_if(channelNames, [&](auto& name) { return element.says("channel", name.inFiles); });
    if (name == std::end(channelNames)) return;
    ParticleChannel& channel = _settings.channels[name - channelNames];
    channel.startMin = element.number("startMin");
    channel.startMax = element.number("startMax");
    channel.endRate = element.number("endRate", 1);
    channel.enabled = element.number("checked") != 0;
    const int count = channel.enabled ? element.integer("AnchorCount") : 0;
    for (int i = 1; i <= count && channel.anchors.size() < maxAnchors; ++i) {
        const std::string point = "AnchorPoint" + std::to_string(i);
        channel.anchors.push_back(
            {element.number((point + "_percent").c_str()), element.number((point + "_value").c_str())});
    }
}

}
