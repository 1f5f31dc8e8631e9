#pragma once

#include "engine/3d/device/RenderBuffer.h"
#include "engine/3d/resource/MaterialResource.h"

#include <variant>

namespace H3D {

enum class RenderingOrder { None, FrontToBack, BackToFront, StateChanges };

/// A texture that a pipeline draws into, and reads in a later stage.
struct RenderTarget {
    std::string id;
    RenderBuffer::Description description;   // a width or height of 0 means that of the pipeline
    float scale = 1;
    std::unique_ptr<RenderBuffer> buffer{};
};

/// The steps of a pipeline, named like their elements in its file.
namespace PipelineCommands {

struct SwitchTarget {
    const RenderTarget* target;   // null for the camera's own output
};
struct BindBuffer {
    const RenderTarget* source;
    std::string sampler;
    int bufIndex;
};
struct UnbindBuffers {};
struct ClearTarget {
    bool depth, color;
    cc::Color4F value;
};
struct DrawGeometry {
    std::string context, materialClass;
    RenderingOrder order;
};
struct DrawQuad {
    RefPtr<MaterialResource> material;
    std::string context;
};
struct DoForwardLightLoop {
    DrawGeometry geometry;   // if the context is empty, each light uses its own
};
struct DoDeferredLightLoop {
    std::string context;
};
struct SetUniform {
    RefPtr<MaterialResource> material;
    std::string uniform;
    std::array<float, 4> values;
};

using Any = std::variant<SwitchTarget, BindBuffer, UnbindBuffers, ClearTarget, DrawGeometry, DrawQuad,
    DoForwardLightLoop, DoDeferredLightLoop, SetUniform>;

}

using PipelineCommand = PipelineCommands::Any;

}
