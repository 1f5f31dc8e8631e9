#include "platform/desktop/DesktopTextRenderer.h"

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <thread>
#include <utility>

namespace platform {

namespace {

constexpr int largestSide = 32767;              // the largest width and height of an image in Cairo
constexpr std::int64_t largestArea = 1 << 26;   // in pixels; no texture for text is larger
constexpr std::size_t mostAttributes = 100;     // of one kind in a text, because each of them slows down each line

template<class T> using Object = std::unique_ptr<T, decltype(&g_object_unref)>;
using FontDescription = std::unique_ptr<PangoFontDescription, decltype(&pango_font_description_free)>;
using LayoutIterator = std::unique_ptr<PangoLayoutIter, decltype(&pango_layout_iter_free)>;
using Canvas = std::unique_ptr<cairo_t, decltype(&cairo_destroy)>;

/// A line of a text, with its size and position in pixels.
struct Line {
    PangoLayoutLine* line;
    double width, height, top, baseline, x = 0;
};
/// `top` is the distance of the first line from the top of the text's box. The margin around the box is for the stroke.
struct Text {
    std::vector<Line> lines;
    int width = 0, height = 0, top = 0, margin = 0;
};

const char* pathOf(const FcPattern* font)
{
    FcChar8* file;
    return FcPatternGetString(font, FC_FILE, 0, &file) == FcResultMatch ? reinterpret_cast<char*>(file) : "";
}

/// Finds a font file of the game by its name without the extension. Null if there is none.
FcPattern* findFile(std::string_view stem)
{
    const FcFontSet* fonts = FcConfigGetFonts(nullptr, FcSetApplication);
    FcPattern* found = nullptr;
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
        FcPattern* font = fonts->fonts[i];
        const std::string_view path = pathOf(font), file = path.substr(path.rfind('/') + 1);
        if (file.substr(0, file.rfind('.')) != stem) continue;
        // A variable font has an entry for each of its named styles, often from the thinnest on, and then this one.
        FcBool isVariable = false;
        FcPatternGetBool(font, FC_VARIABLE, 0, &isVariable);
        if (isVariable) return font;
        if (!found) found = font;
    }
    return found;
}

/// Describes a font file of the game. Other files may have the same family and style, so the path is an additional
/// family, and addFile takes it from there.
FontDescription describeFile(FcPattern* font)
{
    FontDescription description(pango_fc_font_description_from_pattern(font, false), pango_font_description_free);
    std::string families = pathOf(font);
    std::ranges::replace(families, ',', '?');   // a comma separates families, and "?" matches any character of a path
    families.append(",").append(pango_font_description_get_family(description.get()));
    pango_font_description_set_family(description.get(), families.c_str());
    return description;
}

/// Makes Fontconfig prefer the file of describeFile. The player's settings may have put other families before its path.
void addFile(FcPattern* wanted, void*)
{
    FcChar8* family;
    for (int i = 0; FcPatternGetString(wanted, FC_FAMILY, i, &family) == FcResultMatch; ++i)
        if (family[0] == '/') return void(FcPatternAddString(wanted, FC_FILE, family));
}

/// Describes the font with this name: a font file of the game, or a family with a style.
FontDescription describeFont(const std::string& name)
{
    const std::filesystem::path path(name);
    const std::string stem = path.stem().string();
    FcPattern* file = findFile(path.filename().string());   // "Sans-1.5" is a name without extension
    if (file || (file = findFile(stem))) return describeFile(file);

    // Phones put the style into the name, as in "Helvetica-Bold" or "Arial-BoldItalicMT".
    const auto dash = std::min(stem.rfind('-'), stem.size());
    std::string font = stem.empty() ? "Sans" : stem.substr(0, dash);
    font += ",";   // keeps a last word such as "Bold" in the family
    for (const char* word : {"Light", "Medium", "Bold", "Italic", "Oblique"})
        if (stem.find(word, dash) != stem.npos) font.append(" ").append(word);
    return {pango_font_description_from_string(font.c_str()), pango_font_description_free};
}

/// Forbids the line breaks that Pango sees within a character, for example between a space and its accent. If no other
/// break fits, Pango would take it, fail and end the process.
void keepCharactersWhole(PangoLayout* layout, PangoAttrList* attributes)
{
    const std::string_view text = pango_layout_get_text(layout);
    std::vector<PangoLogAttr> positions(pango_layout_get_character_count(layout) + 1);
    pango_get_log_attrs(text.data(), text.size(), -1, pango_context_get_language(pango_layout_get_context(layout)),
        positions.data(), positions.size());
    const char* character = text.data();
    std::size_t forbidden = 0;
    for (const PangoLogAttr& position : positions) {
        const char* next = g_utf8_next_char(character);
        if (position.is_line_break && !position.is_char_break) {
            // No language needs so many, so break such a text between any characters.
            if (++forbidden > mostAttributes) return pango_layout_set_wrap(layout, PANGO_WRAP_CHAR);
            PangoAttribute* whole = pango_attr_allow_breaks_new(false);
            whole->start_index = g_utf8_prev_char(character) - text.data();
            whole->end_index = next - text.data();
            pango_attr_list_insert(attributes, whole);
        }
        character = next;
    }
}

/// Pango adds a hyphen wherever it breaks a word. This allows hyphens only at the soft hyphens of the text.
void keepSoftHyphens(std::string_view text, PangoAttrList* attributes)
{
    constexpr std::string_view softHyphen = "\u00AD";
    std::vector<std::size_t> ends;
    for (auto end = text.find(softHyphen); end != text.npos; end = text.find(softHyphen, end + 1)) ends.push_back(end);
    if (ends.size() > mostAttributes) ends.clear();
    ends.push_back(text.size());
    std::size_t start = 0;
    for (const std::size_t end : ends) {
        // Each attribute ends before the soft hyphen, not after it. Otherwise a word that fits only without its hyphen
        // would leave the hyphen alone on the next line.
        PangoAttribute* none = pango_attr_insert_hyphens_new(false);
        none->start_index = start;
        none->end_index = end;
        pango_attr_list_insert(attributes, none);
        start = end + softHyphen.size();
    }
}

Object<PangoLayout> makeLayout(PangoContext* context, const std::string& utf8, const TextStyle& style)
{
    const FontDescription font = describeFont(style.font);
    pango_font_description_set_absolute_size(font.get(), style.size * PANGO_SCALE);

    Object<PangoLayout> layout(pango_layout_new(context), g_object_unref);
    pango_layout_set_font_description(layout.get(), font.get());
    pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
    char* valid = g_utf8_make_valid(utf8.data(), utf8.size());
    pango_layout_set_text(layout.get(), valid, -1);
    g_free(valid);
    PangoAttrList* attributes = pango_attr_list_new();
    if (style.width > 0) {
        pango_layout_set_width(layout.get(), style.width * PANGO_SCALE);
        keepSoftHyphens(pango_layout_get_text(layout.get()), attributes);
        keepCharactersWhole(layout.get(), attributes);
    }
    pango_layout_set_attributes(layout.get(), attributes);
    pango_attr_list_unref(attributes);
    return layout;
}

/// The offset of an object in a larger space, for an alignment at the start, in the middle or at the end.
template<class Alignment> double align(double size, double space, Alignment alignment)
{
    return (space - size) * int(alignment) / 2;
}

/// Sets the positions of the lines. If a paragraph is higher than the box, the lines that don't fit are left out. This
/// also aligns the lines, because Pango would swap left and right in text that is written from right to left.
Text measure(PangoLayout* layout, const TextStyle& style)
{
    Text text;
    double width = 0, height = 0, paragraphHeight = 0;
    const LayoutIterator iterator(pango_layout_get_iter(layout), pango_layout_iter_free);
    do {
        PangoRectangle extents;
        pango_layout_iter_get_line_extents(iterator.get(), nullptr, &extents);
        PangoLayoutLine* line = pango_layout_iter_get_line_readonly(iterator.get());
        const double lineHeight = pango_units_to_double(extents.height);
        const int baseline = pango_layout_iter_get_baseline(iterator.get()) - extents.y;

        if (line->is_paragraph_start) paragraphHeight = 0;
        paragraphHeight += lineHeight;
        if (style.height > 0 && paragraphHeight > style.height && !line->is_paragraph_start) continue;

        text.lines.push_back(
            {line, pango_units_to_double(extents.width), lineHeight, height, height + pango_units_to_double(baseline)});
        width = std::max(width, text.lines.back().width);
        height += lineHeight;
    } while (pango_layout_iter_next_line(iterator.get()));
    for (Line& line : text.lines) line.x = align(line.width, style.width > 0 ? style.width : width, style.horizontal);
    text.width = std::ceil(width);
    text.height = std::ceil(height);
    text.top = align(text.height, std::max(style.height, text.height), style.vertical);
    text.margin = style.strokeSize > 0 ? std::ceil(style.strokeSize) : 0;
    return text;
}

bool isPossible(const TextStyle& style)
{
    return style.size > 0 && style.size <= largestSide && style.width <= largestSide && style.height <= largestSide &&
           style.strokeSize <= largestSide;
}

void setColor(cairo_t* canvas, const Color& color)
{
    cairo_set_source_rgb(canvas, color.r / 255.0, color.g / 255.0, color.b / 255.0);
}

void draw(cairo_t* canvas, const Text& text, const TextStyle& style)
{
    if (style.strokeSize > 0) {
        for (const Line& line : text.lines) {
            cairo_move_to(canvas, line.x, line.baseline);
            pango_cairo_layout_line_path(canvas, line.line);
        }
        setColor(canvas, style.stroke);
        cairo_set_line_width(canvas, style.strokeSize);
        cairo_set_line_join(canvas, CAIRO_LINE_JOIN_ROUND);
        cairo_set_antialias(canvas, CAIRO_ANTIALIAS_FAST);   // takes a third of the time, with no visible difference
        cairo_set_tolerance(canvas, 0.5);
        cairo_stroke(canvas);
    }
    setColor(canvas, style.fill);
    for (const Line& line : text.lines) {
        cairo_move_to(canvas, line.x, line.baseline);
        pango_cairo_show_layout_line(canvas, line.line);
    }
}

/// The area that the letters cover, in pixels from the start of the first line.
struct Ink {
    int left = 0, top = 0, right = 0, bottom = 0;
};

Ink measureInk(const Text& text, const TextStyle& style)
{
    const double stroke = std::max(style.strokeSize, 0.0f) / 2;
    Ink ink;
    for (const Line& line : text.lines) {
        PangoRectangle extents;
        pango_layout_line_get_extents(line.line, &extents, nullptr);
        if (extents.width == 0) continue;
        const double x = line.x + pango_units_to_double(extents.x),
                     y = line.baseline + pango_units_to_double(extents.y);
        ink.left = std::min<int>(ink.left, std::floor(x - stroke));
        ink.top = std::min<int>(ink.top, std::floor(y - stroke));
        ink.right = std::max<int>(ink.right, std::ceil(x + pango_units_to_double(extents.width) + stroke));
        ink.bottom = std::max<int>(ink.bottom, std::ceil(y + pango_units_to_double(extents.height) + stroke));
    }
    return ink;
}

class DesktopTextPicture : public TextPicture {
public:
    DesktopTextPicture(Object<PangoLayout> layout, const TextStyle& style)
        : _layout(std::move(layout)),
          _style(style),
          _text(measure(_layout.get(), style)),
          _width(std::max(style.width, _text.width) + 2 * _text.margin),
          _height(std::max(style.height, _text.height) + 2 * _text.margin)
    {}

