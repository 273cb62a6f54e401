#include "engine/describe/Written.h"
#include "engine/text/PlainText.h"

namespace engine::detail {

namespace {

using Kind = Written::Kind;

constexpr std::size_t fewestOthers = 3;  // that all have a member, before it is missed

// What the reader expects in place of this value; nothing if it can read it.
std::string refusalOf(const Json& written, const Type& type) {
    const std::unique_ptr<std::byte[]> place(new std::byte[type.size]);
    type.construct(place.get());
    std::string refusal;
    try {
        readJson(engine::writeJson(written), type, place.get());
    } catch (const JsonError& error) {
        const std::string_view text = error.what();
        refusal = text.substr(text.find(": ") + 2);
    }
    type.destroy(place.get());
    return refusal;
}

std::string listed(const auto& names) {
    std::string text;
    for (auto& each : names) text.append(text.empty() ? "" : ", ").append(each.name);
    return text;
}

// --- what stands beside a gap

struct Neighbour {
    std::string key;  // in the list or map that both are in
    Written* written;
};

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
    const bool isText = made.plain.as<std::string>();
    if ((isText ? made.plain.asText() : engine::writeJson(made.plain)) == nearest->key)
        made.plain = isText ? Json(all[gap].key) : engine::readJson<Json>(all[gap].key);
    else if (const auto number = countedTo(all, gap))
        made.plain = Json(*number);
    return made;
}
void fillGaps(const std::vector<Neighbour>& all) {
    for (std::size_t i = 0; i < all.size(); ++i)
        if (!isThere(all[i])) *all[i].written = like(all, i);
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

void fillRecords(const std::vector<Neighbour>& all, const Type& type, WrittenMistakes& mistakes);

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

// Fills what is missing in records with what others of their kind have.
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

class Mender {
public:
    Mender(WrittenMistakes& mistakes, const WrittenReferences& references)
        : mistakes(mistakes), references(references) {}

    // False when nothing of it can be kept; then the mistake has been told.
    bool fits(Written& written, const Type& type, std::string_view name = {}) {
        if (written.kind == Kind::Missing) return false;
        if (written.kind == Kind::Plain && written.plain.isNull()) return true;
        switch (type.kind) {
            case Type::Kind::Record: return record(written, static_cast<const RecordType&>(type), name);
            case Type::Kind::List: return list(written, static_cast<const ListType&>(type).element(), name);
            case Type::Kind::Map: return map(written, static_cast<const MapType&>(type), name);
            case Type::Kind::Optional: return fits(written, static_cast<const OptionalType&>(type).value(), name);
            case Type::Kind::Pointer: return pointer(written, static_cast<const PointerType&>(type), name);
            case Type::Kind::Enumeration: {
                const auto& names = static_cast<const EnumerationType&>(type).names();
                const bool isKnown = written.kind == Kind::Plain && findEnumName(names, written.plain.asText());
                return isKnown || refuse(written, name, "expected one of " + listed(names));
            }
            case Type::Kind::Boolean:
            case Type::Kind::Integer:
            case Type::Kind::Real:
            case Type::Kind::Text:
            case Type::Kind::TextForm: {
                std::string refusal = refusalOf(written.kind == Kind::Plain ? written.plain : Json::list(), type);
                const auto found = references.find(*type.info);
                if (refusal.empty() && found != references.end())
                    refusal = found->second(written.plain.asText(), *within);
                return refusal.empty() || refuse(written, name, refusal);
            }
            default: return true;
        }
    }

private:
    bool refuse(const Written& written, std::string_view name, std::string_view what) {
        mistakes.add(written, name, what);
        return false;
    }

    bool record(Written& written, const RecordType& type, std::string_view name, bool hasType = false) {
        if (written.kind != Kind::Object) return refuse(written, name, "expected an object");
        const auto& known = type.get();
        if (known.fields.empty()) return true;  // only something else of it counts here
        const auto isUnknown = [&](const auto& member) {
            return !known.field(member.name) && !(hasType && member.name == "type");
        };
        if (std::ranges::count_if(written.members, isUnknown) == 1)
            if (const std::string meant = onlyAbsent(written, known.fields); !meant.empty()) {
                auto& member = *std::ranges::find_if(written.members, isUnknown);
                mistakes.add(member.value, member.name, "nothing is called this here; " + meant + " is missing");
                member.name = meant;
            }
        std::erase_if(written.members, [&](auto& member) {
            if (!isUnknown(member)) return false;
            mistakes.add(member.value, member.name, "nothing is called this here");
            return true;
        });
        for (auto& [member, value] : written.members) {
            const Field* field = known.field(member);
            if (!field) continue;
            within = &written;
            if (!fits(value, field->type(), member) || !isTaken(value, *field, type)) value.kind = Kind::Missing;
        }
        return true;
    }

    // The one member that a record lacks; none if it has all, or lacks several.
    static std::string onlyAbsent(const Written& written, const auto& fields) {
        std::string absent;
        for (const Field& field : fields) {
            const std::string name(field.name);
            if (written.member(name)) continue;
            if (!absent.empty()) return "";
            absent = name;
        }
        return absent;
    }

    // A function of the class may refuse what it is given.
    bool isTaken(const Written& value, const Field& field, const Type& type) {
        if (!field.isProperty()) return true;
        const std::string name(field.name), refusal = refusalOf(Json::object({{name, value.json()}}), type);
        return refusal.empty() || refuse(value, name, refusal);
    }

    bool pointer(Written& written, const PointerType& type, std::string_view name) {
        const Family* family = type.family();
        if (!family || family->subtypes.empty()) return fits(written, type.pointee(), name);
        const Written* said = written.member("type");
        if (const Subtype* subtype = said ? family->named(said->plain.asText()) : nullptr)
            return record(written, static_cast<const RecordType&>(subtype->type()), name, true);
        if (family->unknownType == UnknownType::ReadAsBase) return fits(written, type.pointee(), name);
        return refuse(said ? *said : written, "type", "expected one of " + listed(family->subtypes));
    }

    bool list(Written& written, const Type& element, std::string_view name) {
        if (written.kind != Kind::List) return refuse(written, name, "expected a list");
        if (written.elements.empty()) return true;
        std::vector<Neighbour> all;
        for (auto& each : written.elements) all.push_back({std::to_string(all.size()), &each});
        entries(all, element, name);
        std::erase_if(written.elements, [](auto& each) { return each.kind == Kind::Missing; });
        return !written.elements.empty();
    }

    bool map(Written& written, const MapType& type, std::string_view name) {
        if (written.kind != Kind::Object) return refuse(written, name, "expected an object");
        if (written.members.empty()) return true;
        std::erase_if(written.members, [&](auto& member) {
            const auto number = readNumber<std::int64_t>(member.name);
            Written key = member.value;
            key.kind = Kind::Plain;
            key.plain = number && type.key().kind == Type::Kind::Integer ? Json(*number) : Json(member.name);
            return !fits(key, type.key(), member.name);
        });
        std::vector<Neighbour> all;
        for (auto& [key, value] : written.members) all.push_back({key, &value});
        entries(all, type.value());
        std::erase_if(written.members, [](auto& member) { return member.value.kind == Kind::Missing; });
        return !written.members.empty();
    }

    // Reads the entries of a list or a map, and fills their gaps from each other.
    void entries(const std::vector<Neighbour>& all, const Type& type, std::string_view name = {}) {
        for (auto& [key, value] : all)
            if (!fits(*value, type, name.empty() ? key : name)) value->kind = Kind::Missing;
        if (type.kind == Type::Kind::Integer || type.kind == Type::Kind::Real) fillGaps(all);
        fillRecords(all, type, mistakes);
    }

    WrittenMistakes& mistakes;
    const WrittenReferences& references;
    Written outside, *within = &outside;  // the record whose member is read
};

}

bool mendWritten(Written& written, const Type& type, WrittenMistakes& mistakes, const WrittenReferences& references) {
    if (!Mender(mistakes, references).fits(written, type)) return false;
    const std::string refusal = refusalOf(written.json(), type);
    if (!refusal.empty()) mistakes.add(written, "", refusal);
    return refusal.empty();
}

}
