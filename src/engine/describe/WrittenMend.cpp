/*
 * Checks a tree of Written values against a Type and takes out what the reader would refuse, so
 * that the rest can be read. fits walks the tree by kind: single values are tried out by
 * refusalOf, while records, lists, maps and pointers check their parts and mark the bad ones
 * Missing. Lists and maps then have gaps filled from neighbours before they drop what is still
 * missing. At the end mendWritten reads the whole result once more, and that read decides.
 */
#include "engine/describe/WrittenMend.h"
#include "engine/text/PlainText.h"

namespace engine::detail {

namespace {

using Kind = Written::Kind;

// What the reader expects in place of this value; nothing if it can read it.
std::string refusalOf(const Json& written, const Type& type) {
    // Reads into a value that is thrown away, so the real reader decides what is refused.
    Scratch value(type);
    try {
        readJson(engine::writeJson(written), type, value.get());
        return "";
    } catch (const JsonError& error) {
        // The part up to the first colon and blank is cut: of "cost: expected a number" the end
        // stays, and add puts its own place and name in front.
        const std::string_view text = error.what();
        return std::string(text.substr(text.find(": ") + 2));
    }
}

std::string listed(const auto& names) {
    std::string text;
    for (auto& each : names) text.append(text.empty() ? "" : ", ").append(each.name);
    return text;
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
                const bool isText = type.kind == Type::Kind::Text && written.plain.as<std::string>();
                std::string refusal =
                    isText ? "" : refusalOf(written.kind == Kind::Plain ? written.plain : Json::list(), type);
                const auto found = references.find(*type.info);
                // Asked only about a value that can be read. The function gets the record around
                // it and may mark other members Missing, but must not erase them, as record is
                // looping over them.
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

    // `subtype` is the member that names the record's class, where one does.
    bool record(Written& written, const RecordType& type, std::string_view name, const char* subtype = nullptr) {
        if (written.kind != Kind::Object) return refuse(written, name, "expected an object");
        const auto& known = type.get();
        if (known.fields.empty()) return true;  // only something else of it counts here
        const auto isUnknown = [&](const auto& member) {
            return !known.field(member.name) && !(subtype && member.name == subtype);
        };
        // One unknown name and one absent field are taken for a slip of the pen: with fields level
        // and cost, a written csot becomes cost and is then checked as such. With two unknown
        // names nothing is guessed, and both are dropped below.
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
            // Set anew for each member, because a record inside the last one has moved it.
            within = &written;
            // The member stays in the record as Missing, which is how fillRecords finds the gap;
            // json leaves it out if nothing fills it.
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
        // The class is given a record with this one member, so that its function runs on a value
        // that is thrown away.
        const std::string name(field.name), refusal = refusalOf(Json::object({{name, value.json()}}), type);
        return refusal.empty() || refuse(value, name, refusal);
    }

    bool pointer(Written& written, const PointerType& type, std::string_view name) {
        const Family* family = type.family();
        if (!family || family->subtypes.empty()) return fits(written, type.pointee(), name);
        const Written* said = written.member("type");
        // A "type" that names no subtype, or none at all, is read as the base only if the family
        // says ReadAsBase; otherwise the whole object is refused.
        if (const Subtype* subtype = said ? family->named(said->plain.asText()) : nullptr)
            return record(written, static_cast<const RecordType&>(subtype->type()), name, "type");
        if (family->unknownType == UnknownType::ReadAsBase) return fits(written, type.pointee(), name);
        return refuse(said ? *said : written, "type", "expected one of " + listed(family->subtypes));
    }

    bool list(Written& written, const Type& element, std::string_view name) {
        if (written.kind != Kind::List) return refuse(written, name, "expected a list");
        // A list written empty is kept, but one that loses all its entries counts as lost itself.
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
            // Copied for the file and line, so that a mistake in the key has a place. In a map
            // with integer keys "7" becomes the number 7; otherwise it stays text.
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
        // Numbers alone are filled in here: 5, a mistake, 7 gives 6, since the others count on by
        // one, while 10, a mistake, 30 repeats the 10. A wrong text is dropped by the caller
        // instead.
        if (type.kind == Type::Kind::Integer || type.kind == Type::Kind::Real) fillGaps(all);
        fillRecords(all, type, mistakes);
    }

    WrittenMistakes& mistakes;
    const WrittenReferences& references;
    // Stands in where no record is around. within points into the Mender itself, so a Mender must
    // not be copied.
    Written outside, *within = &outside;  // the record whose member is read
};

}

bool mendWritten(Written& written, const Type& type, WrittenMistakes& mistakes, const WrittenReferences& references) {
    if (!Mender(mistakes, references).fits(written, type)) return false;
    // Filled gaps have not been checked by themselves, and some kinds pass fits unread, so the
    // whole is tried once. If it fails, the mistake is told without a member and nothing is kept.
    const std::string refusal = refusalOf(written.json(), type);
    if (!refusal.empty()) mistakes.add(written, "", refusal);
    return refusal.empty();
}

}
