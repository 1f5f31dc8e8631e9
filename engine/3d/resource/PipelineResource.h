#pragma once

#include "engine/3d/resource/PipelineCommand.h"

namespace H3D {

struct PipelineStage {
    std::string id;
    bool enabled = true;
    RefPtr<MaterialResource> matLink{};   // overrides the samplers and uniforms of the other materials in this stage
    std::vector<PipelineCommand> commands{};
};

/// The stages in which a camera draws its image.
class PipelineResource : public Resource {
public:
    static constexpr auto type = ResourceType::Pipeline;
    enum { StageElem = 900, StageNameStr, StageActivationI };

    PipelineResource(const std::string& name, int flags) : Resource(type, "Pipeline", name, flags) {}

    const std::vector<PipelineStage>& getStages() const { return _stages; }
    const RenderTarget* findRenderTarget(std::string_view id) const;
    bool resize(int width, int height);   // creates all render targets again; false if the device doesn't support one

    std::optional<int> getElemCount(int elem) const override;
    std::optional<int> getElemParamI(const ElemParam& which) const override;
    bool setElemParamI(const ElemParam& which, int value) override;
    const std::string* getElemParamStr(const ElemParam& which) const override;

private:
    static constexpr int defaultWidth = 320, defaultHeight = 240;

    bool parse(std::string_view data) override;
    void initDefault() override;
    bool readRenderTarget(const XMLNode& element);
    const char* readStage(const XMLNode& element);   // returns an error message, or null
    std::optional<PipelineCommand> readCommand(const XMLNode& element) const;

    std::vector<RenderTarget> _renderTargets;   // commands point into it
    std::vector<PipelineStage> _stages;
    int _baseWidth = defaultWidth, _baseHeight = defaultHeight;
};

}
