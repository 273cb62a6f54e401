/*
 * Turns a value of a described type into JSON and appends it to a string of the caller. `write`
 * chooses by the kind of the type and hands the value to a helper, which comes back to `write` for
 * fields, elements and map values, so calls nest as deep as the value does. What they produce goes
 * through one Buffer, which makes room first and is told afterwards how much of it was used. The
 * two functions at the end differ in the limit: one has none, the other answers false when the
 * text would have to grow beyond it.
 */
#include <charconv>

#include "engine/describe/Json.h"
#include "engine/text/PlainText.h"

namespace engine::detail {

namespace {

constexpr int deepestWrite = 200;  // levels; a record that contains itself must not end the process

// Thrown by Buffer::grow and caught in writeShortJson, so it ends the whole nest of calls at once.
struct TooLong {};

// A text that grows at its end, quicker than std::string does it letter by letter.
class Buffer {
public:
    // What the string already holds stays in front and counts towards `most`.
    Buffer(std::string& text, std::size_t most) : text(text), used(text.size()), most(most) {}
    // While writing, the string is longer than its used part. It has its true length only after
    // this has run, also when an exception ends the writing.
    ~Buffer() { text.resize(used); }
    // Does not move the end: the caller fills at most `count` bytes and then reports them with
    // `took`. The pointer is good only until the next growth.
    char* room(std::size_t count) {
        if (used + count > text.size()) grow(count);
        return text.data() + used;
    }
    void took(std::size_t count) { used += count; }
    std::size_t size() const { return used; }
    // Points into the text itself, so it must not be kept across an append.
    std::string_view since(std::size_t start) const { return std::string_view(text).substr(start, used - start); }
    void operator+=(char c) { *room(1) = c, ++used; }
    void operator+=(std::string_view more) {
        std::memcpy(room(more.size()), more.data(), more.size());
        used += more.size();
    }

private:
    void grow(std::size_t count) {
        // With `most` 100 and an empty string, a first request for 2 bytes makes 258, and the
        // limit is not asked again before these are used up.
        if (used + count > most) throw TooLong();
        text.resize(std::max(2 * text.size(), used + count + 256));
    }

    std::string& text;
    std::size_t used;
    const std::size_t most;  // looked at when the text grows, so it may become twice as long
};

class JsonWriter {
public:
    explicit JsonWriter(std::string& out, std::size_t most = std::string::npos) : out(out, most) {}

    void write(const Type& type, const void* value);

private:
    void text(std::string_view text);
    template <class N>
    void number(N value);
    void integer(const Type& type, const void* value, bool isSigned);
    void name(std::string_view name, bool& isFirst);
    void members(const RecordType& type, const void* object, bool isFirst);
    void pointer(const PointerType& type, const void* value);
    void map(const MapType& type, const void* value);
    void json(const Json& json);
    void key(const Type& type, const void* value);

