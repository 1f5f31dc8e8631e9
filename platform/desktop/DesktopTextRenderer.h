#pragma once

#include "platform/Platform.h"

#include <future>

typedef struct _PangoContext PangoContext;

namespace platform {

/// Lays out texts with Pango and paints them with Cairo.
class DesktopTextRenderer : public TextRenderer {
public:
    DesktopTextRenderer();
    std::unique_ptr<TextPicture> layOut(const std::string& utf8, const TextStyle& style) override;
    std::vector<CharacterBox> locate(const std::string& utf8, const TextStyle& style) override;
    void registerFonts(const std::string& folder) override { _newFolders.push_back(folder); }

private:
    PangoContext* context();

    /// The result of FcInit, which takes 6 ms. It runs on another thread while the game starts, and the first text waits
    /// for its end.
    std::future<int> _installedFonts;
    std::vector<std::string> _newFolders;
    std::shared_ptr<PangoContext> _context;   // with all fonts
};

}
