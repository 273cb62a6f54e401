#include "engine/describe/WrittenMend.h"

#include "engine/text/PlainText.h"

namespace engine::detail {

namespace {

using Kind = Written::Kind;

constexpr std::size_t fewestOthers = 3;  // that all have a member, before it is missed

bool isThere(const Neighbour& each) { return each.written->kind != Kind::Missing; }

// Whether the numbers of all others count on from one to the next; then gives the one for the gap.
std::optional<std::int64_t> countedTo(const std::vector<Neighbour>& all, std::size_t gap) {
    std::optional<std::int64_t> first;
    std::size_t present = 0;
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (i == gap || !isThere(all[i])) continue;
        const auto* number = all[i].written->plain.as<std::int64_t>();
        if (!number || *number - std::int64_t(i) != first.value_or(*number - std::int64_t(i))) return std::nullopt;
        first = *number - std::int64_t(i);
        ++present;
    }
    return present > 1 ? std::optional(*first + std::int64_t(gap)) : std::nullopt;
}

// What would stand in a gap if it were like its neighbours. A name that repeats the key of its entry does so here too.
Written like(const std::vector<Neighbour>& all, std::size_t gap) {
    auto nearest = std::find_if(all.rend() - std::ptrdiff_t(gap), all.rend(), isThere).base();
    if (nearest != all.begin())
        --nearest;
    else
        nearest = std::find_if(all.begin() + std::ptrdiff_t(gap) + 1, all.end(), isThere);
    if (nearest == all.end()) return {};
    Written made = *nearest->written;
    if (made.kind != Kind::Plain) return made;
    const std::string& key = all[gap].key;
    const auto number = readNumber<std::int64_t>(key);
    if (made.plain.as<std::string>() && made.plain.asText() == nearest->key)
        made.plain = Json(key);
    else if (number && engine::writeJson(made.plain) == nearest->key)
        made.plain = Json(*number);
    else if (const auto next = countedTo(all, gap))
        made.plain = Json(*next);
    return made;
}

// Where each record is for another one of some names, a record that has lost its name is for the one that is left. If
// it may be for several, it is left out.
void giveNames(const std::vector<Neighbour>& records, const std::string& member, const EnumerationType& type) {
    std::set<std::string> taken;
    for (auto& each : records)
        if (const Written* name = each.written->member(member); name && name->kind != Kind::Missing)
            if (!taken.insert(name->plain.asText()).second) return;
    std::vector<std::string> left;
    for (auto& each : type.names())
        if (!taken.contains(std::string(each.name))) left.emplace_back(each.name);
    for (auto& each : records) {
        Written* name = each.written->member(member);
        if (!name || name->kind != Kind::Missing) continue;
        if (left.size() == 1)
            name->kind = Kind::Plain, name->plain = Json(left.front());
        else if (taken.size() >= fewestOthers)
            each.written->kind = Kind::Missing;
    }
}

// Many members may be left out, and these kinds say so.
bool isNeeded(const Type& member) {
    return member.kind != Type::Kind::Boolean && member.kind != Type::Kind::Optional && member.kind != Type::Kind::Map;
}

void fillMembers(const std::vector<Neighbour>& all, const RecordType& type, WrittenMistakes& mistakes) {
    for (std::size_t i = 0; i < all.size(); ++i) {  // of a record that is lost, all is missing
        if (isThere(all[i])) continue;
        Written& lost = *all[i].written;
        lost.members = like(all, i).members;
        for (auto& [name, member] : lost.members) member.kind = Kind::Missing;
    }
    for (auto& each : all) each.written->kind = Kind::Object;
    for (const Field& field : type.get().fields) {
        const std::string name(field.name);
        const auto others = std::size_t(std::ranges::count_if(all, [&](auto& each) {
            const Written* member = each.written->member(name);
            return member && member->kind != Kind::Missing;
        }));
        const bool isMissed = isNeeded(field.type()) && others >= fewestOthers && others + 1 == all.size();
        std::vector<Neighbour> its;
        for (auto& [key, record] : all) {
            if (isMissed && !record->member(name)) {
                mistakes.add(*record, name, "is missing here, and all others have it");
                record->members.emplace_back(name, Written());
            }
            if (Written* member = record->member(name)) its.push_back({key, member});
        }
        if (field.type().kind == Type::Kind::Enumeration)
            giveNames(all, name, static_cast<const EnumerationType&>(field.type()));
        fillGaps(its);
        fillRecords(its, field.type(), mistakes);
    }
}

// None for what is no record, and for one of which only something else counts.
const RecordType* recordIn(const Type& type, const std::string& subtype) {
    if (type.kind == Type::Kind::Optional) return recordIn(static_cast<const OptionalType&>(type).value(), subtype);
    if (type.kind == Type::Kind::Pointer) {
        const auto& pointer = static_cast<const PointerType&>(type);
        const Subtype* named = pointer.family() ? pointer.family()->named(subtype) : nullptr;
        return recordIn(named ? named->type() : pointer.pointee(), subtype);
    }
    const auto* record = type.kind == Type::Kind::Record ? static_cast<const RecordType*>(&type) : nullptr;
    return record && !record->get().fields.empty() ? record : nullptr;
}

}

void fillGaps(const std::vector<Neighbour>& all) {
    for (std::size_t i = 0; i < all.size(); ++i)
        if (!isThere(all[i])) *all[i].written = like(all, i);
}

void fillRecords(const std::vector<Neighbour>& all, const Type& type, WrittenMistakes& mistakes) {
    std::map<std::string, std::vector<Neighbour>> alike;  // by their "type"
    for (auto& each : all) {
        if (each.written->kind == Kind::Plain) continue;  // null
        const Written* said = each.written->member("type");
        alike[said ? said->plain.asText() : ""].push_back(each);
    }
    for (auto& [said, records] : alike)
        if (const RecordType* record = recordIn(type, said); record && std::ranges::any_of(records, isThere))
            fillMembers(records, *record, mistakes);
}

}
