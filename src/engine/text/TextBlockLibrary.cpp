/*
 * Lays out styled text in two stages. TextBlock::shape finds a typeface for the characters, splits
 * them into runs of one typeface, style and reading direction, and stores glyphs and advances for
 * size 1. TextBlock::set can then be called repeatedly for different widths: it picks a scale,
 * breaks the text into lines, shortens it if it must, and has placeLine turn the runs into glyphs
 * with positions. Widths are sums of the stored advances, so shape has to come first; before it,
 * set returns an empty result.
 */
#include <fribidi.h>

#include "engine/text/FontFile.h"
#include "engine/text/Letters.h"
#include "engine/text/TextBlock.h"

namespace engine {

namespace {

constexpr float spriteWidth = 1.1f;  // of an inline picture, in letter sizes

// Levels of embedding: odd ones run from right to left. Texts without such letters, nearly all, are done at once.
std::vector<std::uint8_t> levelsOf(const std::u32string& text, std::uint8_t& base) {
    std::vector<std::uint8_t> levels(text.size(), 0);
    base = 0;
    if (std::ranges::none_of(text, [](char32_t c) {
            return (c >= 0x590 && c < 0x900) || (c >= 0x200E && c <= 0x202E) || (c >= 0xFB1D && c < 0xFEFF);
        }))
        return levels;
    auto length = FriBidiStrIndex(text.size());
    std::vector<FriBidiChar> letters(text.begin(), text.end());
    std::vector<FriBidiCharType> types(text.size());
    std::vector<FriBidiBracketType> brackets(text.size());
    std::vector<FriBidiLevel> found(text.size());
    fribidi_get_bidi_types(letters.data(), length, types.data());
    fribidi_get_bracket_types(letters.data(), length, types.data(), brackets.data());
    FriBidiParType direction = FRIBIDI_PAR_ON;
    // On failure the levels and the base stay 0, so the text runs from left to right. One
    // direction is found for the whole text and serves each of its paragraphs.
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, found.data())) {
        std::ranges::copy(found, levels.begin());
        base = FRIBIDI_IS_RTL(direction) ? 1 : 0;
    }
    return levels;
}

bool isPicture(char32_t c) {  // in a typeface whose spaces are as wide as its pictures
    return (c >= 0x20E3 && c < 0x2E80) || (c >= 0xFE00 && c <= 0xFE0F) || (c >= 0x1F000 && c < 0x20000);
}

bool isSelector(char32_t c) { return c >= 0xFE00 && c <= 0xFE0F; }  // of a letter's look; shows nothing itself

// Accents piled upon a letter would cover the lines around it. Each keeps its place in the text, but shows nothing.
void clampAccents(std::u32string& text) {
    constexpr int mostOnALetter = 3;  // more than any language writes
    constexpr char32_t invisible = 0x034F;
    int count = 0;
    for (char32_t& c : text) {
        const bool isAccent = c >= 0x300 && fribidi_get_bidi_type(c) == FRIBIDI_TYPE_NSM;
        // Any other character starts the count anew. Of five accents on one letter, the first
        // three stay and two become invisible; none is removed, because styleOf is matched to the
        // text by index.
        count = isAccent ? count + 1 : 0;
        if (count > mostOnALetter) c = invisible;
    }
}

bool isFigureOrSign(char32_t c) {
    return (c > ' ' && c < 0x7F && !std::isalpha(int(c))) || (c > 0xA0 && c < 0xC0) || c == 0xD7 ||
           (c >= 0x2010 && c < 0x2070) || (c >= 0x20A0 && c < 0x20D0) || c == 0x2212;
}

