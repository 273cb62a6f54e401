#pragma once
#include "engine/text/PlainText.h"
#include "engine/time/Time.h"

namespace Game {

// How a whole number is written: as it is, or with separators between the thousands.
enum class NumberFormat { Plain, Thousands };

// How the player's language writes numbers. The localization manager sets this and the next one.
struct NumberStyle {
    std::string decimalPoint = ".", thousands = ",";
    std::string place{};  // added to ordinals, as in "2." or "2位"; empty: English endings
};
NumberStyle& numberStyle();

// What the language does with numbers beyond these signs.
struct NumberHabits {
    std::string firstPlace{};      // where the first one has an ending of its own, as in "1er"
    std::string beforePlace{};     // as in "第2名"
    std::string percent = "{}%";   // the number stands in place of {}
    std::size_t leastGrouped = 4;  // digits: Spanish writes "1234", and "12.345"
};
NumberHabits& numberHabits();

using engine::toText;  // keeps the one for times, which the next line would hide
std::string toText(std::int64_t number, NumberFormat format);

// Writes "999", "9,999", "12.3K", "123K", "1.23M" or "1.2B". It always rounds down, so that no amount looks higher than
// it is.
std::string toBigRounded(std::int64_t number, NumberFormat format = NumberFormat::Plain);
std::string toBigRoundedF(float number, NumberFormat format = NumberFormat::Plain);
// In full if that takes so many letters at most: "999,999", "1M".
std::string formatCurrenyAmount(std::int64_t amount, int longest = 7);
std::string toOrdinalSuffix(int number, NumberFormat format = NumberFormat::Plain);  // "th"; below 1 the number itself
std::string toOrdinal(int number, NumberFormat format = NumberFormat::Plain);        // "22nd"

// Numbers as files and servers need them, whatever the player's language is.
inline std::string toCulturalInvariantString(float number) { return engine::numberText(number); }
inline std::string toCulturalInvariantString(double number) { return engine::numberText(number); }
std::optional<float> parseWithCulturalInvariance(std::string_view text);
double toCulturalInvariantDouble(float number);  // the float 0.1 becomes the double 0.1

int RoundToNearestHundred(float value);
float interpolateYAndClamp(float x, float x1, float x2, float y1, float y2);
// Interpolates in two sections that meet at t2. Outside them it throws std::domain_error "Invalid Range".
float interpolate(float t, float t1, float t2, float t3, float minValue, float maxValue1, float maxValue2);
// Moves the value towards the target, by the rate at most.
float lerpLinear(float value, float target, float rateIncrease, float rateDecrease);
inline float lerpLinear(float value, float target, float rate) { return lerpLinear(value, target, rate, rate); }

}