    bool isEmpty() const { return _text.width <= 0; }

    int width() const override { return _width; }
    int height() const override { return _height; }

    Bitmap paint() const override
    {
        if (isTooLarge()) return {};
        const int x = _text.margin, y = _text.margin + _text.top;
        const Ink ink = measureInk(_text, _style);
        const auto beyond = [this](int pixels, int side) {
            const int line = _style.size;   // the limit, because a letter can have any number of accents
            return std::clamp(pixels, 0, std::min(line, (largestSide - side) / 2));
        };
        Bitmap bitmap;
        bitmap.left = beyond(-x - ink.left, _width);
        bitmap.top = beyond(-y - ink.top, _height);
        bitmap.width = bitmap.left + _width + beyond(x + ink.right - _width, _width);
        bitmap.height = bitmap.top + _height + beyond(y + ink.bottom - _height, _height);

        bitmap.rgba.resize(std::size_t(bitmap.width) * bitmap.height * 4);
        cairo_surface_t* surface = cairo_image_surface_create_for_data(
            bitmap.rgba.data(), CAIRO_FORMAT_ARGB32, bitmap.width, bitmap.height, bitmap.width * 4);
        const Canvas canvas(cairo_create(surface), cairo_destroy);
        cairo_surface_destroy(surface);   // the canvas still has a reference to it
        cairo_translate(canvas.get(), bitmap.left + x, bitmap.top + y);
        draw(canvas.get(), _text, _style);
        cairo_surface_flush(surface);

        for (std::size_t i = 0; i < bitmap.rgba.size(); i += 4)
            std::swap(bitmap.rgba[i], bitmap.rgba[i + 2]);   // was BGRA
        return bitmap;
    }

private:
    bool isTooLarge() const
    {
        if (_width <= largestSide && _height <= largestSide && std::int64_t(_width) * _height <= largestArea)
            return false;
        const char* valid = pango_layout_get_text(_layout.get());
        const long letters = std::min(pango_layout_get_character_count(_layout.get()), 20);
        std::fprintf(stderr, "%.*s...: %d x %d pixels are too many for a text\n",
            int(g_utf8_offset_to_pointer(valid, letters) - valid), valid, _width, _height);
        return true;
    }

