#include "engine/blueprint/Syntax.h"

#include "engine/text/PlainText.h"

namespace engine::blueprint {

namespace {

constexpr int step = 2;  // blanks of one level

// Words of a line, up to a comment. Quotes and brackets keep blanks together.
std::vector<std::string> tokensOf(std::string_view text) {
    std::vector<std::string> tokens = splitOutside(text, ' ');
    const auto comment = std::ranges::find_if(tokens, [](auto& token) { return token.starts_with("//"); });
    tokens.erase(comment, tokens.end());
    std::erase(tokens, "");
    return tokens;
}

std::size_t equalsIn(std::string_view token) {
    std::size_t at = token.find('='), quote = token.find('"');
    return at < quote ? at : token.npos;
}

}

std::vector<std::string> splitOutside(std::string_view text, char separator) {
    std::vector<std::string> parts(1);
    int brackets = 0;
    bool isQuoted = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        char c = text[i];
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

    struct Open {
        int indent;
        Line* line;
    };
    std::vector<Open> open;
    Line* last = nullptr;
    int number = 0;
    while (!text.empty()) {
        ++number;
        std::size_t end = text.find('\n');
        std::string_view content = text.substr(0, end);
        text.remove_prefix(end == text.npos ? text.size() : end + 1);
        if (content.ends_with('\r')) content.remove_suffix(1);
        std::size_t indent = content.find_first_not_of(' ');
        if (indent == content.npos) continue;
        if (content[indent] == '\t') {
            mistake(number, "a tab; two blanks mean \"inside\"");
            continue;
        }
        std::vector<std::string> tokens = tokensOf(content.substr(indent));
        if (tokens.empty()) continue;
        std::size_t next = 0;
        Line* line = last;
        if (equalsIn(tokens[0]) == std::string::npos) {  // else: more settings of the line above
            if (indent % step) {
                mistake(number, "an odd number of blanks; two mean \"inside\"");
                const bool isBeside = !open.empty() && indent > step && open.back().indent + 1 == int(indent);
                isBeside ? --indent : ++indent;  // most likely as deep as the line above
            }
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
            if (next < tokens.size() && equalsIn(tokens[next]) == std::string::npos) {
                if (line->kind == Line::Kind::State)
                    line->word = tokens[next++];
                else if (line->kind == Line::Kind::Element)
                    line->name = tokens[next++];
            }
            while (!open.empty() && open.back().indent >= int(indent)) open.pop_back();
            if (open.empty()) {
                if (indent > 0 && !file->elements.empty())
                    mistake(number, "stands inside nothing; see the blanks before it");
                if (line->kind != Line::Kind::Element) {
                    mistake(number, "\"" + line->word + "\" stands at the margin, where only elements do");
                    continue;
                }
                file->elements.push_back(std::move(made));
            } else {
                Line& parent = *open.back().line;
                // Below a component stand its records only, also those whose names begin with a capital.
                if (line->kind == Line::Kind::Element && line->name.empty() && parent.kind != Line::Kind::Element)
                    line->kind = Line::Kind::Record;
                if (line->kind != Line::Kind::Record && parent.kind != Line::Kind::Element) {
                    mistake(number, "\"" + line->word + "\" stands inside the line above, which takes settings only");
                    continue;
                }
                parent.inside.push_back(std::move(made));
            }
            open.push_back({int(indent), line});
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
            line->settings.push_back({tokens[next].substr(0, equals), tokens[next].substr(equals + 1), number});
        }
    }
    if (file->elements.empty()) mistake(1, "an empty blueprint", Mistake::Cost::Blueprint);
    return file;
}

std::string suggestion(std::string_view wrong, const std::vector<std::string>& words) {
    auto distance = [&](std::string_view a, std::string_view b) {
        std::vector<int> row(b.size() + 1);
        for (std::size_t j = 0; j <= b.size(); ++j) row[j] = int(j);
        for (std::size_t i = 1; i <= a.size(); ++i) {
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
    int best = std::max(wrong.size() > 3 ? 2 : 1, int(wrong.size()) / 3) + 1;
    for (const std::string& word : words)
        if (int d = distance(wrong, word); d < best) best = d, nearest = &word;
    return nearest ? "; did you mean \"" + *nearest + "\"?" : "";
}

}
