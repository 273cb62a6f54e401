#include "engine/describe/Written.h"

#include "engine/describe/JsonScanner.h"

namespace engine {

const Written* Written::member(std::string_view name) const {
    const auto found = std::ranges::find(members, name, &Member::name);
    return found == members.end() ? nullptr : &found->value;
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
    std::string text = at.file && !at.file->empty() ? at.place() + ": " : "";
    if (!member.empty()) text.append(member).append(": ");
    text += what;
    if (!std::ranges::count(all, text)) all.push_back(std::move(text));
}

namespace {

using Kind = Written::Kind;

// Reads a text in which all signs are right.
class WrittenReader : detail::JsonScanner {
public:
    WrittenReader(std::string_view text, const std::string& file, WrittenMistakes& mistakes)
        : JsonScanner(text), file(std::make_shared<const std::string>(file)), mistakes(mistakes), counted(begin) {}

    Written document() {
        blanks();
        return value();
    }

private:
    Written value() {
        Written written;
        line += int(std::count(counted, at, '\n'));
        counted = at;
        written.file = file, written.line = line;
        if (*at == '{') {
            written.kind = Kind::Object;
            std::unordered_set<std::string> names;
            members([&](std::string_view its) {
                const std::string name(its);
                Written member = value();
                if (names.insert(name).second)
                    written.members.emplace_back(name, std::move(member));
                else
                    mistakes.add(member, name, "stands here twice");
            });
        } else if (*at == '[') {
            written.kind = Kind::List;
            elements([&] { written.elements.push_back(value()); });
        } else {
            const char* start = at;
            skip();
            written.kind = Kind::Plain;
            written.plain = readJson<Json>(std::string_view(start, std::size_t(at - start)));
        }
        return written;
    }

