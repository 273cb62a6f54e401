#include "engine/describe/Written.h"

namespace engine::detail {

namespace {

using Kind = Written::Kind;

constexpr std::size_t fewestOthers = 3;  // that all have a member, before it is missed

const Type& behindPointer(const Type& type) {
    if (type.kind == Type::Kind::Optional) return behindPointer(static_cast<const OptionalType&>(type).value());
    return type.kind == Type::Kind::Pointer ? static_cast<const PointerType&>(type).pointee() : type;
}

// What the reader expects in place of this plain value; nothing if it can read it.
std::string refusalOf(const Json& plain, const Type& type) {
    const std::unique_ptr<std::byte[]> place(new std::byte[type.size]);
    type.construct(place.get());
    std::string refusal;
    try {
        readJson(engine::writeJson(plain), type, place.get());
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

bool isThere(const Neighbour& each) { return each.written && each.written->kind != Kind::Missing; }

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

const Type* typeOfMember(const RecordType* type, std::string_view name) {  // none where that is not known
    const Field* field = type ? type->get().field(name) : nullptr;
    return field ? &field->type() : nullptr;
}
const RecordType* asRecord(const Type* type) {
    const Type* inner = type ? &behindPointer(*type) : nullptr;
    return inner && inner->kind == Type::Kind::Record ? static_cast<const RecordType*>(inner) : nullptr;
}
// Many members may be left out, and these kinds say so.
bool isNeeded(const Type* member) {
    return member && member->kind != Type::Kind::Boolean && member->kind != Type::Kind::Optional &&
           member->kind != Type::Kind::Map;
}

bool areAllDifferent(const std::vector<Neighbour>& all) {
    std::set<std::string> seen;
    return std::ranges::all_of(
        all, [&](auto& each) { return !isThere(each) || seen.insert(each.written->plain.asText()).second; });
}

// Fills what is missing in records of one kind with what the others have.
void fillGaps(const std::vector<Neighbour>& all, const RecordType* type, WrittenMistakes& mistakes) {
    for (std::size_t i = 0; i < all.size(); ++i) {  // of a record that is lost, all is missing
        if (isThere(all[i])) continue;
        Written& lost = *all[i].written;
        lost.members = like(all, i).members;
        for (auto& [name, member] : lost.members) member.kind = Kind::Missing;
    }
    std::vector<std::string> names;
    for (auto& each : all) {
        each.written->kind = Kind::Object;
        for (auto& [name, member] : each.written->members)
            if (!std::ranges::count(names, name)) names.push_back(name);
    }
    for (const std::string& name : names) {
        const Type* member = typeOfMember(type, name);
        std::vector<Neighbour> its, records;
        for (auto& each : all) its.push_back({each.key, each.written->member(name)});
        const auto present = std::size_t(std::ranges::count_if(its, isThere));
        std::vector<std::pair<std::size_t, Written>> filled;
        for (std::size_t i = 0; i < all.size() && present; ++i) {
            if (isThere(its[i])) continue;
            if (!its[i].written) {  // many members may be left out; this one never is
                if (!isNeeded(member) || present + 1 < all.size() || present < fewestOthers) continue;
                mistakes.add(*all[i].written, name, "is missing here, and all others have it");
            }
            if (member && member->kind == Type::Kind::Enumeration && present >= fewestOthers && areAllDifferent(its))
                all[i].written->kind = Kind::Missing;  // it said what the record is for: another one is for that
            else
                filled.emplace_back(i, like(its, i));
        }
        for (auto& [i, value] : filled)
            if (Written* gap = all[i].written->member(name))
                *gap = std::move(value);
            else
                all[i].written->members.emplace_back(name, std::move(value));
        for (auto& each : all)
            if (Written* one = each.written->member(name); one && one->kind == Kind::Object)
                records.push_back({each.key, one});
        if (records.size() > 1) fillGaps(records, asRecord(member), mistakes);
    }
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
                const std::string refusal = refusalOf(written.kind == Kind::Plain ? written.plain : Json::list(), type);
                return refusal.empty() || refuse(written, name, refusal);
            }
            default: return true;
        }
    }

