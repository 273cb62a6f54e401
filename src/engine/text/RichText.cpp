/*
 * Turns text with marks into plain characters, each with an index into a list of styles.
 * parseRichText cuts the text at '<', hands what lies between to Parser::add letter by letter and
 * the inside of a mark to Parser::apply, which changes the style that later letters get. Marks
 * that can be undone are kept on a stack with the style before them, so that an end mark can bring
 * its part back. A mark that apply refuses is written out as ordinary text.
 */
#include "engine/text/RichText.h"

#include <charconv>

#include "engine/math/Palette.h"

namespace engine {

namespace {

struct NamedColor {
    std::string_view name;
    std::uint32_t hex;
};
constexpr NamedColor namedColors[] = {
    {"white", 0xFFFFFF},  {"black", 0x000000}, {"red", 0xFF0000},  {"green", 0x008000},  {"blue", 0x0000FF},
    {"yellow", 0xFFEB04}, {"grey", 0x808080},  {"gray", 0x808080}, {"orange", 0xFF8000}, {"purple", 0xA020F0}};

std::string_view withoutQuotes(std::string_view value) {
    if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front())
        return value.substr(1, value.size() - 2);
    return value;
}

// The value of `name=` among the words of a mark: sprite name="coins" color=#707070
std::string_view wordOf(std::string_view mark, std::string_view name) {
    // Takes the name only at the start of a word and right before '=', so that name= is not found
    // inside filename=. An unclosed quote takes the rest of the mark.
    for (std::size_t at = mark.find(name); at != mark.npos; at = mark.find(name, at + 1)) {
        std::size_t equals = at + name.size();
        if ((at && mark[at - 1] != ' ') || equals >= mark.size() || mark[equals] != '=') continue;
        std::size_t begin = equals + 1;
        if (begin >= mark.size()) return {};
        char quote = mark[begin];
        std::size_t end = quote == '"' || quote == '\'' ? mark.find(quote, begin + 1) : mark.find(' ', begin);
        if (quote == '"' || quote == '\'') end = end == mark.npos ? end : end + 1;
        return withoutQuotes(mark.substr(begin, end == mark.npos ? end : end - begin));
    }
    return {};
}

enum class Letters { AsTheyAre, Upper, Lower };

char32_t changed(char32_t letter, Letters letters,
                 bool isTurkish) {  // the Latin letters of our languages, Greek and Cyrillic
    // Ranges are given in small letters, with the capitals lying one distance below: 0x3B1 becomes
    // 0x391 in upper case, and back in lower case. Cyrillic needs two distances, 32 and 80, and
    // the inner range is asked first because the outer one contains it.
    auto shift = [&](char32_t first, char32_t last, char32_t distance) {
        if (letters == Letters::Upper && letter >= first && letter <= last)
            letter -= distance;
        else if (letters == Letters::Lower && letter >= first - distance && letter <= last - distance)
            letter += distance;
    };
    constexpr char32_t smallDotless = 0x131, largeDotted = 0x130;  // Turkish has an i with and one without a dot
    if (letters == Letters::Upper && (letter == smallDotless || (letter == 'i' && isTurkish)))
        return letter == 'i' ? largeDotted : 'I';
    if (letters == Letters::Lower && (letter == largeDotted || (letter == 'I' && isTurkish)))
        return letter == 'I' ? smallDotless : 'i';
    // The signs × and ÷ stand in the middle of the ranges below but have no case.
    if (letters == Letters::AsTheyAre || letter == 0xF7 || letter == 0xD7 || letter == 0xDF) return letter;
    if (letter < 0x80)
        shift('a', 'z', 32);
    else if (letter < 0x100)
        shift(0xE0, 0xFE, 32);
    else if (letter < 0x180 && letter != smallDotless && letter != largeDotted) {
        // Capitals and small letters alternate here. The capital is taken to be the even one, as
        // in 0x160 and 0x161, except in these two stretches, where 0x17D is the capital of 0x17E.
        bool isOddUpper = (letter >= 0x139 && letter <= 0x148) || (letter >= 0x179 && letter <= 0x17E);
        bool isUpper = (letter & 1) == (isOddUpper ? 1u : 0u);
        if (letters == Letters::Upper && !isUpper) --letter;
        if (letters == Letters::Lower && isUpper) ++letter;
    } else if (letter >= 0x391 && letter <= 0x3C9)
        shift(0x3B1, 0x3C9, 32);
    else if (letter >= 0x410 && letter <= 0x44F)
        shift(0x430, 0x44F, 32);
    else if (letter >= 0x400 && letter <= 0x45F)
        shift(0x450, 0x45F, 80);
    return letter;
}

constexpr float smallLetters = 0.6f;  // of <sup>

class Parser {
public:
    explicit Parser(RichText& out) : out(out) { out.styles.emplace_back(); }

