/*
 * Stores typed event parameters, converts them to and from JSON, and hands events to the analytics
 * service. Each value holds one alternative of a variant, and the conversions choose their branch
 * by that type. The posting helpers look the service up anew on each call, do nothing when there
 * is none, and pass a failure to reportFailure instead of the caller.
 */
#include "core/AnalyticsServiceApi.h"

#include "core/text/NumberExtensions.h"

namespace Game {

AnalyticsValue::AnalyticsValue() = default;
AnalyticsValue::AnalyticsValue(const AnalyticsValue&) = default;
AnalyticsValue::AnalyticsValue(AnalyticsValue&&) noexcept = default;
AnalyticsValue& AnalyticsValue::operator=(const AnalyticsValue&) = default;
AnalyticsValue& AnalyticsValue::operator=(AnalyticsValue&&) noexcept = default;
AnalyticsValue::~AnalyticsValue() = default;
AnalyticsValue::AnalyticsValue(bool value) : value(value) {}
AnalyticsValue::AnalyticsValue(std::int32_t number) : value(number) {}
AnalyticsValue::AnalyticsValue(std::int64_t number) : value(number) {}
AnalyticsValue::AnalyticsValue(float number) : value(number) {}
AnalyticsValue::AnalyticsValue(double number) : value(number) {}
AnalyticsValue::AnalyticsValue(std::string text) : value(std::move(text)) {}
AnalyticsValue::AnalyticsValue(std::string_view text) : value(std::string(text)) {}
// The text must not be null, because std::string is built from it directly.
AnalyticsValue::AnalyticsValue(const char* text) : value(std::string(text)) {}

// Variants compare the held type first, so a 32-bit 5 and a 64-bit 5 are not equal, while two
// empty values are.
bool operator==(const AnalyticsValue& a, const AnalyticsValue& b) { return a.value == b.value; }

AnalyticsValue::AnalyticsValue(const Json& json) {
    // The types are tried one after another. What matches none of them, such as a list, is written
    // out as JSON text; null leaves the value empty.
    if (auto* isTrue = json.as<bool>())
        value = *isTrue;
    else if (auto* whole = json.as<std::int64_t>())
        value = *whole;
    else if (auto* fraction = json.as<double>())
        value = *fraction;
    else if (auto* text = json.as<std::string>())
        value = *text;
    else if (!json.isNull())
        value = writeJson(json);
}

Json AnalyticsValue::toJson() const {
    return std::visit(
        [](const auto& held) -> Json {
            using Held = std::decay_t<decltype(held)>;
            // The branches are chosen at compile time for each held type, because an empty value
            // has nothing that could be returned as JSON.
            if constexpr (std::is_same_v<Held, std::monostate>)
                return {};
            else if constexpr (std::is_same_v<Held, float>)
                return toCulturalInvariantDouble(held);
            else
                return held;
        },
        value);
}

std::string AnalyticsValue::asText() const {
    const auto* text = as<std::string>();
    return text ? *text : isNull() ? "" : writeJson(toJson());
}

AnalyticsParameters::AnalyticsParameters(const Json::Object& parameters) {
    // Each Json turns into an AnalyticsValue through the converting constructor. Adding by name in
    // the order of the input keeps that order.
    for (auto& [name, value] : parameters) (*this)[name] = value;
}

Json::Object AnalyticsParameters::toJson() const {
    Json::Object all;
    for (auto& [name, value] : *this) all[name] = value.toJson();
    return all;
}

namespace AnalyticsUtils {

AnalyticsServiceApi* getAnalyticsService() { return serviceIfAny<AnalyticsServiceApi>(); }

// The try block spans the whole body, so a failure while looking up the service is caught as well.
void post(const std::string& name, const AnalyticsParameters& parameters) try {
    if (auto* analytics = getAnalyticsService()) analytics->postGeneralEventWithDefaultUser(name, parameters);
} catch (...) {
    reportFailure(Failure::current());
}

void flushAnalytics() try {
    if (auto* analytics = getAnalyticsService()) analytics->flush();
} catch (...) {
    reportFailure(Failure::current());
}

}

}
