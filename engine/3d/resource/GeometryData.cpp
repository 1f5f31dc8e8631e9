#include "engine/3d/resource/GeometryData.h"

#include "engine/3d/core/Modules.h"
#include "engine/3d/resource/BinaryReader.h"

namespace H3D {

namespace {

constexpr const char* invalid = "Invalid geometry resource";
constexpr std::uint32_t maxVertices = 1 << 22, usualMaxJoints = 75;

struct StreamKind {
    std::uint32_t elementSize;
    const char* error;   // if the element size is wrong
};
enum Stream : std::uint32_t { Position, Normal, Tangent, Bitangent, Joints, Weights, TexCoords0, TexCoords1 };
constexpr StreamKind baseStreams[] = {{12, "Invalid position base stream"}, {6, "Invalid normal base stream"},
    {6, "Invalid tangent base stream"}, {6, "Invalid bitangent base stream"}, {4, "Invalid joint stream"},
    {4, "Invalid weight stream"}, {8, "Invalid texCoord1 stream"}, {8, "Invalid texCoord2 stream"}};
constexpr StreamKind morphStreams[] = {{12, "Invalid position morph stream"}, {12, "Invalid normal morph stream"},
    {12, "Invalid tangent morph stream"}, {12, "Invalid bitangent morph stream"}};

class GeometryReader {
public:
    GeometryReader(std::string_view file, const std::string& name, GeometryData& data)
        : _in(file), _name(name), _data(data)
    {}

    const char* read()
    {
        _in.skip(4);
        if (_in.word() != 5) return "Unsupported version of geometry file";
        readJoints();
        readVertices();
        readIndices();
        _data.morphTargets.resize(_in.count(256 + 8));
        for (MorphTarget& target : _data.morphTargets) readMorphTarget(target);
        if (_in.isCut()) fail(invalid);
        return _error;
    }

private:
    void readJoints()
    {
        _data.joints.resize(_in.count(sizeof(Matrix4f)));
        if (_data.joints.size() > usualMaxJoints)
            warn("Model has more than 75 joints; this may cause defective behavior");
        for (Joint& joint : _data.joints) {
            for (float& value : joint.invBindMatrix.m) value = _in.number();
            _data.skeletonBox.include(translationOf(joint.invBindMatrix.getInversed()));
        }
        if (_data.joints.empty()) _data.joints.emplace_back();   // so that each vertex has a joint
    }

    void readVertices()
    {
        const std::uint32_t streams = _in.count(8), count = _in.count(1);
        if (count > maxVertices) return fail(invalid);
        _data.positions.resize(count);
        _data.tangents.resize(count);
        _data.statics.resize(count);
        _bitangents.resize(count);
        readStreams(streams, count, baseStreams, "Ignoring unsupported vertex base stream",
            [&](Stream stream, std::uint32_t i) { readVertexElement(stream, i); });
        for (std::uint32_t i = 0; i < count; ++i) {
            auto& [normal, tangent, handedness] = _data.tangents[i];
            handedness = cross(normal, tangent).dot(_bitangents[i]) < 0 ? -1 : 1;
        }
    }

    void readVertexElement(Stream stream, std::uint32_t i)
    {
        const auto part = [&] { return std::int16_t(_in.little<std::uint16_t>()) / 32767.0f; };
        const auto direction = [&] { return Vec3f{part(), part(), part()}; };
        const auto bytes = [&](float unit) {
            std::array<float, 4> values;
            for (float& value : values) value = _in.little<std::uint8_t>() / unit;
            return values;
        };
        switch (stream) {
        case Position: _data.positions[i] = _in.vector(); break;
        case Normal: _data.tangents[i].normal = direction(); break;
        case Tangent: _data.tangents[i].tangent = direction(); break;
        case Bitangent: _bitangents[i] = direction(); break;
        case Joints: _data.statics[i].joints = bytes(1); break;
        case Weights: _data.statics[i].weights = bytes(255); break;
        case TexCoords0: _data.statics[i].texCoords0 = {_in.number(), _in.number()}; break;
        case TexCoords1: _data.statics[i].texCoords1 = {_in.number(), _in.number()}; break;
        }
    }

    void readIndices()
    {
        _data.indices.resize(_in.count(4));
        for (std::uint32_t& index : _data.indices) index = _data.positions.empty() ? _in.word() : readVertexIndex();
    }

    void readMorphTarget(MorphTarget& target)
    {
        target.name = _in.name();
        target.diffs.resize(_in.count(4));
        for (MorphDiff& diff : target.diffs) diff.vertexIndex = readVertexIndex();
        readStreams(_in.count(8), target.diffs.size(), morphStreams, "Ignoring unsupported vertex morph stream",
            [&](Stream stream, std::uint32_t i) {
                constexpr Vec3f MorphDiff::*fields[] = {&MorphDiff::position, &MorphDiff::normal, &MorphDiff::tangent};
                const Vec3f difference = _in.vector();
                if (stream != Bitangent) target.diffs[i].*fields[stream] = difference;
            });
    }

    void readStreams(std::uint32_t streams, std::uint32_t elements, std::span<const StreamKind> kinds,
        const char* warning, auto readElement)
    {
        while (streams-- > 0 && !_in.isCut()) {
            const std::uint32_t id = _in.word(), elementSize = _in.word();
            if (_in.isCut()) return;
            if (id >= kinds.size()) {
                warn(warning);
                _in.skip(std::uint64_t(elements) * elementSize);
            } else if (elementSize != kinds[id].elementSize) {
                fail(kinds[id].error);
            } else {
                for (std::uint32_t i = 0; i < elements; ++i) readElement(Stream(id), i);
            }
        }
    }

    std::uint32_t readVertexIndex()
    {
        const std::uint32_t index = _in.word();
        if (index >= _data.positions.size()) fail(invalid);
        return index;
    }

    void warn(const char* text)
    {
        Modules::log().write(LogMessage::Warning, "Geometry resource '%s': %s", _name.c_str(), text);
    }

    /// Keeps only the first error. Skips the rest of the file, so that everything that is read afterwards is empty.
    void fail(const char* error)
    {
        if (!_error) _error = error;
        _in.skip(_in.rest().size() + 1);
    }

    BinaryReader _in;
    const std::string& _name;
    GeometryData& _data;
    std::vector<Vec3f> _bitangents;
    const char* _error = nullptr;
};

}

const char* GeometryData::read(std::string_view file, const std::string& name)
{
    if (file.size() < 8 || !file.starts_with("H3DG")) return invalid;
    return GeometryReader(file, name, *this).read();
}

}
