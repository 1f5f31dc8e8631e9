#pragma once

#include <string>

namespace cc {

/// What all nodes that show a text have beside Node.
class LabelProtocol {
public:
    virtual void setString(const std::string& text) = 0;
    virtual const std::string& getString() const = 0;

protected:
    ~LabelProtocol() = default;
};

}