    const Object<PangoLayout> _layout;
    const TextStyle _style;
    const Text _text;
    const int _width, _height;
};

}

DesktopTextRenderer::DesktopTextRenderer()
{
    std::packaged_task<int()> search(FcInit);
    _installedFonts = search.get_future();
    std::thread(std::move(search)).detach();   // so that a game that ends early needn't wait
}

std::unique_ptr<TextPicture> DesktopTextRenderer::layOut(const std::string& utf8, const TextStyle& style)
{
    if (!isPossible(style)) return nullptr;
    auto picture = std::make_unique<DesktopTextPicture>(makeLayout(context(), utf8, style), style);
    return picture->isEmpty() ? nullptr : std::move(picture);
}

std::vector<CharacterBox> DesktopTextRenderer::locate(const std::string& utf8, const TextStyle& style)
{
    if (!isPossible(style)) return {};
    const Object<PangoLayout> layout = makeLayout(context(), utf8, style);
    const Text text = measure(layout.get(), style);
    const std::string_view shown = pango_layout_get_text(layout.get());
    std::vector<CharacterBox> byBytes(shown.size() + 1);
    const auto boxIn = [&](const Line& line, double x, double width) {
        return CharacterBox{float(text.margin + line.x + x), float(text.margin + text.top + line.top), float(width),
            float(line.height)};
    };
    for (const Line& line : text.lines) byBytes[line.line->start_index] = boxIn(line, 0, 0);   // for empty lines
    auto line = text.lines.begin();
    const LayoutIterator iterator(pango_layout_get_iter(layout.get()), pango_layout_iter_free);
    do {   // from left to right in each line
        const PangoLayoutLine* current = pango_layout_iter_get_line_readonly(iterator.get());
        if (line + 1 != text.lines.end() && line[1].line == current) ++line;
        const PangoLayoutRun* run = pango_layout_iter_get_run_readonly(iterator.get());
        if (line->line != current || !run) continue;   // this line doesn't fit into the box, or is at its end
        PangoRectangle row, box;
        pango_layout_iter_get_line_extents(iterator.get(), nullptr, &row);
        pango_layout_iter_get_char_extents(iterator.get(), &box);
        if (run->item->analysis.level % 2 == 1) {   // text that is written from right to left
            box.x += box.width;
            box.width = -box.width;
        }
        byBytes[pango_layout_iter_get_index(iterator.get())] =
            boxIn(*line, pango_units_to_double(box.x - row.x), pango_units_to_double(box.width));
    } while (pango_layout_iter_next_char(iterator.get()));

    std::vector<CharacterBox> boxes;
    for (std::size_t i = 0; i <= shown.size(); ++i) {
        const bool startsCharacter = i == shown.size() || (shown[i] & 0xC0) != 0x80;
        if (!startsCharacter) continue;
        CharacterBox& box = byBytes[i];
        if (box.height == 0 && !boxes.empty()) {   // after the last visible character
            box = boxes.back();
            box.x += box.width;
            box.width = 0;
        }
        boxes.push_back(box);
    }
    return boxes;
}

