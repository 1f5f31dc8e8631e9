#include "engine/2d/particle/ParticleBatchNode.h"

#include "engine/2d/particle/ParticleSystem.h"
#include "engine/base/Log.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/renderer/texture/TextureCache.h"

namespace cc {

ParticleBatchNode* ParticleBatchNode::create(const std::string& fileImage)
{
    return createWithTexture(TextureCache::getInstance()->addImage(fileImage));
}

ParticleBatchNode* ParticleBatchNode::createWithTexture(Texture2D* texture)
{
    auto* node = autoreleased<ParticleBatchNode>();
    node->setTexture(texture);
    return node;
}

void ParticleBatchNode::setTexture(Texture2D* texture)
{
    _texture = texture;
    if (texture && _blendFunc == BlendFunc::ALPHA_PREMULTIPLIED) _blendFunc = blendFor(texture);
    setGLProgramState(GLProgramState::getOrCreateWithGLProgramName(programNameFor(texture, true)));
}

void ParticleBatchNode::addChild(Node* child, int localZOrder, int tag)
{
    auto* system = dynamic_cast<ParticleSystem*>(child);
    if (!system) return log("ParticleBatchNode: only particle systems can be in a batch");
    if (_children.empty()) _blendFunc = system->getBlendFunc();
    attachChild(_children, system, localZOrder, tag);
    sortAllChildren();   // getAtlasIndex needs the order before the next visit
}

void ParticleBatchNode::removeChildAtIndex(std::ptrdiff_t index, bool cleanup)
{
    if (index >= 0 && index < _children.size()) removeChild(_children[index], cleanup);
}

void ParticleBatchNode::reorderChild(Node* child, int localZOrder)
{
    if (localZOrder == child->getLocalZOrder()) return;
    Node::reorderChild(child, localZOrder);
    sortAllChildren();
}

}
