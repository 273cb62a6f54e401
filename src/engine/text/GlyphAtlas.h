#pragma once
#include "engine/math/Vector.h"
#include "engine/text/FontFile.h"

namespace engine {

// Distance fields of all glyphs in use, side by side in one picture of one byte a point. When it is full it begins
// anew: code that keeps places in it has to compare `generation`.
class GlyphAtlas {
public:
    static constexpr int side = 2048;

    struct Place {
        Vec2 from{0}, to{0};       // in the picture, 0..1, `from` is the top left
        Vec2 topLeft{0}, size{0};  // of the field from the pen, up, for a letter of size 1
        float valuePerUnit = 0;    // how much the stored value (0..1) changes over one letter size
        float valuePerUv = 0;      // and over the whole picture
    };
    const Place& find(FontFile& file, unsigned glyph, float size);
    int generation() const { return generationNumber; }

    const std::vector<std::uint8_t>& pixels() const { return picture; }
    // The rows that have changed since the last call; first == end when none have.
    struct Rows {
        int first = 0, end = 0;
    };
    Rows takeChanges();

private:
    struct Key {
        const FontFile* file;
        unsigned glyph;
        int size;
        friend bool operator==(const Key&, const Key&) = default;
    };
    struct Hash {
        std::size_t operator()(const Key& key) const {
            return std::hash<const void*>()(key.file) ^ (std::size_t(key.glyph) * 2654435761u) ^
                   std::size_t(key.size) << 20;
        }
    };
    bool reserve(int width, int height, int& x, int& y);

    std::vector<std::uint8_t> picture = std::vector<std::uint8_t>(std::size_t(side) * side);
    std::unordered_map<Key, Place, Hash> places;
    struct Shelf {
        int top, height, end;
    };
    std::vector<Shelf> shelves;
    Rows changes{side, 0};
    int generationNumber = 0;
};

}
