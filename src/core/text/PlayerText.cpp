/*
 * Measures, shortens and cleans text that players see or type. characterOf splits off one UTF-8
 * character at a time; lengthOf, firstUnits and charactersOf loop over it, so that limits count
 * UTF-16 units without splitting a character. The NameUtil functions shorten a name by its words
 * and leave the limit to trimToLength. The e-mail check divides an address at the @ and tests both
 * sides as lists of characters. oneLine filters the whole text first and then cuts it with
 * firstUnits.
 */
#include "core/text/PlayerText.h"

#include "core/text/Translation.h"
#include "engine/text/Letters.h"
#include "engine/text/PlainText.h"

namespace Game {

namespace {

struct Character {
    std::string_view bytes;
    char32_t code;
    // UTF-16 writes a code above 0xffff as a pair of units.
    int units() const { return code > 0xffff ? 2 : 1; }
};

// Returns the first character. A byte that begins no character counts as a character of its own.
Character characterOf(std::string_view text) {
    const int length = engine::characterLength(text.data(), text.data() + text.size());
    // At least one byte is taken, so that the loops that strip characters from a text always move
    // on.
    text = text.substr(0, std::size_t(std::max(length, 1)));
    return {text, engine::decodeUtf8(text)[0]};
}

std::vector<std::string_view> wordsOf(std::string_view name) {
    std::vector<std::string_view> words;
    for (std::size_t start = 0;;) {
        std::size_t blank = name.find(' ', start);
        // At the last word blank is npos, and substr stops at the end of the name. An empty name
        // gives one empty word, so the list is never empty; two blanks in a row give an empty word
        // between them.
        words.push_back(name.substr(start, blank - start));
        if (blank == name.npos) return words;
        start = blank + 1;
    }
}

std::string initial(std::string_view word) {
    return word.empty() ? std::string() : std::string(characterOf(word).bytes);
}
}

int lengthOf(std::string_view text) {
    int units = 0;
    for (; !text.empty(); text.remove_prefix(characterOf(text).bytes.size())) units += characterOf(text).units();
    return units;
}

std::string firstUnits(std::string_view text, int units) {
    std::size_t bytes = 0;
    while (bytes < text.size()) {
        Character next = characterOf(text.substr(bytes));
        // Counts down what is left: with 3 units, "ab😀" has 1 left after the b, the emoji needs 2,
        // and the result is "ab".
        if ((units -= next.units()) < 0) break;
        bytes += next.bytes.size();
    }
    return std::string(text.substr(0, bytes));
}

std::vector<char32_t> charactersOf(std::string_view text) {
    std::vector<char32_t> all;
    for (; !text.empty(); text.remove_prefix(characterOf(text).bytes.size())) all.push_back(characterOf(text).code);
    return all;
}

namespace NameUtil {

// A name that is only one letter too long is kept whole, and so is one whose initial ends at the limit.
std::string trimToLength(std::string_view name, int maxLength) {
    if (maxLength <= 0 || lengthOf(name) <= maxLength + 1) return std::string(name);
    std::string cut = firstUnits(name, maxLength);
    // With a limit of 5, "Abcdef" stays and "Abcdefg" becomes "Abcde...". With 2, "A. Bbb" stays
    // whole, as it would otherwise turn into "A....".
    return cut.ends_with('.') ? std::string(name) : cut + "...";
}

std::string toAbbrFirstNameFormat(std::string_view name, int maxLength) {
    auto words = wordsOf(name);
    if (words.size() == 1) return trimToLength(name, maxLength);
    // The rest still begins with its blank: "Aaa Bbb Ccc" becomes "A" + "." + " Bbb Ccc".
    return trimToLength(initial(words[0]) + "." + std::string(name.substr(words[0].size())), maxLength);
}

std::string toAbbrSecondNameFormat(std::string_view name, int maxLength) {
    auto words = wordsOf(name);
    if (words.size() == 1) return trimToLength(name, maxLength);
    return trimToLength(std::string(words[0]) + " " + initial(words[1]) + ".", maxLength);
}

std::string toAbbrLastNameFormat(std::string_view name, int maxLength) {
    auto words = wordsOf(name);
    if (words.size() == 1) return trimToLength(name, maxLength);
    return trimToLength(std::string(words[0]) + " " + initial(words.back()) + ".", maxLength);
}

std::string toFirstNameOnlyFormat(std::string_view name, int maxLength) {
    auto words = wordsOf(name);
    return words.size() == 1 ? std::string() : trimToLength(words[0], maxLength);
}

std::string toLastNameOnlyFormat(std::string_view name, int maxLength) {
    std::size_t blank = name.find(' ');
    return trimToLength(blank == name.npos ? name : name.substr(blank + 1), maxLength);
}

}

// Handles the small letters of the game's languages.
std::string ToUpperCaseFirstChar(std::string_view text) {
    std::string upper(text);
    if (upper.empty()) return upper;
    char32_t first = characterOf(text).code;
    // Turkish has two letters: i becomes İ, and ı becomes I. In UTF-8 i takes one byte and ı two,
    // hence the different cuts.
    if (first == 'i' && engine::World::current().part<Translation>().language == "tr") return "İ" + upper.substr(1);
    if (first == U'ı') return "I" + upper.substr(2);
    // The letters from à to þ take two bytes, and the second one is 32 lower in the capital: à is
    // C3 A0, À is C3 80. The sign ÷ lies among them but has no capital. For ğ, ş and œ the capital
    // is the code just before.
    if (first >= 'a' && first <= 'z')
        upper[0] = char(upper[0] - 32);
    else if (first >= U'à' && first <= U'þ' && first != U'÷')
        upper[1] = char(upper[1] - 32);
    else if (first == U'ğ' || first == U'ş' || first == U'œ')
        upper[1] = char(upper[1] - 1);
    return upper;
}

namespace EmailAddressValidator {

namespace {

bool isForeign(char32_t c) {
    return (c >= 0xa0 && c <= 0xd7ff) || (c >= 0xf900 && c <= 0xfdcf) || (c >= 0xfdf0 && c <= 0xffef);
}
bool isLocal(char32_t c) {
    // The test for c < 128 comes before the cast, which could turn a larger code into one of the
    // signs.
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || isForeign(c) ||
           (c < 128 && c != 0 && std::string_view("!#$%&'*+-/=?^_`{|}~").find(char(c)) != std::string_view::npos);
}
bool isLabelLetter(char32_t c) { return (c >= 'a' && c <= 'z') || isForeign(c); }
bool isLabelEdge(char32_t c) { return isLabelLetter(c) || (c >= '0' && c <= '9'); }
bool isLabelInner(char32_t c) { return isLabelEdge(c) || c == '-' || c == '_' || c == '~'; }

bool isLocalPart(const std::vector<char32_t>& part) {
    if (part.size() >= 2 && part.front() == '"' && part.back() == '"') {
        for (std::size_t i = 1; i + 1 < part.size(); ++i) {
            // A backslash takes the next character with it, which must not be the closing quote:
            // "a\" is refused.
            if (part[i] == '\\' && ++i + 1 >= part.size()) return false;
            if (part[i] == '"' && part[i - 1] != '\\') return false;
        }
        return true;
    }
    bool wasDot = true;  // no dot at the start or the end, and no two in a row
    for (char32_t c : part) {
        if (c == '.' ? wasDot : !isLocal(c)) return false;
        wasDot = c == '.';
    }
    // Refuses an empty part too, as wasDot is then still true.
    return !wasDot;
}

bool isDomain(std::vector<char32_t> domain) {
    if (!domain.empty() && domain.back() == '.') domain.pop_back();
    std::vector<std::vector<char32_t>> labels(1);
    for (char32_t c : domain) c == '.' ? void(labels.emplace_back()) : labels.back().push_back(c);
    if (labels.size() < 2) return false;
    for (auto& label : labels) {
        bool isTop = &label == &labels.back();
        auto isEdge = isTop ? isLabelLetter : isLabelEdge;
        if (label.empty() || !isEdge(label.front()) || !isEdge(label.back()) ||
            !std::ranges::all_of(label, isLabelInner))
            return false;
    }
    return true;
}

}

bool isValid(std::string_view text) {
    // The last @ divides, because a quoted local part may hold one itself, as in
    // "a@b"@example.com.
    std::size_t at = text.rfind('@');
    return at != text.npos && isLocalPart(charactersOf(text.substr(0, at))) &&
           isDomain(charactersOf(text.substr(at + 1)));
}

}

}

