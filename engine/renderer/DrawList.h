#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/Commands.h"
#include "engine/renderer/RenderQueue.h"

#include <vector>

namespace cc {

/// What the nodes queued for one frame. It keeps its memory for the next one.
struct DrawList {
    /// Quads of equal materials are drawn in one call. A state is applied then, so it is the same for all of them.
    struct Material {
        Texture2D* texture;
        GLProgram* program;
        GLProgramState* state{};   // null when the program has no uniforms to be set
        BlendFunc blend{};
        std::optional<TextColors> textColors{};

        bool operator==(const Material&) const = default;
    };

    struct Group {
        RenderQueue queue;
        std::size_t parent = 0;
        DrawFunction begin, end;
        bool offscreen = false;   // it or a group around it draws into a texture
        std::size_t stencil = 0;
        std::optional<std::uint32_t> clipKind{};
        std::size_t firstQuad = 0, quadCount = 0;   // of all it holds
    };

    void addQuads(const QuadCommand& command);
    void addFunction(float globalOrder, DrawFunction function);
    void pushGroup(GroupCommand command);
    void popGroup();
    void keep(Ref* object);   // until the frame is drawn: its node may be gone by then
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