// Where another typeface stands in for the letters, the figures beside them are its own as well: else they would be of
// another size. They go with the letters before them, and at the beginning of a paragraph with those behind.
void matchFigures(const RichText& rich, std::vector<Fonts::Found>& found) {
    const std::u32string& text = rich.text;
    auto isBold = [&](std::size_t i) { return rich.styles[rich.styleOf[i]].isBold; };
    auto isLetter = [&](std::size_t i) {
        return found[i].file && !found[i].file->hasPictures() && text[i] != ' ' && !isFigureOrSign(text[i]);
    };
    for (std::size_t first = 0, end; first < text.size(); first = end + 1) {
        end = std::min(text.find(U'\n', first), text.size());
        std::size_t letter = first;
        while (letter < end && !isLetter(letter)) ++letter;
        if (letter == end) continue;
        for (std::size_t i = first; i < end; ++i) {
            // A size other than 1 marks a typeface that replaces the wanted one. The figure moves
            // to it if both are equally bold and it has the glyph; otherwise the figure keeps its
            // own.
            if (isLetter(i))
                letter = i;
            else if (found[letter].size != 1 && isFigureOrSign(text[i]) && isBold(i) == isBold(letter))
                if (unsigned glyph = found[letter].file->glyphOf(text[i]))
                    found[i] = {found[letter].file, glyph, found[letter].size};
        }
    }
}

// Spaces, accents, joiners and selectors go with the character before them, as does whatever
// follows a zero-width joiner. In one typeface they can stay in one run and be shaped together.
bool joinsTypefaceOf(char32_t before, char32_t c) {
    return (c == ' ' && !isPicture(before)) || (c >= 0x300 && c < 0x370) || (c >= 0x200B && c <= 0x200D) ||
           (c >= 0xFE00 && c <= 0xFE0F) || before == 0x200D;
}

// Where the last line of a paragraph begins. In languages without spaces it may hold a single sign, which looks like a
// slip; it gets two more from the line above.
std::size_t beginOfLastLine(const std::u32string& text, std::size_t above, std::size_t first, std::size_t end) {
    constexpr std::size_t mostCharacters = 3;  // a sign and what closes the sentence behind it
    const auto isSign = [](char32_t c) { return isLetter(c) || (c >= '0' && c <= '9'); };
    // The caller makes sure that first is above 0, so there is a character before it to look at.
    if (isLineSpace(text[first - 1]) || end - first > mostCharacters) return first;
    if (std::count_if(text.begin() + std::ptrdiff_t(first), text.begin() + std::ptrdiff_t(end), isSign) > 1)
        return first;
    std::size_t begin = first;
    // Steps back over two places where a line may break. With breaks everywhere, a single sign at
    // 10 below a line that began at 0 gives 8, so the last line has 3 characters and the one above
    // 8. With the sign at 4 it would leave 2 above 3, and nothing moves.
    for (int more = 0; more < 2 && begin > above + 1;)
        if (--begin; mayBreakBetween(text[begin - 1], text[begin])) ++more;
    return begin - above >= end - begin ? begin : first;  // a short line above keeps its signs
}

}

