/*
 * Collects every record that can be reached from the login documents and tries each field with
 * values a reader may not expect: null, unknown names, unknown types and damaged text. Records
 * walks the type descriptions, sampleOf makes a plain valid value, and casesOf lists the odd
 * values with what each should count as. For each case the test reads and writes two documents,
 * one with the odd value and one with its equivalent, and the results have to match. New fields
 * are covered as soon as they are described.
 */
#include <gtest/gtest.h>

#include "account/UserCommands.h"
#include "engine/describe/Json.h"
#include "engine/log/Log.h"
#include "models/GlobalGameData.h"
#include "models/SidebandData.h"
#include "net/transport/TransportMessages.h"

// What a login brings comes from servers that are newer than this build, and from what other players typed. None of it
// may keep anybody out. The documents are made from the records, so that what features add is tried by itself.
using namespace Game;
using engine::Type;

namespace {

// Stands for half an emoji and a byte that is no letter, which a Json cannot hold.
const std::string damage = "<damaged>", damagedText = "\\ud83d\xff", readDamage = "\ufffd\ufffd";

// A family without subtypes is treated like none, so callers may take the first subtype without a
// check.
const Family* familyOf(const PointerType& type) {
    const Family* family = type.family();
    return family && !family->subtypes.empty() ? family : nullptr;
}

// What a freshly constructed value of the type looks like as Json.
Json newValue(const Type& type) {
    // The type is known only at run time, so it is built in raw memory. Units of max_align_t give
    // the alignment, and the extra one rounds the size up: with units of 16 bytes, a type of 40
    // gets 3 units, or 48 bytes. Each construct needs its destroy, as the vector knows nothing of
    // the object.
    std::vector<std::max_align_t> place(type.size / sizeof(std::max_align_t) + 1);
    type.construct(place.data());
    Json value = engine::detail::toJson(type, place.data());
    type.destroy(place.data());
    return value;
}

// Something that the type takes, with nothing inside that could be left out.
Json sampleOf(const Type& type) {
    switch (type.kind) {
        case Type::Kind::Boolean: return true;
        case Type::Kind::Integer: return 1;
        case Type::Kind::Real: return 0.5;
        case Type::Kind::Text: return "text";
        case Type::Kind::Enumeration: return static_cast<const EnumerationType&>(type).names().back().name;
        case Type::Kind::Optional: return sampleOf(static_cast<const OptionalType&>(type).value());
        case Type::Kind::List: return Json::list({sampleOf(static_cast<const ListType&>(type).element())});
        case Type::Kind::Map: return Json::object();
        case Type::Kind::Pointer: {
            auto* family = familyOf(static_cast<const PointerType&>(type));
            // The reader needs "type" to choose the subtype, so an empty object would not do for a
            // family.
            return family ? Json::object({{"type", family->subtypes.front().name}}) : Json::object();
        }
        case Type::Kind::Record: return Json::object();
        default: return newValue(type);
    }
}

struct Case {
    Json sent;
    std::optional<Json> counts;  // what it is read as; none: as if it were not there
};

// What may stand where this type is expected, and must not refuse the document.
std::vector<Case> casesOf(const Type& type) {
    // Null is tried for every type and has to count as if the field had been left out.
    std::vector<Case> cases{{Json(), {}}};
    switch (type.kind) {
        case Type::Kind::Enumeration: cases.push_back({"InventedLater", {}}); break;
        // The marker is put in place of the bad characters until readAndWritten swaps it. Both bad
        // parts are read as one replacement character each, so "a" is followed by two of them.
        case Type::Kind::Text: cases.push_back({"a" + damage, "a" + readDamage}); break;
        // An optional accepts whatever its value accepts, so the cases are the same.
        case Type::Kind::Optional: return casesOf(static_cast<const OptionalType&>(type).value());
        case Type::Kind::Pointer:
            // Only families that drop unknown types are tried with one.
            if (auto* family = familyOf(static_cast<const PointerType&>(type));
                family && family->unknownType == UnknownType::Dropped)
                cases.push_back({Json::object({{"type", "InventedLater"}, {"new", Json::list({1})}}), {}});
            break;
        case Type::Kind::List: {
            auto& element = static_cast<const ListType&>(type).element();
            bool isSet = static_cast<const ListType&>(type).insert, isPointer = element.kind == Type::Kind::Pointer;
            Json other = sampleOf(element);
            for (Case& each : casesOf(element)) {
                // In a plain list a null keeps its place and becomes a new value, so the length
                // stays. In a set, or a list of pointers, it is left out.
                if (each.sent.isNull() && !isSet && !isPointer) each.counts = newValue(element);
                // Valid elements stand on both sides, to show that a bad one takes none of its
                // neighbours with it: [x, bad, x] has to be read as [x, x].
                cases.push_back({Json::list({other, each.sent, other}),
                                 each.counts ? Json::list({other, *each.counts, other}) : Json::list({other, other})});
            }
            break;
        }
        case Type::Kind::Map: {
            const Type &key = static_cast<const MapType&>(type).key(),
                       &value = static_cast<const MapType&>(type).value();
            // An enumeration key has to be one of the known names, or the entry would be dropped
            // for its key and not for its value. Where the sample is no text, "1" is used.
            std::string name = key.kind == Type::Kind::Text ? "key" : sampleOf(key).asText("1");
            Json other = sampleOf(value);
            for (Case& each : casesOf(value))
                cases.push_back({Json::object({{name, each.sent}}),
                                 each.counts ? Json::object({{name, *each.counts}}) : Json::object()});
            // An unknown key drops its own entry and leaves the one beside it.
            if (key.kind == Type::Kind::Enumeration)
                cases.push_back(
                    {Json::object({{"InventedLater", other}, {name, other}}), Json::object({{name, other}})});
            // A damaged text key is kept, with replacement characters, and its value with it.
            if (key.kind == Type::Kind::Text)
                cases.push_back({Json::object({{damage, other}}), Json::object({{readDamage, other}})});
            break;
        }
        default: break;
    }
    return cases;
}

// All records that lie in what a type holds.
struct Records {
    std::vector<const RecordType*> found;
    std::set<const Type*> seen;

