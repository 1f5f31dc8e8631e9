#include "engine/3d/sprite/ObjLoader.h"

#include "engine/base/Log.h"
#include "engine/base/Scanning.h"
#include "engine/file/FileUtils.h"

#include <cstdlib>
#include <optional>
#include <span>

namespace cc {

namespace {

using material_t = ObjLoader::material_t;

/// Calls `read` with the keyword and the rest of each line that has both.
template<class Read> void forEachStatement(std::string_view text, Read read)
{
    while (!text.empty()) {
        std::string_view line = takeUntil(text, "\n");
        line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
        if (line.starts_with('#') || line.find_first_of(" \t") == line.npos) continue;
        const std::string_view keyword = takeUntil(line, " \t");
        read(keyword, line);
    }
}

/// Missing or invalid numbers are read as 0.
template<std::size_t count> std::array<float, count> readFloats(std::string_view words)
{
    std::array<float, count> numbers;
    for (float& number : numbers) number = std::strtof(std::string(takeWord(words)).c_str(), nullptr);
    return numbers;
}

/// Names may contain spaces, and may be in quotes. Without quotes, a name ends before a comment or, if more names may
/// follow, after the extension.
std::string_view takeName(std::string_view& text, std::string_view extension = {})
{
    text = trim(text);
    if (text.starts_with('"')) return text.remove_prefix(1), takeUntil(text, "\"");
    std::string_view name = trim(text.substr(0, std::min(text.find(" #"), text.find("\t#"))));
    const auto end = extension.empty() ? name.npos : name.find(std::string(extension) + ' ');
    if (end != name.npos) name = name.substr(0, end + extension.size());
    text.remove_prefix(name.size());
    return name;
}

/// Some tools separate folders by backslashes.
std::string pathOf(std::string_view name)
{
    std::string path(name);
    std::ranges::replace(path, '\\', '/');
    return path;
}

/// The name of a texture. Options before it, such as "-s 1 1 1" or "-clamp on", are ignored.
std::string pictureIn(std::string_view rest)
{
    const auto isNumber = [](std::string_view word) { return word.find_first_not_of("+-.0123456789") == word.npos; };
    for (rest = trim(rest); rest.starts_with('-') && rest.find_first_of(whiteSpace) != rest.npos; rest = trim(rest)) {
        takeWord(rest);
        takeWord(rest);
        for (auto next = rest; isNumber(takeWord(next)) && !next.empty();) rest = next;
    }
    return pathOf(rest.starts_with('"') ? takeName(rest) : rest);
}

void readProperty(material_t& material, std::string_view keyword, std::string_view rest)
{
    if (keyword == "Ka") material.ambient = readFloats<3>(rest);
    else if (keyword == "Kd") material.diffuse = readFloats<3>(rest);
    else if (keyword == "Ks") material.specular = readFloats<3>(rest);
    else if (keyword == "Kt") material.transmittance = readFloats<3>(rest);
    else if (keyword == "Ke") material.emission = readFloats<3>(rest);
    else if (keyword == "Ns") material.shininess = readFloats<1>(rest)[0];
    else if (keyword == "Ni") material.ior = readFloats<1>(rest)[0];
    else if (keyword == "d" || keyword == "Tr") material.dissolve = readFloats<1>(rest)[0];
    else if (keyword == "illum") material.illum = leadingInt(takeWord(rest));
    else if (keyword == "map_Ka") material.ambient_texture = pictureIn(rest);
    else if (keyword == "map_Kd") material.diffuse_texture = pictureIn(rest);
    else if (keyword == "map_Ks") material.specular_texture = pictureIn(rest);
    else if (keyword == "map_Ns") material.normal_texture = pictureIn(rest);
    else material.unknown_parameters.emplace(keyword, rest);
}

/// A corner of a face: indices in the lists of the file, which have not been checked yet.
struct vertex_index {
    using Index = std::optional<std::size_t>;
    Index position, texcoord, normal;
    auto operator<=>(const vertex_index&) const = default;
};

/// Indices in the file start at 1. Negative ones count from the end of the list so far.
std::size_t readIndex(std::string_view digits, std::size_t count)
{
    const int number = leadingInt(digits);
    return number < 0 ? count + number : std::max(number - 1, 0);
}

/// Copies an entry of the file's list to the vertex. A vertex without an index gets zeros. False if there is no such
/// entry.
template<std::size_t size>
bool copyEntry(const std::vector<std::array<float, size>>& from, vertex_index::Index index, std::vector<float>& to,
    std::size_t vertex)
{
    if (index && *index >= from.size()) return false;
    if (index || !to.empty()) to.resize((vertex + 1) * size);
    if (index) std::ranges::copy(from[*index], &to[vertex * size]);
    return true;
}

/// Reads an OBJ file.
class ObjReader {
public:
    ObjReader(ObjLoader::shapes_t& model, std::string mtlBasePath) : _model(model), _mtlBasePath(std::move(mtlBasePath))
    {}