    Buffer out;
    int depth = 0;
};

// Copies the bytes in the width the type has, then widens them. An unsigned 8-byte value above the
// int64_t range comes out negative; `integer` turns it back.
std::int64_t integerOf(const Type& type, const void* value, bool isSigned) {
    return withInteger(type, isSigned, [value](auto number) {
        std::memcpy(&number, value, sizeof number);
        return std::int64_t(number);
    });
}

// True for members that a record omits, name and all, instead of writing null.
bool isLeftOut(const Type& type, const void* value) {
    if (type.kind == Type::Kind::Optional) return !static_cast<const OptionalType&>(type).get(value);
    if (type.kind == Type::Kind::Pointer) {
        auto& pointer = static_cast<const PointerType&>(type);
        if (!pointer.get(value)) return true;
        Family* family = pointer.family();
        // The family has registered subtypes, but the class of this object is not among them, so
        // no "type" could be given for it.
        return family && !family->subtypes.empty() && !family->of(pointer.actual(value));
    }
    if (type.kind == Type::Kind::Json) return static_cast<const Json*>(value)->isNull();
    if (type.kind == Type::Kind::JsonText) return static_cast<const JsonText*>(value)->text.empty();
    return type.kind == Type::Kind::Reference || type.kind == Type::Kind::Event || type.kind == Type::Kind::Other;
}

// Bytes of longer characters fail one of the two bounds whether char is signed or not, and so take
// the slower path in `text`.
constexpr bool isWrittenAsItIs(char c) { return c >= ' ' && c < 0x7f && c != '"' && c != '\\'; }

void JsonWriter::text(std::string_view text) {
    char* at = out.room(text.size() + 2);  // too long a one is not even looked through
    *at++ = '"';
    std::size_t plain = 0;  // most texts are it from end to end
    while (plain < text.size() && isWrittenAsItIs(text[plain])) *at++ = text[plain++];
    out.took(plain + 1);
    if (plain == text.size()) return out += '"';
    // From here on `plain` is the start of the run that is not yet written. Runs are copied whole,
    // when a character that needs replacing ends them or at the end of the text.
    for (std::size_t i = plain; i < text.size(); ++i) {
        unsigned char c = static_cast<unsigned char>(text[i]);
        int length = c < 0x80 ? 1 : characterLength(&text[i], text.data() + text.size());
        if (length > 0 && c >= ' ' && c != '"' && c != '\\') {
            // Steps over the rest of a longer character; the loop itself adds the last 1.
            i += std::size_t(length - 1);
            continue;
        }
        out += text.substr(plain, i - plain);
        plain = i + 1;
        switch (c) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            default:
                if (length == 0) {  // a text cut inside a character must not make the whole document unreadable
                    out += "\ufffd";
                    break;
                }
                out += "\\u00", out += "0123456789abcdef"[c >> 4], out += "0123456789abcdef"[c & 15];
        }
    }
    out += text.substr(plain);
    out += '"';
}

// A short decimal fraction such as 0.25 or 1200, which most numbers of a game are; false for others.
template <class N>
bool writeShort(Buffer& out, N value) {
    // Four places are tried at once: below this limit a shorter text that means the same number shows by its noughts.
    constexpr N limit = sizeof(N) == sizeof(float) ? N(512) : N(1e7);
    std::int64_t whole = 0, unit = 10'000;
    if (value == std::floor(value) && std::abs(value) < N(1e7)) {
        whole = std::int64_t(value), unit = 1;
        // An integer has no negative zero, so the sign would be lost.
        if (whole == 0 && std::signbit(value)) return false;
    } else {
        if (!(std::abs(value) < limit)) return false;
        double scaled = std::nearbyint(double(value) * double(unit));
        // Taken only if dividing gives the very same number back. This also keeps 0 out of the
        // next loop, which would never end on it: 0.00001 scales to 0, and 0 is not the value.
        if (N(scaled / double(unit)) != value) return false;
        // 0.25 scales to 2500 and ends as 25 with a unit of 100, that is, two places.
        for (whole = std::int64_t(scaled); whole % 10 == 0; whole /= 10) unit /= 10;
    }
    char *start = out.room(32), *at = start;
    // The sign goes first, because the whole part of -0.5 is 0 and could not carry it.
    if (whole < 0) *at++ = '-', whole = -whole;
    at = std::to_chars(at, at + 20, whole / unit).ptr;
    if (unit > 1) *at++ = '.';
    // For 25 and a unit of 100, the unit falls to 10 and gives 2, then to 1 and gives 5. Noughts
    // right behind the point are kept this way.
    for (std::int64_t rest = whole % unit; unit > 1; rest %= unit) unit /= 10, *at++ = char('0' + rest / unit);
    out.took(std::size_t(at - start));
    return true;
}

// The shortest text that reads back to the same bits. JSON has no word for infinity and its kin.
template <class N>
void JsonWriter::number(N value) {
    if constexpr (std::is_floating_point_v<N>) {
        if (!std::isfinite(value)) return out += "null";
        if (writeShort(out, value)) return;
    }
    char* start = out.room(40);
    out.took(std::size_t(std::to_chars(start, start + 40, value).ptr - start));
}

void JsonWriter::integer(const Type& type, const void* value, bool isSigned) {
    std::int64_t number = integerOf(type, value, isSigned);
    // The largest uint64_t arrives here as -1 and must be printed as unsigned. Smaller unsigned
    // types fit into an int64_t as they are.
    if (!isSigned && type.size == 8)
        this->number(std::uint64_t(number));
    else
        this->number(number);
}

void JsonWriter::name(std::string_view name, bool& isFirst) {
    // Four more for the comma, two quotes and the colon. The name is copied without escapes,
    // unlike the keys of maps.
    char* at = out.room(name.size() + 4);
    char* start = at;
    if (!std::exchange(isFirst, false)) *at++ = ',';
    *at++ = '"';
    at = std::copy(name.begin(), name.end(), at);
    *at++ = '"', *at++ = ':';
    out.took(std::size_t(at - start));
}

// The caller has written the opening brace; `isFirst` is false if a member already stands behind
// it.
void JsonWriter::members(const RecordType& type, const void* object, bool isFirst) {
    for (const Field& field : type.get().fields) {
        const Type& fieldType = field.type();
        if (!field.isProperty()) {
            const void* value = field.in(object);
            if (isLeftOut(fieldType, value)) continue;
            name(field.name, isFirst);
            write(fieldType, value);
            continue;
        }
        // A property has no place in the object to point at, so its value is copied out and lives
        // for this turn of the loop.
        Scratch copy(fieldType);
        field.get(object, copy.get());
        if (!isLeftOut(fieldType, copy.get())) name(field.name, isFirst), write(fieldType, copy.get());
    }
    out += '}';
}

void JsonWriter::pointer(const PointerType& type, const void* value) {
    const void* object = type.get(value);
    if (!object) return out += "null";
    Family* family = type.family();
    const Subtype* subtype = family ? family->of(type.actual(value)) : nullptr;
    if (!subtype) return write(type.pointee(), object);
    out += "{\"type\":";
    text(subtype->name);
    // Calls `members` and not `write`, so that "type" and the fields share one pair of braces.
    members(static_cast<const RecordType&>(subtype->type()), object, false);
}

// A JSON key must be a text. Text brings its own quotes; an integer key 5 is wrapped to become
// "5".
void JsonWriter::key(const Type& type, const void* value) {
    switch (type.kind) {
        case Type::Kind::Text: return text(*static_cast<const std::string*>(value));
        case Type::Kind::TextForm:
        case Type::Kind::Enumeration: return write(type, value);
        default: out += '"', write(type, value), out += '"';
    }
}

void JsonWriter::map(const MapType& type, const void* value) {
    // `each` takes a plain function pointer, so the lambda cannot capture and gets its state
    // through `data`.
    struct Context {
        JsonWriter& writer;
        const MapType& type;
        bool isFirst = true;
    } context{*this, type};
    out += '{';
    type.each(value, &context, [](void* data, const void* key, const void* value) {
        auto& [writer, type, isFirst] = *static_cast<Context*>(data);
        if (!std::exchange(isFirst, false)) writer.out += ',';
        writer.key(type.key(), key);
        writer.out += ':';
        // Nothing is left out here: an empty optional is written as null, and its key survives.
        writer.write(type.value(), value);
    });
    out += '}';
}

void JsonWriter::json(const Json& json) {
    // Shares its count with `write`. An exception leaves the count raised, which does no harm as
    // the writer ends with it.
    if (++depth > deepestWrite) throw JsonError("too deep to be written");
    if (json.isNull())
        out += "null";
    else if (auto* flag = json.as<bool>())
        out += *flag ? "true" : "false";
    else if (auto* whole = json.as<std::int64_t>())
        number(*whole);
    else if (auto* real = json.as<double>()) {
        std::size_t start = out.size();
        number(*real);
        // 3.0 is printed as "3" and would come back as an integer. Infinity has become null by now
        // and must not get the suffix.
        if (std::isfinite(*real) && out.since(start).find_first_of(".e") == std::string_view::npos)
            out += ".0";  // stays a fraction when it is read again
    } else if (auto* words = json.as<std::string>())
        text(*words);
    else if (auto* list = json.as<Json::List>()) {
        out += '[';
        for (auto& element : *list) {
            if (&element != list->data()) out += ',';
            this->json(element);
        }
        out += ']';
    } else {
        out += '{';
        bool isFirst = true;
        for (auto& [name, value] : *json.as<Json::Object>()) {
            if (!std::exchange(isFirst, false)) out += ',';
            text(name), out += ':', this->json(value);
        }
        out += '}';
    }
    --depth;
}

void JsonWriter::write(const Type& type, const void* value) {
    if (++depth > deepestWrite) throw JsonError("too deep to be written");
    switch (type.kind) {
        case Type::Kind::Boolean: out += *static_cast<const bool*>(value) ? "true" : "false"; break;
        case Type::Kind::Integer: integer(type, value, static_cast<const IntegerType&>(type).isSigned); break;
        case Type::Kind::Real:
            if (type.size == sizeof(float))
                number(*static_cast<const float*>(value));
            else
                number(*static_cast<const double*>(value));
            break;
        case Type::Kind::Text: text(*static_cast<const std::string*>(value)); break;
        case Type::Kind::Enumeration: {
            std::int64_t number = integerOf(type, value, true);
            auto* entry = findEnumValue(static_cast<const EnumerationType&>(type).names(), number);
            entry ? text(entry->name) : this->number(number);
            break;
        }
        case Type::Kind::TextForm: text(static_cast<const TextFormType&>(type).write(value)); break;
        case Type::Kind::Record: out += '{', members(static_cast<const RecordType&>(type), value, true); break;
        case Type::Kind::List: {
            struct Context {
                JsonWriter& writer;
                const Type& element;
                bool isFirst = true;
            };
            auto& list = static_cast<const ListType&>(type);
            Context context{*this, list.element()};
            out += '[';
            list.each(value, &context, [](void* data, const void* element) {
                auto& context = *static_cast<Context*>(data);
                // Only pointers are skipped, which shortens the list; an empty optional is written
                // as null and keeps its position.
                if (context.element.kind == Type::Kind::Pointer && isLeftOut(context.element, element)) return;
                if (!std::exchange(context.isFirst, false)) context.writer.out += ',';
                context.writer.write(context.element, element);
            });
            out += ']';
            break;
        }
        case Type::Kind::Map: map(static_cast<const MapType&>(type), value); break;
        case Type::Kind::Optional: {
            auto& optional = static_cast<const OptionalType&>(type);
            const void* inner = optional.get(value);
            inner ? write(optional.value(), inner) : out += "null";
            break;
        }
        case Type::Kind::Pointer: pointer(static_cast<const PointerType&>(type), value); break;
        case Type::Kind::Json: json(*static_cast<const Json*>(value)); break;
        case Type::Kind::JsonText: {
            const std::string& text = static_cast<const JsonText*>(value)->text;
            // Copied unchecked, so the text must be a complete JSON value in itself.
            out += text.empty() ? std::string_view("null") : std::string_view(text);
            break;
        }
        // References, events and the like get here as elements or map values, where something has
        // to stand.
        default: out += "null";
    }
    --depth;
}

}

void writeJson(std::string& out, const Type& type, const void* value) { JsonWriter(out).write(type, value); }

// After false, `out` still holds the beginning of the JSON. Only TooLong is turned into false; a
// JsonError passes through to the caller.
bool writeShortJson(std::string& out, const Type& type, const void* value, std::size_t most) {
    try {
        JsonWriter(out, most).write(type, value);
        return true;
    } catch (const TooLong&) {
        return false;
    }
}

}
