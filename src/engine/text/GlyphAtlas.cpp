/*
 * Keeps the distance field of each glyph in one picture and draws it when it is first asked for.
 * New fields are set side by side on shelves, and the rows they touch are gathered until
 * takeChanges hands them over. When no room is left, everything is cleared and the generation goes
 * up; references that find returned before are then dangling.
 */
#include "engine/text/GlyphAtlas.h"

namespace engine {

// Points a letter is drawn at: figures and headings stay sharp far beyond that, great titles get finer fields.
static constexpr int usualSize = 56, titleSize = 144, usualSpread = 7, titleSpread = 10;
static constexpr float titlesFrom = 100;  // units

const GlyphAtlas::Place& GlyphAtlas::find(FontFile& file, unsigned glyph, float size) {
    bool isTitle = size > titlesFrom;
    int points = isTitle ? titleSize : usualSize, spread = isTitle ? titleSpread : usualSpread;
    // Holds the drawn size, not the one asked for: sizes 12 and 90 share a field of 56 points, 101
    // gets one of 144.
    Key key{&file, glyph, points};
    if (auto found = places.find(key); found != places.end()) return found->second;

    FontFile::Drawn drawn = file.draw(glyph, points, spread);
    Place place;
    int x = 0, y = 0;
    if (drawn.field.width > 0) {
        if (!reserve(drawn.field.width, drawn.field.height, x, y)) {
            places.clear();
            shelves.clear();
            std::ranges::fill(picture, std::uint8_t(0));
            // The cleared points have changed as well, so the whole picture counts.
            changes = {0, side};
            ++generationNumber;
            if (!reserve(drawn.field.width, drawn.field.height, x, y)) return places[key];  // greater than the picture
        }
        for (int row = 0; row < drawn.field.height; ++row)
            std::copy_n(&drawn.field.values[std::size_t(row) * std::size_t(drawn.field.width)], drawn.field.width,
                        &picture[std::size_t(y + row) * side + std::size_t(x)]);
        changes = {std::min(changes.first, y), std::max(changes.end, y + drawn.field.height)};
        float unit = 1.0f / float(points);
        place.from = Vec2(x, y) / float(side);
        place.to = Vec2(x + drawn.field.width, y + drawn.field.height) / float(side);
        place.topLeft = Vec2(drawn.left, drawn.top) * unit;
        place.size = Vec2(drawn.field.width, drawn.field.height) * unit;
        // With spread 7 this is about 0.071 a point, so at 56 points valuePerUnit is about 3.98.
        float valuePerPoint = 127.0f / 255 / float(spread);
        place.valuePerUnit = valuePerPoint * float(points);
        place.valuePerUv = valuePerPoint * float(side);
    }
    return places[key] = place;
}

bool GlyphAtlas::reserve(int width, int height, int& x, int& y) {
    // An empty point to the right and below keeps smooth sampling from reaching the neighbour.
    constexpr int gap = 1;
    width += gap, height += gap;
    int top = 0;
    for (auto& shelf : shelves) {
        top = shelf.top + shelf.height;
        // A shelf 48 high takes heights from 32 to 48, so low glyphs don't waste tall shelves.
        if (height > shelf.height || height < shelf.height * 2 / 3 || shelf.end + width > side) continue;
        x = shelf.end, y = shelf.top;
        shelf.end += width;
        return true;
    }
    int shelfHeight = (height + 7) / 8 * 8;
    if (top + shelfHeight > side || width > side) return false;
    shelves.push_back({top, shelfHeight, width});
    x = 0, y = top;
    return true;
}

GlyphAtlas::Rows GlyphAtlas::takeChanges() {
    Rows rows = changes.first < changes.end ? changes : Rows{};
    // An empty range that the next min and max replace entirely.
    changes = {side, 0};
    return rows;
}

}