    void add(char32_t letter) {
        // Both go through this method again and so come out as S, each with its own entry in
        // styleOf.
        if (letter == U'\u00DF' && letters == Letters::Upper) return add('s'), add('s');  // German has no large one
        if (out.styles.back() != style) {
            // A style seen before is used again: in a<b>b</b>c, the c finds index 0, and the list
            // stays at two styles.
            auto same = std::ranges::find(out.styles, style);
            current = std::size_t(same - out.styles.begin());
            if (same == out.styles.end()) out.styles.push_back(style);
        } else {
            current = out.styles.size() - 1;
        }
        out.text += changed(letter, letters, isTurkish);
        out.styleOf.push_back(std::uint16_t(current));
    }

    bool apply(std::string_view mark) {
        bool isEnd = mark.starts_with('/');
        if (isEnd) mark.remove_prefix(1);
        std::size_t length = std::min(mark.find_first_of("= "), mark.size());
        std::string_view name = mark.substr(0, length);
        // The value reaches to the end of the mark, spaces included. In sprite name="coins" the
        // name ends at a space, so the value is empty and addSprite looks for the word itself.
        std::string_view value =
            length < mark.size() && mark[length] == '=' ? withoutQuotes(mark.substr(length + 1)) : "";
        if (name == "sprite" && !isEnd) return addSprite(mark, value);
        if (name == "br" && !isEnd) return add('\n'), true;
        if (name == "lt" && !isEnd) return add('<'), true;
        if (name == "uppercase" || name == "lowercase") isTurkish = value == "tr";
        if (name == "uppercase") return letters = isEnd ? Letters::AsTheyAre : Letters::Upper, true;
        if (name == "lowercase") return letters = isEnd ? Letters::AsTheyAre : Letters::Lower, true;
        if (name == "i" || name == "nobr" || name == "font") return true;  // our typefaces have no italics
        if (name.starts_with('#') && !isEnd) return setColor(name);
        // An end mark without a matching start is taken out without effect. That holds for
        // </alpha> as well, since setAlpha keeps nothing to go back to.
        for (std::string_view known : {"b", "u", "color", "alpha", "size", "sup", "link"}) {
            if (name != known) continue;
            if (isEnd) return close(name), true;
            // Taken before anything changes, since close() restores from it. setSize leaves the
            // style alone when it refuses a value.
            RichText::Style before = style;
            if (name == "color") return setColor(value);
            if (name == "b") style.isBold = true;
            if (name == "u") style.isUnderlined = true;
            if (name == "alpha") return setAlpha(value);
            if (name == "size" && !setSize(value)) return false;
            if (name == "sup") style.size *= smallLetters, style.fixedSize *= smallLetters;
            if (name == "link") {
                style.link = int(out.links.size());
                out.links.emplace_back(value);
            }
            open.push_back({std::string(name), before});
            return true;
        }
        return false;
    }

private:
    struct Open {
        std::string name;
        RichText::Style before;
    };