    void add(const Type& type) {
        // Types can contain themselves by way of pointers, so a type already seen ends the walk
        // there. It also keeps a record from being listed twice.
        if (!seen.insert(&type).second) return;
        switch (type.kind) {
            case Type::Kind::Optional: return add(static_cast<const OptionalType&>(type).value());
            case Type::Kind::List: return add(static_cast<const ListType&>(type).element());
            case Type::Kind::Map: return add(static_cast<const MapType&>(type).value());
            case Type::Kind::Pointer: {
                auto& pointer = static_cast<const PointerType&>(type);
                auto* family = familyOf(pointer);
                if (!family) return add(pointer.pointee());
                // The pointer may hold any of the subtypes, so all of them are followed.
                for (auto& subtype : family->subtypes) add(subtype.type());
                return;
            }
            case Type::Kind::Record:
                found.push_back(static_cast<const RecordType*>(&type));
                // The range is taken once, before the calls below append to the list and change
                // what its last element is.
                for (auto& field : found.back()->get().fields) add(field.type());
                return;
            default: return;
        }
    }
};

// Gives the text that comes out after reading a document into the type and writing it again, or
// the error if it was refused.
std::string readAndWritten(const RecordType& type, const Json& document) {
    std::string text = writeJson(document);
    // The bad bytes go in only now, as text, because a Json value could not carry them. The search
    // starts over each time and ends because the replacement does not contain the marker.
    for (std::size_t at; (at = text.find(damage)) != text.npos;) text.replace(at, damage.size(), damagedText);
    std::vector<std::max_align_t> place(type.size / sizeof(std::max_align_t) + 1);
    type.construct(place.data());
    std::string written;
    try {
        engine::detail::readJson(text, type, place.data());
        engine::detail::writeJson(written, type, place.data());
    } catch (const JsonError& error) {
        // The refusal becomes the result and names the document, so that even two refusals of
        // different documents do not compare as equal.
        written = error.what() + (" for " + text);
    }
    // Stands after the catch, so the object is destroyed after a refused document too.
    type.destroy(place.data());
    return written;
}

}

TEST(LoginDocuments, NothingNewOrDamagedOrMissingKeepsAPlayerOut) {
    Records records;
    records.add(typeOf<GlobalGameData>());
    records.add(typeOf<UserLoginCommand::Result>());
    records.add(typeOf<std::shared_ptr<ApplicationMessage>>());
    records.add(typeOf<SidebandData>());
    int count = 0;
    LogCapture log;
    // A record is tried by itself and not inside a whole login, so a failure points to one field.
    for (const RecordType* record : records.found) {
        Json::Object whole;
        // All other fields hold valid samples, so a bad value that spoils its neighbours shows as
        // well.
        for (auto& field : record->get().fields) whole[std::string(field.name)] = sampleOf(field.type());
        for (auto& field : record->get().fields) {
            std::string name(field.name);
            for (const Case& each : casesOf(field.type())) {
                Json::Object sent = whole, expected = whole;
                sent[name] = each.sent;
                if (each.counts)
                    expected[name] = *each.counts;
                else
                    expected.erase(name);
                // Both sides go through the same reading and writing, so defaults and number
                // formats cannot make a difference; only the meaning of the odd value can.
                EXPECT_EQ(readAndWritten(*record, sent), readAndWritten(*record, expected))
                    << record->info->name() << " " << name << " " << writeJson(each.sent);
                ++count;
            }
        }
    }
    // If the walk found no records the loops would pass without a single check; this makes that a
    // failure.
    EXPECT_GT(count, 1000);
}
