#pragma once
#include <cstdint>

#include "engine/text/PlainText.h"
#include "engine/time/Time.h"

namespace Game {

// How a plain number is written: as it is, or with separators between the thousands.
enum class NumberFormat { Plain, Thousands };

// How the player's language writes numbers; the localization manager sets it.
struct NumberStyle {
    std::string decimalPoint = ".", thousands = ",";
    std::string place{};  // behind each place, as in "2." or "2位"; none: the English endings
};
NumberStyle& numberStyle();

using engine::toText;  // of times as well, which the next one would hide
std::string toText(std::int64_t number, NumberFormat format);

// "999", "9,999", "12.3K", "123K", "1.23M", "1.2B": always rounded down, so that nobody seems to have more than they
// have.
std::string toBigRounded(std::int64_t number, NumberFormat format = NumberFormat::Plain);
std::string toBigRoundedF(float number, NumberFormat format = NumberFormat::Plain);
std::string formatCurrenyAmount(std::int64_t amount);  // whole as long as that is short: "999,999", "1M"
std::string toOrdinalSuffix(int number, NumberFormat format = NumberFormat::Plain);  // "th"; below 1 the number itself
std::string toOrdinal(int number, NumberFormat format = NumberFormat::Plain);        // "22nd"

// Numbers as files and peers have them, whatever the player's language.
inline std::string toCulturalInvariantString(float number) { return engine::numberText(number); }
inline std::string toCulturalInvariantString(double number) { return engine::numberText(number); }
inline std::optional<float> parseWithCulturalInvariance(std::string_view text) {
    return engine::readNumber<float>(text);
}
inline double toCulturalInvariantDouble(float number) {  // 0.1 as a float becomes 0.1
    return *engine::readNumber<double>(engine::numberText(number));
}

int RoundToNearestHundred(float value);
float interpolateYAndClamp(float x, float x1, float x2, float y1, float y2);
// Over two stretches that meet at t2; throws std::domain_error "Invalid Range" outside them.
float interpolate(float t, float t1, float t2, float t3, float minValue, float maxValue1, float maxValue2);
// Towards the target by at most the rate.
float lerpLinear(float value, float target, float rateIncrease, float rateDecrease);
inline float lerpLinear(float value, float target, float rate) { return lerpLinear(value, target, rate, rate); }

}