void TextBlock::shape(Fonts& fonts, const Font& regular, const Font& bold, RichText rich, bool hasEvenFigures) {
    text = std::move(rich);
    clampAccents(text.text);
    // Only the address is kept, so the font has to live as long as this block is used.
    font = &regular;
    runs.clear();
    advances.assign(text.text.size(), 0);
    std::vector<std::uint8_t> levels = levelsOf(text.text, baseLevel);

    Fonts::Found dots = fonts.glyphFor(regular, U'…');
    ellipsis = {dots.file, dots.glyph, 0, dots.size};
    if (dots.file)
        for (auto& glyph : dots.file->shape(U"…", 0, 1, FontFile::Direction::LeftToRight, false))
            ellipsis.advance += glyph.advance * dots.size;

    std::size_t count = text.text.size();
    std::vector<Fonts::Found> found(count);
    for (std::size_t i = 0; i < count; ++i) {
        char32_t c = text.text[i];
        if (c == '\n' || c == RichText::spriteMark) continue;
        const Font& wanted = text.styles[text.styleOf[i]].isBold ? bold : regular;
        // A character takes the typeface before it only within one style and if that typeface has
        // it; a selector needs no glyph, as it shows nothing.
        bool joins = i && joinsTypefaceOf(text.text[i - 1], c) && found[i - 1].file &&
                     text.styleOf[i] == text.styleOf[i - 1] && (isSelector(c) || found[i - 1].file->glyphOf(c));
        found[i] = joins ? found[i - 1] : fonts.glyphFor(wanted, c);
    }
    matchFigures(text, found);
    for (std::size_t first = 0, end; first < count; first = end) {
        end = first + 1;
        bool isPicture = text.text[first] == RichText::spriteMark;
        if (!isPicture)
            while (end < count && found[end].file == found[first].file && text.styleOf[end] == text.styleOf[first] &&
                   levels[end] == levels[first] && text.text[end] != '\n' && text.text[first] != '\n')
                ++end;
        if (text.text[first] == '\n') continue;
        Run& run = runs.emplace_back(Run{first, end, {}, levels[first]});
        if (isPicture || !found[first].file) {
            run.glyphs.push_back({nullptr, 0, std::uint32_t(first), isPicture ? spriteWidth : 0, 0, 0, 1});
            advances[first] = run.glyphs.back().advance;
            continue;
        }
        const float size = found[first].size;
        const bool isReplaced = size != 1 && !found[first].file->hasPictures() && !regular.files().empty();
        // With capitals centred at 0.35 in the regular typeface and at 0.40 in a replacing one of
        // size 0.75, the lift is 0.35 - 0.30 = 0.05 upward.
        const float lift =  // on the middle of the capitals beside it
            isReplaced ? regular.files().front()->middle() - found[first].file->middle() * size : 0;
        auto direction = run.level & 1 ? FontFile::Direction::RightToLeft : FontFile::Direction::LeftToRight;
        for (auto& glyph : found[first].file->shape(text.text, first, end - first, direction, hasEvenFigures)) {
            run.glyphs.push_back({found[first].file, glyph.glyph, glyph.cluster, glyph.advance * size, glyph.x * size,
                                  glyph.y * size + lift, size});
            // Glyphs of one cluster add up on its character. If several letters join in one glyph,
            // the character that the cluster names has the whole width and the others keep 0.
            advances[glyph.cluster] += glyph.advance * size;
        }
    }
}

float TextBlock::lineHeight(const TextSetting& setting) const {
    if (setting.lineHeight > 0) return setting.lineHeight;
    return font ? (font->ascent() + font->descent()) * setting.size : setting.size;
}

float TextBlock::sizeOf(std::size_t character, float size) const {
    // A fixed size does not follow the given size, so it stays the same when set() shrinks the
    // text.
    const RichText::Style& style = text.styles[text.styleOf[character]];
    return style.fixedSize > 0 ? style.fixedSize : style.size * size;
}

float TextBlock::widthOf(std::size_t first, std::size_t end, float size) const {
    while (end > first && isLineSpace(text.text[end - 1])) --end;
    float width = 0;
    for (std::size_t i = first; i < end; ++i) width += advances[i] * sizeOf(i, size);
    return width;
}

float TextBlock::widthOnOneLine(const TextSetting& setting) const {
    float widest = 0;
    for (std::size_t first = 0; first <= text.text.size();) {
        std::size_t end = std::min(text.text.find(U'\n', first), text.text.size());
        widest = std::max(widest, widthOf(first, end, setting.size));
        first = end + 1;
    }
    return widest;
}

