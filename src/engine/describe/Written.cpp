/*
 * Reads text as people write it into a tree of Written values and collects mistakes where a strict
 * reader would throw. parseWritten has the signs mended first, because WrittenReader relies on
 * them being right; the reader then builds the tree by calling itself for each value, and tables
 * are written out once the tree is whole. The values of one reader share one file name, and each
 * carries the line it starts on.
 */
#include "engine/describe/Written.h"

#include "engine/describe/JsonScanner.h"
#include "engine/describe/WrittenMend.h"
#include "engine/text/Letters.h"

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
        // What is missing leaves no hole: of three elements without the second, the third moves up
        // to index 1.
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
    // The whole line is compared, so the same words about another line of the file count as
    // another mistake.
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
        // Counts only the line breaks since the last value, so the text is gone through once and
        // not anew for each value.
        line += int(std::count(counted, at, '\n'));
        counted = at;
        written.file = file, written.line = line;
        if (*at == '{') {
            written.kind = Kind::Object;
            std::unordered_set<std::string> names;
            members([&](std::string_view its) {
                std::string name(its);
                Written member = value();
                // Mended before it is compared, so two names that become the same count as one
                // that stands here twice. The first stays; the second has been read all the same,
                // which moves the scanner past it.
                takeOutDamage(name, member);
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
            try {
                // If this throws, the kind stays Missing, and a neighbour may fill the gap later.
                written.plain = readJson<Json>(std::string_view(start, std::size_t(at - start)));
                written.kind = Kind::Plain;
            } catch (const JsonError&) {
                mistakes.add(written, "", "a number out of range");
            }
            if (auto* text = written.plain.as<std::string>()) takeOutDamage(*text, written);
        }
        return written;
    }

    // The scanner puts this sign where a text has a letter that cannot be, or a line break that was typed in.
    void takeOutDamage(std::string& text, const Written& its) {
        constexpr std::string_view damaged = "\ufffd";
        std::size_t place = text.find(damaged);
        if (place == text.npos) return;
        mistakes.add(its, "", "a text has a letter that cannot be read; a line break is written \\n, a tab \\t");
        for (; place != text.npos; place = text.find(damaged, place)) text.replace(place, damaged.size(), " ");
    }

    const std::shared_ptr<const std::string> file;
    WrittenMistakes& mistakes;
    const char* counted;
    int line = 1;
};

}

Written parseWritten(std::string_view text, const std::string& file, WrittenMistakes& mistakes) {
    const int foreign = lineOfForeignLetter(text);
    WrittenMistakes consequences, &told = foreign ? consequences : mistakes;  // one line is enough for such a file
    // Reading goes on, so what can be read is kept, but further mistakes go to a list that is
    // dropped.
    if (foreign) {
        Written place;
        place.file = std::make_shared<const std::string>(file), place.line = foreign;
        mistakes.add(place, "", notUtf8);
    }
    if (text.find('\0') != text.npos) return {};
    const auto mended = detail::mendSigns(text, file, told);
    if (!mended) return {};
    Written all = WrittenReader(*mended, file, told).document();
    detail::writeTablesOut(all, told);
    return all;
}

}
