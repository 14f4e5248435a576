/*
 * Opens the listed fonts, shapes text with HarfBuzz and finds each glyph's picture in the shared
 * sheet. A single shelf, made on first use, owns the faces, fonts, sheet and shaping buffer, and
 * keeps them to the end, so pointers to them can be held. Shaping splits a text into runs of one
 * face; glyphs are fetched on the way, from prepared pictures or drawn on the spot. Nothing here
 * is locked, so shaping and lookups must not run on several threads at once.
 */
#include "engine/graphics/font.h"

#include <unordered_map>

#include <hb-ft.h>

#include "engine/app/frame_diary.h"
#include "engine/base/files.h"
#include "engine/base/json_mapping.h"
#include "engine/base/log.h"
#include "engine/graphics/glyph_sheet.h"
#include "engine/graphics/letter_picture.h"

namespace engine {

// Turns their units into parts of the letter size: an advance of 32 * k_letterPixels becomes 0.5.
static constexpr float k_perUnit = 1.0f / 64 / k_letterPixels;  // FreeType and HarfBuzz count in 64ths of a pixel

namespace {

struct FontFiles {
    std::string regular, bold;
    DESCRIBE(FontFiles, (), regular, bold)
};
struct FontList {
    // The order matters: the first font serves for empty and unknown names.
    OrderedMap<std::string, FontFiles> fonts;
    // Tried in this order, so the first file that has a character wins.
    std::vector<std::string> standIns;
    OrderedMap<std::string, TextMaterial> materials;
    DESCRIBE(FontList, (), fonts, standIns, materials)
};

}  // namespace

// One font file.
struct FontFace {
    // FreeType doesn't copy a font opened from memory, so these bytes must stay in place and
    // unchanged as long as the face is used.
    std::string bytes;
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    // Shaped glyphs point into this map. Its elements keep their addresses when it grows, but
    // erasing one would leave those pointers dangling.
    std::unordered_map<unsigned, Glyph> glyphs;
    LetterPictures common;  // until they are used

    const Glyph* Find(unsigned index);
};

namespace {

// Everything that was read from the data folder, for the life of the program.
struct FontShelf {
    FT_Library library = OpenLetterLibrary();
    hb_buffer_t* buffer = hb_buffer_create();
    FontList list;
    std::unordered_map<std::string, std::unique_ptr<FontFace>> faces;
    std::unordered_map<std::string, std::unique_ptr<Font>> fonts;
    GlyphSheet sheet;
    Glyph solid;

