#pragma once

#include "platform/Platform.h"

typedef struct _PangoContext PangoContext;

namespace platform {

/// Lays text out with Pango and draws it with Cairo. Fonts are looked for when the first text is drawn, not at start.
class DesktopTextRenderer : public TextRenderer {
public:
    std::unique_ptr<TextPicture> layOut(const std::string& utf8, const TextStyle& style) override;
    std::vector<CharacterBox> locate(const std::string& utf8, const TextStyle& style) override;
    void registerFonts(const std::string& folder) override { _newFolders.push_back(folder); }

private:
    PangoContext* context();

    std::vector<std::string> _newFolders;
    std::shared_ptr<PangoContext> _context;   // with all fonts
};

}
