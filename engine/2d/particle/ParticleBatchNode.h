#pragma once

#include "engine/scene/node/Node.h"
#include "engine/scene/sprite/TextureProtocol.h"

namespace cc {

/// Draws its particle systems together, with its own texture and blend function. The systems keep their positions, but
/// their scale and rotation have no effect.
class ParticleBatchNode : public Node, public TextureProtocol {
public:
    static ParticleBatchNode* create(const std::string& fileImage);
    static ParticleBatchNode* createWithTexture(Texture2D* texture);

    void setTexture(Texture2D* texture) override;
    Texture2D* getTexture() const override { return _texture; }

    using Node::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;   // accepts only particle systems
    void removeChildAtIndex(std::ptrdiff_t index, bool cleanup);
    void reorderChild(Node* child, int localZOrder) override;

private:
    RefPtr<Texture2D> _texture;
};

}