    FontShelf();
    FontFace* Face(const std::string& file);
};

FontShelf& Shelf() {
    // Never destroyed: texts may outlive any order of ending.
    static FontShelf& shelf = *new FontShelf;
    return shelf;
}

// Runs while the static in Shelf() is still being set up, so nothing called from here may call
// Shelf(). After a missing or broken list the shelf still exists, and fonts are made without a
// face.
FontShelf::FontShelf() {
    // Several pixels wide, so that a sample at the centre blends only with others that are deep
    // inside.
    const std::uint8_t inside[16] = {255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255};
    solid.pixels = sheet.Add(4, 4, inside, 4);

    const Path path = Folders::Content() / "fonts/fonts.json";
    const auto text = Files::Read(path);
    if (!text) {
        Log::Error("{}: the list of fonts is missing, so no text can be drawn", path.string());
        return;
    }
    try {
        JsonReader reader(path.string());
        reader.RefuseUnknownMembers().Read(list, ParseJson(*text, path.string())).LogProblems();
    } catch (const std::exception& exception) { Log::Exception("reading the fonts", exception); }
}

FontFace* FontShelf::Face(const std::string& file) {
    // The new entry holds null until the face is complete. A file that can't be opened leaves it
    // so, and later calls return null without reading or logging again.
    const auto [place, isNew] = faces.try_emplace(file);
    if (!isNew) return place->second.get();
    const FrameDiary::Work work("font", file);
    const Path path = Folders::Content() / "fonts" / file;
    auto bytes = Files::Read(path);
    auto face = std::make_unique<FontFace>();
    if (bytes) face->bytes = std::move(*bytes);
    if (bytes) face->face = OpenFace(library, face->bytes);
    if (!face->face) {
        Log::Error("{}: expected a font, found {}", path.string(), bytes ? "something else" : "no file");
        return nullptr;
    }
    face->shaper = hb_ft_font_create(face->face, nullptr);
    // Hinting would fit the letters to the pixels of one size, but here one picture and one
    // advance serve all sizes.
    hb_ft_font_set_load_flags(face->shaper, FT_LOAD_NO_HINTING);
    // Without them each letter is drawn when it first shows.
    if (const auto letters = Files::Read(Path(path).replace_extension(".letters")))
        face->common = UnpackLetters(*letters);
    place->second = std::move(face);
    return place->second.get();
}

}  // namespace

static LetterPicture TakeOrDraw(FontFace& face, unsigned index) {
    // Taken out of the map rather than copied: once a picture is in the sheet, the prepared one is
    // no longer needed.
    if (auto common = face.common.extract(index)) return std::move(common.mapped());
    const FrameDiary::Work work("letter", std::to_string(index));
    return DrawLetter(face.face, index);
}

const Glyph* FontFace::Find(unsigned index) {
    // Entered before the picture is known, so that a blank such as the space is remembered as an
    // empty glyph and not looked up again. The result is never null.
    const auto [place, isNew] = glyphs.try_emplace(index);
    Glyph& glyph = place->second;
    if (!isNew) return &glyph;
    const LetterPicture letter = TakeOrDraw(*this, index);
    if (letter.pixels.empty()) return &glyph;
    glyph.pixels = Shelf().sheet.Add(letter.width, letter.height, letter.pixels.data(), letter.width);
    glyph.place = letter.place;
    return &glyph;
}

static bool HasLetter(const FontFace* face, char32_t character) {
    // FreeType gives index 0 for a character that the font lacks.
    return face && FT_Get_Char_Index(face->face, character) != 0;
}

// Marks that shape their neighbours; a font needn't know them.
static bool IsInvisible(char32_t character) {
    return character < 0x20 || character == 0xAD || (character >= 0x200B && character <= 0x200F) ||
           (character >= 0x2028 && character <= 0x202E) || (character >= 0x2060 && character <= 0x206F) ||
           (character >= 0xFE00 && character <= 0xFE0F) || character == 0xFEFF;
}

FontFace* Font::FaceFor(char32_t character) const {
    const auto hasLetter = [character](const FontFace* face) { return HasLetter(face, character); };
    if (!m_face || hasLetter(m_face)) return m_face;
    // Opened only now: the scripts of eastern Asia take 20 MB, and most players never meet them.
    for (const std::string& file : Shelf().list.standIns) {
        FontFace* face = Shelf().Face(file);
        if (hasLetter(face)) return face;
    }
    return m_face;
}

void Font::Shape(std::u32string_view text, std::vector<ShapedGlyph>& glyphs) const {
    // Ligatures would take letters out of the hands of those who animate them one by one.
    static const hb_feature_t k_features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                              {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END}};
    const auto* characters = reinterpret_cast<const std::uint32_t*>(text.data());
    const auto isUnknown = [](const FontFace* face, char32_t character) {
        return !HasLetter(face, character) && !IsInvisible(character);
    };
    // Each pass shapes one run, from `first` up to `end`. With "ab", a character no font knows and
    // "c", the runs are 0 to 2, 2 to 3 and 3 to 4. Since `end` starts at first + 1, every pass
    // moves on.
    for (std::size_t first = 0, end = 0; first < text.size(); first = end) {
        FontFace* face = FaceFor(text[first]);
        if (!face) return;
        hb_buffer_t* buffer = Shelf().buffer;
        hb_buffer_reset(buffer);
        // Keeps a cluster for each character instead of merging marks with their base, so a glyph
        // can be traced to its own character.
        hb_buffer_set_cluster_level(buffer, HB_BUFFER_CLUSTER_LEVEL_CHARACTERS);
        end = first + 1;
        if (isUnknown(face, text[first])) {
            // No font would draw an empty box for this one.
            constexpr char32_t k_unknownLetter = U'\uFFFD';
            face = FaceFor(k_unknownLetter);
            hb_buffer_add(buffer, k_unknownLetter, static_cast<unsigned>(first));
            // Adding a single character doesn't set the content type, unlike adding UTF-32, and
            // shaping requires it.
            hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
        } else {
            while (end < text.size() && FaceFor(text[end]) == face && !isUnknown(face, text[end])) ++end;
            // The whole text is passed with the run's place in it, so that HarfBuzz sees the
            // neighbouring letters and counts clusters from the start of the text, not of the run.
            hb_buffer_add_utf32(buffer, characters, static_cast<int>(text.size()), static_cast<unsigned>(first),
                                static_cast<int>(end - first));
        }
        // Set before the guess, which fills in only what is still unset. A right-to-left script
        // would otherwise come out in reverse order.
        hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(face->shaper, buffer, k_features, 2);

        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
        for (unsigned i = 0; i < count; ++i) {
            const hb_glyph_position_t& at = positions[i];
            glyphs.push_back(
                {infos[i].cluster,
                 face->Find(infos[i].codepoint),
                 {static_cast<float>(at.x_offset) * k_perUnit, static_cast<float>(at.y_offset) * k_perUnit},
                 static_cast<float>(at.x_advance) * k_perUnit});
        }
    }
}

