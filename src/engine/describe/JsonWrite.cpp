#include <charconv>

#include "engine/describe/Json.h"

namespace engine::detail {

namespace {

constexpr int deepestWrite = 200;  // levels; a record that contains itself must not end the process

class JsonWriter {
public:
    explicit JsonWriter(std::string& out) : out(out) {}

    void write(const Type& type, const void* value);

private:
    void text(std::string_view text);
    template <class N> void number(N value);
    void integer(const Type& type, const void* value, bool isSigned);
    void members(const RecordType& type, const void* object, bool isFirst);
    void pointer(const PointerType& type, const void* value);
    void map(const MapType& type, const void* value);
    void json(const Json& json);
    void key(const Type& type, const void* value);

    std::string& out;
    int depth = 0;
};

std::int64_t integerOf(const Type& type, const void* value, bool isSigned) {
    auto read = [value]<class N>(N number) { std::memcpy(&number, value, sizeof number); return std::int64_t(number); };
    switch (type.size) {
        case 1: return isSigned ? read(std::int8_t()) : read(std::uint8_t());
        case 2: return isSigned ? read(std::int16_t()) : read(std::uint16_t());
        case 4: return isSigned ? read(std::int32_t()) : read(std::uint32_t());
        default: return read(std::int64_t());
    }
}

bool isLeftOut(const Type& type, const void* value) {
    if (type.kind == Type::Kind::Optional) return !static_cast<const OptionalType&>(type).get(value);
    if (type.kind == Type::Kind::Pointer) {
        auto& pointer = static_cast<const PointerType&>(type);
        if (!pointer.get(value)) return true;
        Family* family = pointer.family();
        return family && !family->subtypes.empty() && !family->of(pointer.actual(value));
    }
    if (type.kind == Type::Kind::Json) return static_cast<const Json*>(value)->isNull();
    return type.kind == Type::Kind::Reference || type.kind == Type::Kind::Event || type.kind == Type::Kind::Other;
}

void JsonWriter::text(std::string_view text) {
    out += '"';
    std::size_t plain = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char c = static_cast<unsigned char>(text[i]);
        if (c >= ' ' && c != '"' && c != '\\') continue;
        out.append(text, plain, i - plain);
        plain = i + 1;
        switch (c) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            default: out += "\\u00", out += "0123456789abcdef"[c >> 4], out += "0123456789abcdef"[c & 15];
        }
    }
    out.append(text, plain);
    out += '"';
}

// The shortest text that reads back to the same bits. JSON has no word for infinity and its kin.
template <class N>
void JsonWriter::number(N value) {
    if constexpr (std::is_floating_point_v<N>)
        if (!std::isfinite(value)) return void(out += "null");
    char digits[40];
    auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    out.append(digits, end);
}

void JsonWriter::integer(const Type& type, const void* value, bool isSigned) {
    std::int64_t number = integerOf(type, value, isSigned);
    if (!isSigned && type.size == 8) this->number(std::uint64_t(number));
    else this->number(number);
}

void JsonWriter::members(const RecordType& type, const void* object, bool isFirst) {
    for (const Field& field : type.get().fields) {
        const Type& fieldType = field.type();
        alignas(std::max_align_t) std::byte small[64];
        std::unique_ptr<std::byte[]> large;
        void* copy = nullptr;
        const void* value = field.in(object);
        if (field.isProperty()) {
            if (fieldType.size > sizeof small) large = std::make_unique<std::byte[]>(fieldType.size);
            fieldType.construct(copy = large ? large.get() : small);
            field.get(object, copy);
            value = copy;
        }
        if (!isLeftOut(fieldType, value)) {
            if (!std::exchange(isFirst, false)) out += ',';
            out += '"', out += field.name, out += "\":";
            write(fieldType, value);
        }
        if (copy) fieldType.destroy(copy);
    }
    out += '}';
}

void JsonWriter::pointer(const PointerType& type, const void* value) {
    const void* object = type.get(value);
    if (!object) return void(out += "null");
    Family* family = type.family();
    const Subtype* subtype = family ? family->of(type.actual(value)) : nullptr;
    if (!subtype) return write(type.pointee(), object);
    out += "{\"type\":";
    text(subtype->name);
    members(static_cast<const RecordType&>(subtype->type()), object, false);
}

void JsonWriter::key(const Type& type, const void* value) {
    switch (type.kind) {
        case Type::Kind::Text: return text(*static_cast<const std::string*>(value));
        case Type::Kind::TextForm:
        case Type::Kind::Enumeration: return write(type, value);
        default: out += '"', write(type, value), out += '"';
    }
}

void JsonWriter::map(const MapType& type, const void* value) {
    struct Context { JsonWriter& writer; const MapType& type; bool isFirst = true; } context{*this, type};
    out += '{';
    type.each(value, &context, [](void* data, const void* key, const void* value) {
        auto& [writer, type, isFirst] = *static_cast<Context*>(data);
        if (!std::exchange(isFirst, false)) writer.out += ',';
        writer.key(type.key(), key);
        writer.out += ':';
        writer.write(type.value(), value);
    });
    out += '}';
}

void JsonWriter::json(const Json& json) {
    if (++depth > deepestWrite) throw JsonError("too deep to be written");
    if (json.isNull()) out += "null";
    else if (auto* flag = json.as<bool>()) out += *flag ? "true" : "false";
    else if (auto* whole = json.as<std::int64_t>()) number(*whole);
    else if (auto* real = json.as<double>()) {
        std::size_t start = out.size();
        number(*real);
        if (out.find_first_of(".en", start) == out.npos) out += ".0";  // stays a fraction when it is read again
    } else if (auto* words = json.as<std::string>()) text(*words);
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
            if (type.size == sizeof(float)) number(*static_cast<const float*>(value));
            else number(*static_cast<const double*>(value));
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
            struct Context { JsonWriter& writer; const Type& element; bool isFirst = true; };
            auto& list = static_cast<const ListType&>(type);
            Context context{*this, list.element()};
            out += '[';
            list.each(value, &context, [](void* data, const void* element) {
                auto& context = *static_cast<Context*>(data);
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
            inner ? write(optional.value(), inner) : void(out += "null");
            break;
        }
        case Type::Kind::Pointer: pointer(static_cast<const PointerType&>(type), value); break;
        case Type::Kind::Json: json(*static_cast<const Json*>(value)); break;
        default: out += "null";
    }
    --depth;
}

}

void writeJson(std::string& out, const Type& type, const void* value) { JsonWriter(out).write(type, value); }

}
