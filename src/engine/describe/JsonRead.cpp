/*
 * Fills a described object from JSON text in a single pass, with the type description deciding at
 * each value what may stand there and where it goes. `readJson` runs a reader over the text, and
 * `value` branches on the kind of type and comes back to itself through records, lists, maps,
 * optionals and pointers. A mistake leaves by exception with its place in the text, which
 * `readJson` turns into line, column and path. An unknown name or type can instead travel back as
 * false, so that the container drops the entry. Objects are written while the text is read, so a
 * failure leaves them partly filled.
 */
#include "engine/describe/Json.h"
#include "engine/describe/JsonScanner.h"
#include "engine/log/Log.h"

// Reads straight into the described objects: the type says what is expected, and no tree or event stands in between.
namespace engine::detail {

namespace {

// Too small for any number counts as nothing, too large is infinite.
double readDouble(std::string_view digits) {
    // For a number out of range std::from_chars leaves `value` alone, so the text itself has to
    // tell too small from too large.
    double value = 0;
    if (std::from_chars(digits.data(), digits.data() + digits.size(), value).ec == std::errc()) return value;
    std::size_t exponent = digits.find_first_of("eE");
    // An exponent decides by its sign: 1e-400 gives 0 and 1e400 infinity, which the callers
    // refuse. Without one, only digits that start with "0." after the sign count as small.
    bool isSmall =
        exponent == digits.npos ? digits.substr(digits[0] == '-').starts_with("0.") : digits[exponent + 1] == '-';
    return isSmall ? 0 : std::numeric_limits<double>::infinity();
}

// Declared ahead because `leaveOut` needs the path for its warning.
std::string pathTo(std::string_view before);

// None for records without subtypes.
const Family* familyOf(const PointerType& type) {
    const Family* family = type.family();
    return family && !family->subtypes.empty() ? family : nullptr;
}

// The reading methods share the position `at`: they start on the first character of a value and
// leave it behind them. Targets are untyped, so `to` must point at a living object of the
// described type.
class JsonReader : JsonScanner {
public:
    using JsonScanner::JsonScanner;

    // A null for the whole document leaves the object as it was, unless the type is Json, which
    // can hold the null itself.
    void document(const Type& type, void* value) {
        blanks();
        if (isNull() && type.kind != Type::Kind::Json)
            skip();
        else
            this->value(type, value);
        blanks();
        // `value` stops behind the first value, so without this check the rest of `{} {}` would go
        // unnoticed.
        if (at != end) fail("something after the end");
    }

private:
    // False for a name or a type that this build does not know. Then a member keeps its value, and lists, sets and maps
    // leave the entry out.
    bool value(const Type& type, void* to);
    void leaveOut(std::string what);
    void integer(const Type& type, void* to, std::string_view digits, bool isSigned);
    void storeInteger(const Type& type, void* to, std::int64_t number, bool isSigned);
    void real(const Type& type, void* to);
    template <class Place>
    bool enumeration(const EnumerationType& type, Place place);
    void record(const RecordType& type, void* to);
    void list(const ListType& type, void* to);
    void map(const MapType& type, void* to);
    bool key(const Type& type, void* to, std::string_view name);  // as `value`
    bool pointer(const PointerType& type, void* to);              // false when it stays empty
    const Subtype* subtype(const Family& family);  // of the object that begins here; an unknown one is skipped unless
                                                   // it is read as its base
    void object(const PointerType& type, const Subtype* subtype, void* to);
    std::string typeAhead() const;
    Json json();

