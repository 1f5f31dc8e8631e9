#pragma once

#include "engine/renderer/shader/GLProgramState.h"

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <optional>

namespace sp {

/// A picture that a packer has filled with smaller ones.
struct spAtlasPage {
    enum Wrap { NONE, CLAMP, REPEAT };

    std::string name;
    cc::RefPtr<cc::Texture2D> texture;
    cc::RefPtr<cc::GLProgramState> program;   // that suits the format of the texture
    // What the packer suggests; the texture keeps the engine's defaults. -1 stands for an unknown name.
    int format = -1, minFilter = -1, magFilter = -1;
    Wrap uWrap = NONE, vWrap = NONE;
};

/// One picture on a page, in pixels.
struct spAtlasRegion {
    const spAtlasPage* page = nullptr;
    bool rotate = false;            // it lies on its side there
    int x = 0, y = 0;               // y grows downwards
    int width = 0, height = 0;      // upright
    int offsetX = 0, offsetY = 0;   // the empty rim that the packer cut off at the left and at the bottom
    int untrimmedWidth = 0, untrimmedHeight = 0;
    int index = -1;                                   // in a sequence of pictures
    std::optional<std::array<int, 4>> splits, pads;   // of a picture that stretches in nine parts
    float uLeft = 0, vTop = 0, uRight = 0, vBottom = 0;
};

/// Says where the pictures of a skeleton lie, and holds their textures.
class spAtlas {
public:
    /// Null, with a line in the log, when the file or one of its pictures can't be read.
    static std::unique_ptr<spAtlas> readAtlasFile(const std::string& path);
    /// The same for a text. The pictures are sought beside `path`.
    static std::unique_ptr<spAtlas> readAtlas(std::string_view text, const std::string& path);

    const std::deque<spAtlasPage>& pages() const { return _pages; }
    const spAtlasRegion* findRegion(std::string_view name) const;

private:
    std::deque<spAtlasPage> _pages;   // they stay where they are: regions point at them
    std::map<std::string, spAtlasRegion, std::less<>> _regions;
};

}
