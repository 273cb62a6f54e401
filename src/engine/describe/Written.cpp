#include "engine/describe/Written.h"

#include "engine/describe/JsonScanner.h"

namespace engine {

const Written* Written::member(std::string_view name) const {
    const auto found = std::ranges::find(members, name, &Members::value_type::first);
    return found == members.end() ? nullptr : &found->second;
}

Json Written::json() const {
    if (kind == Kind::Plain) return plain;
    if (kind == Kind::Missing) return {};
    if (kind == Kind::List) {
        Json::List list;
        for (auto& element : elements)
            if (element.kind != Kind::Missing) list.push_back(element.json());
        return list;
    }
    Json::Object object;
    for (auto& [name, member] : members)
        if (member.kind != Kind::Missing) object[name] = member.json();
    return object;
}

void WrittenMistakes::add(const Written& at, std::string_view member, std::string_view what) {
    std::string text = at.place() + ": ";
    if (!member.empty()) text.append(member).append(": ");
    text += what;
    if (!std::ranges::count(all, text)) all.push_back(std::move(text));
}

namespace {

using Kind = Written::Kind;

enum class Layout { Any, Indented };

// Reads a text up to its first mistake, which it throws. Only the layout tells which bracket is missing: what stands in
// brackets is indented further than the line in which they open, and they close below the beginning of that line.
class WrittenReader : detail::JsonScanner {
public:
    WrittenReader(std::string_view text, std::shared_ptr<const std::string> file, Layout layout)
        : JsonScanner(text), file(std::move(file)), layout(layout), counted(begin) {}

    Written document() {
        Written all = value();
        blanks();
        if (at != end) fail("something after the end");
        return all;
    }

private:
    Written value() {
        blanks();
        if (at == end) fail("expected a value");
        Written written;
        line += int(std::count(counted, at, '\n'));
        counted = at;
        written.file = file, written.line = line;
        if (*at == '{' || *at == '[') {
            Deeper deeper(*this);
            container(written);
            return written;
        }
        written.kind = Kind::Plain;
        const char* start = at;
        if (*at == '"') {
            written.plain = Json(text());
            return written;
        }
        if (std::string_view("-0123456789tfn").find(*at) == std::string_view::npos) fail("expected a value");
        skip();
        try {
            written.plain = readJson<Json>(std::string_view(start, std::size_t(at - start)));
        } catch (const JsonError&) {
            fail("a number out of range");
        }
        return written;
    }

    std::string_view text() {  // ends on its line
        const char* close = at + (at != end);
        while (close < end && *close != '"' && *close != '\n') close += *close == '\\' ? 2 : 1;
        if (at != end && *at == '"' && (close >= end || *close == '\n')) fail("a quote is missing");
        return string();
    }

    void container(Written& written) {
        const char* bracket = at;
        const bool isObject = takes('{');
        if (!isObject) expect('[');
        written.kind = isObject ? Kind::Object : Kind::List;
        const char closing = isObject ? '}' : ']';
        std::unordered_set<std::string> names;
        for (bool isFirst = true;; isFirst = false) {
            blanks();
            checkLayout(bracket);
            if (takes(closing)) return;
            if (!isFirst) expect(',');
            blanks();
            checkLayout(bracket);
            if (!isObject) {
                written.elements.push_back(value());
                continue;
            }
            const std::string name(text());
            if (!names.insert(name).second) fail("\"" + name + "\" stands here twice");
            blanks();
            expect(':');
            written.members.emplace_back(name, value());
        }
    }

    const char* lineStart(const char* place) const {
        while (place != begin && place[-1] != '\n') --place;
        return place;
    }
    const char* firstInLine(const char* place) const {
        return std::find_if(lineStart(place), end, [](char c) { return c != ' ' && c != '\t'; });
    }
    void checkLayout(const char* bracket) {
        if (layout == Layout::Any || at == end || firstInLine(at) != at || firstInLine(bracket) == at) return;
        const auto deeper = (at - lineStart(at)) - (firstInLine(bracket) - lineStart(bracket));
        if (*at == '}' || *at == ']' ? deeper != 0 : deeper <= 0) fail("a bracket is missing, or one too many");
    }

