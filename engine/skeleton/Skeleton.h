#pragma once

#include "engine/2d/node/Node.h"
#include "engine/2d/sprite/BlendProtocol.h"
#include "engine/renderer/QuadBuffer.h"
#include "engine/skeleton/spSkeleton.h"

namespace cc {
struct BatchCommand;
}

namespace sp {

class spAtlas;
struct spAtlasPage;

/// What skeletons are made from. Those that live at the same time share it.
struct SkeletonFiles {
    /// Null when one of the two can't be read.
    static std::shared_ptr<const SkeletonFiles> read(
        const std::string& skeletonDataFile, const std::string& atlasFile, float scale);

    std::unique_ptr<const spAtlas> atlas;
    std::unique_ptr<const spSkeletonData> data;
};

/// Shows a skeleton in its pose. SkeletonAnimation makes it move. Only its own colour and opacity count, not those of what
/// it lies in.
class Skeleton : public cc::Node, public cc::BlendProtocol {
public:
    /// All lengths in the file are multiplied by `scale`; 0 takes them as pixels. Null when a file can't be read.
    static Skeleton* createWithFile(const std::string& skeletonDataFile, const std::string& atlasFile, float scale = 1);
    explicit Skeleton(std::shared_ptr<const SkeletonFiles> files);
    ~Skeleton() override;

    void onEnter() override;
    void update(float delta) override;
    using Node::draw;
    void draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;
    void onDraw(const cc::Mat4& transform, bool transformUpdated);   // draws at once
    cc::Rect getBoundingBox() const override;   // around its pictures; it follows place and scale, but no rotation

    void setToSetupPose() { _skeleton.setToSetupPose(); }
    void setBonesToSetupPose() { _skeleton.setBonesToSetupPose(); }
    void setSlotsToSetupPose() { _skeleton.setSlotsToSetupPose(); }   // puts on what the skin has
    /// Exchanges what the last skin had on. After the first one, call setSlotsToSetupPose.
    bool setSkin(const char* name);
    spSkeleton& getSkeleton() { return _skeleton; }

    float timeScale = 1;
    bool debugSlots = false, debugBones = false;
    bool premultipliedAlpha = true;   // colours fade to black as they turn transparent

private:
    /// Quads that follow one another and are drawn together.
    struct Batch {
        const spAtlasPage* page;
        cc::BlendFunc blendFunc;
        std::size_t first, count;
    };

    void updateQuads();
    cc::BatchCommand commandFor(const Batch& batch, const cc::Mat4& transform) const;
    cc::V3F_C4B_T2F_Quad quadOf(const spSlot& slot) const;
    cc::BlendFunc blendFuncOf(const spSlot& slot) const;
    bool hasOwnProgram() const { return _glProgramState != _plainProgram; }
    void drawDebug(const cc::Mat4& transform) const;
    void drawSlotOutlines() const;
    void drawBones() const;

    std::shared_ptr<const SkeletonFiles> _files;
    spSkeleton _skeleton;
    cc::RefPtr<cc::GLProgramState> _plainProgram;   // while it has this one, each page is drawn with its own
    cc::QuadBuffer _quads;
    std::vector<Batch> _batches;
};

}
