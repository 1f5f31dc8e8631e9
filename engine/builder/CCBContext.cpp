#include "engine/builder/CCBContext.h"

#include "engine/builder/CCBParser.h"
#include "engine/builder/NodeLoaderLibrary.h"
#include "engine/file/FileUtils.h"
#include "engine/renderer/texture/TextureCache.h"
#include "engine/scene/sprite/SpriteFrameCache.h"

namespace ccb {

using namespace cc;

void CCBLoad::add(Document document)
{
    if (documents.empty() || documents.back().root != document.root) return documents.push_back(std::move(document));
    // If the root of a file is an embedded file, both have the same root node. The manager of the outer file replaces
    // that of the embedded one.
    documents.back().manager->setRootNode(nullptr);
    documents.back().manager = document.manager;
}

void CCBLoad::dropFrom(std::size_t firstDocument)
{
    for (; documents.size() > firstDocument; documents.pop_back())
        documents.back().root->cleanup();   // the paused actions of its timeline would keep it alive forever
}

SpriteFrame* CCBContext::findSpriteFrame(const std::string& sheet, const std::string& name) const
{
    if (name.empty()) return nullptr;
    if (sheet.empty()) {
        Texture2D* texture = TextureCache::getInstance()->addImage(_load.rootPath + name);
        return texture ? SpriteFrame::createWithTexture(texture, {Vec2::ZERO, texture->getContentSize()}) : nullptr;
    }
    auto* frames = SpriteFrameCache::getInstance();
    frames->addSpriteFramesWithFile(_load.rootPath + sheet);
    return frames->requireSpriteFrame(name);
}

Node* CCBContext::readEmbeddedFile(const std::string& file, const Size& parentSize)
{
    if (_load.excess) return nullptr;
    // The name has the extension of the editor's own file, not that of the exported one.
    const std::string name = _load.rootPath + file.substr(0, file.rfind('.')) + ".ccbi";
    CCBParser parser(_load, name, autoreleased<CCBAnimationManager>());
    Node* root = parser.read(FileUtils::getInstance()->getDataFromFile(name), parentSize);
    if (root && _isJSControlled) _ownerLists.append(parser.getOwnerLists());
    return root;
}

bool CCBContext::allowsOverride(const Node* embeddedRoot, const std::string& property) const
{
    const auto& documents = _load.documents;
    const auto found = std::find_if(
        documents.rbegin(), documents.rend(), [=](const auto& document) { return document.root == embeddedRoot; });
    return found != documents.rend() && found->overridable.contains(property);
}

Ref* CCBContext::getTarget(TargetType type) const
{
    return chooseTarget(type, _animationManager->getRootNode(), _load.owner);
}

void CCBContext::listOutlet(TargetType target, const std::string& name, Node* node)
{
    ScriptLists& lists = listsFor(target);
    lists.outletNames.emplace_back(name);
    lists.outletNodes.add(node, _animationManager->getRootNode());
}

void CCBContext::listCallback(TargetType target, const std::string& name, Node* node, int controlEvents)
{
    ScriptLists& lists = listsFor(target);
    lists.callbackNames.emplace_back(name);
    lists.callbackNodes.add(node, _animationManager->getRootNode());
    lists.callbackControlEvents.emplace_back(controlEvents);
}

ScriptLists& CCBContext::listsFor(TargetType target)
{
    return target == TargetType::DOCUMENT_ROOT ? _animationManager->getDocumentLists() : _ownerLists;
}

}
