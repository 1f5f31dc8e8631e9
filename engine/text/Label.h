#pragma once

#include "engine/scene/sprite/SpriteBatchNode.h"
#include "engine/text/Font.h"
#include "engine/text/FontDefinition.h"
#include "engine/text/LabelProtocol.h"
#include "engine/text/LabelTextFormatter.h"
#include "engine/text/TTFConfig.h"

#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace platform {
class TextPicture;
}

namespace cc {

class FontAtlas;

/// Shows a text in a font file, a bitmap font or a system font. The text is laid out when the label is drawn or asked
/// for its size.
class Label : public SpriteBatchNode, public LabelProtocol {
public:
    static constexpr int DistanceFieldFontSize = 50;   // distance fields have this size, and are scaled

    static Label* create();
    /// `fontName` is a font file of the game or a system font.
    static Label* create(const std::string& text, const std::string& fontName, float fontSize,
        const Size& dimensions = Size::ZERO, TextHAlignment hAlignment = TextHAlignment::LEFT,
        TextVAlignment vAlignment = TextVAlignment::TOP);
    static Label* createWithSystemFont(const std::string& text, const std::string& fontName, float fontSize,
        const Size& dimensions = Size::ZERO, TextHAlignment hAlignment = TextHAlignment::LEFT,
        TextVAlignment vAlignment = TextVAlignment::TOP);
    // These return null if the font can't be loaded.
    static Label* createWithTTF(const std::string& text, const std::string& fontFile, float fontSize,
        const Size& dimensions = Size::ZERO, TextHAlignment hAlignment = TextHAlignment::LEFT,
        TextVAlignment vAlignment = TextVAlignment::TOP);
    static Label* createWithTTF(const TTFConfig& config, const std::string& text,
        TextHAlignment alignment = TextHAlignment::CENTER, float maxLineWidth = 0);
    /// `alignment` aligns the lines with each other, also if there is a `maxLineWidth`. To align the text in a box, call
    /// `setDimensions`.
    static Label* createWithBMFont(const std::string& bmFontFile, const std::string& text,
        TextHAlignment alignment = TextHAlignment::LEFT, float maxLineWidth = 0, const Vec2& imageOffset = Vec2::ZERO);
    static Label* createWithCharMap(const std::string& plistFile);
    static Label* createWithCharMap(const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap);
    static Label* createWithCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);
    Label();
    ~Label() override;
    bool init() override { return true; }
    std::string getDescription() const override;
    virtual void copyText(const Label& model);   // also copies the look; the model must have the same class

    // ---- the font. If it can't be loaded, these return false, and the label gets the default system font.
    virtual bool setTTFConfig(const TTFConfig& config);
    virtual const TTFConfig& getTTFConfig() const { return _look.ttfConfig; }
    virtual bool setBMFontFilePath(const std::string& bmFontFile, const Vec2& imageOffset = Vec2::ZERO);
    const std::string& getBMFontFilePath() const { return _look.bmFontFile; }
    virtual bool setCharMap(const std::string& plistFile);
    virtual bool setCharMap(const std::string& charMapFile, int itemWidth, int itemHeight, int startCharMap);
    virtual bool setCharMap(Texture2D* texture, int itemWidth, int itemHeight, int startCharMap);
    void setSystemFont(const std::string& fontName, float fontSize);
    virtual void setSystemFontName(const std::string& fontName);   // a new name replaces any other font
    virtual const std::string& getSystemFontName() const { return _look.systemFontName; }
    virtual void setSystemFontSize(float fontSize);   // a new size replaces any other font with the system font
    virtual float getSystemFontSize() const { return _look.systemFontSize; }
    virtual void setCCBFontSize(float fontSize);   // unlike setSystemFontSize, keeps a font file
    virtual void setFontDefinition(const FontDefinition& definition);
    FontDefinition getFontDefinition() const;   // without the shadow, which the label draws itself
    FontAtlas* getFontAtlas() const { return _look.fontAtlas.get(); }   // null for a system font

    // ---- the text (LabelDrawing.cpp)
    void setString(const std::string& text) override;
    const std::string& getString() const override { return _string; }
    std::ptrdiff_t getStringLength() const;   // in UTF-16 units, with the line feeds that wrapping adds
    int getStringNumLines() const;
    virtual void updateContent();   // lays out the text again
    /// The box that each UTF-16 unit of a text would have in this label, and a last one for the end of the text. Widths
    /// are negative in text from right to left.
    std::vector<Rect> locate(std::u16string_view text) const;
    /// The sprite of one letter, which you can move, colour and fade. It loses its own colour and opacity when the
    /// colour, the opacity or the text of the label changes. Null for a line feed, and always with a system font.
    virtual Sprite* getLetter(int index);

    // ---- the box around the text, in whole points; 0 for as much as the text needs
    void setDimensions(float width, float height);
    const Size& getDimensions() const { return _look.dimensions; }
    void setWidth(float width) { setDimensions(width, _look.dimensions.height); }
    float getWidth() const { return _look.dimensions.width; }
    void setHeight(float height) { setDimensions(_look.dimensions.width, height); }
    float getHeight() const { return _look.dimensions.height; }
    void setMaxLineWidth(float maxLineWidth);   // in points; ignored for system fonts, and if the label has a width
    float getMaxLineWidth() const { return _look.maxLineWidth; }
    void setLineBreakWithoutSpace(bool breakWithoutSpace);
    void setAlignment(TextHAlignment hAlignment) { setAlignment(hAlignment, _look.vAlignment); }
    void setAlignment(TextHAlignment hAlignment, TextVAlignment vAlignment);
    void setHorizontalAlignment(TextHAlignment hAlignment) { setAlignment(hAlignment, _look.vAlignment); }
    void setVerticalAlignment(TextVAlignment vAlignment) { setAlignment(_look.hAlignment, vAlignment); }
    TextHAlignment getHorizontalAlignment() const { return _look.hAlignment; }
    TextVAlignment getVerticalAlignment() const { return _look.vAlignment; }
    TextHAlignment getTextAlignment() const { return _look.hAlignment; }
    /// With a font file, removes the free space above the first line's letters and below the last line's.
    void setClipMarginEnabled(bool enabled);
    bool isClipMarginEnabled() const { return _look.clipMargin; }
    int getCommonLineHeight() const;   // in pixels; 0 for a system font

