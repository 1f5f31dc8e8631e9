#pragma once

#include <string>

namespace cc {

/// The interface of all nodes that show a text.
class LabelProtocol {
public:
    virtual void setString(const std::string& text) = 0;
    virtual const std::string& getString() const = 0;

protected:
    ~LabelProtocol() = default;
};

}