    const std::shared_ptr<const std::string> file;
    WrittenMistakes& mistakes;
    const char* counted;
    int line = 1;
};

// --- signs that are missing, or too many

struct WrongSign {
    std::size_t place = std::string_view::npos;  // none: all are right
    std::string what;
};

WrongSign wrongSignIn(std::string_view text) {
    detail::JsonScanner scanner(text);
    try {
        scanner.blanks();
        scanner.skip();
        scanner.blanks();
        if (scanner.at != scanner.end) scanner.fail("something after the end");
        return {};
    } catch (const detail::JsonMistake& mistake) {
        return {std::size_t(mistake.place - text.data()), mistake.what};
    }
}

// Only the layout tells which quote or bracket is missing. A text ends on its line. Lines within brackets begin below each
// other, further in than the line in which the brackets open, and these close below the beginning of that line.
WrongSign wrongLayoutIn(std::string_view text) {
    struct Brackets {
        std::size_t indent, inner = 0;
    };
    std::vector<Brackets> open;
    for (std::size_t start = 0, end = 0; start < text.size(); start = end + 1) {
        end = std::min(text.find('\n', start), text.size());
        const std::size_t first = text.find_first_not_of(" \t", start), indent = first - start;
        for (std::size_t at = first; at < end; ++at) {
            const bool closes = text[at] == '}' || text[at] == ']';
            if (at == first && !open.empty()) {
                auto& [outer, inner] = open.back();
                if (!closes && !inner && indent > outer) inner = indent;
                if (indent != (closes ? outer : inner)) return {at, "a bracket is missing, or one too many"};
            }
            if (text[at] == '{' || text[at] == '[') open.push_back({indent});
            if (closes && !open.empty()) open.pop_back();
            if (text[at] != '"') continue;
            const std::size_t quote = at;
            while (++at < end && text[at] != '"') at += text[at] == '\\';
            if (at >= end) return {quote, "a quote is missing"};
        }
    }
    return {};
}

WrongSign firstWrongIn(std::string_view text) {
    return std::min(wrongSignIn(text), wrongLayoutIn(text), [](auto& a, auto& b) { return a.place < b.place; });
}

struct Change {
    std::size_t at, gone;  // how many letters of the text
    std::string come, told;
};

// What somebody may have meant who made a mistake here. Often it is the end of the line before.
std::vector<Change> changesNear(std::string_view text, std::size_t place) {
    const auto isInWord = [&](std::size_t at) {
        return at < text.size() &&
               (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '.' || text[at] == '-');
    };
    const auto lineStart = [&](std::size_t at) { return at ? text.rfind('\n', at - 1) + 1 : 0; };
    const std::size_t line = lineStart(place), end = std::min(text.find('\n', place), text.size());
    std::vector<Change> all;
    for (std::size_t at = line ? lineStart(line - 1) : 0; at <= end; ++at) {
        const bool isBehindWord = at && isInWord(at - 1);
        if (isBehindWord && isInWord(at)) continue;
        const bool isBehindBlank = !at || std::isspace(static_cast<unsigned char>(text[at - 1]));
        for (const char* sign : {"\"", ",", "}", "]", ":", "{", "["}) {
            const std::string name = sign[0] == '"' ? "a quote" : std::string("\"") + sign + "\"";
            if (sign[0] != ',' || !isBehindBlank) all.push_back({at, 0, sign, name + " is missing"});
            if (at < end && text[at] == sign[0] && !(isBehindWord && isInWord(at + 1)))
                all.push_back({at, 1, "", name + " is too many"});
        }
    }
    std::size_t word = place;
    while (isInWord(word)) ++word;
    if (word > place) {
        const std::string its(text.substr(place, word - place));
        all.push_back({place, its.size(), "\"" + its + "\"", "expected a number, or quotes around " + its});
        if (place > 1 && text[place - 1] == ',' && isInWord(place - 2))
            all.push_back({place - 1, 1, ".", "a number has a point, no comma"});
    }
    std::ranges::stable_sort(all, {}, [&](auto& each) {  // forgetting a quote is easier than adding one
        const bool isQuoteGone = each.gone == 1 && text[each.at] == '"';
        return std::pair(isQuoteGone, std::max(each.at, place) - std::min(each.at, place));
    });
    return all;
}

// Makes the change after which the text goes on farthest, and gives what it was. Where none helps, the line is left out.
WrongSign mend(std::string& text, const WrongSign& wrong) {
    const std::size_t end = std::min(text.find('\n', wrong.place), text.size());
    std::size_t farthest = end;
    std::string best;
    WrongSign mended = wrong;
    for (auto& change : changesNear(text, wrong.place)) {
        std::string changed = text;
        changed.replace(change.at, change.gone, change.come);
        const std::size_t next = firstWrongIn(changed).place;
        const bool isRight = next == text.npos;
        if (!isRight && next + change.gone <= farthest + change.come.size()) continue;
        farthest = next + change.gone - change.come.size();
        best = std::move(changed), mended = {change.at, change.told};
        if (isRight) break;
    }
    if (best.empty()) {
        const std::size_t line = wrong.place ? text.rfind('\n', wrong.place - 1) + 1 : 0;
        best = text.replace(line, end - line, end - line, ' ');
    }
    text = std::move(best);
    return mended;
}

}

Written parseWritten(std::string_view text, const std::string& file, WrittenMistakes& mistakes) {
    constexpr int most = 20;  // mistakes; a text with more is no JSON
    std::string mended(text);
    WrongSign wrong = wrongSignIn(text);
    if (wrong.place != text.npos) wrong = firstWrongIn(text);
    for (int i = 0; wrong.place != text.npos; wrong = firstWrongIn(mended)) {
        const WrongSign told = mend(mended, wrong);
        Written place;
        place.file = std::make_shared<const std::string>(file);
        place.line = 1 + int(std::count(mended.begin(), mended.begin() + std::ptrdiff_t(told.place), '\n'));
        mistakes.add(place, "", told.what);
        if (++i == most) return {};
    }
    Written all = WrittenReader(mended, file, mistakes).document();
    detail::writeTablesOut(all, mistakes);
    return all;
}

}
