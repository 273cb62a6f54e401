/*
 * Reads a blueprint's text into a tree of lines without knowing what the words mean. Each line is
 * cut into words, gets its kind from the first one and is hung into the innermost open line that
 * can take it; `open` holds the chain from the margin down to the last line. Lines that begin with
 * a setting add to the line before them. A mistake is noted and reading goes on, so one pass
 * reports them all and still gives a tree.
 */
#include "engine/blueprint/Syntax.h"

#include "engine/describe/Fields.h"
#include "engine/text/PlainText.h"
#include "engine/world/Component.h"

namespace engine::blueprint {

namespace {

constexpr int step = 2;  // blanks of one level

// Words of a line, up to a comment. Quotes and brackets keep blanks together.
std::vector<std::string> tokensOf(std::string_view text) {
    // Runs of blanks give empty words, dropped below. A comment counts only at the start of a
    // word, so key="//x" stays a setting.
    std::vector<std::string> tokens = splitOutside(text, ' ');
    const auto comment = std::ranges::find_if(tokens, [](auto& token) { return token.starts_with("//"); });
    tokens.erase(comment, tokens.end());
    std::erase(tokens, "");
    return tokens;
}

// Only an equals sign before the first quote counts: in text="a=b" it is at 4, while "a=b" in
// quotes alone has none.
std::size_t equalsIn(std::string_view token) {
    std::size_t at = token.find('='), quote = token.find('"');
    return at < quote ? at : token.npos;
}

struct Open {  // a line that the next ones may stand in
    int indent;
    Line* line;
};

// A few records begin with a capital, as elements do.
bool hasRecord(const Line& parent, const std::string& word) {
    // Inside a record any such word is taken as a record; inside a component only if its class has
    // a field of that name.
    if (parent.kind != Line::Kind::Part) return parent.kind == Line::Kind::Record;
    const ComponentInfo* info = findComponentClassByLastName(parent.word);
    return info && info->record() && info->record()->get().field(word);
}

bool canStandInside(const Line& parent, const Line& line) {
    if (parent.kind == Line::Kind::Element) return true;
    const bool takesRecords = parent.kind == Line::Kind::Part || parent.kind == Line::Kind::Record;
    // One with the same word is the next entry of a list.
    return takesRecords && line.kind == Line::Kind::Record && line.word != parent.word;
}

// Closes all lines that this one doesn't stand in, and gives the blanks that belong before it. Code may count on any line:
// with wrong blanks it goes where it was most likely meant to stand.
int place(Line& line, int indent, std::vector<Open>& open, bool mayBePiece) {
    const bool isElement = line.kind == Line::Kind::Element;
    // An element is most likely as deep as the line above. All else belongs to that line, if it can.
    const bool isOfAbove = !isElement && canStandInside(*open.back().line, line);
    const int likely = open.back().indent + (isOfAbove ? step : 0);
    // An odd depth goes to the likelier side: 3 below a line at 2 becomes 2 for an element, but 4
    // for a record that fits into that line. 1 becomes 0 only where a piece may begin.
    if (indent % step) indent += (indent == 1 ? !mayBePiece : likely > indent) ? 1 : -1;
    // The margin is for elements that may begin a piece; all else goes below the first level.
    if (indent == 0 && !(isElement && mayBePiece)) indent = step;
    if (line.kind == Line::Kind::Part) {  // of the element above
        while (open.back().line->kind != Line::Kind::Element) open.pop_back();
        // For an element at 2, a component written at 2 or at 8 is read at 4. One written further
        // left stays there, and the next loop closes the elements that are too deep for it.
        if (indent >= open.back().indent) indent = open.back().indent + step;
    }
    while (!open.empty() && open.back().indent >= indent) open.pop_back();
    // Only a new piece at the margin closes everything.
    if (open.empty()) return indent;
    // Has to come before the loop below, which goes by the kind.
    if (isElement && line.name.empty() && hasRecord(*open.back().line, line.word)) line.kind = Line::Kind::Record;
    // A line that can't stand in the open one becomes its neighbour and takes its depth. The
    // outermost open line is an element, which takes anything, so this ends before the list is
    // empty.
    for (; !canStandInside(*open.back().line, line); open.pop_back()) indent = open.back().indent;
    return indent;
}

}

// Gives at least one part, even for an empty text; two separators in a row give an empty one.
// Quotes and brackets stay in the parts.
std::vector<std::string> splitOutside(std::string_view text, char separator) {
    std::vector<std::string> parts(1);
    int brackets = 0;
    bool isQuoted = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
        // An escaped character is copied along with its backslash, so \" doesn't end the quotes.
        if (c == '\\' && isQuoted && i + 1 < text.size()) {
            parts.back() += c, parts.back() += text[++i];
            continue;
        }
        if (c == '"')
            isQuoted = !isQuoted;
        else if (!isQuoted && c == '(')
            ++brackets;
        else if (!isQuoted && c == ')')
            --brackets;
        // A closing bracket too many makes the count negative and must not stop the splitting.
        if (c == separator && !isQuoted && brackets <= 0)
            parts.emplace_back();
        else
            parts.back() += c;
    }
    return parts;
}