namespace Game {

static constexpr int mostAccents = 2;  // on one letter; more would cover the lines above and below

static bool breaksLines(char32_t c) { return c < ' ' || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029; }

std::string oneLine(std::string_view text, int longest) {
    std::u32string line;
    int accents = 0;
    bool isAnythingSeen = false;
    for (char32_t c : engine::decodeUtf8(text)) {
        // Replaced and not dropped, so that words on two lines do not run together.
        if (breaksLines(c)) c = ' ';
        accents = engine::isAccent(c) ? accents + 1 : 0;
        if (engine::turnsDirection(c) || accents > mostAccents) continue;
        isAnythingSeen |= !engine::isInvisible(c);
        line += c;
    }
    // Cut last, so that dropped characters do not use up the length.
    return isAnythingSeen ? firstUnits(engine::encodeUtf8(line), longest) : "";
}

std::string withoutBlanksAround(std::string_view text) {
    constexpr std::u32string_view blanks = U" \t\r\n\u00A0\u3000";
    const std::u32string all = engine::decodeUtf8(text);
    const auto begin = all.find_first_not_of(blanks);
    // Without this, a text of blanks alone would make substr throw.
    if (begin == all.npos) return "";
    return engine::encodeUtf8(all.substr(begin, all.find_last_not_of(blanks) + 1 - begin));
}

}