    std::string read(std::string_view text)
    {
        forEachStatement(text, [this](auto keyword, auto rest) { readStatement(keyword, rest); });
        closeGroup();
        return _error;
    }

private:
    void readStatement(std::string_view keyword, std::string_view rest)
    {
        if (keyword == "v") _positions.push_back(readFloats<3>(rest));
        else if (keyword == "vn") _normals.push_back(readFloats<3>(rest));
        else if (keyword == "vt") _texcoords.push_back(readFloats<2>(rest));
        else if (keyword == "f") readFace(rest);
        else if (keyword == "usemtl") useMaterial(takeName(rest));
        else if (keyword == "mtllib") readLibraries(rest);
        else if (keyword == "o" || keyword == "g") beginGroup(takeWord(rest));
    }

    /// Splits the face into a fan of triangles.
    void readFace(std::string_view corners)
    {
        const vertex_index first = readCorner(takeWord(corners));
        vertex_index previous = readCorner(takeWord(corners));
        for (auto word = takeWord(corners); !word.empty(); word = takeWord(corners)) {
            const vertex_index next = readCorner(word);
            _corners.insert(_corners.end(), {first, previous, next});
            previous = next;
        }
    }

    /// "1", "1/2", "1//3" or "1/2/3".
    vertex_index readCorner(std::string_view word) const
    {
        vertex_index corner;
        corner.position = readIndex(takeUntil(word, "/"), _positions.size());
        if (const auto digits = takeUntil(word, "/"); !digits.empty())
            corner.texcoord = readIndex(digits, _texcoords.size());
        if (!word.empty()) corner.normal = readIndex(word, _normals.size());
        return corner;
    }

    void useMaterial(std::string_view name)
    {
        const auto found = _materials.find(name);
        _material = found == _materials.end() ? std::make_shared<material_t>() : found->second;
    }

    void readLibraries(std::string_view names)
    {
        _materials.clear();
        for (names = trim(names); !names.empty() && !names.starts_with('#'); names = trim(names)) {
            const std::string file = pathOf(takeName(names, ".mtl"));
            ObjLoader::Materials materials;
            if (LoadMtl(materials, file, _mtlBasePath).empty()) {
                _materials.merge(materials);
            } else {
                log("%s%s: no such file of materials", _mtlBasePath.c_str(), file.c_str());
                _corners.clear();
            }
        }
    }

    void beginGroup(std::string_view name)
    {
        closeGroup();
        _groupName = name;
    }

    void closeGroup()
    {
        if (_corners.empty()) return;
        auto& shape = _model.shapes.emplace_back(_groupName, _material);
        for (const vertex_index& corner : std::exchange(_corners, {}))
            if (_error.empty()) shape.indices.push_back(vertexOf(corner));
    }

    /// Equal corners share one vertex.
    std::uint16_t vertexOf(const vertex_index& corner)
    {
        const auto [known, isNew] = _vertices.try_emplace(corner, _vertices.size());
        const std::size_t vertex = known->second;
        if (!isNew) return vertex;
        if (vertex >= ObjLoader::maxVertices) {
            _error = "more than " + std::to_string(ObjLoader::maxVertices) + " vertices";
        } else if (!copyEntry(_positions, corner.position, _model.positions, vertex) ||
                   !copyEntry(_normals, corner.normal, _model.normals, vertex) ||
                   !copyEntry(_texcoords, corner.texcoord, _model.texcoords, vertex)) {
            _error = "a face refers to a missing vertex";
        }
        return vertex;
    }

    ObjLoader::shapes_t& _model;
    std::string _mtlBasePath;
    std::string _error;
    std::vector<std::array<float, 3>> _positions, _normals;
    std::vector<std::array<float, 2>> _texcoords;
    std::map<vertex_index, std::size_t> _vertices;
    ObjLoader::Materials _materials;

    // The current group.
    std::string _groupName;
    std::shared_ptr<const material_t> _material = std::make_shared<material_t>();
    std::vector<vertex_index> _corners;   // three for each triangle
};

}

std::string ObjLoader::LoadObj(shapes_t& shapes, const std::string& filename, const std::string& mtlBasePath)
{
    shapes = {};
    std::string error = ObjReader(shapes, mtlBasePath).read(FileUtils::getInstance()->getStringFromFile(filename));
    if (!error.empty()) shapes = {};
    return error;
}

std::string LoadMtl(ObjLoader::Materials& materials, const std::string& filename, const std::string& mtlBasePath)
{
    materials.clear();
    const std::string path = mtlBasePath + filename;
    const std::string text = FileUtils::getInstance()->getStringFromFile(path);
    if (text.empty() && !FileUtils::getInstance()->isFileExist(path)) return "Cannot open file [" + path + "]\n";

    std::shared_ptr<material_t> material;
    const auto begin = [&](std::string_view name) {
        material = std::make_shared<material_t>();
        material->name = name;
        materials.emplace(name, material);   // the first material with a name is used
    };
    begin("");
    forEachStatement(text, [&](std::string_view keyword, std::string_view rest) {
        if (keyword == "newmtl") begin(takeName(rest));
        else readProperty(*material, keyword, rest);
    });
    return {};
}

}
