/*
 * Sorts characters by HarfBuzz's Unicode categories and by fixed ranges, folds text for searches,
 * and finds where the letters that a reader sees begin and end. Text in UTF-8 is decoded for
 * folding and encoded again. The steps to the letter before or after rest on letterBeginsAt, which
 * in turn asks isMark; their positions count characters, not bytes.
 */
#include <hb.h>
#include <wctype.h>

#include "engine/text/Letters.h"
#include "engine/text/PlainText.h"

namespace engine {

static constexpr char32_t joiner = 0x200D;

static bool isOfFlag(char32_t c) { return c >= 0x1F1E6 && c <= 0x1F1FF; }  // two make one

bool isMark(char32_t c) {
    if (c < 0x300) return false;
    // The categories below don't cover these: the joiner and the tags count as format characters,
    // skin tones as symbols.
    if (c == joiner || (c >= 0x1F3FB && c <= 0x1F3FF) || (c >= 0xE0020 && c <= 0xE007F)) return true;  // skin, regions
    switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), c)) {
        case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK: return true;
        default: return false;
    }
}

bool isLetter(char32_t character) {
    switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), character)) {
        case HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER:
        case HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER:
        case HB_UNICODE_GENERAL_CATEGORY_TITLECASE_LETTER:
        case HB_UNICODE_GENERAL_CATEGORY_MODIFIER_LETTER:
        case HB_UNICODE_GENERAL_CATEGORY_OTHER_LETTER:
        case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
        case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK: return true;
        default: return false;
    }
}

// Blocks of marks that belong to no single script. Vowel signs of Thai or Hindi lie outside, so
// plainLetters keeps them.
bool isAccent(char32_t c) {
    return (c >= 0x300 && c <= 0x36F) || (c >= 0x1AB0 && c <= 0x1AFF) || (c >= 0x1DC0 && c <= 0x1DFF) ||
           (c >= 0x20D0 && c <= 0x20FF) || (c >= 0xFE20 && c <= 0xFE2F);
}

bool isInvisible(char32_t c) {
    switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), c)) {
        case HB_UNICODE_GENERAL_CATEGORY_SPACE_SEPARATOR:
        case HB_UNICODE_GENERAL_CATEGORY_FORMAT:
        case HB_UNICODE_GENERAL_CATEGORY_CONTROL: return true;
        default: break;
    }
    // Fillers and selectors are letters and marks by their category; a pattern of Braille may have no dot.
    return c == 0x34F || c == 0x115F || c == 0x1160 || c == 0x17B4 || c == 0x17B5 || (c >= 0x180B && c <= 0x180F) ||
           c == 0x2800 || c == 0x3164 || (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFFA0 || (c >= 0xE0000 && c <= 0xE0FFF);
}

bool turnsDirection(char32_t c) {
    return c == 0x61C || c == 0x200E || c == 0x200F || (c >= 0x202A && c <= 0x202E) || (c >= 0x2066 && c <= 0x2069);
}

char32_t narrow(char32_t character) {
    constexpr char32_t firstWide = 0xFF01, lastWide = 0xFF5E, wideSpace = 0x3000;
    if (character == wideSpace) return U' ';
    // The wide forms stand in the same order as the narrow ones from '!' on: 0xFF21 - 0xFF01 +
    // 0x21 = 0x41, an A.
    return character >= firstWide && character <= lastWide ? character - firstWide + U'!' : character;
}
std::string narrow(std::string_view text) {
    std::u32string letters = decodeUtf8(text);
    for (char32_t& letter : letters) letter = narrow(letter);
    return encodeUtf8(letters);
}

char32_t smallLetter(char32_t character) {
    // A locale of its own, made once, so that the result doesn't depend on the one the program
    // runs in. If the system has none, letters stay as they are.
    static const locale_t everyScript = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return everyScript ? char32_t(towlower_l(wint_t(character), everyScript)) : character;
}

std::string plainLetters(std::string_view text) {
    constexpr char32_t dotless = 0x131;  // the small letter of a Turkish I, which elsewhere has a dot
    std::u32string plain;
    for (char32_t letter : decodeUtf8(text)) {
        letter = smallLetter(narrow(letter));
        hb_codepoint_t base = 0, accent = 0;
        // Takes off one accent a round, so a letter with two loses both: "ǘ" becomes "ü", then
        // "u". A Korean syllable also decomposes, but not into an accent, and stays whole.
        while (hb_unicode_decompose(hb_unicode_funcs_get_default(), letter, &base, &accent) && isAccent(accent))
            letter = base;
        // Drops accents that stand as characters of their own.
        if (!isAccent(letter)) plain += letter == dotless ? U'i' : letter;
    }
    return encodeUtf8(plain);
}

int lineOfForeignLetter(std::string_view text) {
    const char *at = text.data(), *end = at + text.size();
    int line = 1;
    for (int length = 0; at != end; at += length) {
        length = *at ? characterLength(at, end) : 0;
        if (!length) return line;
        line += *at == '\n';
    }
    return 0;
}

bool letterBeginsAt(std::u32string_view text, std::size_t at) {
    constexpr char32_t firstPicture = 0x2190;
    if (at == 0 || at >= text.size()) return true;
    // A joiner binds only pictures to what stands before it; an ordinary letter behind one begins
    // anew.
    if (isMark(text[at]) || (text[at - 1] == joiner && text[at] >= firstPicture)) return false;
    std::size_t halves = 0;
    // Counts the flag halves before this one; an even number means that a new flag begins. Of four
    // in a row, a letter begins at 0 and 2, not at 1 and 3.
    if (isOfFlag(text[at]))
        while (halves < at && isOfFlag(text[at - halves - 1])) ++halves;
    return halves % 2 == 0;
}

// In "e", 0x301, "x", going back from 2 passes the accent at 1 and ends at 0. It stops at the
// start at the latest, where letterBeginsAt is true.
std::size_t letterBefore(std::u32string_view text, std::size_t at) {
    if (at > 0) --at;
    while (!letterBeginsAt(text, at)) --at;
    return at;
}

std::size_t letterAfter(std::u32string_view text, std::size_t at) {
    if (at < text.size()) ++at;
    while (!letterBeginsAt(text, at)) ++at;
    return at;
}

}
