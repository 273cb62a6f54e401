/*
 * Decides from two neighbouring characters alone whether a line may end between them. Spaces are
 * judged first, then hyphens, then scripts without spaces, where two lists keep punctuation in
 * place.
 */
#include "engine/text/Letters.h"

namespace engine {

namespace {

constexpr std::u32string_view neverFirst =
    U"、。，．・：；？！ー々〜)]}）］｝」』】》〉〕’”…‥ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ%％!?,.:;";
constexpr std::u32string_view neverLast = U"([{（［｛「『【《〈〔‘“$€£¥￥#＃";

bool isWithoutSpaces(char32_t c) {  // Chinese, Japanese, and Thai by letter for want of a dictionary
    return (c >= 0x2E80 && c <= 0x9FFF) || (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF) ||
           (c >= 0x20000 && c <= 0x3FFFF) || (c >= 0xE00 && c <= 0xE2F);
}

}

bool isLineSpace(char32_t c) {
    return c == ' ' || c == '\t' || c == 0x3000 || (c >= 0x2000 && c <= 0x200B && c != 0x2007);
}

bool mayBreakBetween(char32_t before, char32_t after) {
    // Puts the break behind a whole run of spaces, not inside it.
    if (isLineSpace(after)) return false;
    if (isLineSpace(before)) return true;
    // No break before a digit, so "-5" stays whole.
    if (before == '-' || before == 0x2010 || before == 0x2013 || before == 0xAD) return !(after >= '0' && after <= '9');
    if (!isWithoutSpaces(before) && !isWithoutSpaces(after)) return false;
    return neverFirst.find(after) == neverFirst.npos && neverLast.find(before) == neverLast.npos;
}

}
