#pragma once

#include "engine/renderer/shader/GLProgramState.h"

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <optional>

namespace sp {

/// A texture that contains many packed images.
struct spAtlasPage {
    enum Wrap { NONE, CLAMP, REPEAT };

    std::string name;
    cc::RefPtr<cc::Texture2D> texture;
    cc::RefPtr<cc::GLProgramState> program;   // the program for the texture's format
    // Suggestions in the file. They aren't applied: the texture keeps the engine's defaults. -1 stands for an unknown
    // name.
    int format = -1, minFilter = -1, magFilter = -1;
    Wrap uWrap = NONE, vWrap = NONE;
};

/// The area of one image on a page, in pixels.
struct spAtlasRegion {
    const spAtlasPage* page = nullptr;
    bool rotate = false;            // the image is rotated by 90 degrees on the page
    int x = 0, y = 0;               // y grows downwards
    int width = 0, height = 0;      // of the unrotated image
    int offsetX = 0, offsetY = 0;   // the transparent border that was removed at the left and at the bottom
    int untrimmedWidth = 0, untrimmedHeight = 0;
    int index = -1;                                   // the number in a sequence of images
    std::optional<std::array<int, 4>> splits, pads;   // of a nine-patch image
    float uLeft = 0, vTop = 0, uRight = 0, vBottom = 0;
};

/// The images of a skeleton: their textures and their areas in them.
class spAtlas {
public:
    /// Returns null and logs the reason when the file or one of its textures can't be read.
    static std::unique_ptr<spAtlas> readAtlasFile(const std::string& path);
    /// Like readAtlasFile, for the text of a file. The textures must be in the folder of `path`.
    static std::unique_ptr<spAtlas> readAtlas(std::string_view text, const std::string& path);

    const std::deque<spAtlasPage>& pages() const { return _pages; }
    const spAtlasRegion* findRegion(std::string_view name) const;

private:
    std::deque<spAtlasPage> _pages;   // a deque, because regions point to its elements
    std::map<std::string, spAtlasRegion, std::less<>> _regions;
};

}
