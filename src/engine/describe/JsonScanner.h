#pragma once
#include <charconv>

#include "engine/text/PlainText.h"

namespace engine::detail {

struct JsonMistake {
    std::string what;
    const char* place;
};

// Steps through a JSON text, from token to token. It knows nothing of what the text is read into.
class JsonScanner {
public:
    explicit JsonScanner(std::string_view text) : begin(text.data()), at(begin), end(begin + text.size()) {}

    [[noreturn]] void fail(std::string what) const { throw JsonMistake{std::move(what), at}; }
    void blanks() {
        while (at != end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t')) ++at;
    }
    bool isNull() const { return at != end && *at == 'n'; }
    bool takes(char c) {
        if (at == end || *at != c) return false;
        ++at;
        return true;
    }
    void expect(char c) {
        if (!takes(c)) fail(std::string("expected \"") + c + "\"");
    }
    bool takesWord(std::string_view word) {
        if (std::string_view(at, std::size_t(end - at)).substr(0, word.size()) != word) return false;
        at += word.size();
        return true;
    }
    struct Deeper {
        explicit Deeper(JsonScanner& reader) : reader(reader) {
            if (++reader.depth > deepestRead) reader.fail("too deep");
        }
        ~Deeper() { --reader.depth; }
        JsonScanner& reader;
    };

    // `each` reads one member or element; it stands on the value.
    template <class F>
    void members(F each);
    template <class F>
    void elements(F each);

    std::string_view string();
    std::string_view number();
    static constexpr int mostPlaces = 7;
    bool shortNumber(std::int64_t& digits, int& places);
    void skip();

    const char *begin, *at, *end;

private:
    static constexpr int deepestRead = 200;  // levels; a hostile document must not use up the stack

    static bool isDigit(char c) { return c >= '0' && c <= '9'; }
    static bool isPlainAscii(char c) { return static_cast<signed char>(c) >= ' ' && c != '\\'; }  // nearly all letters
    int plainLength() const;  // of the character that begins here; 0 when it is damaged
    std::string_view escaped(const char* start);
    std::optional<char32_t> escapedUnit();

    int depth = 0;
    std::string buffer;  // of the last text with escapes
};

template <class F>
void JsonScanner::members(F each) {
    Deeper deeper(*this);
    if (!takes('{')) fail("expected an object");
    blanks();
    if (takes('}')) return;
    do {
        blanks();
        std::string_view name = string();
        blanks();
        expect(':');
        blanks();
        each(name);
        blanks();
    } while (takes(','));
    expect('}');
}

template <class F>
void JsonScanner::elements(F each) {
    Deeper deeper(*this);
    if (!takes('[')) fail("expected a list");
    blanks();
    if (takes(']')) return;
    do {
        blanks();
        each();
        blanks();
    } while (takes(','));
    expect(']');
}

inline int JsonScanner::plainLength() const {
    return static_cast<unsigned char>(*at) < ' ' ? 0 : characterLength(at, end);
}

// Lies in the document itself unless it has escapes; good until the next text.
inline std::string_view JsonScanner::string() {
    if (!takes('"')) fail("expected a text");
    const char* start = at;
    while (at != end && *at != '"') {
        if (isPlainAscii(*at)) {
            ++at;
            continue;
        }
        int length = plainLength();
        if (!length || *at == '\\') return escaped(start);
        at += length;
    }
    if (at == end) fail("a text without an end");
    return {start, std::size_t(at++ - start)};
}

// The UTF-16 unit of an escape "\u00e9" that begins here; none, without a step ahead, when there is no such one.
inline std::optional<char32_t> JsonScanner::escapedUnit() {
    unsigned unit = 0;
    if (end - at < 6 || at[0] != '\\' || at[1] != 'u' || std::from_chars(at + 2, at + 6, unit, 16).ptr != at + 6)
        return std::nullopt;
    at += 6;
    return unit;
}

// Half an emoji, a damaged byte: one letter is lost then, not the document.
inline std::string_view JsonScanner::escaped(const char* start) {
    constexpr char32_t damaged = 0xfffd;
    constexpr std::string_view marks = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
    buffer.assign(start, at);
    while (at != end && *at != '"') {
        if (*at != '\\') {
            int length = plainLength();
            if (length)
                buffer.append(at, std::size_t(length));
            else
                appendUtf8(buffer, damaged);
            at += std::max(length, 1);
        } else if (auto unit = escapedUnit()) {
            const char* behind = at;
            bool isFirstHalf = *unit >= 0xd800 && *unit < 0xdc00, isHalf = *unit >= 0xd800 && *unit < 0xe000;
            auto second = isFirstHalf ? escapedUnit() : std::nullopt;
            if (second && *second >= 0xdc00 && *second < 0xe000) {
                appendUtf8(buffer, 0x10000 + ((*unit - 0xd800) << 10) + (*second - 0xdc00));
            } else {
                at = behind;
                appendUtf8(buffer, isHalf ? damaged : *unit);
            }
        } else if (auto mark = at + 1 == end ? marks.npos : marks.find(at[1]); mark != marks.npos) {
            buffer += meanings[mark];
            at += 2;
        } else {
            appendUtf8(buffer, damaged);
            ++at;
        }
    }
    if (at == end) fail("a text without an end");
    ++at;
    return buffer;
}

inline std::string_view JsonScanner::number() {
    const char* start = at;
    auto digits = [this] {
        if (at == end || !isDigit(*at)) fail("expected a number");
        while (at != end && isDigit(*at)) ++at;
    };
    takes('-');
    if (!takes('0')) digits();
    if (takes('.')) digits();
    if (at != end && (*at == 'e' || *at == 'E')) {
        ++at;
        if (!takes('+')) takes('-');
        digits();
    }
    return {start, std::size_t(at - start)};
}

// Most numbers of a game have few digits: "-12.75" is -1275 with 2 places. False, without a step ahead, for others.
inline bool JsonScanner::shortNumber(std::int64_t& digits, int& places) {
    const char* now = at;
    bool isNegative = now != end && *now == '-';
    if (isNegative) ++now;
    const char* first = now;
    std::uint64_t value = 0;  // wraps around for the long ones, which end below
    while (now != end && isDigit(*now)) value = value * 10 + std::uint64_t(*now++ - '0');
    std::ptrdiff_t count = now - first;
    constexpr int mostWhole = 9;  // with the places fewer digits than an int64_t holds
    if (count == 0 || count > mostWhole || (count > 1 && *first == '0')) return false;
    const char* point = now;
    if (now != end && *now == '.') {
        while (++now != end && isDigit(*now) && now - point <= mostPlaces)
            value = value * 10 + std::uint64_t(*now - '0');
        if (now - point < 2) return false;
    }
    if (now == end || isDigit(*now) || *now == 'e' || *now == 'E' || (isNegative && value == 0)) return false;
    places = now == point ? 0 : int(now - point) - 1;
    digits = isNegative ? -std::int64_t(value) : std::int64_t(value);
    at = now;
    return true;
}

inline void JsonScanner::skip() {
    if (at == end) fail("expected a value");
    switch (*at) {
        case '{': return members([this](std::string_view) { skip(); });
        case '[': return elements([this] { skip(); });
        case '"': return void(string());
        case 't':
            if (takesWord("true")) return;
            break;
        case 'f':
            if (takesWord("false")) return;
            break;
        case 'n':
            if (takesWord("null")) return;
            break;
        default: return void(number());
    }
    fail("unknown word");
}

}
