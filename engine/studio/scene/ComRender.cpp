#include "engine/studio/scene/ComRender.h"

#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/2d/tilemap/TMXTiledMap.h"
#include "engine/armature/Armature.h"
#include "engine/armature/ArmatureDataManager.h"
#include "engine/base/Complaint.h"
#include "engine/base/Log.h"
#include "engine/scene/sprite/Sprite.h"
#include "engine/scene/sprite/SpriteFrameCache.h"
#include "engine/studio/layout/GUIReader.h"
#include "engine/studio/scene/ComponentEntry.h"

namespace ccs {

using namespace cc;
using std::string;

namespace {

Node* createParticles(const string& file, Json)
{
    auto* particles = ParticleSystemQuad::create(file);
    if (particles) particles->setPosition(Vec2::ZERO);   // the position comes from the game object, not from the file
    return particles;
}

Node* createArmature(const string& file, Json entry)
{
    const JsonDocument document = readJson(file);
    if (!document) {
        log("read json file[%s] error!\n", file.c_str());
        return nullptr;
    }
    const Json first = document.at("armature_data").at(0);
    if (!first.hasText("name")) return nullptr;

    ArmatureDataManager::getInstance()->addArmatureFileInfo(file);
    auto* armature = Armature::create(first.text("name"));
    if (armature && armature->getAnimation() && entry.hasText("selectedactionname"))
        armature->getAnimation()->play(entry.text("selectedactionname"), -1, -1);
    return armature;
}

struct FileKind {
    std::string_view className;
    std::string_view extension;   // the path must contain it
    Node* (*create)(const string& file, Json entry);
};

constexpr FileKind fileKinds[] = {
    {"CCSprite", ".png", [](const string& file, Json) -> Node* { return Sprite::create(file); }},
    {"CCTMXTiledMap", ".tmx", [](const string& file, Json) -> Node* { return TMXTiledMap::create(file); }},
    {"CCParticleSystemQuad", ".plist", createParticles},
    {"CCArmature", "", createArmature},
    {"GUIComponent", "",
        [](const string& file, Json) -> Node* { return GUIReader::getInstance()->widgetFromJsonFile(file); }},
};

Node* createFromFile(const ComponentEntry& entry)
{
    const string className = entry.getClassName(), file = entry.getFilePath();
    for (const FileKind& kind : fileKinds) {
        if (kind.className != className) continue;
        if (file.find(kind.extension) != file.npos) return kind.create(file, entry);
        complain(file + ": a " + className + " in a scene needs a file of the type " + string(kind.extension));
    }
    return nullptr;
}

Node* createFromSheet(const ComponentEntry& entry)
{
    const string sheet = entry.getSheetPath();
    const auto extension = sheet.rfind(".plist");
    if (entry.getClassName() != "CCSprite" || extension == sheet.npos) return nullptr;
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet, sheet.substr(0, extension) + ".png");
    return Sprite::createWithSpriteFrameName(entry.getFrameName());
}

Node* createNode(const ComponentEntry& entry)
{
    if (entry.getResourceType() == ComponentEntry::ResourceType::SPRITE_FRAME) return createFromSheet(entry);
    return entry.namesFile() ? createFromFile(entry) : nullptr;
}

}

ComRender* ComRender::create(Node* node, const string& name)
{
    auto* component = autoreleased<ComRender>();
    component->setNode(node);
    component->setName(name);
    return component;
}

void ComRender::setNode(Node* node)
{
    if (node == _node) return;
    onExit();
    _node = node;
    onEnter();
}

void ComRender::onEnter()
{
    if (_owner && _node) _owner->addChild(_node);
}

void ComRender::onExit()
{
    if (_owner && _node) _owner->removeChild(_node, true);
}

bool ComRender::serialize(const Json& json)
{
    const ComponentEntry entry(json);
    if (!entry.isValid()) return false;
    setName(entry.getName());
    Node* node = createNode(entry);
    if (node) setNode(node);
    return node;
}

}
