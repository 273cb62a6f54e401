#pragma once
#include "engine/describe/Json.h"

// JSON as people write it, read so that a mistake costs nothing else. Each mistake is named with its file, its line and
// what was expected:
//     content/gamedata/balls.json:4: powerMult: expected a number
//     content/Data/Localization/en.lang:1204: a quote is missing
// Until it is mended, a value is like that beside it: a tour without a fee costs what the tour before does. What has
// nothing beside it that could stand in for it is left out, and keeps what its class gave it.
//
// {"columns": ["level", "cost"], "rows": X} is a table. In X a list of plain values is an object with these members; an
// object in front of such lists has what all of them share.
namespace engine {

struct Written {
    enum class Kind { Missing, Plain, List, Object };
    struct Member;

    Kind kind = Kind::Missing;
    Json plain;                     // a text, a number, true, false or null
    std::vector<Written> elements;  // of a list
    std::vector<Member> members;    // of an object
    std::shared_ptr<const std::string> file;
    int line = 0;  // none for a whole folder

    const Written* member(std::string_view name) const;  // or none
    Written* member(std::string_view name) { return const_cast<Written*>(std::as_const(*this).member(name)); }
    std::string place() const { return (file ? *file : "") + (line ? ":" + std::to_string(line) : ""); }
    Json json() const;  // without what is missing
};
struct Written::Member {
    std::string name;
    Written value;
};

struct WrittenMistakes {
    std::vector<std::string> all;
    void add(const Written& at, std::string_view member, std::string_view what);  // once, however often it is found
};

// For texts that must lead to something: what is wrong with one of this type, or nothing. It may take away other members
// of the record that mean nothing without this one.
using WrittenReferences =
    std::map<std::type_index, std::function<std::string(const std::string& text, Written& record)>>;

Written parseWritten(std::string_view text, const std::string& file, WrittenMistakes& mistakes);

namespace detail {
bool mendWritten(Written& written, const Type& type, WrittenMistakes& mistakes, const WrittenReferences& references);
}

// Never throws: of a file that says nothing at all, everything is left out.
template <class T>
T fromWritten(Written written, WrittenMistakes& mistakes, const WrittenReferences& references = {}) {
    return detail::mendWritten(written, typeOf<T>(), mistakes, references) ? fromJson<T>(written.json()) : T();
}
template <class T>
T readWritten(std::string_view text, const std::string& file, WrittenMistakes& mistakes,
              const WrittenReferences& references = {}) {
    return fromWritten<T>(parseWritten(text, file, mistakes), mistakes, references);
}

// For what was read in another way: the first mistake in its texts, without a place; nothing if all of them lead somewhere.
template <class T>
std::string mistakeIn(const T& object, const WrittenReferences& references) {
    WrittenMistakes mistakes;
    Written written = parseWritten(writeJson(object), "", mistakes);
    detail::mendWritten(written, typeOf<T>(), mistakes, references);
    return mistakes.all.empty() ? "" : mistakes.all.front();
}

}
