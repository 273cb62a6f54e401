/*
 * Finds which values of a content file were read wrongly, and later puts the corrected ones into
 * JSON that began with the faulty reading. mistakenPlaces compares the told mistakes, the written
 * text and the JSON read from it, and gives a set of paths. withMended takes over the values at
 * paths that are no longer mistaken and leaves the rest as it began. The path "holes/2" stands for
 * that value, "" for the whole, and "holes/" says that holes may lack members or elements.
 */
#include "server/MendedContent.h"

#include "server/WrittenContent.h"

namespace Game {

namespace {

struct Mistake {  // as it is told: "12: price: expected a number"
    explicit Mistake(std::string_view told)
        : line(std::atoi(told.data())), isUnderstood(told.find(": nothing is called this here; ") != told.npos) {
        // In the example above this cuts off "12: ", and member becomes "price". Without any ": "
        // the sum is the whole length, and member stays empty.
        told.remove_prefix(std::min(told.find(": "), told.size() - 2) + 2);
        member = told.substr(0, told.find(": "));
    }
    int line;
    bool isUnderstood;  // only the name was wrong, and the value was read
    std::string member;
};

std::string below(const std::string& way, const std::string& name) { return way.empty() ? name : way + "/" + name; }

// Looks at what is written and at what was read of it side by side.
struct Search {
    using Kind = Written::Kind;

    std::vector<Mistake> told;
    MistakenPlaces found{};

    bool isTold(int line, const std::string& member) const {
        return std::ranges::any_of(told, [&](auto& each) { return each.line == line && each.member == member; });
    }

    // `isTorn`: the file ends in the middle of it.
    void look(const Written& written, const Json* read, const std::string& way, bool isTorn) {
        // A plain value at the torn end may itself be cut short, as 12 is of 125.
        if (written.kind == Kind::Missing || (written.kind == Kind::Plain && isTorn)) found.insert(way);
        const auto* object = read ? read->as<Json::Object>() : nullptr;
        if (object && written.kind == Kind::Object) lookIntoObject(written, *object, way, isTorn);
        if (!read || written.kind != Kind::List) return;
        if (isTorn) found.insert(way + "/");
        // Only the last written element can be torn; those before it are complete.
        for (std::size_t i = 0; i < std::min(read->size(), written.elements.size()); ++i)
            look(written.elements[i], &(*read)[i], below(way, std::to_string(i)),
                 isTorn && i + 1 == written.elements.size());
    }

    void lookIntoObject(const Written& written, const Json::Object& read, const std::string& way, bool isTorn) {
        // A told name that is written on that line but absent from what was read was not
        // recognized. Some other member may then have gone without its value.
        const bool lacksSome = isTorn || std::ranges::any_of(told, [&](auto& each) {  // perhaps by a wrong name
                                   const Written* its = each.isUnderstood ? nullptr : written.member(each.member);
                                   return its && its->line == each.line && !read.contains(each.member);
                               });
        if (lacksSome) found.insert(way + "/");
        for (auto& [name, value] : read)
            if (!written.member(name) && (lacksSome || isTold(written.line, name))) found.insert(below(way, name));
        for (auto& [name, its] : written.members) {
            const Json* value = read.get(name);
            // What was read as it stands there is right: the mistake is in another one of this name, on the same line.
            const bool isRight = value && its.kind == Kind::Plain && its.plain == *value;
            // The mistake may be told on the line of the value, of the object around it or of an
            // element in its list. The whole value is then one place, and nothing below it is
            // looked at.
            if (!isRight && (isTold(its.line, name) || isTold(written.line, name) || isInList(its, name)))
                found.insert(below(way, name));
            else
                look(its, value, below(way, name), isTorn && &its == &written.members.back().value);
        }
    }
    // Of a plain value in a list, the mistake is told by the list's name.
    bool isInList(const Written& list, const std::string& name) const {
        return std::ranges::any_of(list.elements, [&](auto& each) { return isTold(each.line, name); });
    }
};

Json merged(const MistakenPlaces& places, const Json& begun, const Json& mended, const std::string& way) {
    if (places.contains(way)) return mended;
    const bool lacksSome = places.contains(way + "/");
    if (const auto* old = begun.as<Json::Object>(), *its = mended.as<Json::Object>(); old && its) {
        Json::Object all;
        // A member that is gone from the mended side stays, unless it is itself a place.
        for (auto& [name, value] : *old)
            if (const Json* other = its->get(name))
                all[name] = merged(places, value, *other, below(way, name));
            else if (!places.contains(below(way, name)))
                all[name] = value;
        // What only the mended side has is taken just where something was lacking or mistaken, so
        // other additions stay out.
        for (auto& [name, value] : *its)
            if (!old->contains(name) && (lacksSome || places.contains(below(way, name)))) all[name] = value;
        return all;
    }
    if (const auto* old = begun.as<Json::List>(), *its = mended.as<Json::List>(); old && its) {
        Json::List all = *old;
        for (std::size_t i = 0; i < std::min(old->size(), its->size()); ++i)
            all[i] = merged(places, (*old)[i], (*its)[i], below(way, std::to_string(i)));
        // With "holes/" among the places, [1, 2] and [1, 2, 3] give [1, 2, 3]; without it, the
        // third stays out.
        for (std::size_t i = old->size(); lacksSome && i < its->size(); ++i) all.push_back((*its)[i]);
        return all;
    }
    // Reached by plain values outside the places and by two values of different kinds.
    return begun;
}

}

MistakenPlaces mistakenPlaces(const GameServer& server, const std::string& file, const std::string& read,
                              const std::string& member) {
    const std::string name = contentFiles::nameOf(server, file), begins = name + ":";
    Search search;
    for (auto& told : mistakesIn(server))
        if (told.starts_with(begins)) search.told.emplace_back(std::string_view(told).substr(begins.size()));
    if (search.told.empty()) return {};
    const std::string text = Folder(server.settings().content).read(file).value_or("");
    WrittenMistakes known;
    const Written whole = parseWritten(text, name, known);
    const Written* part = member.empty() ? &whole : whole.member(member);
    // The whole part is the place if it is not written, has no value or is told as mistaken by its
    // own name.
    if (!part || part->kind == Written::Kind::Missing || search.isTold(part->line, member)) return {""};
    // More braces opened than closed means that the file ends too early. If a member is asked for,
    // this concerns it only when it is the last one in the file.
    const bool isTorn = std::ranges::count(text, '{') > std::ranges::count(text, '}');
    const Json its = readJson(read);
    search.look(*part, &its, "", isTorn && (member.empty() || part == &whole.members.back().value));
    return std::move(search.found);
}

std::string withMended(MistakenPlaces& places, const std::string& begun, const std::string& present,
                       const MistakenPlaces& presentPlaces) {
    MistakenPlaces mended;
    // Compares exact paths: if price and holes/2 were mistaken and holes/2 still is, price is
    // taken over now and holes/2 stays in places for a later call.
    for (auto& place : places)
        if (!presentPlaces.contains(place)) mended.insert(place);
    for (auto& place : mended) places.erase(place);
    return mended.empty() ? "" : writeJson(merged(mended, readJson(begun), readJson(present), ""));
}

}
