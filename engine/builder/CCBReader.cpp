#include "engine/builder/CCBReader.h"

#include "engine/base/Log.h"
#include "engine/builder/CCBParser.h"
#include "engine/builder/NodeLoaderLibrary.h"
#include "engine/file/FileUtils.h"
#include "engine/math/View.h"

namespace ccb {

using namespace cc;

CCBReader::CCBReader(NodeLoaderLibrary* library, CCBMemberVariableAssigner* assigner, CCBSelectorResolver* resolver,
    NodeLoaderListener* listener)
    : _library(library), _assigner(assigner), _resolver(resolver), _listener(listener)
{
    forget();
}

CCBReader::CCBReader(CCBReader* parent) : CCBReader()
{
    if (!parent) return;
    _library = parent->_library;
    _assigner = parent->_assigner;
    _resolver = parent->_resolver;
    _listener = parent->_listener;
    _rootPath = parent->_rootPath;
}

CCBReader::~CCBReader() = default;

Node* CCBReader::readNodeGraphFromFile(const std::string& file, Ref* owner)
{
    return readNodeGraphFromFile(file, owner, View::size);
}

Node* CCBReader::readNodeGraphFromFile(const std::string& file, Ref* owner, const Size& parentSize)
{
    if (file.empty()) return nullptr;
    const std::string name = file.ends_with(".ccbi") ? file : file + ".ccbi";
    return read(name, FileUtils::getInstance()->getDataFromFile(name), owner, parentSize);
}

Node* CCBReader::readNodeGraphFromData(const Data& data, Ref* owner, const Size& parentSize)
{
    return read("scene data", data, owner, parentSize);
}

void CCBReader::addDocumentCallbackControlEvents(int events)
{
    if (_animationManager) _animationManager->addDocumentCallbackControlEvents(events);
}

Node* CCBReader::read(const std::string& name, const Data& data, Ref* owner, const Size& parentSize)
{
    if (!_library) {
        log("%s: the reader has no node loaders", name.c_str());
        return nullptr;
    }
    if (_hasRead || !_animationManager) forget();
    _hasRead = true;
    CCBLoad load{_library, _assigner, _resolver, _listener, _rootPath, owner};
    CCBParser parser(load, name, _animationManager);
    Node* root = parser.read(data, parentSize);
    if (load.excess) log("%s: %s", name.c_str(), load.excess);

    forget();
    _owner = owner;
    if (!root) return nullptr;
    _animationManager = &parser.getAnimationManager();
    _ownerLists = parser.getOwnerLists();
    for (const CCBLoad::Document& document : load.documents) {
        document.root->setUserObject(document.manager);
        if (!parser.isJSControlled()) continue;
        _roots.pushBack(document.root);
        _managers.pushBack(document.manager);
    }
    return root;
}

void CCBReader::forget()
{
    _ownerLists = {};
    _roots.clear();
    _managers.clear();
    _animationManager = makeRef<CCBAnimationManager>();
    _animationManager->setRootContainerSize(View::size);
}

}
