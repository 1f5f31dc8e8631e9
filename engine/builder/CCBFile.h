#pragma once

#include "engine/scene/node/Node.h"

namespace ccb {

/// The placeholder for an embedded scene file while its record is read. Then the root of that file replaces it.
class CCBFile : public cc::Node {
public:
    static CCBFile* create() { return cc::autoreleased<CCBFile>(); }

    cc::Node* getCCBFileNode() const { return _root; }
    void setCCBFileNode(cc::Node* root) { _root = root; }

private:
    cc::RefPtr<cc::Node> _root;
};

}
