#pragma once
#include <cstdint>
#include <variant>

#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// A value that is sent with an analytics event. Unlike JSON it keeps 32-bit and 64-bit numbers apart, because the
// receivers do so too.
class AnalyticsValue {
public:
    AnalyticsValue() = default;  // no value: it is not sent
    AnalyticsValue(std::nullptr_t) {}
    AnalyticsValue(bool value) : value(value) {}
    // Only signed types of 64 bits make a 64-bit value. The size of a list counts as an ordinary number.
    template <std::integral T>
    AnalyticsValue(T number) {
        if constexpr (std::is_same_v<T, std::int64_t> || std::is_same_v<T, long long>)
            value = std::int64_t(number);
        else
            value = std::int32_t(number);
    }
    AnalyticsValue(float number) : value(number) {}
    AnalyticsValue(double number) : value(number) {}
    AnalyticsValue(std::string text) : value(std::move(text)) {}
    AnalyticsValue(std::string_view text) : value(std::string(text)) {}
    AnalyticsValue(const char* text) : value(std::string(text)) {}
    AnalyticsValue(const Json& json);  // lists and objects are stored as text

    bool isNull() const { return std::holds_alternative<std::monostate>(value); }
    // T is bool, int32_t, int64_t, float, double or string. None if the value has another type.
    template <class T>
    const T* as() const {
        return std::get_if<T>(&value);
    }
    std::string asText() const;  // for any type: "true", "12", "0.5"
    Json toJson() const;
    friend bool operator==(const AnalyticsValue&, const AnalyticsValue&) = default;

private:
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string> value;
};

// The parameters of an event, in the order in which they were added.
struct AnalyticsParameters : OrderedMap<std::string, AnalyticsValue> {
    using OrderedMap::OrderedMap;
    AnalyticsParameters() = default;
    AnalyticsParameters(const Json::Object& parameters) {
        for (auto& [name, value] : parameters) (*this)[name] = value;
    }
    Json::Object toJson() const;
};

}
