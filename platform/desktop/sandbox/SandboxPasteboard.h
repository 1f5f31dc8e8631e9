#pragma once

#include "platform/Sharing.h"

namespace platform {

/// A pasteboard within this process. Sharing must not overwrite the clipboard of the desktop.
class SandboxPasteboard : public Pasteboard {
public:
    std::string text() const override { return lookUp<std::string>(_content, "").value_or(""); }
    void setText(const std::string& text) override { _content = {{"", text}}; }
    std::optional<Dictionary> item(const std::string& type) const override
    {
        return lookUp<Dictionary>(_content, type);
    }
    void setItem(const std::string& type, Dictionary item) override { _content = {{type, std::move(item)}}; }

private:
    Dictionary _content;   // one entry, whose key is the type; for a text, the key is empty
};

}
