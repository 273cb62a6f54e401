#pragma once
#include "engine/object/Object.h"

namespace engine {

class Content;
class World;
class FontFile;  // one opened file; see FontFile.h

// A typeface under the name by which texts ask for it: "title", "bold", "regular", "body-bold". One name stands for
// several files, since typefaces come in parts. Characters that they all lack come from the fallbacks, at a fitting
// size.
class Font : public Object {
public:
    Font(std::string name, std::vector<std::shared_ptr<FontFile>> files, float sizeAsFallback = 1);

    const std::string& name() const { return title; }
    const std::vector<std::shared_ptr<FontFile>>& files() const { return parts; }
    std::vector<Ref<Font>> fallbacks;  // asked before those that all fonts share
    float sizeAsFallback;              // how large its letters are set among those of another typeface

    // Of a letter of size 1, from the base line.
    float ascent() const;
    float descent() const;  // positive

private:
    std::string title;
    std::vector<std::shared_ptr<FontFile>> parts;
};

// All typefaces of a game (`world.part<Fonts>()`), as "fonts/fonts.json" in the content names them; opened at first
// use.
class Fonts {
public:
    explicit Fonts(World& world);
    ~Fonts();

    Font* find(std::string_view name);  // none, and logged once, when there is no such typeface
    Font& standard();                   // "regular"; if that is missing, one without letters
    std::vector<Ref<Font>> fallbacks;   // for all fonts, in the order in which they are asked

    struct Found {
        FontFile* file = nullptr;
        unsigned glyph = 0;  // 0: no typeface has the character; a box is drawn
        float size = 1;      // relative to the text around it
    };
    Found glyphFor(const Font& font, char32_t character);

private:
    struct Entry;
    std::shared_ptr<FontFile> open(const std::string& file);
    const Content& content;
    std::vector<std::unique_ptr<Entry>> entries;
    Font withoutLetters{"", {}};
    bool areFallbacksOpen = false;
};

// Opens, beside the frames, the typefaces that stand in for others. Without this, the first letter that a typeface
// lacks, such as one in somebody's name, waits for all of them.
void openFallbackFontsBesideFrames(World& world);

}
