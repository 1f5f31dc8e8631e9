#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/Commands.h"
#include "engine/renderer/RenderQueue.h"

#include <vector>

namespace cc {

/// The commands that nodes queued for one frame. Its memory is reused for the next frame.
struct DrawList {
    /// Quads of equal materials are drawn in one call. The uniforms of a state are read while drawing, so all its quads
    /// in a frame get the same values.
    struct Material {
        Texture2D* texture;
        GLProgram* program;
        GLProgramState* state{};   // null if the program has no uniforms to set
        BlendFunc blend{};
        std::optional<TextColors> textColors{};

        bool operator==(const Material&) const = default;
    };

    struct Group {
        RenderQueue queue;
        std::size_t parent = 0;
        DrawFunction begin, end;
        bool offscreen = false;   // the group or an enclosing one draws into a texture
        std::size_t stencil = 0;
        std::optional<std::uint32_t> clipKind{};
        std::size_t firstQuad = 0, quadCount = 0;   // including those of the groups in it
    };

    void addQuads(const QuadCommand& command);
    void addFunction(float globalOrder, DrawFunction function);
    void pushGroup(GroupCommand command);
    void popGroup();
    void keep(Ref* object);   // until the frame is drawn, because its node may be destroyed before
    void clear();
    Group& current() { return groups[currentGroup]; }
    const Group& current() const { return groups[currentGroup]; }

    std::vector<Group> groups = std::vector<Group>(1);   // the first one is the frame itself
    std::size_t groupCount = 1, currentGroup = 0;
    std::vector<DrawFunction> functions;
    std::vector<Material> materials;
    std::vector<V3F_C4B_T2F_Quad> quads;   // in world space
    std::size_t quadCount = 0;
    std::vector<RefPtr<Ref>> kept;

private:
    std::uint32_t addMaterial(const QuadCommand& command);
    V3F_C4B_T2F_Quad* reserveQuads(std::size_t count);
};

}