std::vector<SetLine> TextBlock::breakLines(const TextSetting& setting, float size, float room) const {
    constexpr float roundingRoom = 0.01f;
    std::vector<SetLine> lines;
    std::size_t count = text.text.size();
    // With <= an empty text, or one that ends in a line break, still gets an empty last line.
    for (std::size_t first = 0; first <= count;) {
        std::size_t paragraphEnd = std::min(text.text.find(U'\n', first), count), end = paragraphEnd;
        bool splitsWord = false;
        if (setting.wraps) {
            std::size_t lastBreak = first;
            float width = 0;
            for (std::size_t i = first; i < paragraphEnd; ++i) {
                if (i > first && mayBreakBetween(text.text[i - 1], text.text[i])) lastBreak = i;
                width += advances[i] * sizeOf(i, size);
                // Spaces may hang over the edge, and the first character is taken even if it is
                // too wide, so each line moves on and the loop ends. With letters 3 wide and a
                // room of 10, abcd reaches 9 with the c and is split before the d, which would
                // make 12.
                if (width <= room + roundingRoom || isLineSpace(text.text[i]) || i == first) continue;
                splitsWord = lastBreak == first;
                end = splitsWord ? i : lastBreak;
                break;
            }
        }
        bool isParagraphEnd = end == paragraphEnd;
        // This concerns a last line that continues a wrapped paragraph, but not one behind a split
        // word. As first is above 0, back() has a line to give.
        if (isParagraphEnd && first < end && first > 0 && text.text[first - 1] != '\n' && !lines.back().splitsWord) {
            SetLine& above = lines.back();
            // The border moves for both lines at once, so the width of the one above has to be
            // measured again.
            first = above.end = beginOfLastLine(text.text, above.first, first, end);
            above.width = widthOf(above.first, above.end, size);
        }
        lines.push_back({.first = first, .end = end, .width = widthOf(first, end, size), .splitsWord = splitsWord});
        first = end + (isParagraphEnd ? 1 : 0);
    }
    return lines;
}

SetText TextBlock::set(const TextSetting& setting, float room) const {
    SetText out;
    if (!font) return out;
    // A split word counts as not fitting, which lets a smaller size win over a torn word.
    auto fits = [&](const std::vector<SetLine>& lines) {
        if (setting.mostLines && lines.size() > std::size_t(setting.mostLines)) return false;
        return std::ranges::all_of(lines,
                                   [&](const SetLine& line) { return line.width <= room + 0.01f && !line.splitsWord; });
    };
    // First as it is, then smaller on one line, then on all its lines: whole, or smaller.
    float scale = 1;
    std::vector<SetLine> lines;
    if (setting.leastScale < 1) {
        TextSetting oneLine = setting;
        oneLine.wraps = false;
        float natural = widthOnOneLine(setting);
        // Text 200 wide in a room of 150 gets 0.75. In a room of 100 it would need 0.5, and a
        // least scale of 0.6 stops it; if it may wrap, it then does so at full size, or at 0.6 if
        // that does not fit either.
        scale = natural > room ? std::max(room / natural, setting.leastScale) : 1;
        lines = breakLines(oneLine, setting.size * scale, room);
        if (!fits(lines) && setting.wraps) {
            lines = breakLines(setting, setting.size, room);
            if (fits(lines))
                scale = 1;
            else
                lines = breakLines(setting, setting.size * scale, room);
        }
    } else {
        lines = breakLines(setting, setting.size, room);
    }
    const bool mayBeCut = !setting.overflows && room > 0;  // nothing is known about a place without any
    bool hasMore = false;
    if (setting.mostLines && lines.size() > std::size_t(setting.mostLines)) {
        lines.resize(std::size_t(setting.mostLines));
        hasMore = mayBeCut;
        // The last line kept takes in the rest of its paragraph, so that the cut in placeLine can
        // fill the room up to the dots. hasMore brings the dots even if that line would fit.
        lines.back().end =
            mayBeCut ? std::min(text.text.find(U'\n', lines.back().first), text.text.size()) : text.text.size();
        lines.back().width = widthOf(lines.back().first, lines.back().end, setting.size * scale);
    }

    // A single line keeps its full height when shrunk. With ascent 0.9, descent 0.3, size 40,
    // scale 0.5 and no line height set, the height is 48 and the letters take 24, so the baseline
    // lies at 12 + 18 = 30.
    float size = setting.size * scale, height = lineHeight(setting) * (lines.size() > 1 ? scale : 1);
    float content = (font->ascent() + font->descent()) * size, top = 0;
    out.scale = scale;
    for (auto& line : lines) {
        bool isLast = &line == &lines.back();
        line.top = top;
        line.height = height;
        line.baseline = top + (height - content) / 2 + font->ascent() * size;
        const bool isCut = (isLast && hasMore) || (mayBeCut && line.width > room + 0.01f);
        placeLine(out, line, setting, size, room, isCut);
        out.isCut |= isCut;
        // Read after placeLine, which changes the width of a line that it cuts.
        out.width = std::max(out.width, line.width);
        top += height;
    }
    out.height = top;
    out.lines = std::move(lines);
    return out;
}

