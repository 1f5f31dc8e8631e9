#pragma once

#include "engine/3d/resource/PipelineCommand.h"

namespace H3D {

struct PipelineStage {
    std::string id;
    bool enabled = true;
    RefPtr<MaterialResource> matLink{};   // fills the samplers and uniforms that it names, for all that the stage draws
    std::vector<PipelineCommand> commands{};
};

/// The recipe by which a camera makes its picture.
class PipelineResource : public Resource {
public:
    static constexpr auto type = ResourceType::Pipeline;
    enum { StageElem = 900, StageNameStr, StageActivationI };

    PipelineResource(const std::string& name, int flags) : Resource(type, "Pipeline", name, flags) {}

    const std::vector<PipelineStage>& getStages() const { return _stages; }
    const RenderTarget* findRenderTarget(std::string_view id) const;
    bool resize(int width, int height);   // makes the targets anew; false when the device refuses one

    std::optional<int> getElemCount(int elem) const override;
    std::optional<int> getElemParamI(const ElemParam& which) const override;
    bool setElemParamI(const ElemParam& which, int value) override;
    const std::string* getElemParamStr(const ElemParam& which) const override;

private:
    static constexpr int defaultWidth = 320, defaultHeight = 240;

    bool parse(std::string_view data) override;
    void initDefault() override;
    bool readRenderTarget(const XMLNode& element);
    const char* readStage(const XMLNode& element);   // null, or what is wrong with it
    std::optional<PipelineCommand> readCommand(const XMLNode& element) const;

    std::vector<RenderTarget> _renderTargets;   // commands point into it
    std::vector<PipelineStage> _stages;
    int _baseWidth = defaultWidth, _baseHeight = defaultHeight;
};

}