    const std::shared_ptr<const std::string> file;
    const Layout layout;
    const char* counted;
    int line = 1;
};

// Finds the one sign by which a text with a mistake goes on farthest, and puts it in or takes it out.
class Correction {
public:
    Correction(std::string_view text, Layout layout) : text(text), layout(layout) {
        const auto [place, what] = mistakeIn(text);
        if (place == text.npos) return;
        mistake = best = place;
        told = what;
        const std::size_t to = std::min(text.find('\n', place), text.size());
        std::size_t from = lineStart(place);
        if (from) from = lineStart(from - 1);  // often it is the end of the line before
        for (std::size_t far = 0; far <= to - from && best != text.npos; ++far) {
            if (place + far <= to) tryAt(place + far);
            if (far && place >= from + far) tryAt(place - far);
        }
        if (best == mistake) leaveLineOut(place);
    }

    std::string_view text;
    Layout layout;
    std::size_t mistake = std::string_view::npos;  // none: the text is sound
    std::string told, corrected;

private:
    struct Found {
        std::size_t place;
        std::string what;
    };
    Found mistakeIn(std::string_view read) const {
        try {
            WrittenReader(read, nullptr, layout).document();
            return {read.npos, ""};
        } catch (const detail::JsonMistake& found) {
            return {std::size_t(found.place - read.data()), found.what};
        }
    }

    std::size_t lineStart(std::size_t place) const { return place ? text.rfind('\n', place - 1) + 1 : 0; }
    static bool isInWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '.' || c == '-'; }

    void tryAt(std::size_t at) {
        const char here = at < text.size() ? text[at] : '\n', before = at ? text[at - 1] : '\n';
        const bool isSign = std::string_view("\"{}[],:").find(here) != std::string_view::npos;
        if (isInWord(here) && isInWord(before)) return;
        for (const char* sign : {"\"", ",", "}", "]", ":", "{", "["})
            attempt(at, 0, sign, sign[0] == '"' ? "a quote is missing" : std::string("\"") + sign + "\" is missing");
        if (isSign && !(isInWord(before) && at + 1 < text.size() && isInWord(text[at + 1])))
            attempt(at, 1, "", here == '"' ? "a quote too many" : std::string("\"") + here + "\" is too many");
        if (at != mistake) return;
        std::size_t word = at;
        while (word < text.size() && isInWord(text[word])) ++word;
        if (word == at) return;
        const std::string its(text.substr(at, word - at));
        attempt(at, its.size(), "\"" + its + "\"", "expected a number, or quotes around " + its);
        if (at < 2 || before != ',') return;
        if (std::isdigit(static_cast<unsigned char>(here)) && std::isdigit(static_cast<unsigned char>(text[at - 2])))
            attempt(at - 1, 1, ".", "a number has a point, no comma");
        attempt(at - 1, its.size() + 1, "", "did not expect " + its);
    }

    void attempt(std::size_t at, std::size_t gone, const std::string& come, const std::string& what) {
        if (best == text.npos) return;
        std::string changed(text);
        changed.replace(at, gone, come);
        const std::size_t reached = mistakeIn(changed).place;
        const std::size_t line = text.find('\n', mistake);
        if (reached != text.npos && (reached <= best + come.size() || reached < line)) return;
        best = reached;
        corrected = std::move(changed);
        told = what;
    }

    void leaveLineOut(std::size_t place) {
        corrected = text;
        const std::size_t from = lineStart(place), to = std::min(text.find('\n', place), text.size());
        corrected.replace(from, to - from, std::string(to - from, ' '));
    }

    std::size_t best = std::string_view::npos;
};

Written readCorrected(std::string text, std::shared_ptr<const std::string> file, WrittenMistakes& mistakes) {
    constexpr int most = 20;  // mistakes; a text with more is no JSON
    for (int i = 0; i < most; ++i) {
        const Correction next(text, Layout::Indented);
        if (next.mistake == text.npos) return WrittenReader(text, file, Layout::Indented).document();
        Written place;
        place.file = file;
        place.line = 1 + int(std::count(text.begin(), text.begin() + std::ptrdiff_t(next.mistake), '\n'));
        mistakes.add(place, "", next.told);
        text = next.corrected;
    }
    return {};
}

}

Written parseWritten(std::string_view text, const std::string& file, WrittenMistakes& mistakes) {
    const auto name = std::make_shared<const std::string>(file);
    Written all;
    try {
        all = WrittenReader(text, name, Layout::Any).document();
    } catch (const detail::JsonMistake&) {
        all = readCorrected(std::string(text), name, mistakes);
    }
    detail::writeTablesOut(all, mistakes);
    return all;
}

}