    // Only what the mark itself has changed goes back: <b><color=red></b> stays red.
    void close(std::string_view name) {
        // The newest open mark of that name is closed, even if others were opened after it; those
        // stay open.
        for (std::size_t i = open.size(); i-- > 0;) {
            if (open[i].name != name) continue;
            const RichText::Style& before = open[i].before;
            if (name == "b") style.isBold = before.isBold;
            if (name == "u") style.isUnderlined = before.isUnderlined;
            if (name == "color") style.color = before.color;
            if (name == "size" || name == "sup") style.size = before.size, style.fixedSize = before.fixedSize;
            if (name == "link") style.link = before.link;
            open.erase(open.begin() + std::ptrdiff_t(i));
            return;
        }
    }
    bool setColor(std::string_view value) {
        auto color = readTextColor(value);
        if (!color) return false;
        // Kept under this name for the short form <#FF0000> too, so </color> ends both.
        open.push_back({"color", style});
        style.color = color;
        return true;
    }
    bool setAlpha(std::string_view value) {  // lasts until the next one
        // Stays fully opaque when no hex digits follow the '#'. #80 gives 128 / 255, about 0.5.
        unsigned part = 255;
        if (!value.starts_with('#')) return false;
        std::from_chars(value.data() + 1, value.data() + value.size(), part, 16);
        style.alpha = float(part) / 255;
        return true;
    }
    bool setSize(std::string_view value) {
        float number = 0;
        // 60% sets a factor of 0.6 and drops a fixed size set earlier; 30 sets a fixed size, which
        // wins over the factor in TextBlock::sizeOf.
        auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
        if (error != std::errc() || number <= 0) return false;
        if (end != value.data() + value.size() && *end == '%')
            style.size = number / 100, style.fixedSize = 0;
        else
            style.fixedSize = number;
        return true;
    }
    bool addSprite(std::string_view mark, std::string_view value) {
        std::string_view name = wordOf(mark, "name");
        if (name.empty()) name = value;
        if (name.empty()) return false;
        // The style carries the picture for one character and is then put back. Each picture has
        // its own index, so two of them never share a style.
        RichText::Style before = style;
        style.sprite = int(out.sprites.size());
        out.sprites.emplace_back(name);
        if (auto color = readTextColor(wordOf(mark, "color")))
            style.color = color;
        else if (wordOf(mark, "tint") != "1")
            style.color = Color();  // its own colours
        add(RichText::spriteMark);
        style = before;
        return true;
    }

    RichText& out;
    RichText::Style style;
    std::size_t current = 0;
    std::vector<Open> open;
    Letters letters = Letters::AsTheyAre;
    bool isTurkish = false;
};

}

std::string escapeMarks(std::string_view written) {
    std::string escaped;
    // The parser looks for '<' to find a mark, so a lone '>' needs no change: a<b becomes a<lt>b
    // and is read back as a<b.
    for (char letter : written) escaped += letter == '<' ? "<lt>" : std::string(1, letter);
    return escaped;
}

std::optional<Color> readTextColor(std::string_view text) {
    text = withoutQuotes(text);
    if (!text.starts_with('#')) {
        auto found = std::ranges::find(namedColors, text, &NamedColor::name);
        return found == std::end(namedColors) ? std::nullopt : std::optional(Color::rgb(found->hex));
    }
    return readHexColor(text);
}

RichText parseRichText(std::string_view text, Marks marks) {
    RichText out;
    Parser parser(out);
    std::size_t at = 0;
    while (at < text.size()) {
        std::size_t mark = marks == Marks::Read ? text.find('<', at) : text.npos;
        // A '<' byte never lies inside a longer UTF-8 character, so cutting there cannot break
        // one.
        for (char32_t letter : decodeUtf8(text.substr(at, mark == text.npos ? mark : mark - at)))
            if (letter != '\r') parser.add(letter);
        if (mark == text.npos) break;
        std::size_t end = text.find('>', mark);
        bool isUnderstood = end != text.npos && parser.apply(text.substr(mark + 1, end - mark - 1));
        // Just the '<' is written, and reading goes on right behind it, so a later mark still
        // counts: in a < b <b>c the first try runs up to the '>' and fails, then <b> is
        // understood.
        if (!isUnderstood) parser.add('<');
        at = isUnderstood ? end + 1 : mark + 1;
    }
    return out;
}

}
