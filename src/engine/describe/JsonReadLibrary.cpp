/*
 * Fills described objects from the events of RapidJSON's reader. `levels` is the stack of open
 * objects and lists: a start event pushes one, its end event pops it, and an unwanted one is
 * pushed without a type so that its content is ignored. Each wanted value gets its place from
 * `open`, is written there, and is handed on by `close` where a setter or a set waits for it. The
 * first failure is kept in `problem` with its path, and the false it returns stops the parser.
 * `read` then throws a JsonError with line and column, and the objects stay partly filled.
 */
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>

#include <charconv>

#include "engine/describe/Json.h"
#include "engine/log/Log.h"

// Events of the parser go straight into the described objects; no tree stands in between.
namespace engine::detail {

namespace {

constexpr std::size_t deepestRead = 200;  // levels; a hostile document must not fill the memory

// A value that has no place of its own yet: of a property, a map key, an element of a set.
class Scratch {
public:
    Scratch() = default;
    // The bytes come raw and `construct` makes the object in them. Plain new gives only the
    // default alignment, so the type may not ask for more.
    explicit Scratch(const Type& type) : type(&type), bytes(new std::byte[type.size]) { type.construct(bytes.get()); }
    // Only the ownership moves, and the object stays at its address. The source must forget its
    // type, or the object would be destroyed twice.
    Scratch(Scratch&& other) noexcept : type(std::exchange(other.type, nullptr)), bytes(std::move(other.bytes)) {}
    // A swap, so that the old object dies with the temporary in `level.scratch = Scratch(type)`.
    Scratch& operator=(Scratch&& other) noexcept {
        std::swap(type, other.type), std::swap(bytes, other.bytes);
        return *this;
    }
    ~Scratch() { if (type) type->destroy(bytes.get()); }
    void* get() const { return bytes.get(); }

private:
    const Type* type = nullptr;
    std::unique_ptr<std::byte[]> bytes;
};

// One object or list that is open.
struct Level {
    const Type* type = nullptr;  // Record, List, Map or Json; none: everything inside is skipped
    void* value = nullptr;
    const Field* field = nullptr;  // that the last key named
    std::size_t index = 0;         // of the next element, or of the field that is likely next
    void* place = nullptr;         // of the value being read
    // In a map the key, in a record the value for a property, in a set the new element.
    Scratch scratch;
    // It also names the member of an open Json object that the next value belongs to.
    std::string key;               // of a map, for messages
};

using TextStream = rapidjson::MemoryStream;

// RapidJSON stops as soon as one of these events returns false. The text, the type and the root
// object are only referred to, so they must outlive the reader.
class JsonReader : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, JsonReader> {
public:
    JsonReader(std::string_view text, const Type& type, void* value) : text(text), stream(text.data(), text.size()), rootType(type), root(value) {}

    void read();

    bool Null() {
        if (isSkipping()) return true;
        // Gives a type only where a Json takes the null itself. Otherwise a member keeps its
        // value, a map gets no entry, and a list keeps a new element or, for pointers, drops it.
        Target target = open(true);
        if (target.type) *static_cast<Json*>(target.value) = Json();
        else dropElement();
        close(target);
        return isGood();
    }
    bool Bool(bool value) {
        return scalar([&](const Type& type, void* to) {
            if (type.kind == Type::Kind::Boolean) return *static_cast<bool*>(to) = value, true;
            return setJson(type, to, value) || expected(type);
        });
    }
    bool RawNumber(const char* digits, rapidjson::SizeType length, bool) {
        return scalar([&](const Type& type, void* to) { return number(type, to, digits, digits + length); });
    }
    bool String(const char* value, rapidjson::SizeType length, bool) {
        return scalar([&](const Type& type, void* to) { return string(type, to, {value, length}); });
    }
    bool Key(const char* name, rapidjson::SizeType length, bool);
    bool StartObject();
    bool EndObject(rapidjson::SizeType) { return end(); }
    bool StartArray();
    bool EndArray(rapidjson::SizeType) { return end(); }

private:
    struct Target { const Type* type; void* value; };  // no type: nothing wants this value

    // Whatever starts inside a skipped level is pushed without a type too, so looking at the last
    // one is enough.
    bool isSkipping() const { return !levels.empty() && !levels.back().type; }
    bool isGood() const { return problem.empty(); }
    // Keeps the first problem, with the path taken while its levels are still open. An empty
    // `problem` means that all is well, so `what` must not be empty.
    bool fail(std::string what) {
        if (problem.empty()) problem = std::move(what), place = path();
        return false;
    }
    bool expected(const Type& type);

