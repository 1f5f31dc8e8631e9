#include "engine/skeleton/Skeleton.h"

#include "engine/2d/drawing/DrawingPrimitives.h"
#include "engine/base/Complaint.h"
#include "engine/file/FileUtils.h"
#include "engine/math/View.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/gl/GLState.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/skeleton/spAtlas.h"
#include "engine/skeleton/spSkeletonJson.h"

#include <map>
#include <tuple>

namespace sp {

using namespace cc;

namespace {

/// Limits the value, because a curve can overshoot the colours of its keys.
std::uint8_t toByte(float level) { return level > 0 ? std::uint8_t(std::min(level, 255.0f)) : 0; }

Color4B colorOf(const Color4F& skeleton, const Color4F& slot, bool premultipliedAlpha)
{
    const float alpha = std::min(skeleton.a * slot.a, 1.0f);
    const auto channel = [&](float a, float b) {
        return toByte(toByte(a * b * 255) * (premultipliedAlpha ? alpha : 1));
    };
    return {channel(skeleton.r, slot.r), channel(skeleton.g, slot.g), channel(skeleton.b, slot.b), toByte(alpha * 255)};
}

const spAtlasPage* pageOf(const spSlot& slot) { return slot.region()->region->page; }

}

std::shared_ptr<const SkeletonFiles> SkeletonFiles::read(
    const std::string& skeletonDataFile, const std::string& atlasFile, float scale)
{
    static std::map<std::tuple<std::string, std::string, float>, std::weak_ptr<const SkeletonFiles>> living;
    if (scale == 0) scale = 1 / View::scale;
    const auto* files = FileUtils::getInstance();
    const std::tuple key(files->fullPathForFilename(skeletonDataFile), files->fullPathForFilename(atlasFile), scale);
    if (const auto found = living.find(key); found != living.end())
        if (auto shared = found->second.lock()) return shared;

    auto atlas = spAtlas::readAtlasFile(atlasFile);
    auto data = atlas ? spSkeletonJson(*atlas, scale).readSkeletonDataFile(skeletonDataFile) : nullptr;
    if (!data) return nullptr;
    std::erase_if(living, [](const auto& entry) { return entry.second.expired(); });
    const auto made = std::make_shared<const SkeletonFiles>(std::move(atlas), std::move(data));
    living[key] = made;
    return made;
}

Skeleton* Skeleton::createWithFile(const std::string& skeletonDataFile, const std::string& atlasFile, float scale)
{
    auto files = SkeletonFiles::read(skeletonDataFile, atlasFile, scale);
    if (!files) return nullptr;
    auto* node = autoreleased<Skeleton>(std::move(files));
    node->_skeleton.updateWorldTransform();   // shows the setup pose until the pose changes
    return node;
}

Skeleton::Skeleton(std::shared_ptr<const SkeletonFiles> files)
    : _files(std::move(files)),
      _skeleton(*_files->data),
      _plainProgram(GLProgramState::getOrCreateWithGLProgramName(GLProgram::SHADER_NAME_POSITION_TEXTURE_COLOR))
{
    _glProgramState = _plainProgram;
}

Skeleton::~Skeleton() = default;

void Skeleton::onEnter()
{
    Node::onEnter();
    scheduleUpdate();
}

void Skeleton::update(float delta)
{
    _skeleton.update(delta * timeScale);
    Node::update(delta);
}

void Skeleton::draw(Renderer* renderer, const Mat4& transform, bool)
{
    updateQuads();
    for (const Batch& batch : _batches)
        if (hasOwnProgram()) renderer->addCommand(commandFor(batch, transform));
        else
            renderer->addCommand(QuadCommand{
                .globalOrder = _globalZOrder,
                .texture = batch.page->texture,
                .glProgramState = batch.page->program,
                .blendFunc = batch.blendFunc,
                .quads = std::span<const V3F_C4B_T2F_Quad>(_quads).subspan(batch.first, batch.count),
                .modelView = transform,
            });
    if (!debugSlots && !debugBones) return;
    const auto debug = [=, this] { drawDebug(transform); };
    renderer->addCommand({.globalOrder = _globalZOrder, .owner = this, .func = debug});
}

void Skeleton::onDraw(const Mat4& transform, bool)
{
    updateQuads();
    for (const Batch& batch : _batches) Renderer::getInstance()->drawBatch(commandFor(batch, transform));
    if (debugSlots || debugBones) drawDebug(transform);
}

/// The corners aren't transformed, because a game's own shaders expect them in the skeleton's space.
BatchCommand Skeleton::commandFor(const Batch& batch, const Mat4& transform) const
{
    return {
        .globalOrder = _globalZOrder,
        .texture = batch.page->texture,
        .glProgramState = hasOwnProgram() ? _glProgramState : batch.page->program,
        .blendFunc = batch.blendFunc,
        .quads = _quads,
        .firstQuad = std::ptrdiff_t(batch.first),
        .quadCount = std::ptrdiff_t(batch.count),
        .modelView = transform,
    };
}

Rect Skeleton::getBoundingBox() const
{
    Vec2 low(INFINITY, INFINITY), high = -low;
    for (const spSlot& slot : _skeleton.slots) {
        if (!slot.region()) continue;
        for (const Vec2& corner : slot.region()->computeWorldVertices(_skeleton.offset, *slot.bone)) {
            const Vec2 scaled(corner.x * _scaleX, corner.y * _scaleY);
            low = {std::min(low.x, scaled.x), std::min(low.y, scaled.y)};
            high = {std::max(high.x, scaled.x), std::max(high.y, scaled.y)};
        }
    }
    if (low.x > high.x) return {_position, Size::ZERO};
    return {_position + low, Size(high.x - low.x, high.y - low.y)};
}

bool Skeleton::setSkin(const char* name)
{
    const bool isKnown = _skeleton.setSkinByName(name);
    if (!isKnown) complain(std::string("Sp: Skin not found: ") + name);
    return isKnown;
}

void Skeleton::updateQuads()
{
    _skeleton.color = Color4F(Color4B(_realColor.r, _realColor.g, _realColor.b, _realOpacity));
    _quads.clear();
    _batches.clear();
    for (const spSlot* slot : _skeleton.drawOrder) {
        if (!slot->region()) continue;
        const Batch next{pageOf(*slot), blendFuncOf(*slot), _quads.size(), 0};
        if (_batches.empty() || _batches.back().page != next.page || _batches.back().blendFunc != next.blendFunc)
            _batches.push_back(next);
        ++_batches.back().count;
        _quads.push_back(quadOf(*slot));
    }
}

V3F_C4B_T2F_Quad Skeleton::quadOf(const spSlot& slot) const
{
    const spRegionAttachment& region = *slot.region();
    const auto corners = region.computeWorldVertices(_skeleton.offset, *slot.bone);
    const bool isFaded = blendFuncOf(slot).src != GL_ONE;   // then the blend function applies the opacity
    const Color4B color = colorOf(_skeleton.color, slot.color, premultipliedAlpha && !isFaded);
    const auto vertex = [&](int i) { return V3F_C4B_T2F{{corners[i].x, corners[i].y, 0}, color, region.uvs[i]}; };
    return {.tl = vertex(1), .bl = vertex(0), .tr = vertex(2), .br = vertex(3)};
}

BlendFunc Skeleton::blendFuncOf(const spSlot& slot) const
{
    // The two normal functions draw wrong edges on each other's textures, and games set one of them for all textures.
    const bool isNormal =
        _blendFunc == BlendFunc::ALPHA_PREMULTIPLIED || _blendFunc == BlendFunc::ALPHA_NON_PREMULTIPLIED;
    BlendFunc blendFunc = isNormal ? blendFor(pageOf(slot)->texture) : _blendFunc;
    if (slot.data->additiveBlending) blendFunc.dst = GL_ONE;
    return blendFunc;
}

void Skeleton::drawDebug(const Mat4& transform) const
{
    View::matrices.push(MATRIX_STACK_MODELVIEW);
    View::matrices.load(MATRIX_STACK_MODELVIEW, transform);
    GL::blendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);   // the last slot may have been additive
    if (debugSlots) drawSlotOutlines();
    if (debugBones) drawBones();
    View::matrices.pop(MATRIX_STACK_MODELVIEW);
}

void Skeleton::drawSlotOutlines() const
{
    DrawPrimitives::setDrawColor4B(0, 0, 255, 255);
    glLineWidth(1);
    for (const spSlot* slot : _skeleton.drawOrder)
        if (slot->region())
            DrawPrimitives::drawPoly(slot->region()->computeWorldVertices(_skeleton.offset, *slot->bone), true);
}

void Skeleton::drawBones() const
{
    DrawPrimitives::setDrawColor4B(255, 0, 0, 255);
    glLineWidth(2);
    for (const spBone& bone : _skeleton.bones)
        DrawPrimitives::drawLine(bone.toWorld({0, 0}), bone.toWorld({bone.data->length, 0}));
    glLineWidth(1);

    DrawPrimitives::setPointSize(4);
    DrawPrimitives::setDrawColor4B(0, 0, 255, 255);   // for the root, which is the first bone
    for (const spBone& bone : _skeleton.bones) {
        DrawPrimitives::drawPoint(bone.toWorld({0, 0}));
        DrawPrimitives::setDrawColor4B(0, 255, 0, 255);
    }
}

}
