#pragma once

#include "engine/renderer/QuadBuffer.h"
#include "engine/scene/node/Node.h"
#include "engine/scene/sprite/BlendProtocol.h"
#include "engine/skeleton/spSkeleton.h"

namespace cc {
struct BatchCommand;
}

namespace sp {

class spAtlas;
struct spAtlasPage;

/// The data of a skeleton. Skeletons from the same files share it.
struct SkeletonFiles {
    /// Returns null when one of the two files can't be read.
    static std::shared_ptr<const SkeletonFiles> read(
        const std::string& skeletonDataFile, const std::string& atlasFile, float scale);

    std::unique_ptr<const spAtlas> atlas;
    std::unique_ptr<const spSkeletonData> data;
};

/// Shows a skeleton in its current pose. SkeletonAnimation animates it. It ignores the colour and opacity of its
/// parents.
class Skeleton : public cc::Node, public cc::BlendProtocol {
public:
    /// Multiplies all lengths in the file by `scale`. With 0, they are in pixels instead of points. Returns null when a
    /// file can't be read.
    static Skeleton* createWithFile(const std::string& skeletonDataFile, const std::string& atlasFile, float scale = 1);
    explicit Skeleton(std::shared_ptr<const SkeletonFiles> files);
    ~Skeleton() override;

    void onEnter() override;
    void update(float delta) override;
    using Node::draw;
    void draw(cc::Renderer* renderer, const cc::Mat4& transform, bool transformUpdated) override;
    void onDraw(const cc::Mat4& transform, bool transformUpdated);   // draws immediately, not through the command queue
    /// The box around its images. It includes the node's position and scale, but not its rotation.
    cc::Rect getBoundingBox() const override;

    void setToSetupPose() { _skeleton.setToSetupPose(); }
    void setBonesToSetupPose() { _skeleton.setBonesToSetupPose(); }
    /// Resets the colours, attachments and drawing order of the slots. The attachments come from the current skin.
    void setSlotsToSetupPose() { _skeleton.setSlotsToSetupPose(); }
    /// Replaces the attachments of the previous skin. After the first call, also call setSlotsToSetupPose. Returns
    /// false when there is no skin of that name.
    bool setSkin(const char* name);
    spSkeleton& getSkeleton() { return _skeleton; }

    float timeScale = 1;
    bool debugSlots = false, debugBones = false;
    bool premultipliedAlpha = true;   // multiplies colours by their alpha

private:
    /// Consecutive quads that are drawn together.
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
    /// The default program. While the node has it, each atlas page is drawn with the program for its texture.
    cc::RefPtr<cc::GLProgramState> _plainProgram;
    cc::QuadBuffer _quads;
    std::vector<Batch> _batches;
};

}