    // ---- colours and effects. Bitmap fonts have colours of their own.
    virtual void setTextColor(const Color4B& color);
    const Color4B& getTextColor() const { return _look.textColor; }
    /// The offset is multiplied by the content scale factor. The blur radius has no effect.
    virtual void enableShadow(
        const Color4B& color = Color4B::BLACK, const Size& offset = Size(2, -2), int blurRadius = 0);
    virtual void enableOutline(const Color4B& color, int outlineSize = -1);   // a size below 1 changes only the colour
    virtual void enableGlow(const Color4B& color);                            // only if the font is a distance field
    virtual void disableEffect();
    /// Sets the shader for texts in system fonts; null for the default.
    void setTextSpriteShader(GLProgramState* programState);

    // ---- as a node (LabelDrawing.cpp)
    void setScaleX(float scaleX) override;
    float getScaleX() const override;
    void setScaleY(float scaleY) override;
    float getScaleY() const override;
    void setScale(float scale) override;
    void setScale(float scaleX, float scaleY) override;
    float getScale() const override { return getScaleX(); }
    const Vec2& getAnchorPointInPoints() const override;
    const Size& getContentSize() const override;
    const Mat4& getNodeToParentTransform() const override;
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override;
    void updateDisplayedColor(const Color3B& outerColor) override;
    void updateDisplayedOpacity(std::uint8_t outerOpacity) override;
    using SpriteBatchNode::addChild;
    void addChild(Node* child, int localZOrder, int tag) override;   // refused: a label has only letters as children
    void sortAllChildren() override {}
    using SpriteBatchNode::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, bool parentTransformUpdated) override;
    using SpriteBatchNode::draw;
    void draw(Renderer* renderer, const Mat4& transform, bool transformUpdated) override;

protected:
    void updateColor() override;
    Color3B getColorFor(const Node* letter) const override;
    std::uint8_t getOpacityFor(const Node* letter) const override;
    void attachLetter(Node* letter, int tag);   // adds a letter sprite, or another node that gets its colour

private:
    /// The letters whose images are on the same page of the font.
    struct Page {
        RefPtr<Texture2D> texture;
        std::vector<V3F_C4B_T2F_Quad> quads;
    };

    bool setFontAtlas(std::shared_ptr<FontAtlas> atlas);
    void useFont(std::shared_ptr<FontAtlas> atlas);
    void showFont();
    void reset();
    Font::Ink getInk() const;
    void setOutlineSize(int outlineSize);
    void updateShaderProgram();

    bool hasColorInCorners() const;
    Color4B cornerColorOf(const Node& node) const;
    template<class T> void change(T& setting, const T& value)
    {
        _contentDirty |= setting != value;
        setting = value;
    }
    bool isLaidOut() const;
    void layOutIfChanged() const;
    TextStyle getStyleInPixels() const;
    void layOutLetters();
    void layOutSystemText();
    void paintSystemText();
    bool hasLetter(std::size_t index) const;
    void placeLetterSprites();
    void placeLetter(std::size_t index, Sprite& sprite) const;
    void updateLetterColors();
    Mat4 toWholePixels(Mat4 transform);
    void updateLetterQuads();
    void drawShadow(Renderer* renderer, const Mat4& transform);

    std::string _string;
    TextLayout _layout;
    bool _contentDirty = false;
    std::unique_ptr<platform::TextPicture> _unpainted;   // a text in a system font that wasn't drawn yet
    float _unpaintedScale = 1;                           // View::scale when it was laid out
    std::vector<Page> _pages;
    std::vector<unsigned> _quadNumbers;                     // of each letter: the index of its quad on the page
    std::map<std::size_t, RefPtr<Sprite>> _letterSprites;   // created by getLetter, by the index of the letter
    Color3B _letterColor = Color3B::WHITE;                  // of new letter sprites
    std::uint8_t _letterOpacity = 255;
    Color3B _outerColor = Color3B::WHITE;   // of the label's parents
    std::uint8_t _outerOpacity = 255;

    /// The properties that copyText copies.
    struct Look : TextStyle {
        std::shared_ptr<FontAtlas> fontAtlas;   // null for a system font
        TTFConfig ttfConfig;
        std::string bmFontFile;
        std::optional<bool> opacityModifyRGB;   // empty: as the texture needs it
        bool glow = false;
        bool shadowEnabled = false;
        Color4B shadowColor;
        Size shadowOffset;
        RefPtr<GLProgramState> textSpriteShader;
    };

    Look _look;
    unsigned _atlasGeneration = 0;
    float _fontScale = 1;         // from the size of a distance field to the size of the font
    Vec3 _shadowShift;            // the shadow's offset in world space
    Vec2 _drawnAt{INFINITY, 0};   // position of the anchor point in the last frame
    RefPtr<GLProgramState> _shadowProgramState;
};

}
