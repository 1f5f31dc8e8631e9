#include "engine/armature/BatchNode.h"

#include "engine/armature/Armature.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"

namespace ccs {

BatchNode* BatchNode::create() { return cc::createWithInit<BatchNode>(); }

bool BatchNode::init()
{
    setGLProgramState(
        cc::GLProgramState::getOrCreateWithGLProgramName(cc::GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR));
    return true;
}

void BatchNode::draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated)
{
    bool isInGroup = false;
    for (std::ptrdiff_t i = 0; i < _children.size(); ++i) {
        const bool isArmature = dynamic_cast<Armature*>(_children[i]);
        if (isArmature && !isInGroup) renderer->pushGroup({.globalOrder = _globalZOrder});
        if (!isArmature && isInGroup) renderer->popGroup();
        isInGroup = isArmature;
        _children[i]->visit(renderer, transform, transformUpdated);
    }
    if (isInGroup) renderer->popGroup();
}

void BatchNode::visitContent(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated)
{
    sortAllChildren();
    draw(renderer, transform, transformUpdated);
}

}
