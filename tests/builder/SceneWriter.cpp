#include "tests/builder/SceneWriter.h"

#include <algorithm>
#include <bit>
#include <map>

namespace test {

namespace {

/// The fields of each type of property: float, unsigned, signed, byte, text.
constexpr std::string_view layouts[] = {"ffu", "ffu", "ff", "ff", "ffu", "f", "s", "f", "ff", "b", "tt", "t", "b",
    "bbb", "ffffffff", "bb", "uu", "t", "t", "t", "s", "tu", "tt", "t", "t", "tuu", "fu", "ff"};

std::string_view layoutOf(PropertyType type)
{
    return std::size_t(type) < std::size(layouts) ? layouts[int(type)] : "";
}

std::string gammaCode(std::uint64_t code)
{
    const int length = std::bit_width(code) - 1;
    std::string bytes(2 * length / 8 + 1, 0);
    for (int i = 0, at = length; i <= length; ++i, ++at) bytes[at / 8] |= char((code >> (length - i) & 1) << at % 8);
    return bytes;
}

std::string signedCode(std::int64_t number) { return gammaCode(number < 0 ? -2 * number : 2 * number + 1); }

std::string floatCode(float number)
{
    if (number == 0) return {0};
    if (number == int(number)) return "\4" + signedCode(int(number));
    return "\5" + std::string(reinterpret_cast<const char*>(&number), sizeof number);
}

class Writer {
public:
    explicit Writer(const SceneFile& scene) : _scene(scene) {}

    std::string write()
    {
        count(_scene.timelines);
        for (int id = 0; const Timeline& timeline : _scene.timelines) {
            put("ftus", {timeline.duration, timeline.name, id++, timeline.chained});
            count(timeline.callbacks);
            for (const Fields& callback : timeline.callbacks) put("ftu", callback);
            count(timeline.sounds);
            for (const Fields& sound : timeline.sounds) put("ftfff", sound);
        }
        put("s", {_scene.autoPlay});
        put(_scene.root);

        std::string head = "ibcc" + unsignedCode(5) + char(!_scene.controller.empty()) + unsignedCode(_texts.size());
        for (const std::string& text : _texts) head += std::string{char(text.size() >> 8), char(text.size())} + text;
        return head + _body;
    }

private:
    void count(const auto& list) { _body += unsignedCode(list.size()); }

    void put(std::string_view layout, const Fields& fields)
    {
        for (std::size_t i = 0; i < fields.size(); ++i) {
            const Field& field = fields[i];
            switch (layout.at(i)) {
            case 'f': _body += floatCode(float(field.number)); break;
            case 'u': _body += unsignedCode(unsigned(field.number)); break;
            case 's': _body += signedCode(int(field.number)); break;
            case 'b': _body += char(int(field.number)); break;
            case 't': _body += unsignedCode(numberOf(field.text)); break;
            }
        }
    }

    void put(const Record& record)
    {
        put("t", {record.className});
        if (!_scene.controller.empty()) put("t", {&record == &_scene.root ? _scene.controller : ""});
        if (record.member.empty()) put("u", {0});
        else put("ut", {int(record.memberOf), record.member});
        put(record.tracks);
        count(record.properties);
        count(record.extra);
        for (const Property& property : record.properties) put(property);
        for (const Property& property : record.extra) put(property);
        count(record.children);
        for (const Record& child : record.children) put(child);
    }

    void put(const Property& property)
    {
        put("utb", {int(property.type), property.name, property.platform});
        put(layoutOf(property.type), property.value);
    }

    void put(const std::vector<Track>& tracks)
    {
        std::map<int, std::vector<Track>> bySequence;
        for (const Track& track : tracks) bySequence[track.sequence].push_back(track);
        count(bySequence);
        for (const auto& [sequence, itsTracks] : bySequence) {
            put("u", {sequence});
            count(itsTracks);
            for (const Track& track : itsTracks) put(track);
        }
    }

    void put(const Track& track)
    {
        put("tu", {track.name, int(track.type)});
        count(track.keyframes);
        for (const Keyframe& keyframe : track.keyframes) {
            put("fu", {keyframe.time, keyframe.easing});
            if (keyframe.easing >= 2 && keyframe.easing <= 7) put("f", {keyframe.option});
            put(layoutOf(track.type), keyframe.value);
        }
    }

    std::size_t numberOf(const std::string& text)
    {
        const std::size_t number = std::ranges::find(_texts, text) - _texts.begin();
        if (number == _texts.size()) _texts.push_back(text);
        return number;
    }

    const SceneFile& _scene;
    std::vector<std::string> _texts;
    std::string _body;
};

}

std::string write(const SceneFile& scene) { return Writer(scene).write(); }

std::string unsignedCode(unsigned number) { return gammaCode(number + 1ull); }

}