const Font* Fonts::Find(std::string_view name, bool isBold) {
    // Regular and bold are separate entries, such as "heading" and "heading bold". Each is made
    // once, even for an unknown name, which is why the error isn't repeated on every call.
    auto& font = Shelf().fonts[fmt::format("{}{}", name, isBold ? " bold" : "")];
    if (!font) font = Make(name, isBold);
    return font.get();
}

std::unique_ptr<Font> Fonts::Make(std::string_view name, bool isBold) {
    auto font = std::make_unique<Font>();
    const FontList& list = Shelf().list;
    // Without a list or a readable file the font keeps its default measures and no face: layouts
    // still get a line height, and shaping adds nothing.
    if (list.fonts.empty()) return font;
    const FontFiles* files = list.fonts.Find(name);
    if (!files) {
        if (!name.empty()) Log::Error("There is no font \"{}\" in fonts.json", name);
        files = &list.fonts.begin()->second;
    }
    // A font without a bold file uses its regular one for bold text.
    font->m_face = Shelf().Face(isBold && !files->bold.empty() ? files->bold : files->regular);
    if (!font->m_face) return font;
    const FT_Size_Metrics& metrics = font->m_face->face->size->metrics;
    font->m_ascent = static_cast<float>(metrics.ascender) * k_perUnit;
    font->m_descent = static_cast<float>(metrics.descender) * k_perUnit;
    font->m_lineHeight = static_cast<float>(metrics.height) * k_perUnit;
    return font;
}

const TextMaterial* Fonts::Material(std::string_view name) {
    const TextMaterial* material = Shelf().list.materials.Find(name);
    // Names already reported, as a text may ask for its material again and again.
    static std::vector<std::string> missing;
    if (!material && std::find(missing.begin(), missing.end(), name) == missing.end()) {
        missing.emplace_back(name);
        Log::Error("There is no text material \"{}\" in fonts.json", name);
    }
    return material;
}

Texture& Fonts::GlyphTexture() { return Shelf().sheet.Updated(); }
const Glyph& Fonts::Solid() { return Shelf().solid; }
float Fonts::Reach() { return static_cast<float>(k_reachPixels) / k_letterPixels; }

}  // namespace engine
