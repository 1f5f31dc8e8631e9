#include "engine/scene/sprite/SpriteFrameCache.h"

#include "engine/base/Complaint.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

namespace {

std::string withExtension(const std::string& name, const char* extension)
{
    return name.substr(0, name.rfind('.')) + extension;
}

ValueMap readSheet(const std::string& plist)
{
    auto* files = FileUtils::getInstance();
    return files->getValueMapFromFile(files->fullPathForFilename(plist));
}

/// Reads one frame. Each of the four formats has its own keys; formats 0 and 1 have no rotated frames.
SpriteFrame* readFrame(ValueMap& frame, int format, Texture2D* texture)
{
    const auto number = [&](const char* key) { return frame[key].asFloat(); };
    const auto text = [&](const char* key) { return frame[key].asString(); };
    switch (format) {
    case 0:
        return SpriteFrame::createWithTexture(texture, {number("x"), number("y"), number("width"), number("height")},
            false, {number("offsetX"), number("offsetY")},
            Size(std::abs(frame["originalWidth"].asInt()), std::abs(frame["originalHeight"].asInt())));
    case 1:
    case 2:
        return SpriteFrame::createWithTexture(texture, RectFromString(text("frame")),
            format == 2 && frame["rotated"].asBool(), PointFromString(text("offset")),
            SizeFromString(text("sourceSize")));
    default:
        return SpriteFrame::createWithTexture(texture,
            {RectFromString(text("textureRect")).origin, SizeFromString(text("spriteSize"))},
            frame["textureRotated"].asBool(), PointFromString(text("spriteOffset")),
            SizeFromString(text("spriteSourceSize")));
    }
}

}

// ---- loading

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist)
{
    if (_loadedFileNames.contains(plist)) return;
    ValueMap sheet = readSheet(plist);
    if (sheet.empty()) return complain(plist + ": no such sprite sheet");
    const std::string picture = sheet["metadata"].asValueMap()["textureFileName"].asString();
    auto* texture = TextureCache::getInstance()->addImage(
        picture.empty() ? withExtension(plist, ".png")
                        : FileUtils::getInstance()->fullPathFromRelativeFile(picture, plist));
    if (!texture) return;
    addSpriteFramesWithDictionary(std::move(sheet), texture, plist);
    _loadedFileNames.insert(plist);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, const std::string& textureFileName)
{
    if (auto* texture = TextureCache::getInstance()->addImage(textureFileName))
        addSpriteFramesWithDictionary(readSheet(plist), texture, plist, textureFileName);
}

void SpriteFrameCache::addSpriteFramesWithFile(const std::string& plist, Texture2D* texture)
{
    addSpriteFramesWithDictionary(
        readSheet(plist), texture, plist, TextureCache::getInstance()->getKeyForTexture(texture));
}

void SpriteFrameCache::addSpriteFramesWithDictionary(
    ValueMap dictionary, Texture2D* texture, const std::string& plist, const std::string& picture)
{
    const int format = dictionary["metadata"].asValueMap()["format"].asInt();
    ValueMap& frames = dictionary["frames"].asValueMap();
    if (frames.empty() || format < 0 || format > 3) return log("%s: no sprite sheet of format 0 to 3", plist.c_str());

    for (auto& [name, value] : frames) {
        auto& sources = _sources[name];
        if (_spriteFrames.at(name)) {
            if (std::ranges::find(sources, plist, &Source::plist) == sources.end()) sources.push_back({plist, picture});
            continue;
        }
        // A game may have replaced a sheet by another one with the same frame names, such as day by night. If the new
        // frames are removed, load them again from the new sheet.
        if (sources.empty() || sources.front().plist != plist) sources.assign(1, {plist, {}});
        sources.front().picture = picture;
        ValueMap& frame = value.asValueMap();
        for (const Value& alias : frame["aliases"].asValueVector()) _aliases[alias.asString()] = name;
        _spriteFrames.insert(name, readFrame(frame, format, texture));
    }
}

void SpriteFrameCache::addSpriteFrame(SpriteFrame* frame, const std::string& name)
{
    if (frame) _spriteFrames.insert(name, frame);
}

// ---- finding

SpriteFrame* SpriteFrameCache::getSpriteFrameByName(const std::string& name, bool retried)
{
    std::vector keys{name};
    if (name.find('.') == name.npos) keys = {name + ".png", name, name + (_simulatePlatform == 3 ? ".pkm" : ".pvr")};
    if (auto alias = _aliases.find(name); alias != _aliases.end()) keys.push_back(alias->second);
    for (const auto& key : keys)
        if (auto* frame = _spriteFrames.at(key)) return frame;
    if (retried) return nullptr;

    keys.push_back(withExtension(keys.back(), ".png"));
    for (const auto& key : keys) {
        const auto source = _sources.find(key);
        if (source == _sources.end()) continue;
        const auto [plist, picture] = source->second.front();
        _loadedFileNames.erase(plist);
        if (picture.empty()) addSpriteFramesWithFile(plist);
        else addSpriteFramesWithFile(plist, picture);
        return getSpriteFrameByName(name, true);
    }
    return nullptr;
}

SpriteFrame* SpriteFrameCache::requireSpriteFrame(const std::string& name)
{
    auto* frame = getSpriteFrameByName(name);
    if (!frame) complain(name + ": no such sprite frame");
    return frame;
}

// ---- removing

template<class Condition> bool SpriteFrameCache::removeIf(Condition condition)
{
    const auto size = _spriteFrames.size();
    for (auto entry = _spriteFrames.begin(); entry != _spriteFrames.end();)
        entry = condition(entry->first, entry->second) ? _spriteFrames.erase(entry) : std::next(entry);
    return _spriteFrames.size() != size;
}

void SpriteFrameCache::removeSpriteFrames()
{
    _spriteFrames.clear();
    _aliases.clear();
    _loadedFileNames.clear();
}

void SpriteFrameCache::removeUnusedSpriteFrames()
{
    const auto isUnused = [](const std::string&, SpriteFrame* frame) { return frame->getReferenceCount() == 1; };
    if (removeIf(isUnused)) _loadedFileNames.clear();
}

void SpriteFrameCache::removeSpriteFrameByName(const std::string& name)
{
    if (name.empty()) return;
    auto alias = _aliases.find(name);
    _spriteFrames.erase(alias == _aliases.end() ? name : alias->second);
    if (alias != _aliases.end()) _aliases.erase(alias);
    _loadedFileNames.clear();   // any sheet may contain the frame, and must be loaded again to bring it back
}

void SpriteFrameCache::removeSpriteFramesFromFile(const std::string& plist)
{
    ValueMap sheet = readSheet(plist);
    if (sheet.empty()) return;
    removeSpriteFramesFromDictionary(std::move(sheet));
    for (auto& [name, sources] : _sources)
        if (sources.size() > 1) std::erase_if(sources, [&](const Source& source) { return source.plist == plist; });
    _loadedFileNames.erase(plist);
}

void SpriteFrameCache::removeSpriteFramesFromDictionary(ValueMap dictionary)
{
    for (const auto& [name, frame] : dictionary["frames"].asValueMap()) _spriteFrames.erase(name);
}

void SpriteFrameCache::removeSpriteFramesFromTexture(Texture2D* texture)
{
    removeIf([texture](const std::string&, SpriteFrame* frame) { return frame->getTexture() == texture; });
}

}