/// Returns a context with all fonts. It is created again if more folders with fonts have been registered.
PangoContext* DesktopTextRenderer::context()
{
    if (_context && _newFolders.empty()) return _context.get();

    _installedFonts.wait();
    for (const auto& folder : std::exchange(_newFolders, {}))
        FcConfigAppFontAddDir(nullptr, reinterpret_cast<const FcChar8*>(folder.c_str()));
    const auto isEmpty = [](FcSetName set) {
        const FcFontSet* fonts = FcConfigGetFonts(nullptr, set);
        return !fonts || fonts->nfont == 0;
    };
    if (isEmpty(FcSetSystem) && isEmpty(FcSetApplication))
        std::fprintf(stderr, "No fonts are installed: texts in fonts of the system can't be seen\n");
    const Object<PangoFontMap> fonts(pango_cairo_font_map_new(), g_object_unref);
    pango_fc_font_map_set_default_substitute(PANGO_FC_FONT_MAP(fonts.get()), addFile, nullptr, nullptr);
    _context = {pango_font_map_create_context(fonts.get()), g_object_unref};
    cairo_font_options_t* options = cairo_font_options_create();   // texts must not depend on the desktop's settings
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    pango_cairo_context_set_font_options(_context.get(), options);
    cairo_font_options_destroy(options);
    pango_context_set_round_glyph_positions(_context.get(), false);
    return _context.get();
}

}