    std::set<std::string> leftOut;
};

void JsonReader::storeInteger(const Type& type, void* to, std::int64_t number, bool isSigned) {
    // `fitting` comes in only for its type, the integer that matches the target, and is then
    // reused for the number.
    withInteger(type, isSigned, [&]<class N>(N fitting) {
        // Refuses 300 for one byte, or -1 for an unsigned target, before the cast could change
        // them.
        if (!std::in_range<N>(number)) fail("a number out of range");
        fitting = N(number);
        // Copied as bytes because the target may be an enumeration rather than an N.
        std::memcpy(to, &fitting, sizeof fitting);
    });
}

// A whole number may be written as a fraction, 5.0 or 1e3.
void JsonReader::integer(const Type& type, void* to, std::string_view digits, bool isSigned) {
    // Map keys come here too, so `digits` need not be a valid number.
    const char *first = digits.data(), *last = first + digits.size();
    std::int64_t whole = 0;
    // The whole text must be used up: 5.0 stops at the point and goes on to the attempts below.
    if (auto [rest, error] = std::from_chars(first, last, whole); error == std::errc() && rest == last)
        return storeInteger(type, to, whole, isSigned);
    std::uint64_t large = 0;
    // From 2^63 to 2^64 - 1 a number fits only eight unsigned bytes, and a double would lose its
    // last digits.
    if (auto [rest, error] = std::from_chars(first, last, large);
        !isSigned && type.size == 8 && error == std::errc() && rest == last)
        return void(std::memcpy(to, &large, sizeof large));
    double fraction = 0;
    // Checks the form only. An empty key would otherwise pass, as nothing is left over, while
    // 1e400 passes here and fails on its size below.
    if (first == last || std::from_chars(first, last, fraction).ptr != last) fail("expected a whole number");
    fraction = readDouble(digits);
    if (fraction != std::floor(fraction)) fail("expected a whole number");
    // 9.2e18 lies just below 2^63, so the cast to std::int64_t stays defined.
    if (std::abs(fraction) > 9.2e18) fail("a number out of range");
    storeInteger(type, to, std::int64_t(fraction), isSigned);
}

void JsonReader::real(const Type& type, void* to) {
    static constexpr double powers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7};
    // The table is indexed by the number of decimal places, so a larger limit needs more powers.
    static_assert(std::size(powers) == mostPlaces + 1);
    std::int64_t whole = 0;
    int places = 0;
    const char* start = at;
    if (shortNumber(whole, places)) {  // both parts are exact, so one division rounds rightly
        // A double holds each whole number up to 2^53 exactly. 12.75 comes as 1275 with 2 places
        // and gives 1275 / 100.
        if (type.size == sizeof(double) && std::abs(whole) <= std::int64_t(1) << 53)
            return void(*static_cast<double*>(to) = double(whole) / powers[places]);
        // For a float the limit is 2^24; the largest power, 1e7, lies below it and is exact too.
        if (type.size == sizeof(float) && std::abs(whole) <= 1 << 24)
            return void(*static_cast<float*>(to) = float(whole) / float(powers[places]));
        // Back to the first digit, so that `number` sees the whole number.
        at = start;
    }
    std::string_view digits = number();
    // Parses directly into the target's type, since going through a double first could round a
    // float twice.
    auto store = [&]<class N>(N) {
        N value = 0;
        // For a float, 1e-60 comes here and becomes 0, while 1e60 turns infinite and is refused
        // below.
        if (std::from_chars(digits.data(), digits.data() + digits.size(), value).ec != std::errc())
            value = N(readDouble(digits));
        if (!std::isfinite(value)) fail("a number out of range");
        std::memcpy(to, &value, sizeof value);
    };
    type.size == sizeof(float) ? store(float()) : store(double());
}

// Once for each name in a document. The way to its place is long to follow in a large one, so not for ever new names.
void JsonReader::leaveOut(std::string what) {
    constexpr std::size_t mostReported = 20;
    // Inserting a message that is already there fails, so the path is built only for one that gets
    // logged.
    if (leftOut.size() < mostReported && leftOut.insert(what).second)
        logWarning("left out " + what + " (" + pathTo({begin, at}) + ")");
}

// `place` gives where the value goes, once it is known.
template <class Place>
bool JsonReader::enumeration(const EnumerationType& type, Place place) {
    // A number is taken as the value itself, whether or not a name belongs to it.
    if (at != end && *at != '"') return integer(type, place(), number(), true), true;
    std::string_view name = string();
    auto* entry = findEnumName(type.names(), name);
    // Returns before `place` is called, so an unknown name leaves an optional as it was instead of
    // filling it.
    if (!entry) return leaveOut("the unknown name \"" + std::string(name.substr(0, 80)) + "\""), false;
    storeInteger(type, place(), entry->value, true);
    return true;
}

void JsonReader::record(const RecordType& type, void* to) {
    auto& fields = type.get().fields;
    std::size_t next = 0;  // mostly the members come in the order described
    members([&](std::string_view name) {
        // A hit costs one comparison; otherwise the search restarts at the first field. A repeated
        // member is found again this way and read over the earlier one.
        if (next >= fields.size() || fields[next].name != name) {
            next = 0;
            while (next < fields.size() && fields[next].name != name) ++next;
        }
        // Unknown members and nulls are passed over, so the field keeps what it had.
        if (next == fields.size() || isNull()) return skip();
        const Field& field = fields[next++];
        const Type& fieldType = field.type();
        if (!field.isProperty()) return void(value(fieldType, field.in(to)));
        // A property has no address to read into, and its setter is called only with a value that
        // is known.
        Scratch scratch(fieldType);
        if (value(fieldType, scratch.get())) field.set(to, scratch.get());
    });
    if (!type.afterRead) return;
    // A refusal becomes a mistake at the end of this object, so that it is reported with line and
    // path.
    try {
        type.afterRead(to);
    } catch (const std::exception& refusal) {
        fail(refusal.what());
    }
}

// An element that is null becomes a new one, as its class makes it. Sets and lists of pointers leave it out.
void JsonReader::list(const ListType& type, void* to) {
    const Type& element = type.element();
    // Counts the elements kept, not those in the text.
    std::size_t index = 0;
    type.clear(to);
    elements([&] {
        bool isEmpty = isNull() && element.kind != Type::Kind::Json;
        if (type.insert) {
            if (isEmpty) return skip();
            Scratch scratch(element);
            if (value(element, scratch.get())) type.insert(to, scratch.get());
            return;
        }
        // The place is made before the outcome is known. In a growing list of pointers, [a, null,
        // b] makes a place at index 1 for the null, removes it again and puts b there.
        void* place = type.place(to, index);
        if (!place) return skip();  // more than a fixed list holds
        if (isEmpty) skip();
        bool isKept = isEmpty ? element.kind != Type::Kind::Pointer : value(element, place);
        if (isKept)
            ++index;
        else if (type.removeLast)
            type.removeLast(to);  // a fixed list keeps a new one at its end instead
    });
}

// Keys are text in JSON, so the number in "12" is parsed from the name. After false the map skips
// the entry.
bool JsonReader::key(const Type& type, void* to, std::string_view name) {
    switch (type.kind) {
        case Type::Kind::Text: return static_cast<std::string*>(to)->assign(name), true;
        case Type::Kind::Integer: return integer(type, to, name, static_cast<const IntegerType&>(type).isSigned), true;
        case Type::Kind::TextForm:
            if (!static_cast<const TextFormType&>(type).read(to, name))
                fail("cannot read \"" + std::string(name.substr(0, 80)) + "\"");
            return true;
        case Type::Kind::Enumeration:
            if (auto* entry = findEnumName(static_cast<const EnumerationType&>(type).names(), name))
                return storeInteger(type, to, entry->value, true), true;
            return leaveOut("the unknown name \"" + std::string(name.substr(0, 80)) + "\""), false;
        default: fail("keys of this kind cannot be read");
    }
}

// A null subtype means either that the object is to be read as its base or that it was unknown and
// is already skipped. True stands for the second, and the object must not be read again.
static bool isLeftOut(const Family* family, const Subtype* subtype) {
    return family && !subtype && family->unknownType != UnknownType::ReadAsBase;
}

// Like lists, maps hold no empty pointers.
void JsonReader::map(const MapType& type, void* to) {
    const Type& valueType = type.value();
    auto* pointer = valueType.kind == Type::Kind::Pointer ? &static_cast<const PointerType&>(valueType) : nullptr;
    const Family* family = pointer ? familyOf(*pointer) : nullptr;
    type.clear(to);
    members([&](std::string_view name) {
        // This holds for Json values too: a null makes no entry.
        if (isNull()) return skip();
        Scratch scratch(type.key());
        if (!key(type.key(), scratch.get(), name)) return skip();
        // Besides pointers, which are settled below, these are the kinds for which `value` may
        // give false.
        if (valueType.kind == Type::Kind::Enumeration || valueType.kind == Type::Kind::Optional) {
            Scratch read(valueType);  // a key without a known value must not be there
            if (value(valueType, read.get())) valueType.copy(type.insert(to, scratch.get()), read.get());
            return;
        }
        // Settled before the insertion, so an object that is left out leaves no entry behind.
        const Subtype* subtype = family ? this->subtype(*family) : nullptr;
        if (isLeftOut(family, subtype)) return;
        void* place = type.insert(to, scratch.get());
        if (pointer)
            object(*pointer, subtype, place);
        else
            value(valueType, place);
    });
}

// The member "type" of the object that begins here, wherever it stands.
std::string JsonReader::typeAhead() const {
    // Works on a copy, so `at` stays on the brace and the object can be read in full afterwards.
    JsonScanner ahead(*this);
    if (!ahead.takes('{')) ahead.fail("expected an object");
    ahead.blanks();
    while (ahead.at != end && *ahead.at == '"') {
        bool isType = ahead.string() == "type";
        ahead.blanks();
        ahead.expect(':');
        ahead.blanks();
        if (isType && ahead.at != end && *ahead.at == '"') return std::string(ahead.string());
        // Passes whole values, so a "type" inside a nested object is not mistaken for this one.
        ahead.skip();
        ahead.blanks();
        if (!ahead.takes(',')) break;
        ahead.blanks();
    }
    return {};
}

const Subtype* JsonReader::subtype(const Family& family) {
    std::string name = typeAhead();
    const Subtype* known = family.named(name);
    if (known || family.unknownType == UnknownType::ReadAsBase) return known;
    if (family.unknownType == UnknownType::Fails) fail("unknown type \"" + name.substr(0, 80) + "\"");
    // Comes before `skip`, so that the path in the warning leads to this object.
    leaveOut("an object of unknown type \"" + name.substr(0, 80) + "\"");
    skip();
    return nullptr;
}

void JsonReader::object(const PointerType& type, const Subtype* subtype, void* to) {
    if (!subtype) return void(value(type.pointee(), type.make(to)));
    Subtype::New made = subtype->create();
    // Adopted before its members are read, so that the pointer already holds the object if reading
    // throws.
    type.adopt(to, made.base);
    value(subtype->type(), made.object);
}

// Null does not get this far, as the callers of `value` deal with it first.
bool JsonReader::pointer(const PointerType& type, void* to) {
    const Family* family = familyOf(type);
    const Subtype* subtype = family ? this->subtype(*family) : nullptr;
    bool isEmpty = isLeftOut(family, subtype);
    if (isEmpty)
        type.reset(to);
    else
        object(type, subtype, to);
    return !isEmpty;
}

Json JsonReader::json() {
    if (at == end) fail("expected a value");
    switch (*at) {
        case '{': {
            Json::Object object;
            members([&](std::string_view name) {
                std::string key(name);  // the text does not outlive the value
                // Read in full before the key is looked up; a repeated key ends with its last
                // value.
                Json value = json();
                object[key] = std::move(value);
            });
            return object;
        }
        case '[': {
            Json::List list;
            elements([&] { list.push_back(json()); });
            return list;
        }
        case '"': return Json(string());
        case 't':
        case 'f':
        case 'n': {
            char word = *at;
            skip();
            return word == 'n' ? Json() : Json(word == 't');
        }
        default: {
            std::string_view digits = number();
            std::int64_t whole = 0;
            // 5 stays a whole number, while 5.0 and numbers beyond 64 signed bits become doubles.
            if (auto [rest, error] = std::from_chars(digits.data(), at, whole); error == std::errc() && rest == at)
                return whole;
            double fraction = readDouble(digits);
            if (!std::isfinite(fraction)) fail("a number out of range");
            return fraction;
        }
    }
}

bool JsonReader::value(const Type& type, void* to) {
    // The casts below rely on `kind` alone, so it must match the object behind `to`.
    switch (type.kind) {
        case Type::Kind::Boolean:
            if (takesWord("true"))
                *static_cast<bool*>(to) = true;
            else if (takesWord("false"))
                *static_cast<bool*>(to) = false;
            else
                fail("expected true or false");
            return true;
        case Type::Kind::Integer: {
            bool isSigned = static_cast<const IntegerType&>(type).isSigned;
            const char* start = at;
            std::int64_t whole = 0;
            int places = 0;
            // Plain digits are stored directly. 5.0 has a decimal place and is read again from
            // `start` in the slower way.
            if (shortNumber(whole, places) && places == 0) return storeInteger(type, to, whole, isSigned), true;
            at = start;
            return integer(type, to, number(), isSigned), true;
        }
        case Type::Kind::Real: return real(type, to), true;
        case Type::Kind::Text: return static_cast<std::string*>(to)->assign(string()), true;
        case Type::Kind::Enumeration:
            return enumeration(static_cast<const EnumerationType&>(type), [to] { return to; });
        case Type::Kind::TextForm: {
            std::string_view text = string();
            if (!static_cast<const TextFormType&>(type).read(to, text))
                fail("cannot read \"" + std::string(text.substr(0, 80)) + "\"");
            return true;
        }
        case Type::Kind::Record: return record(static_cast<const RecordType&>(type), to), true;
        case Type::Kind::List: return list(static_cast<const ListType&>(type), to), true;
        case Type::Kind::Map: return map(static_cast<const MapType&>(type), to), true;
        case Type::Kind::Optional: {
            auto& optional = static_cast<const OptionalType&>(type);
            const Type& inner = optional.value();
            auto emplace = [&] { return optional.emplace(to); };
            // Here the optional is filled only once the name is known; other kinds are emplaced
            // first and then read in place.
            if (inner.kind == Type::Kind::Enumeration)
                return enumeration(static_cast<const EnumerationType&>(inner), emplace);
            return value(inner, emplace());
        }
        case Type::Kind::Pointer: return pointer(static_cast<const PointerType&>(type), to);
        case Type::Kind::Json: *static_cast<Json*>(to) = json(); return true;
        case Type::Kind::JsonText: {
            // Keeps the value as written, inner blanks included, since `skip` only moves `at` over
            // it.
            const char* start = at;
            skip();
            static_cast<JsonText*>(to)->text.assign(start, at);
            return true;
        }
        default: skip(); return true;
    }
}

// "stages[2].strokes": the way to a place in the document, followed only once there is a mistake.
std::string pathTo(std::string_view before) {
    // One brace or bracket not yet closed; an index of -1 marks an object.
    struct Open {
        std::string key;
        int index;
    };
    std::vector<Open> open;
    std::string text;
    for (std::size_t i = 0; i < before.size(); ++i) {
        char c = before[i];
        if (c == '"') {
            // Strings are passed whole, so braces in them do not count. A backslash takes the next
            // character along, which may run past the end, hence the std::min below.
            std::size_t start = ++i;
            while (i < before.size() && before[i] != '"') i += before[i] == '\\' ? 2 : 1;
            text = before.substr(start, std::min(i, before.size()) - start);
        } else if (c == ':' && !open.empty())
            open.back().key = text;
        else if (c == '{')
            open.push_back({"", -1});
        else if (c == '[')
            open.push_back({"", 0});
        else if ((c == '}' || c == ']') && !open.empty())
            open.pop_back();
        else if (c == ',' && !open.empty() && open.back().index >= 0)
            ++open.back().index;
    }
    std::string path;
    // For `{"a":[1,{"b":` the open levels are key a, index 1 and key b, which gives a[1].b.
    for (auto& [key, index] : open) {
        if (path.size() > 200) return path + " …";
        if (index >= 0)
            path += "[" + std::to_string(index) + "]";
        else if (!key.empty())
            path += (path.empty() ? "" : ".") + key;
    }
    return path;
}

}

void readJson(std::string_view text, const Type& type, void* value) {
    try {
        JsonReader(text).document(type, value);
    } catch (const JsonMistake& mistake) {
        std::string_view before = text.substr(0, std::size_t(mistake.place - text.data()));
        std::size_t line = 1 + std::size_t(std::ranges::count(before, '\n')),
                    column = before.size() - (before.rfind('\n') + 1) + 1;
        std::string path = pathTo(before);
        throw JsonError("line " + std::to_string(line) + ", column " + std::to_string(column) +
                        (path.empty() ? "" : " (" + path + ")") + ": " + mistake.what);
    }
}

}
