#pragma once
#include "engine/math/Vector.h"
#include "engine/text/Font.h"
#include "engine/text/RichText.h"

namespace engine {

enum class TextAlign { left, center, right };

// How a text is set into the room that it has.
struct TextSetting {
    float size = 40;
    float lineHeight = 0;  // 0: what the typeface asks for
    TextAlign align = TextAlign::left;
    bool wraps = true;
    int mostLines = 0;  // 0: as many as it needs
    // A text that is too long shrinks as far as this, then takes other lines if it may, and ends in dots at last.
    float leastScale = 1;
    bool endsInEllipsis = false;  // as is expected of it: it leaves its room to others in a row
    bool overflows = false;       // it runs out of its place instead, as in a field that scrolls
};

struct SetGlyph {
    FontFile* file = nullptr;  // none: an inline picture
    unsigned glyph = 0;
    float x = 0, y = 0;  // of the pen, from the top left, down
    float size = 0;
    std::uint16_t style = 0;
    float advance = 0;
    std::uint32_t character = 0;
    bool runsLeft = false;  // as Hebrew and Arabic do
};
struct SetLine {
    std::size_t first = 0, end = 0;  // characters
    float x = 0, width = 0, top = 0, baseline = 0, height = 0;
    bool splitsWord = false;  // one that is longer than the line
};
struct SetText {
    std::vector<SetGlyph> glyphs;
    std::vector<SetLine> lines;
    float width = 0, height = 0;  // what it takes up
    float scale = 1;              // how far it was shrunk
    bool isCut = false;
};

// A text whose characters have found their glyphs; it can then be set into any width.
class TextBlock {
public:
    void shape(Fonts& fonts, const Font& font, const Font& boldFont, RichText text, bool hasEvenFigures);

    const RichText& rich() const { return text; }
    float widthOnOneLine(const TextSetting& setting) const;  // the longest paragraph, unshrunk
    SetText set(const TextSetting& setting, float width = std::numeric_limits<float>::infinity()) const;
    float lineHeight(const TextSetting& setting) const;

private:
    struct Run {  // characters of one typeface file, style and direction; its glyphs from left to right
        std::size_t first, end;
        std::vector<struct ShapedGlyph> glyphs;
        std::uint8_t level;
    };
    float sizeOf(std::size_t character, float size) const;
    float widthOf(std::size_t first, std::size_t end, float size) const;
    std::vector<SetLine> breakLines(const TextSetting& setting, float size, float width) const;
    void placeLine(SetText& out, SetLine& line, const TextSetting& setting, float size, float room, bool isCut) const;

    RichText text;
    const Font* font = nullptr;
    std::vector<Run> runs;
    std::vector<float> advances;  // of each character, for a text of size 1 and its style's own size
    struct {
        FontFile* file = nullptr;
        unsigned glyph = 0;
        float advance = 0, size = 1;
    } ellipsis;
    std::uint8_t baseLevel = 0;
};

struct ShapedGlyph {
    FontFile* file = nullptr;
    unsigned glyph = 0;
    std::uint32_t cluster = 0;
    float advance = 0, x = 0, y = 0;
    float size = 1;  // of a fallback typeface
};

}
