#pragma once
#include <cstdint>
#include <variant>

#include "engine/describe/Json.h"

namespace Game {

using namespace engine;

// A value that is sent with an analytics event. Unlike JSON it keeps 32-bit and 64-bit numbers apart, because the
// receivers do so too. What touches the variant stands in the .cpp file: it is slow to compile.
class AnalyticsValue {
public:
    AnalyticsValue();  // no value: it is not sent
    AnalyticsValue(const AnalyticsValue&);
    AnalyticsValue(AnalyticsValue&&) noexcept;
    AnalyticsValue& operator=(const AnalyticsValue&);
    AnalyticsValue& operator=(AnalyticsValue&&) noexcept;
    ~AnalyticsValue();
    AnalyticsValue(std::nullptr_t) : AnalyticsValue() {}
    AnalyticsValue(bool value);
    AnalyticsValue(std::int32_t number);
    AnalyticsValue(std::int64_t number);
    // Only signed types of 64 bits make a 64-bit value. The size of a list counts as an ordinary number.
    template <std::integral T>
    AnalyticsValue(T number)
        : AnalyticsValue(std::conditional_t<std::is_same_v<T, long long>, std::int64_t, std::int32_t>(number)) {}
    AnalyticsValue(float number);
    AnalyticsValue(double number);
    AnalyticsValue(std::string text);
    AnalyticsValue(std::string_view text);
    AnalyticsValue(const char* text);
    AnalyticsValue(const Json& json);  // lists and objects are stored as text

    bool isNull() const { return std::holds_alternative<std::monostate>(value); }
    // T is bool, int32_t, int64_t, float, double or string. None if the value has another type.
    template <class T>
    const T* as() const {
        return std::get_if<T>(&value);
    }
    std::string asText() const;  // for any type: "true", "12", "0.5"
    Json toJson() const;
    friend bool operator==(const AnalyticsValue& a, const AnalyticsValue& b);

private:
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string> value;
};

// The parameters of an event, in the order in which they were added.
struct AnalyticsParameters : OrderedMap<std::string, AnalyticsValue> {
    using OrderedMap::OrderedMap;
    AnalyticsParameters() = default;
    AnalyticsParameters(const Json::Object& parameters);
    Json::Object toJson() const;
};

}
