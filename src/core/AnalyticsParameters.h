#pragma once
#include <cstdint>
#include <variant>

#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// What is told with an event of analytics. Unlike JSON it tells 32 bits from 64, since those who read it do.
class AnalyticsValue {
public:
    AnalyticsValue() = default;  // nothing: never told
    AnalyticsValue(std::nullptr_t) {}
    AnalyticsValue(bool value) : value(value) {}
    // Only what is declared with 64 bits and a sign is wide; the size of a list is a number like any other.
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
    AnalyticsValue(const Json& json);  // lists and objects as their text

    bool isNull() const { return std::holds_alternative<std::monostate>(value); }
    // T is bool, int32_t, int64_t, float, double or string; none when it is something else.
    template <class T>
    const T* as() const {
        return std::get_if<T>(&value);
    }
    std::string asText() const;  // of any kind: "true", "12", "0.5"
    Json toJson() const;
    friend bool operator==(const AnalyticsValue&, const AnalyticsValue&) = default;

private:
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string> value;
};

// In the order in which they came.
struct AnalyticsParameters : OrderedMap<std::string, AnalyticsValue> {
    using OrderedMap::OrderedMap;
    AnalyticsParameters() = default;
    AnalyticsParameters(const Json::Object& parameters) {
        for (auto& [name, value] : parameters) (*this)[name] = value;
    }
    Json::Object toJson() const;
};

}