std::shared_ptr<const File> parse(std::string name, std::string_view text, std::vector<Mistake>& mistakes) {
    auto file = std::make_shared<File>();
    file->name = std::move(name);
    std::string fileName = file->name + ".blueprint";
    auto mistake = [&](int number, std::string what, Mistake::Cost cost = Mistake::Cost::Setting) {
        mistakes.push_back({fileName, number, std::move(what), cost});
    };

    std::vector<Open> open;
    // Where lines of settings go; null until the first element has been read.
    Line* last = nullptr;
    bool isAfterGap = false;
    int number = 0;
    while (!text.empty()) {
        ++number;
        std::size_t end = text.find('\n');
        std::string content(text.substr(0, end));
        text.remove_prefix(end == text.npos ? text.size() : end + 1);
        if (content.ends_with('\r')) content.pop_back();
        // Remembered before the tabs are replaced, but reported only if the line holds more than a
        // comment.
        const std::size_t firstTab = content.find('\t');
        for (std::size_t tab = firstTab; tab != content.npos; tab = content.find('\t')) content.replace(tab, 1, "  ");
        // A blank line has no such place, which becomes -1. A line with only a comment is not a
        // gap, nor does it end one.
        int indent = int(content.find_first_not_of(' '));
        if (indent < 0) isAfterGap = true;
        std::vector<std::string> tokens = tokensOf(content);
        if (tokens.empty()) continue;
        if (firstTab != content.npos) mistake(number, "a tab; it counts as two blanks");
        std::size_t next = 0;
        Line* line = last;
        if (equalsIn(tokens[0]) == std::string::npos) {  // else: more settings of the line above
            auto made = std::make_unique<Line>();
            line = made.get();
            line->number = number;
            bool isPart = tokens[0] == "+";
            next = isPart ? 2 : 1;
            if (isPart && tokens.size() < 2) {
                mistake(number, "\"+\" wants the name of a component");
                continue;
            }
            line->word = tokens[next - 1];
            // Words are never empty here. What has no lower-case first letter and no "+" stays an
            // element for now; place() may still make it a record.
            char first = line->word[0];
            if (isPart)
                line->kind = Line::Kind::Part;
            else if (line->word == "state")
                line->kind = Line::Kind::State;
            else if (line->word == "expose")
                line->kind = Line::Kind::Expose;
            else if (line->word == "tablet")
                line->kind = Line::Kind::Tablet;
            else if (first >= 'a' && first <= 'z')
                line->kind = Line::Kind::Record;
            // A state's name takes the place of the word "state". For the other kinds a second
            // word is left over and reported below as no setting.
            if (next < tokens.size() && equalsIn(tokens[next]) == std::string::npos) {
                if (line->kind == Line::Kind::State)
                    line->word = tokens[next++];
                else if (line->kind == Line::Kind::Element)
                    line->name = tokens[next++];
            }
            if (open.empty() && line->kind != Line::Kind::Element) {
                mistake(number, "\"" + line->word + "\" stands before the first element");
                continue;
            }
            // The first piece needs a blank line before it: an element at the margin right below
            // the first one is read at depth 2, inside it. Once there is a piece, the margin is
            // enough.
            const bool mayBePiece = isAfterGap || file->elements.size() > 1;
            const int right = open.empty() ? 0 : place(*line, indent, open, mayBePiece);
            if (right != indent)
                mistake(number,
                        formatted("blanks before \"%s\": %d; they are read as %d", line->word.c_str(), indent, right));
            // place() has closed what this line doesn't stand in, so the last open line is its
            // parent. The pointer in `line` survives the move, as only the ownership changes
            // hands.
            isAfterGap = false;
            (open.empty() ? file->elements : open.back().line->inside).push_back(std::move(made));
            open.push_back({right, line});
            last = line;
        } else if (!last) {
            mistake(number, "settings without an element");
            continue;
        }
        for (; next < tokens.size(); ++next) {
            std::size_t equals = equalsIn(tokens[next]);
            if (equals == std::string::npos || equals == 0) {
                mistake(number, "\"" + tokens[next] + "\" is no setting: write key=value, without blanks around the =");
                continue;
            }
            // Cut at the first equals sign: a=b=c gives the key a and the value b=c.
            line->settings.push_back({tokens[next].substr(0, equals), tokens[next].substr(equals + 1), number});
        }
    }
    if (file->elements.empty()) mistake(1, "an empty blueprint", Mistake::Cost::Blueprint);
    return file;
}

// Counts the letters to insert, drop or replace, with upper and lower case as equal, in one row
// that is overwritten for each letter of the wrong word.
std::string suggestion(std::string_view wrong, const std::vector<std::string>& words) {
    auto distance = [&](std::string_view a, std::string_view b) {
        std::vector<int> row(b.size() + 1);
        for (std::size_t j = 0; j <= b.size(); ++j) row[j] = int(j);
        for (std::size_t i = 1; i <= a.size(); ++i) {
            // Keeps the value of the row before, one column to the left, which is about to be
            // overwritten.
            int diagonal = row[0];
            row[0] = int(i);
            for (std::size_t j = 1; j <= b.size(); ++j) {
                int replaced = diagonal + (inLowerCase(a[i - 1]) != inLowerCase(b[j - 1]));
                diagonal = row[j];
                row[j] = std::min({row[j] + 1, row[j - 1] + 1, replaced});
            }
        }
        return row.back();
    };
    const std::string* nearest = nullptr;
    // One more than what is allowed: up to 3 letters allow 1 change, 4 to 8 allow 2, and 9 allow
    // 3. Of equally near words the first wins.
    int best = std::max(wrong.size() > 3 ? 2 : 1, int(wrong.size()) / 3) + 1;
    for (const std::string& word : words)
        if (int d = distance(wrong, word); d < best) best = d, nearest = &word;
    // A word that differs only in case has distance 0 and is still suggested; the very same word
    // is not.
    return nearest && *nearest != wrong ? "; did you mean \"" + *nearest + "\"?" : "";
}

}
