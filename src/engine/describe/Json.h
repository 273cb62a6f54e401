#pragma once
#include "engine/describe/TypeOf.h"

namespace engine {

// Converts between JSON and described types. Reading ignores unknown members. It skips null, so that a member keeps
// what its class gave it. The same goes for the name of an enumeration's value that this build does not know, but
// lists, sets and maps leave such an entry out. What is damaged in a text becomes U+FFFD. Writing leaves out only empty
// optionals and pointers: false, 0 and empty lists are written.
struct JsonError : std::runtime_error {
    using runtime_error::runtime_error;  // says where: "line 3, column 14 (stages[2].strokes): expected a whole number"
};

// Any JSON value; objects keep their order. For what has no type of its own: raw members, test data, the server's
// pages. What touches the variant stands in the .cpp file: it is slow to compile.
class Json {
public:
    using List = std::vector<Json>;
    using Object = OrderedMap<std::string, Json>;

    Json();  // null
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(const Json&);
    Json& operator=(Json&&) noexcept;
    ~Json();
    Json(std::nullptr_t) : Json() {}
    Json(bool value);
    Json(std::int64_t number);
    Json(double number);
    template <std::integral T>
    Json(T number) : Json(std::int64_t(number)) {}
    template <std::floating_point T>
    Json(T number) : Json(double(number)) {}
    Json(std::string text);
    Json(std::string_view text);
    Json(const char* text);
    Json(List list);
    Json(Object object);
    static Json list(std::initializer_list<Json> items = {});
    static Json object(std::initializer_list<std::pair<std::string, Json>> members = {});

    bool isNull() const { return std::holds_alternative<std::monostate>(value); }
    // T is bool, int64_t, double, string, List or Object; null when it is something else.
    template <class T>
    const T* as() const {
        return std::get_if<T>(&value);
    }
    template <class T>
    T* as() {
        return std::get_if<T>(&value);
    }

    // What is asked for, or the fallback when it is something else. Whole numbers serve as fractions and the reverse.
    bool asBool(bool fallback = false) const;
    std::int64_t asInt(std::int64_t fallback = 0) const;
    double asDouble(double fallback = 0) const;
    std::string asText(std::string fallback = {}) const;

    // A member of an object, an element of a list; null when there is none.
    const Json& operator[](std::string_view name) const;
    const Json& operator[](std::size_t index) const;
    // Adds the member; a null value becomes an object first. Throws JsonError when it is something else.
    Json& operator[](std::string_view name);
    std::size_t size() const;  // of a list or an object, else 0

    friend bool operator==(const Json& a, const Json& b);

private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Object> value;
};

namespace detail {
void readJson(std::string_view text, const Type& type, void* value);
void writeJson(std::string& out, const Type& type, const void* value);
void fromJson(const Json& json, const Type& type, void* value);
Json toJson(const Type& type, const void* value);
void deepCopy(const Type& type, void* to, const void* from);
bool writeShortJson(std::string& out, const Type& type, const void* value, std::size_t most);
}

// Reads onto an existing object: members that the text does not name stay as they are. Throws JsonError, and then the
// object may be half filled.
template <class T>
void readJsonInto(T& value, std::string_view text) {
    detail::readJson(text, typeOf<T>(), &value);
}
template <class T = Json>
T readJson(std::string_view text) {
    T value{};
    readJsonInto(value, text);
    return value;
}
template <class T>
std::string writeJson(const T& value) {
    std::string out;
    detail::writeJson(out, typeOf<T>(), &value);
    return out;
}
// The value's JSON as long as that has about `most` bytes; none for a longer one, of which no more than that is
// written. For callers that write short texts at once, and leave long ones to another thread.
template <class T>
std::optional<std::string> writeShortJson(const T& value, std::size_t most) {
    std::string out;
    if (!detail::writeShortJson(out, typeOf<T>(), &value, most)) return std::nullopt;
    return out;
}
template <class T>
T fromJson(const Json& json) {
    T value{};
    detail::fromJson(json, typeOf<T>(), &value);
    return value;
}
template <class T>
Json toJson(const T& value) {
    return detail::toJson(typeOf<T>(), &value);
}

// A copy that shares nothing: what pointers lead to is copied too. Members that are not described are default-made.
template <class T>
T deepCopy(const T& value) {
    T copy{};
    detail::deepCopy(typeOf<T>(), &copy, &value);
    return copy;
}

}
