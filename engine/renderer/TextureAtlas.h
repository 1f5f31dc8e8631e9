#pragma once

#include "engine/base/Ref.h"
#include "engine/renderer/QuadBuffer.h"
#include "engine/renderer/texture/Texture2D.h"

namespace cc {

/// Quads that share a texture and are drawn in one call. Inserting a quad increases the capacity if necessary. A call
/// with an invalid index changes nothing and is logged.
class TextureAtlas : public Ref {
public:
    static TextureAtlas* create(const std::string& file, std::ptrdiff_t capacity);
    static TextureAtlas* createWithTexture(Texture2D* texture, std::ptrdiff_t capacity);
    bool initWithFile(const std::string& file, std::ptrdiff_t capacity);
    bool initWithTexture(Texture2D* texture, std::ptrdiff_t capacity);

    std::ptrdiff_t getTotalQuads() const { return _totalQuads; }
    std::ptrdiff_t getCapacity() const { return _quads.size(); }
    bool resizeCapacity(std::ptrdiff_t capacity);
    Texture2D* getTexture() const { return _texture; }
    void setTexture(Texture2D* texture) { _texture = texture; }
    V3F_C4B_T2F_Quad* getQuads() { return _quads.edit(); }   // for writing; they are uploaded again
    const QuadBuffer& getQuadBuffer() const { return _quads; }

    void updateQuad(const V3F_C4B_T2F_Quad& quad, std::ptrdiff_t index);
    void insertQuad(const V3F_C4B_T2F_Quad& quad, std::ptrdiff_t index);
    void removeQuadAtIndex(std::ptrdiff_t index) { removeQuadsAtIndex(index, 1); }
    void removeQuadsAtIndex(std::ptrdiff_t index, std::ptrdiff_t amount);
    void removeAllQuads() { _totalQuads = 0; }
    void increaseTotalQuadsWith(std::ptrdiff_t amount);
    /// Moves a block of quads to a new index. The quads between the old and the new index move up or down.
    void moveQuadsFromIndex(std::ptrdiff_t oldIndex, std::ptrdiff_t amount, std::ptrdiff_t newIndex);
    /// Moves the quads from `index` up to the last one, to open or close a gap in front of them.
    void moveQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t newIndex);
    void fillWithEmptyQuadsFromIndex(std::ptrdiff_t index, std::ptrdiff_t amount);

    // Call these inside a command, after setting program and blending.
    void drawQuads() { drawNumberOfQuads(_totalQuads, 0); }
    void drawNumberOfQuads(std::ptrdiff_t numberOfQuads, std::ptrdiff_t start = 0);
    virtual std::string getDescription() const;

private:
    bool has(std::ptrdiff_t index, std::ptrdiff_t amount, std::ptrdiff_t limit) const;

    QuadBuffer _quads;   // their number is the capacity
    std::ptrdiff_t _totalQuads = 0;
    RefPtr<Texture2D> _texture;
};

}
