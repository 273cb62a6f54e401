/*
 * Opens typeface files with FreeType, places the glyphs of a text with HarfBuzz, and draws single
 * glyphs as distance fields or coloured pictures. Opening sets the face to the size at which
 * HarfBuzz measures; drawing changes that size for a moment and sets it back. The calls on one
 * file share its face, its buffer and its glyph cache without a lock, so they must not overlap.
 * The mutex guards only the opening and closing of faces.
 */
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ft.h>
#include <hb.h>

#include "engine/object/LoadedThing.h"
#include "engine/picture/Image.h"
#include "engine/text/FontFile.h"

namespace engine {

namespace {

// One library for all threads: opening and closing faces is the only thing that touches it.
struct FreeType {
    std::mutex mutex;
    FT_Library library = nullptr;
    FreeType() { FT_Init_FreeType(&library); }
};
FreeType& freeType() {
    // Never destroyed, so a typeface that closes as late as the end of the program still finds the
    // mutex and the library.
    static auto* shared = new FreeType;
    return *shared;
}

// Each typeface has one of these letters, which are as high as most of its kin. Nothing for one that has none.
std::optional<float> middleOf(FT_Face face) {
    // The first letter that the face has decides. The Chinese one comes before H, since such faces
    // usually have Latin letters too. In font units, a letter 1400 high that stands on the base
    // line, with 2000 units to the em, gives (1400 - 700) / 2000 = 0.35.
    for (char32_t letter : std::u32string_view(U"田HאبกकΗ")) {
        const unsigned glyph = FT_Get_Char_Index(face, letter);
        if (!glyph || FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE) != 0) continue;
        const FT_Glyph_Metrics& letters = face->glyph->metrics;
        return (float(letters.horiBearingY) - float(letters.height) / 2) / float(face->units_per_EM);
    }
    return {};
}

}

// The HarfBuzz font uses the face without owning it, so it has to go first. All three are null if
// the file could not be opened.
struct FontFile::Handles {
    FT_Face face = nullptr;
    hb_font_t* font = nullptr;
    hb_buffer_t* buffer = nullptr;
    ~Handles() {
        if (buffer) hb_buffer_destroy(buffer);
        if (font) hb_font_destroy(font);
        std::lock_guard lock(freeType().mutex);
        if (face) FT_Done_Face(face);
    }
};

// Reported while `handles` still exists, since the function given to LoadedThing::begins reads it;
// members are destroyed after this body.
FontFile::~FontFile() { LoadedThing::ends(this); }

std::shared_ptr<FontFile> FontFile::open(const std::filesystem::path& path, int index) {
    std::shared_ptr<FontFile> file(new FontFile);
    file->handles = std::make_unique<Handles>();
    Handles& all = *file->handles;
    {
        // The lock has to end with this block: after a failure `file` is destroyed on return, and
        // its Handles takes the same mutex.
        std::lock_guard lock(freeType().mutex);
        if (FT_New_Face(freeType().library, path.c_str(), index, &all.face) != 0) return nullptr;
    }
    file->isPainted = !FT_IS_SCALABLE(all.face) && all.face->num_fixed_sizes > 0;
    if (file->isPainted) {
        // Pictures come in fixed sizes. The first is chosen, and its height becomes the
        // shapingSize by which shape divides.
        FT_Select_Size(all.face, 0);
        file->shapingSize = all.face->size->metrics.y_ppem;
    } else {
        FT_Set_Pixel_Sizes(all.face, 0, unsigned(file->shapingSize));
    }
    // Takes its scale from the size that the face has now, so the size must be set before.
    all.font = hb_ft_font_create(all.face, nullptr);
    hb_ft_font_set_load_flags(all.font, file->isPainted ? FT_LOAD_COLOR : FT_LOAD_NO_HINTING);
    all.buffer = hb_buffer_create();
    // Replaces 0 units, which would divide by zero. The descender is negative below the base line
    // and is turned positive: -500 of 2000 becomes 0.25.
    float unit = float(all.face->units_per_EM ? all.face->units_per_EM : 1000);
    file->above = float(all.face->ascender) / unit;
    file->below = -float(all.face->descender) / unit;
    if (!file->isPainted) file->halfway = middleOf(all.face).value_or(file->halfway);
    LoadedThing::begins(
        file.get(), LoadedThing::Kind::Typeface,
        [](const void* thing) {
            return std::int64_t(static_cast<const FontFile*>(thing)->handles->face->stream->size);
        },
        path.stem().string());
    return file;
}

