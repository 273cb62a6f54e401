/*
 * Converts analytics values from JSON and back, keeping the type each one holds, and renders any
 * of them as text by way of the same JSON form.
 */
#include "core/AnalyticsParameters.h"

#include "core/text/NumberExtensions.h"

namespace Game {

// A whole number read here is held as 64 bits, never as 32. JSON null matches no branch, so the
// value stays empty and isNull() is true.
AnalyticsValue::AnalyticsValue(const Json& json) {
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
    // Text is returned as it is, because writeJson would put quotes around it.
    return text ? *text : isNull() ? "" : writeJson(toJson());
}

Json::Object AnalyticsParameters::toJson() const {
    Json::Object all;
    for (auto& [name, value] : *this) all[name] = value.toJson();
    return all;
}

}
