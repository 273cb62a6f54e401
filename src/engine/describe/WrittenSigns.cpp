#include "engine/describe/WrittenMend.h"

#include "engine/describe/JsonScanner.h"

namespace engine {

namespace {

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

bool isInWord(std::string_view text, std::size_t at) {
    return at < text.size() &&
           (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '.' || text[at] == '-');
}
std::size_t startOfLine(std::string_view text, std::size_t at) { return at ? text.rfind('\n', at - 1) + 1 : 0; }
std::size_t endOfLine(std::string_view text, std::size_t at) { return std::min(text.find('\n', at), text.size()); }

// A sign more or less, on this line or at the end of the line before.
void addSigns(std::vector<Change>& all, std::string_view text, std::size_t place) {
    const std::size_t line = startOfLine(text, place), end = endOfLine(text, place);
    for (std::size_t at = line ? startOfLine(text, line - 1) : 0; at <= end; ++at) {
        const bool isBehindWord = at && isInWord(text, at - 1);
        if (isBehindWord && isInWord(text, at)) continue;
        const bool isBehindBlank = !at || std::isspace(static_cast<unsigned char>(text[at - 1]));
        for (const char* sign : {"\"", ",", "}", "]", ":", "{", "["}) {
            const std::string name = sign[0] == '"' ? "a quote" : std::string("\"") + sign + "\"";
            if (sign[0] != ',' || !isBehindBlank) all.push_back({at, 0, sign, name + " is missing"});
            if (at < end && text[at] == sign[0] && !(isBehindWord && isInWord(text, at + 1)))
                all.push_back({at, 1, "", name + " is too many"});
        }
    }
}

// A word where only a number may stand.
void addWord(std::vector<Change>& all, std::string_view text, std::size_t place) {
    std::size_t end = place;
    while (isInWord(text, end)) ++end;
    if (end == place) return;
    const std::string word(text.substr(place, end - place));
    all.push_back({place, word.size(), "\"" + word + "\"", "expected a number, or quotes around " + word});
    if (place > 1 && text[place - 1] == ',' && isInWord(text, place - 2))
        all.push_back({place - 1, 1, ".", "a number has a point, no comma"});
}

// What somebody may have meant who made a mistake here.
std::vector<Change> changesNear(std::string_view text, std::size_t place) {
    std::vector<Change> all;
    addSigns(all, text, place);
    addWord(all, text, place);
    std::ranges::stable_sort(all, {}, [&](auto& each) {  // forgetting a quote is easier than adding one
        const bool isQuoteGone = each.gone == 1 && text[each.at] == '"';
        return std::pair(isQuoteGone, std::max(each.at, place) - std::min(each.at, place));
    });
    return all;
}

// Makes the change after which the text goes on farthest, and gives what it was. Where none helps, the line is left out.
WrongSign mend(std::string& text, const WrongSign& wrong) {
    const std::size_t end = endOfLine(text, wrong.place);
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
        const std::size_t line = startOfLine(text, wrong.place);
        best = text.replace(line, end - line, end - line, ' ');
    }
    text = std::move(best);
    return mended;
}

}

std::optional<std::string> detail::mendSigns(std::string_view text, const std::string& file,
                                             WrittenMistakes& mistakes) {
    constexpr int most = 20;  // mistakes
    std::string mended(text);
    if (wrongSignIn(text).place == text.npos) return mended;
    for (int i = 0; i < most; ++i) {
        const WrongSign wrong = firstWrongIn(mended);
        if (wrong.place == text.npos) return mended;
        const WrongSign told = mend(mended, wrong);
        Written place;
        place.file = std::make_shared<const std::string>(file);
        place.line = 1 + int(std::count(mended.begin(), mended.begin() + std::ptrdiff_t(told.place), '\n'));
        mistakes.add(place, "", told.what);
    }
    return std::nullopt;
}

}
