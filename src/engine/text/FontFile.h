#pragma once
#include <filesystem>

namespace engine {

struct Image;

// A grey glyph turned into distances to its edge, from which a shader draws it sharp at any size, with outline and
// shadow. The result has `spread` points more on each side. 128 is the edge; the value grows inwards, 127 / spread a
// point.
struct DistanceField {
    int width = 0, height = 0;
    std::vector<std::uint8_t> values;
};
DistanceField distanceField(const std::uint8_t* grey, int width, int height, int stride, int spread);

struct PlacedGlyph {
    unsigned glyph = 0;
    std::uint32_t cluster = 0;  // index of the first character that it stands for
    float advance = 0;          // all for a letter of size 1
    float x = 0, y = 0;
};

// One opened typeface file: TrueType, OpenType, WOFF or WOFF2.
class FontFile {
public:
    // None if it cannot be read.
    static std::shared_ptr<FontFile> open(const std::filesystem::path& path, int index = 0);
    ~FontFile();

    unsigned glyphOf(char32_t character);  // 0: it has none
    float ascent() const { return above; }
    float descent() const { return below; }
    float middle() const { return halfway; }  // of its capitals, or of what a script without any has in their place

    // The glyphs of a stretch of text in one direction and one script, from left to right.
    enum class Direction { LeftToRight, RightToLeft };
    std::vector<PlacedGlyph> shape(std::u32string_view text, std::size_t first, std::size_t count, Direction direction,
                                   bool hasEvenFigures);

    struct Drawn {
        DistanceField field;
        float left = 0, top = 0;  // of the field, from the pen on the base line, up; in points of the drawn size
    };
    Drawn draw(unsigned glyph, int size, int spread);

    // A typeface of small pictures in their own colours, as emoji are.
    bool hasPictures() const { return isPainted; }
    Image picture(unsigned glyph);  // empty for one that shows nothing

private:
    FontFile() = default;
    struct Handles;
    std::unique_ptr<Handles> handles;
    std::unordered_map<char32_t, unsigned> glyphs;
    float above = 1, below = 0.25f, halfway = 0.36f;
    int shapingSize = 256;  // points a letter is measured at; unhinted, so that the size does not matter
    bool isPainted = false;
};

}
