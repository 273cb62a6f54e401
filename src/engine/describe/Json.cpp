/*
 * Implements the JSON value and its conversion to and from described types. Look-ups on a const
 * value do not fail on a wrong kind: they give the fallback or a shared null, so they can be
 * chained. Only the look-up that may add a member throws.
 */
#include "engine/describe/Json.h"

namespace engine {

// Returned by reference for whatever is not found, so it has to outlive the call.
static const Json nullJson;

Json::Json() = default;
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;
Json::Json(bool value) : value(value) {}
Json::Json(std::int64_t number) : value(number) {}
Json::Json(double number) : value(number) {}
Json::Json(std::string text) : value(std::move(text)) {}
Json::Json(std::string_view text) : value(std::string(text)) {}
// Without this overload a string literal would turn into a bool, since that pointer conversion is
// preferred to building a string. The pointer must not be null.
Json::Json(const char* text) : value(std::string(text)) {}
Json::Json(List list) : value(std::move(list)) {}
Json::Json(Object object) : value(std::move(object)) {}
Json Json::list(std::initializer_list<Json> items) { return List(items); }
Json Json::object(std::initializer_list<std::pair<std::string, Json>> members) { return Object(members); }

// Kinds are compared before contents, so the whole number 1 and the fraction 1.0 are not equal.
bool operator==(const Json& a, const Json& b) { return a.value == b.value; }

bool Json::asBool(bool fallback) const {
    auto* found = as<bool>();
    return found ? *found : fallback;
}

std::int64_t Json::asInt(std::int64_t fallback) const {
    if (auto* number = as<std::int64_t>()) return *number;
    auto* number = as<double>();
    // The limit lies just below 2^63, about 9.22e18, beyond which the cast is undefined. NaN fails
    // the comparison too and gives the fallback. Fractions are cut towards zero: -2.9 becomes -2.
    return number && std::abs(*number) < 9.2e18 ? std::int64_t(*number) : fallback;
}

double Json::asDouble(double fallback) const {
    if (auto* number = as<std::int64_t>()) return double(*number);
    auto* number = as<double>();
    return number ? *number : fallback;
}

std::string Json::asText(std::string fallback) const {
    auto* text = as<std::string>();
    return text ? *text : fallback;
}

const Json& Json::operator[](std::string_view name) const {
    auto* object = as<Object>();
    const Json* member = object ? object->get(std::string(name)) : nullptr;
    return member ? *member : nullJson;
}

const Json& Json::operator[](std::size_t index) const {
    auto* list = as<List>();
    return list && index < list->size() ? (*list)[index] : nullJson;
}

Json& Json::operator[](std::string_view name) {
    // Lets nested members be written at once: on a null value, ["a"]["b"] = 1 makes an object at
    // both levels.
    if (isNull()) value = Object();
    if (auto* object = as<Object>()) return (*object)[std::string(name)];
    throw JsonError("only objects have members");
}

std::size_t Json::size() const {
    if (auto* list = as<List>()) return list->size();
    auto* object = as<Object>();
    return object ? object->size() : 0;
}

namespace detail {

// Goes through text, so the rules of the JSON reader hold here too, and an error's line and column
// refer to the text written here.
void fromJson(const Json& json, const Type& type, void* value) { readJson(engine::writeJson(json), type, value); }

Json toJson(const Type& type, const void* value) {
    std::string text;
    writeJson(text, type, value);
    return engine::readJson<Json>(text);
}

}

}