// A 0 is remembered too, so a character that the face lacks is looked up in it only once.
unsigned FontFile::glyphOf(char32_t character) {
    auto [found, isNew] = glyphs.try_emplace(character, 0);
    if (isNew) found->second = FT_Get_Char_Index(handles->face, character);
    return found->second;
}

std::vector<PlacedGlyph> FontFile::shape(std::u32string_view text, std::size_t first, std::size_t count,
                                         Direction direction, bool hasEvenFigures) {
    hb_buffer_t* buffer = handles->buffer;
    hb_buffer_reset(buffer);
    // HarfBuzz gets the whole text and shapes only the stretch. So letters at its ends can join as
    // their neighbours demand, and clusters count from the start of the text, not of the stretch.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(text.data()), int(text.size()), unsigned(first),
                        int(count));
    // Finds the script and language from the letters; the direction is then set by the caller's
    // choice, whatever was guessed.
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, direction == Direction::LeftToRight ? HB_DIRECTION_LTR : HB_DIRECTION_RTL);
    hb_feature_t evenFigures{HB_TAG('t', 'n', 'u', 'm'), 1, 0, unsigned(-1)};
    hb_shape(handles->font, buffer, &evenFigures, hasEvenFigures ? 1 : 0);
    unsigned length = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &length);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &length);
    // Positions come in 64ths of a point at shapingSize. At 256 points a letter size is 16384 of
    // them, so an advance of 8192 becomes 0.5.
    const float unit = 1.0f / float(64 * shapingSize);
    std::vector<PlacedGlyph> placed(length);
    for (unsigned i = 0; i < length; ++i)
        placed[i] = {infos[i].codepoint, infos[i].cluster, float(positions[i].x_advance) * unit,
                     float(positions[i].x_offset) * unit, float(positions[i].y_offset) * unit};
    return placed;
}

// A glyph without a picture, such as a space, leaves the field empty with width 0. The field
// begins `spread` points further out than the bitmap: with left 3, top 40 and spread 7 it lies at
// -4 and 47.
FontFile::Drawn FontFile::draw(unsigned glyph, int size, int spread) {
    FT_Face face = handles->face;
    FT_Set_Pixel_Sizes(face, 0, unsigned(size));
    Drawn drawn;
    if (FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_RENDER | FT_LOAD_TARGET_NORMAL) == 0) {
        const FT_Bitmap& bitmap = face->glyph->bitmap;
        if (bitmap.width && bitmap.rows && bitmap.pixel_mode == FT_PIXEL_MODE_GRAY) {
            drawn.field = distanceField(bitmap.buffer, int(bitmap.width), int(bitmap.rows), bitmap.pitch, spread);
            drawn.left = float(face->glyph->bitmap_left - spread);
            drawn.top = float(face->glyph->bitmap_top + spread);
        }
    }
    // The HarfBuzz font measures with this same face, so shape needs the old size back.
    FT_Set_Pixel_Sizes(face, 0, unsigned(shapingSize));
    return drawn;
}

Image FontFile::picture(unsigned glyph) {
    FT_Face face = handles->face;
    if (!isPainted || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) != 0) return {};
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
    Image drawn(int(bitmap.width), int(bitmap.rows));
    for (int y = 0; y < drawn.height; ++y)
        for (int x = 0; x < drawn.width; ++x) {
            const unsigned char* from = bitmap.buffer + y * bitmap.pitch + x * 4;
            std::uint8_t* to = drawn.at(x, y);
            to[3] = from[3];
            // Also turns blue, green, red into red, green, blue. With alpha 128 a stored 64
            // becomes 64 * 255 / 128 = 127.
            for (int part = 0; part < 3; ++part)  // they come multiplied by their alpha
                to[part] = from[3] ? std::uint8_t(std::min(255, from[2 - part] * 255 / from[3])) : std::uint8_t(0);
        }
    return drawn;
}
}