    Target open(bool isNull = false);
    void close(const Target& target);
    Target inner(Target target);
    // The common way of booleans, numbers and texts. A value that nothing wants has no type, so
    // `set` is not called and reading goes on.
    template <class F> bool scalar(F set) {
        if (isSkipping()) return true;
        Target target = open();
        if (!isGood()) return false;
        Target value = inner(target);
        if (value.type && !set(*value.type, value.value)) return isGood() ? fail("a value that does not fit") : false;
        close(target);
        return isGood();
    }
    template <class V> static bool setJson(const Type& type, void* to, V value) {
        if (type.kind != Type::Kind::Json) return false;
        *static_cast<Json*>(to) = Json(value);
        return true;
    }
    bool number(const Type& type, void* to, const char* first, const char* last);
    bool string(const Type& type, void* to, std::string_view value);
    bool setInteger(const Type& type, void* to, std::int64_t value, bool isSigned);
    Target openPointer(const PointerType& type, void* pointer);
    void dropElement();
    std::string_view typeAhead() const;
    bool push(const Type* type, void* value);
    bool end();
    std::string path() const;

    std::string_view text;
    TextStream stream;
    const Type& rootType;
    void* root;
    // Outermost first. It may move when it grows, so a reference to a Level must not be used after
    // `push`.
    std::vector<Level> levels;
    std::string problem, place;
};

std::string JsonReader::path() const {
    std::string path;
    for (const Level& level : levels) {
        // Nothing below a skipped level has a name here, so the path ends.
        if (!level.type) break;
        // `open` has already counted the element being read, so an index of 3 shows as [2].
        if (level.type->kind == Type::Kind::List) path += "[" + std::to_string(level.index ? level.index - 1 : 0) + "]";
        else if (level.field) path += (path.empty() ? "" : ".") + std::string(level.field->name);
        else if (!level.key.empty()) path += (path.empty() ? "" : ".") + level.key;
    }
    return path;
}

bool JsonReader::expected(const Type& type) {
    // Indexed by the number of the kind, so the order has to follow Type::Kind.
    static constexpr std::string_view names[] = {"true or false", "a whole number", "a number", "a text", "one of its names", "a text of its form",
                                                 "an object", "a list", "an object", "a value", "an object", "a value", "nothing", "nothing", "nothing"};
    return fail("expected " + std::string(names[int(type.kind)]));
}

// The place for the value that comes now.
JsonReader::Target JsonReader::open(bool isNull) {
    if (levels.empty()) return {isNull && rootType.kind != Type::Kind::Json ? nullptr : &rootType, root};
    // The callers have asked `isSkipping` before, so this level has a type.
    Level& level = levels.back();
    switch (level.type->kind) {
        case Type::Kind::Record: {
            // Without a field the name was unknown. Either way the value goes nowhere and the
            // object stays as it was.
            if (!level.field || isNull) return {};
            const Type& type = level.field->type();
            // A property is read into a new object, not over its current value, and `close` gives
            // it to the setter.
            if (level.field->isProperty()) level.scratch = Scratch(type), level.place = level.scratch.get();
            else level.place = level.field->in(level.value);
            return {&type, level.place};
        }
        case Type::Kind::List: {
            auto& list = static_cast<const ListType&>(*level.type);
            const Type& type = list.element();
            // Sets have no places, so their element waits in `scratch`. A list makes its next
            // place only after the element before is finished, so addresses held by deeper levels
            // are no longer needed when it grows.
            if (list.place) level.place = list.place(level.value, level.index++);
            else level.scratch = Scratch(type), level.place = level.scratch.get(), ++level.index;
            if (!level.place) return {};  // more than a fixed list holds
            // For a null the element has been made but gets no type, so it stays as its class
            // makes it.
            return {isNull && type.kind != Type::Kind::Json ? nullptr : &type, level.place};
        }
        case Type::Kind::Map: {
            auto& map = static_cast<const MapType&>(*level.type);
            // The key that `Key` left in `scratch` makes the entry before the value is read; a
            // null makes none.
            if (isNull || !level.scratch.get()) return {};
            level.place = map.insert(level.value, level.scratch.get());
            return {&map.value(), level.place};
        }
        default: {  // Json
            Json& json = *static_cast<Json*>(level.value);
            if (auto* list = json.as<Json::List>()) level.place = &list->emplace_back(), ++level.index;
            else level.place = &json[std::string_view(level.key)];
            return {&typeOf<Json>(), level.place};
        }
    }
}

// Hands on what had to wait for its value.
void JsonReader::close(const Target& target) {
    // For objects and lists this runs at their end, so a setter or a set gets the complete value.
    // Of the target only the type is looked at, and without one there is nothing to hand on.
    if (levels.empty() || !target.type) return;
    Level& level = levels.back();
    if (level.type->kind == Type::Kind::Record && level.field && level.field->isProperty()) level.field->set(level.value, level.scratch.get());
    if (level.type->kind == Type::Kind::List)
        if (auto& list = static_cast<const ListType&>(*level.type); list.insert) list.insert(level.value, level.scratch.get());
}

// Optionals are filled on the way to what they hold.
JsonReader::Target JsonReader::inner(Target target) {
    // A loop, since an optional may hold another. `Null` does not come this way, so a null does
    // not fill one.
    while (target.type && target.type->kind == Type::Kind::Optional) {
        auto& optional = static_cast<const OptionalType&>(*target.type);
        target = {&optional.value(), optional.emplace(target.value)};
    }
    return target;
}

bool JsonReader::setInteger(const Type& type, void* to, std::int64_t value, bool isSigned) {
    auto store = [&]<class N>(N) {
        // 200 does not fit a signed byte and is refused here instead of turning negative.
        if (!std::in_range<N>(value)) return fail("a number out of range");
        N number = N(value);
        std::memcpy(to, &number, sizeof number);
        return true;
    };
    // Size and sign pick the type; the argument of `store` is only there to name it.
    switch (type.size) {
        case 1: return isSigned ? store(std::int8_t()) : store(std::uint8_t());
        case 2: return isSigned ? store(std::int16_t()) : store(std::uint16_t());
        case 4: return isSigned ? store(std::int32_t()) : store(std::uint32_t());
        default: return isSigned ? store(std::int64_t()) : store(std::uint64_t());
    }
}

bool JsonReader::number(const Type& type, void* to, const char* first, const char* last) {
    auto real = [&]<class N>(N) {
        N value = 0;
        if (std::from_chars(first, last, value).ec == std::errc::result_out_of_range) {  // too small counts as nothing
            double wide = 0;
            std::from_chars(first, last, wide);
            if (std::abs(wide) > 1) return fail("a number out of range");
            value = 0;
        }
        std::memcpy(to, &value, sizeof value);
        return true;
    };
    switch (type.kind) {
        case Type::Kind::Real: return type.size == sizeof(float) ? real(float()) : real(double());
        case Type::Kind::Integer:
        case Type::Kind::Enumeration: {
            // Enumerations carry no sign flag and are stored as signed.
            bool isSigned = type.kind == Type::Kind::Enumeration || static_cast<const IntegerType&>(type).isSigned;
            std::int64_t value = 0;
            auto [end, error] = std::from_chars(first, last, value);
            // 5.0 stops at the point, so `end` is not `last` and the fraction below takes over.
            if (error == std::errc() && end == last) return setInteger(type, to, value, isSigned);
            if (std::uint64_t large = 0; !isSigned && type.size == 8 && std::from_chars(first, last, large).ptr == last)
                return std::memcpy(to, &large, sizeof large), true;
            double fraction = 0;
            std::from_chars(first, last, fraction);
            // 1e3 passes as 1000 and 2.5 does not. 9.2e18 is just under 2^63, so the cast that
            // follows is defined.
            if (fraction != std::floor(fraction) || std::abs(fraction) > 9.2e18) return expected(type);
            return setInteger(type, to, std::int64_t(fraction), isSigned);
        }
        case Type::Kind::Json: {
            std::int64_t whole = 0;
            // Json keeps 5 as a whole number, while 5.0 becomes a double.
            if (auto [end, error] = std::from_chars(first, last, whole); error == std::errc() && end == last) return setJson(type, to, whole);
            double fraction = 0;
            std::from_chars(first, last, fraction);
            return setJson(type, to, fraction);
        }
        default: return expected(type);
    }
}

bool JsonReader::string(const Type& type, void* to, std::string_view value) {
    switch (type.kind) {
        case Type::Kind::Text: static_cast<std::string*>(to)->assign(value); return true;
        case Type::Kind::Enumeration: {
            auto* entry = findEnumName(static_cast<const EnumerationType&>(type).names(), value);
            // An unknown name stops the reading, and the message quotes at most 80 characters of
            // it.
            return entry ? setInteger(type, to, entry->value, true) : fail("unknown name \"" + std::string(value.substr(0, 80)) + "\"");
        }
        case Type::Kind::TextForm:
            return static_cast<const TextFormType&>(type).read(to, value) || fail("cannot read \"" + std::string(value.substr(0, 80)) + "\"");
        case Type::Kind::Json: *static_cast<Json*>(to) = Json(value); return true;
        default: return expected(type);
    }
}

bool JsonReader::push(const Type* type, void* value) {
    // Skipped levels count as well, since they take room in `levels` too.
    if (levels.size() >= deepestRead) return fail("too deep");
    levels.push_back({type, value});
    return true;
}

bool JsonReader::Key(const char* name, rapidjson::SizeType length, bool) {
    if (isSkipping()) return true;
    Level& level = levels.back();
    std::string_view key(name, length);
    if (level.type->kind == Type::Kind::Record) {
        auto& fields = static_cast<const RecordType&>(*level.type).get().fields;
        // `index` stands behind the field found last, so members in order need one comparison and
        // others a search from the start.
        if (level.index >= fields.size() || fields[level.index].name != key) {  // mostly they come in the order described
            level.index = 0;
            while (level.index < fields.size() && fields[level.index].name != key) ++level.index;
        }
        // Null for an unknown name, which makes `open` give no place for the value.
        level.field = level.index < fields.size() ? &fields[level.index++] : nullptr;
        return true;
    }
    // Copied, because the parser's text is good only during this event.
    level.key = key;
    if (level.type->kind != Type::Kind::Map) return true;
    const Type& type = static_cast<const MapType&>(*level.type).key();
    // The key waits here until its value begins and `open` makes the entry.
    level.scratch = Scratch(type);
    if (type.kind == Type::Kind::Integer || type.kind == Type::Kind::Real) return number(type, level.scratch.get(), name, name + length);
    return string(type, level.scratch.get(), key);
}

// Looks for the member "type" of the object that has just begun, wherever it stands.
std::string_view JsonReader::typeAhead() const {
    // Depth 0 is the object itself; members of nested ones lie deeper and are ignored.
    int depth = 0;
    // Tells names from values. In {"a": "type", "type": "box"} the first "type" follows a colon
    // and is passed over, while the second follows a comma and gives box.
    bool isKey = true;
    for (std::size_t i = stream.Tell() + 1; i < text.size(); ++i) {  // the parser still stands on the brace
        char c = text[i];
        if (c == '"') {
            // Strings are passed whole, so that braces, colons and commas in them do not count.
            std::size_t start = ++i;
            while (i < text.size() && text[i] != '"') i += text[i] == '\\' ? 2 : 1;
            if (depth > 0 || !isKey || text.substr(start, i - start) != "type") continue;
            std::size_t colon = text.find_first_not_of(" \t\r\n", i + 1);
            std::size_t quote = colon == text.npos ? colon : text.find_first_not_of(" \t\r\n", colon + 1);
            if (quote == text.npos || text[colon] != ':' || text[quote] != '"') return {};
            // A view into the document itself, with escapes left as written.
            return text.substr(quote + 1, text.find('"', quote + 1) - quote - 1);
        }
        // A closing brace at depth 0 ends the object itself, and with it the search.
        if (c == '{' || c == '[') ++depth;
        else if (c == '}' || c == ']') { if (depth-- == 0) return {}; }
        else if (depth == 0 && c == ':') isKey = false;
        else if (depth == 0 && c == ',') isKey = true;
    }
    return {};
}

// Lists of pointers hold no empty ones.
void JsonReader::dropElement() {
    // Has to be called while the list is still the last level, right after `open` made the
    // element.
    if (levels.empty() || levels.back().type->kind != Type::Kind::List) return;
    Level& level = levels.back();
    auto& list = static_cast<const ListType&>(*level.type);
    // The index goes back as well, so the next element takes the freed place.
    if (list.element().kind == Type::Kind::Pointer && list.removeLast) list.removeLast(level.value), --level.index;
}

// The object that a pointer gets; no type when it stays without.
JsonReader::Target JsonReader::openPointer(const PointerType& type, void* pointer) {
    // Works only from `StartObject`, since `typeAhead` looks on from where the parser stands. The
    // caller tells an object left out from a failure by `isGood`, as both give no type.
    Family* family = type.family();
    if (!family || family->subtypes.empty()) return {&type.pointee(), type.make(pointer)};
    std::string_view name = typeAhead();
    if (const Subtype* subtype = family->named(name)) {
        Subtype::New made = subtype->create();
        // Adopted at once, so the pointer holds the object while its members are read, and still
        // does if reading stops.
        type.adopt(pointer, made.base);
        return {&subtype->type(), made.object};
    }
    std::string what = "unknown type \"" + std::string(name.substr(0, 80)) + "\"";
    if (family->unknownType == UnknownType::Fails) return fail(std::move(what)), Target{};
    logWarning(what + " at " + path() + ": left out");
    type.reset(pointer);
    return {};
}

bool JsonReader::StartObject() {
    // Skipped objects get a level too, so that the end event finds one to close.
    if (isSkipping()) return push(nullptr, nullptr);
    Target target = inner(open());
    if (!isGood()) return false;
    if (target.type && target.type->kind == Type::Kind::Pointer) {
        target = openPointer(static_cast<const PointerType&>(*target.type), target.value);
        if (!isGood()) return false;
        if (!target.type) dropElement();
    }
    if (!target.type) return push(nullptr, nullptr);
    // Json and maps start empty, while a record keeps the members that the text does not name.
    switch (target.type->kind) {
        case Type::Kind::Json: *static_cast<Json*>(target.value) = Json::object(); break;
        case Type::Kind::Map: static_cast<const MapType&>(*target.type).clear(target.value); break;
        case Type::Kind::Record: break;
        default: return expected(*target.type);
    }
    return push(target.type, target.value);
}

bool JsonReader::StartArray() {
    if (isSkipping()) return push(nullptr, nullptr);
    Target target = inner(open());
    if (!isGood()) return false;
    if (!target.type) return push(nullptr, nullptr);
    if (target.type->kind == Type::Kind::Json) *static_cast<Json*>(target.value) = Json::list();
    else if (target.type->kind == Type::Kind::List) static_cast<const ListType&>(*target.type).clear(target.value);
    else return expected(*target.type);
    return push(target.type, target.value);
}

bool JsonReader::end() {
    // Taken off first, so that `close` works on the level around the one that ended.
    Level ended = std::move(levels.back());
    levels.pop_back();
    if (!ended.type) return true;
    // The hook sees the object with its members read, and before a setter or a set gets it. It may
    // throw, which `read` catches.
    if (ended.type->kind == Type::Kind::Record)
        if (auto hook = static_cast<const RecordType&>(*ended.type).afterRead) hook(ended.value);
    if (!levels.empty()) close({ended.type, ended.value});
    return isGood();
}

void JsonReader::read() {
    using namespace rapidjson;
    // The iterative parser keeps its nesting on the heap, not the call stack, and calls
    // `StartObject` while still on the brace, which `typeAhead` counts on. Numbers arrive as text
    // in `RawNumber`, so large whole ones need not pass through a double. Invalid UTF-8 becomes an
    // error.
    constexpr unsigned flags = kParseIterativeFlag | kParseNumbersAsStringsFlag | kParseValidateEncodingFlag;
    Reader reader;
    ParseResult result;
    try {
        result = reader.Parse<flags>(stream, *this);
    } catch (const JsonError&) {
        // Its message is complete already, so it goes on unchanged.
        throw;
    } catch (const std::exception& error) {  // an after-read hook that refuses its object
        fail(error.what());
    }
    // Both are needed: an exception from a hook leaves `result` without an error, and a mistake in
    // the grammar leaves `problem` empty.
    if (isGood() && !result.IsError()) return;
    // A mistake in the grammar brings its own offset; for other problems the place that the parser
    // has reached counts.
    std::string_view before = text.substr(0, std::min(text.size(), isGood() ? result.Offset() : stream.Tell()));
    // Both count from 1, the column in bytes. With 7 bytes before the place and the last newline
    // at offset 4, the column is 7 - 5 + 1 = 3.
    std::size_t line = 1 + std::size_t(std::ranges::count(before, '\n')), column = before.size() - (before.rfind('\n') + 1) + 1;
    throw JsonError("line " + std::to_string(line) + ", column " + std::to_string(column) + (place.empty() ? "" : " (" + place + ")") +
                    ": " + (isGood() ? GetParseError_En(result.Code()) : problem));
}

}

// A reader serves one call, as its levels and its stream are used up by it. `value` must already
// be a constructed object of `type`.
void readJson(std::string_view text, const Type& type, void* value) { JsonReader(text, type, value).read(); }

}
