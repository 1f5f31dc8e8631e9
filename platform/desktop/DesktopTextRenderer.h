#pragma once

#include "platform/Platform.h"

typedef struct _PangoContext PangoContext;

namespace platform {

/// Lays out texts with Pango and paints them with Cairo. The installed fonts are searched for with the first text, not
/// at the start of the game.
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
