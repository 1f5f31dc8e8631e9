#pragma once

#include "engine/text/Label.h"

namespace cc {

/// Base of the older labels: a node with one Label, and of the same size.
class LabelHolder : public Node, public LabelProtocol, public BlendProtocol {
public:
    void setString(const std::string& text) override { _label->setString(text); }
    const std::string& getString() const override { return _label->getString(); }
    void setBlendFunc(const BlendFunc& blendFunc) override { _label->setBlendFunc(blendFunc); }
    const BlendFunc& getBlendFunc() const override { return _label->getBlendFunc(); }

    const Vec2& getAnchorPointInPoints() const override;
    const Size& getContentSize() const override;
    const Mat4& getNodeToParentTransform() const override;
    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated) override;

protected:
    LabelHolder();

    const RefPtr<Label> _label;

private:
    void fitToLabel() const;
};

}
