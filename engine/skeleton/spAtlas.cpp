#include "engine/skeleton/spAtlas.h"

#include "engine/base/Complaint.h"
#include "engine/base/Scanning.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"

namespace sp {

namespace {

constexpr std::string_view formatNames[]{
    "Alpha", "Intensity", "LuminanceAlpha", "RGB565", "RGBA4444", "RGB888", "RGBA8888"};
constexpr std::string_view filterNames[]{"Nearest", "Linear", "MipMap", "MipMapNearestNearest", "MipMapLinearNearest",
    "MipMapNearestLinear", "MipMapLinearLinear"};

/// The index of the last name that begins with this text, or -1.
int indexOf(std::span<const std::string_view> names, std::string_view beginning)
{
    int index = int(names.size()) - 1;
    while (index >= 0 && !names[index].starts_with(beginning)) --index;
    return index;
}

/// The values of a line such as "size: 12, 34".
struct Tuple {
    std::array<std::string_view, 4> values;
    int count = 0;

    int operator[](int i) const { return cc::leadingInt(values[i]); }
    std::array<int, 4> numbers() const { return {(*this)[0], (*this)[1], (*this)[2], (*this)[3]}; }
};

/// Reads an atlas line by line. The meaning of a line depends only on its position; its key is ignored. A malformed
/// line reads as empty, and the number of the first one is stored.
class Lines {
public:
    explicit Lines(std::string_view text) : _rest(text) {}
    bool atEnd() const { return _rest.empty(); }
    int firstMalformed() const { return _firstMalformed; }   // counted from 1; 0 for none

    std::string_view next()
    {
        ++_number;
        return cc::trim(cc::takeUntil(_rest, "\n"));
    }
    std::string_view value()
    {
        std::string_view line = next();
        demand(line.find(':') != line.npos);
        cc::takeUntil(line, ":");
        return cc::trim(line);
    }
    Tuple tuple()
    {
        Tuple tuple;
        for (std::string_view rest = value(); !rest.empty() && tuple.count < 4;)
            tuple.values[tuple.count++] = cc::trim(cc::takeUntil(rest, ","));
        demand(tuple.count > 0);
        return tuple;
    }
    std::pair<int, int> pair()
    {
        const Tuple both = tuple();
        demand(both.count == 2);
        return {both[0], both[1]};
    }

private:
    void demand(bool isWellFormed)
    {
        if (!isWellFormed && !_firstMalformed) _firstMalformed = _number;
    }

    std::string_view _rest;
    int _number = 0, _firstMalformed = 0;
};

spAtlasPage readPage(Lines& lines, std::string_view name)
{
    spAtlasPage page;
    page.name = name;
    std::string_view format = lines.value();
    if (format.find(',') != format.npos) format = lines.value();   // newer packers first write the size of the page
    page.format = indexOf(formatNames, format);
    const Tuple filters = lines.tuple();
    page.minFilter = indexOf(filterNames, filters.values[0]);
    page.magFilter = filters.count > 1 ? indexOf(filterNames, filters.values[1]) : page.minFilter;
    if (const std::string_view repeat = lines.value(); repeat != "none") {
        page.uWrap = repeat.starts_with('y') ? spAtlasPage::CLAMP : spAtlasPage::REPEAT;
        page.vWrap = repeat.starts_with('x') ? spAtlasPage::CLAMP : spAtlasPage::REPEAT;
    }
    return page;
}

bool createTexture(spAtlasPage& page, const std::string& path)
{
    page.texture = cc::TextureCache::getInstance()->addImage(path);
    page.program = cc::GLProgramState::getOrCreateWithGLProgramName(cc::programNameFor(page.texture, false));
    return page.texture && page.program;
}

void setTextureRectangle(spAtlasRegion& region)
{
    const cc::Size page = region.page->texture->getContentSizeInPixels();
    const float across = region.rotate ? region.height : region.width;
    const float down = region.rotate ? region.width : region.height;
    region.uLeft = region.x / page.width;
    region.vTop = region.y / page.height;
    region.uRight = (region.x + across) / page.width;
    region.vBottom = (region.y + down) / page.height;
}

spAtlasRegion readRegion(Lines& lines, const spAtlasPage& page)
{
    spAtlasRegion region;
    region.page = &page;
    region.rotate = std::string_view("true").starts_with(lines.value());
    std::tie(region.x, region.y) = lines.pair();
    std::tie(region.width, region.height) = lines.pair();
    setTextureRectangle(region);

    Tuple tuple = lines.tuple();
    for (auto* optional : {&region.splits, &region.pads}) {
        if (tuple.count < 4) break;
        *optional = tuple.numbers();
        tuple = lines.tuple();
    }
    region.untrimmedWidth = tuple[0];
    region.untrimmedHeight = tuple[1];
    tuple = lines.tuple();
    region.offsetX = tuple[0];
    region.offsetY = tuple[1];
    region.index = cc::leadingInt(lines.value());
    return region;
}

std::string folderOf(const std::string& path)
{
    const std::size_t slash = path.find_last_of("/\\");
    return slash == path.npos ? "" : path.substr(0, slash) + '/';
}

}

std::unique_ptr<spAtlas> spAtlas::readAtlasFile(const std::string& path)
{
    const cc::Data file = cc::FileUtils::getInstance()->getDataFromFile(path);
    if (!file.isNull()) return readAtlas(file.text(), path);
    cc::complain("Unable to read atlas file: " + path);
    return nullptr;
}

std::unique_ptr<spAtlas> spAtlas::readAtlas(std::string_view text, const std::string& path)
{
    auto atlas = std::make_unique<spAtlas>();
    if (text.starts_with(cc::byteOrderMark)) text.remove_prefix(cc::byteOrderMark.size());
    spAtlasPage* page = nullptr;   // the current page; an empty line ends it
    for (Lines lines(text); !lines.atEnd();) {
        const std::string_view name = lines.next();
        if (name.empty()) page = nullptr;
        else if (page) atlas->_regions.emplace(name, readRegion(lines, *page));
        else page = &atlas->_pages.emplace_back(readPage(lines, name));

        if (lines.firstMalformed()) {
            cc::log("%s: line %d is malformed", path.c_str(), lines.firstMalformed());
            return nullptr;
        }
        if (page && !page->texture && !createTexture(*page, folderOf(path) + page->name)) return nullptr;
    }
    return atlas;
}

const spAtlasRegion* spAtlas::findRegion(std::string_view name) const
{
    const auto found = _regions.find(name);
    return found == _regions.end() ? nullptr : &found->second;
}

}