void TextBlock::placeLine(SetText& out, SetLine& line, const TextSetting& setting, float size, float room,
                          bool isCut) const {
    if (isCut && std::isfinite(room)) {
        float dots = ellipsis.advance * size, width = 0;
        std::size_t end = line.first;
        // Room for the dots is set aside first: with characters 10 wide, dots 12 and a room of
        // 100, eight fit, as 80 + 12 = 92, and a ninth would make 102.
        while (end < line.end && width + advances[end] * sizeOf(end, size) + dots <= room)
            width += advances[end] * sizeOf(end, size), ++end;
        while (end > line.first && isLineSpace(text.text[end - 1])) --end;
        line.end = end;
        line.width = widthOf(line.first, end, size) + dots;
    }
    // Runs of the line in the order in which they are seen: turn round every stretch of a level, the highest first.
    std::vector<const Run*> seen;
    std::uint8_t highest = 0;
    for (auto& run : runs)
        if (run.first < line.end && run.end > line.first) seen.push_back(&run), highest = std::max(highest, run.level);
    // In runs of level 1, 2, 1, such as a number between Hebrew words, level 2 turns the middle
    // one alone and level 1 turns the whole row, which puts the last run first. Glyphs within a
    // run already lie from left to right.
    for (std::uint8_t level = highest; level > 0; --level)
        for (std::size_t i = 0, j; i < seen.size(); i = j + 1) {
            for (j = i; j < seen.size() && seen[j]->level >= level; ++j) {
            }
            if (j > i) std::reverse(seen.begin() + std::ptrdiff_t(i), seen.begin() + std::ptrdiff_t(j));
        }
    // Where somebody writes, a space counts as soon as it is there.
    if (setting.overflows) {
        line.width = 0;
        for (std::size_t i = line.first; i < line.end; ++i) line.width += advances[i] * sizeOf(i, size);
    }
    TextAlign align = setting.align;
    // Left means the side where reading begins, so in a right-to-left text left and right change
    // places.
    if (baseLevel && align != TextAlign::center) align = align == TextAlign::left ? TextAlign::right : TextAlign::left;
    // Below 0 when a line runs over; set to the right, it then begins left of its place.
    float rest = std::isfinite(room) ? room - line.width : 0;
    line.x = align == TextAlign::center ? rest / 2 : align == TextAlign::right ? rest : 0;
    float pen = line.x;
    std::size_t lastVisible = line.end;
    while (!setting.overflows && lastVisible > line.first && isLineSpace(text.text[lastVisible - 1])) --lastVisible;
    auto addDots = [&] {  // where the reader arrives last
        if (!isCut || !ellipsis.file) return;
        const std::uint16_t style =
            text.styleOf.empty() ? std::uint16_t(0) : text.styleOf[std::min(line.end, text.styleOf.size() - 1)];
        out.glyphs.push_back({ellipsis.file, ellipsis.glyph, pen, line.baseline, size * ellipsis.size, style,
                              ellipsis.advance * size, std::uint32_t(line.end)});
        pen += ellipsis.advance * size;
    };
    // Text from right to left ends on the left, so its dots come before the glyphs.
    if (baseLevel) addDots();
    for (const Run* run : seen)
        for (auto& glyph : run->glyphs) {
            // A run can reach past the line on both sides, so its glyphs are picked one by one;
            // the pen moves only for those shown.
            if (glyph.cluster < line.first || glyph.cluster >= lastVisible) continue;
            float letter = sizeOf(glyph.cluster, size);
            out.glyphs.push_back({glyph.file, glyph.glyph, pen + glyph.x * letter, line.baseline - glyph.y * letter,
                                  letter * glyph.size, text.styleOf[glyph.cluster], glyph.advance * letter,
                                  glyph.cluster, bool(run->level & 1)});
            pen += glyph.advance * letter;
        }
    if (!baseLevel) addDots();
}
}