    // What a class refuses after it has read all members.
    bool isAccepted(Written& written, const Type& type, std::string_view name = {}) {
        if (written.kind == Kind::Missing) return false;
        const std::string refusal = refusalOf(written.json(), type);
        if (refusal.empty()) return true;
        const Type& inner = behindPointer(type);
        bool isFound = false;
        const auto look = [&](Written& part, const Type& its, std::string_view partName) {
            if (part.kind == Kind::Missing || isAccepted(part, its, partName)) return;
            isFound = true;
            part.kind = Kind::Missing;
        };
        if (inner.kind == Type::Kind::List)
            for (auto& element : written.elements) look(element, static_cast<const ListType&>(inner).element(), name);
        if (inner.kind == Type::Kind::Map)
            for (auto& [key, value] : written.members) look(value, static_cast<const MapType&>(inner).value(), key);
        if (inner.kind == Type::Kind::Record)
            for (auto& [member, value] : written.members)
                if (const Field* field = static_cast<const RecordType&>(inner).get().field(member))
                    look(value, field->type(), member);
        return isFound ? isAccepted(written, type, name) : refuse(written, name, refusal);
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
        std::erase_if(written.members, [&](auto& member) {
            if (known.field(member.first) || (hasType && member.first == "type")) return false;
            mistakes.add(member.second, member.first, "nothing is called this here");
            return true;
        });
        for (auto& [member, value] : written.members) {
            const Field* field = known.field(member);
            if (!field) continue;
            if (!fits(value, field->type(), member) || !leadsSomewhere(written, value, type, member))
                value.kind = Kind::Missing;
        }
        return true;
    }

    bool leadsSomewhere(Written& whole, Written& value, const Type& type, std::string_view name) {
        if (!references) return true;
        if (value.kind == Kind::List && !value.elements.empty()) {
            std::erase_if(value.elements, [&](Written& element) {
                return element.kind == Kind::Plain && !leadsSomewhere(whole, element, type, name);
            });
            return !value.elements.empty();
        }
        const std::string expected =
            value.kind == Kind::Plain ? references(*type.info, name, value, whole) : std::string();
        return expected.empty() || refuse(value, name, expected);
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
        for (auto& each : written.elements) {
            if (!fits(each, element, name)) each.kind = Kind::Missing;
            all.push_back({std::to_string(all.size()), &each});
        }
        align(all, element);
        std::erase_if(written.elements, [](auto& each) { return each.kind == Kind::Missing; });
        return !written.elements.empty();
    }

    bool map(Written& written, const MapType& type, std::string_view name) {
        if (written.kind != Kind::Object) return refuse(written, name, "expected an object");
        if (written.members.empty()) return true;
        std::erase_if(written.members, [&](auto& member) {
            Written key = member.second;
            key.kind = Kind::Plain;
            const bool isNumber = type.key().kind == Type::Kind::Integer;
            try {
                key.plain = isNumber ? engine::readJson<Json>(member.first) : Json(member.first);
            } catch (const JsonError&) {
                key.plain = Json(member.first);
            }
            return !fits(key, type.key(), member.first);
        });
        std::vector<Neighbour> all;
        for (auto& [key, value] : written.members) {
            if (!fits(value, type.value(), key)) value.kind = Kind::Missing;
            all.push_back({key, &value});
        }
        align(all, type.value());
        std::erase_if(written.members, [](auto& member) { return member.second.kind == Kind::Missing; });
        return !written.members.empty();
    }

    // Fills the gaps of a list or a map from its other entries.
    void align(std::vector<Neighbour>& all, const Type& type) {
        const Type& inner = behindPointer(type);
        if (inner.kind == Type::Kind::Integer || inner.kind == Type::Kind::Real) {
            std::vector<std::pair<Written*, Written>> filled;
            for (std::size_t i = 0; i < all.size(); ++i)
                if (all[i].written->kind == Kind::Missing) filled.emplace_back(all[i].written, like(all, i));
            for (auto& [gap, value] : filled) *gap = std::move(value);
        }
        if (inner.kind != Type::Kind::Record || static_cast<const RecordType&>(inner).get().fields.empty()) return;
        std::map<std::string, std::vector<Neighbour>> alike;  // by their "type"
        for (auto& each : all) {
            if (each.written->kind == Kind::Plain) continue;  // null
            const Written* said = each.written->member("type");
            alike[said ? said->plain.asText() : ""].push_back(each);
        }
        for (auto& [said, records] : alike)
            if (std::ranges::any_of(records, [](auto& each) { return each.written->kind != Kind::Missing; }))
                fillGaps(records, &static_cast<const RecordType&>(inner), mistakes);
    }

    WrittenMistakes& mistakes;
    const WrittenReferences& references;
};

}

bool mendWritten(Written& written, const Type& type, WrittenMistakes& mistakes, const WrittenReferences& references) {
    if (written.kind == Kind::Missing) return false;
    Mender mender(mistakes, references);
    return mender.fits(written, type) && mender.isAccepted(written, type);
}

}
