#include "engine/3d/resource/PipelineResource.h"

#include "engine/3d/core/Math.h"
#include "engine/3d/core/XMLDoc.h"
#include "engine/3d/resource/ResourceManager.h"

namespace H3D {

using namespace PipelineCommands;

namespace {

constexpr std::size_t maxRenderTargets = 64;

RenderingOrder readOrder(const XMLNode& element)
{
    if (element.says("order", "NONE")) return RenderingOrder::None;
    if (element.says("order", "FRONT_TO_BACK")) return RenderingOrder::FrontToBack;
    if (element.says("order", "BACK_TO_FRONT")) return RenderingOrder::BackToFront;
    return RenderingOrder::StateChanges;
}

DrawGeometry readGeometry(const XMLNode& element)
{
    return {element.text("context"), element.text("class"), readOrder(element)};
}

ClearTarget readClear(const XMLNode& element)
{
    return {element.isTrue("depthBuf"),
        std::ranges::any_of(
            std::array{"colBuf0", "colBuf1", "colBuf2", "colBuf3"}, [&](auto* name) { return element.isTrue(name); }),
        {element.number("col_R"), element.number("col_G"), element.number("col_B"), element.number("col_A")}};
}

}

const RenderTarget* PipelineResource::findRenderTarget(std::string_view id) const
{
    const auto found = std::ranges::find(_renderTargets, id, &RenderTarget::id);
    return id.empty() || found == _renderTargets.end() ? nullptr : &*found;
}

bool PipelineResource::resize(int width, int height)
{
    _baseWidth = width;
    _baseHeight = height;
    for (RenderTarget& target : _renderTargets) target.buffer = nullptr;
    return std::ranges::all_of(_renderTargets, [&](RenderTarget& target) {
        const auto scaled = [&](int own, int base) {
            return roundToInt((roundToInt(own * target.scale) ? own : base) * target.scale);
        };
        auto description = target.description;
        description.width = scaled(description.width, width);
        description.height = scaled(description.height, height);
        target.buffer = RenderBuffer::create(description);
        return target.buffer != nullptr;
    });
}

std::optional<int> PipelineResource::getElemCount(int elem) const
{
    if (elem == StageElem) return _stages.size();
    return {};
}

std::optional<int> PipelineResource::getElemParamI(const ElemParam& which) const
{
    if (auto* stage = which.in(_stages, StageElem, StageActivationI)) return stage->enabled;
    return {};
}

bool PipelineResource::setElemParamI(const ElemParam& which, int value)
{
    auto* stage = which.in(_stages, StageElem, StageActivationI);
    if (stage) stage->enabled = value != 0;
    return stage;
}

const std::string* PipelineResource::getElemParamStr(const ElemParam& which) const
{
    auto* stage = which.in(_stages, StageElem, StageNameStr);
    return stage ? &stage->id : nullptr;
}

bool PipelineResource::parse(std::string_view data)
{
    const XMLDoc document(data);
    const XMLNode root = document.root();
    if (!root) return raiseError("XML parsing error");
    if (root.name() != "Pipeline") return raiseError("Not a pipeline resource file");

    for (const XMLNode& target : root.child("Setup").children("RenderTarget"))
        if (!readRenderTarget(target)) return raiseError("Unknown RenderTarget format");
    for (const XMLNode& stage : root.child("CommandQueue").children("Stage"))
        if (const char* error = readStage(stage))
            return raiseError("Error in stage '" + _stages.back().id + "': " + error);
    if (_renderTargets.size() > maxRenderTargets || !resize(_baseWidth, _baseHeight))
        return raiseError("Failed to create render target");
    return true;
}

void PipelineResource::initDefault()
{
    _stages.clear();
    _renderTargets.clear();
    _baseWidth = defaultWidth;
    _baseHeight = defaultHeight;
}

bool PipelineResource::readRenderTarget(const XMLNode& element)
{
    RenderBuffer::Description description{.width = element.integer("width"),
        .height = element.integer("height"),
        .hasDepth = element.says("depthBuf", "true"),
        .numColBufs = element.integer("numColBufs"),
        .samples = std::min(element.integer("maxSamples"), Modules::config().sampleCount)};
    if (element.says("format", "RGBA16F")) description.format = TextureFormat::RGBA16F;
    else if (element.says("format", "RGBA32F")) description.format = TextureFormat::RGBA32F;
    else if (!element.says("format", "RGBA8")) return false;
    _renderTargets.push_back({element.text("id"), description, element.number("scale", 1)});
    return true;
}

const char* PipelineResource::readStage(const XMLNode& element)
{
    PipelineStage& stage = _stages.emplace_back(PipelineStage{element.text("id"), !element.isFalse("enabled")});
    if (*element.text("link")) stage.matLink = Modules::resMan().add<MaterialResource>(element.text("link"));
    for (const XMLNode& child : element.children()) {
        if (child.name() == "SwitchTarget" && *child.text("target") && !findRenderTarget(child.text("target")))
            return "Reference to undefined render target in SwitchTarget";
        if (child.name() == "BindBuffer" && !findRenderTarget(child.text("sourceRT")))
            return "Reference to undefined render target in BindBuffer";
        if (auto command = readCommand(child)) stage.commands.push_back(std::move(*command));
    }
    return nullptr;
}

/// Returns nothing for unknown elements. "DrawOverlays" is also ignored, because there are no overlays.
std::optional<PipelineCommand> PipelineResource::readCommand(const XMLNode& element) const
{
    const auto material = [&] { return Modules::resMan().add<MaterialResource>(element.text("material")); };
    const std::string_view name = element.name();
    if (name == "SwitchTarget") return SwitchTarget{findRenderTarget(element.text("target"))};
    if (name == "BindBuffer")
        return BindBuffer{
            findRenderTarget(element.text("sourceRT")), element.text("sampler"), element.integer("bufIndex")};
    if (name == "UnbindBuffers") return UnbindBuffers{};
    if (name == "ClearTarget") return readClear(element);
    if (name == "DrawGeometry") return readGeometry(element);
    if (name == "DrawQuad") return DrawQuad{material(), element.text("context")};
    if (name == "DoForwardLightLoop") return DoForwardLightLoop{readGeometry(element)};
    if (name == "DoDeferredLightLoop") return DoDeferredLightLoop{element.text("context")};
    if (name == "SetUniform")
        return SetUniform{material(), element.text("uniform"),
            {element.number("a"), element.number("b"), element.number("c"), element.number("d")}};
    return {};
}

}
