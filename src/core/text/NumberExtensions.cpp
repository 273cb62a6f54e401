/*
 * Turns numbers into text in the way of the player's language, and holds small helpers for
 * rounding and interpolation. Separators, decimal point and ordinal endings come from NumberStyle
 * and NumberHabits, which belong to the current world. toText writes a number in full.
 * toBigRounded shortens from 10,000 up to just below a trillion and leaves the rest, negative
 * numbers included, to toText.
 */
#include "core/text/NumberExtensions.h"

#include "core/text/PlayerText.h"
#include "engine/world/World.h"

namespace Game {

NumberStyle& numberStyle() { return engine::World::current().part<NumberStyle>(); }
NumberHabits& numberHabits() { return engine::World::current().part<NumberHabits>(); }

std::string toText(std::int64_t number, NumberFormat format) {
    std::string text = std::to_string(number);
    // The minus sign is no digit: -1234 has five letters but four digits, so it is grouped with a
    // leastGrouped of 4 and left alone with 5.
    if (format == NumberFormat::Plain || text.size() - (number < 0) < numberHabits().leastGrouped) return text;
    // Goes from right to left, so that an insertion does not shift the places still to come:
    // 1234567 becomes 1234,567 and then 1,234,567. The bound keeps -123456 from becoming
    // -,123,456.
    for (int place = int(text.size()) - 3; place > (number < 0); place -= 3)
        text.insert(std::size_t(place), numberStyle().thousands);
    return text;
}

// Writes `number / unit` with up to this many decimal places, rounded down, without zeros at the end.
static std::string shortened(std::int64_t number, std::int64_t unit, int places, const char* mark) {
    std::string text = std::to_string(number / unit);
    std::int64_t step = unit;
    for (int i = 0; i < places; ++i) step /= 10;
    std::string rest;
    // Takes the digits from last to first and skips zeros until one digit is kept. For 1,203,000
    // in millions with two places, step is 10,000 and part is 20: the 0 is dropped, the 2 stays,
    // and the result is 1.2M.
    for (std::int64_t part = number % unit / step; places > 0; --places, part /= 10)
        if (part % 10 || !rest.empty()) rest.insert(rest.begin(), char('0' + part % 10));
    return text + (rest.empty() ? "" : numberStyle().decimalPoint + rest) + mark;
}

std::string toBigRounded(std::int64_t number, NumberFormat format) {
    constexpr std::int64_t thousand = 1'000, million = 1'000'000, billion = 1'000'000'000;
    if (number < thousand || number >= 1000 * billion) return toText(number, format);
    if (number < 10 * thousand) return toText(number, NumberFormat::Thousands);
    if (number < million) return shortened(number, thousand, number < 100 * thousand ? 1 : 0, "K");
    std::int64_t unit = number < billion ? million : billion;
    return shortened(number, unit, number < 10 * unit ? 2 : number < 100 * unit ? 1 : 0, number < billion ? "M" : "B");
}

std::string toBigRoundedF(float number, NumberFormat format) {
    if (number < 1000) return toText(std::int64_t(std::nearbyint(number)), format);
    if (number >= 10000) return toBigRounded(std::int64_t(number), format);
    // The 100 added below keeps a leading zero: 1234.05 gives 123405 hundredths, then 105, and
    // without its first digit 05.
    std::int64_t hundredths = std::int64_t(std::nearbyint(double(number) * 100));
    std::string text = toText(hundredths / 100, NumberFormat::Thousands),
                rest = std::to_string(100 + hundredths % 100).substr(1);
    while (rest.ends_with('0')) rest.pop_back();
    return rest.empty() ? text : text + numberStyle().decimalPoint + rest;
}

std::string formatCurrenyAmount(std::int64_t amount, int longest) {
    std::string whole = toText(amount, NumberFormat::Thousands);  // French has a narrow space between thousands
    // Counts UTF-16 units and not bytes, as a narrow space takes three bytes in UTF-8 but is one
    // letter.
    return lengthOf(whole) <= longest ? whole : toBigRounded(amount, NumberFormat::Thousands);
}

std::string toOrdinalSuffix(int number, NumberFormat format) {
    if (number < 1) return toText(number, format);
    if (number == 1 && !numberHabits().firstPlace.empty()) return numberHabits().firstPlace;
    if (!numberStyle().place.empty()) return numberStyle().place;
    int tens = number % 100, last = number % 10;
    // Comes before the test of the last digit: 111 gives "th", but 21 gives "st".
    if (tens >= 11 && tens <= 13) return "th";
    return last == 1 ? "st" : last == 2 ? "nd" : last == 3 ? "rd" : "th";
}

std::string toOrdinal(int number, NumberFormat format) {
    // Returns early, since toOrdinalSuffix gives the number itself here and it would appear twice.
    if (number < 1) return toText(number, format);
    return numberHabits().beforePlace + toText(number, format) + toOrdinalSuffix(number, format);
}

int RoundToNearestHundred(float value) {
    int size = int(std::nearbyint(std::abs(value)));
    // 149 becomes 199 / 100 * 100 = 100, and 150 becomes 200.
    size = (size + 50) / 100 * 100;
    return value < 0 ? -size : size;
}

float interpolateYAndClamp(float x, float x1, float x2, float y1, float y2) {
    // Needs two different x values, and y1 as the lower limit.
    float y = (x - x1) * (y2 - y1) / (x2 - x1) + y1;
    return y < y1 ? y1 : y > y2 ? y2 : y;
}

float interpolate(float t, float t1, float t2, float t3, float minValue, float maxValue1, float maxValue2) {
    auto between = [t](float a, float b) { return t >= std::min(a, b) && t <= std::max(a, b); };
    auto part = [t](float a, float b) { return a == b ? 0.0f : std::min(std::max((t - a) / (b - a), 0.0f), 1.0f); };
    // At t2 itself this section answers. The limits may also be in falling order.
    if (between(t1, t2)) return minValue + (maxValue1 - minValue) * part(t1, t2);
    if (between(t2, t3)) return maxValue1 + (maxValue2 - maxValue1) * part(t2, t3);
    throw std::domain_error("Invalid Range");
}

float lerpLinear(float value, float target, float rateIncrease, float rateDecrease) {
    return value < target ? std::min(value + rateIncrease, target) : std::max(value - rateDecrease, target);
}

std::optional<float> parseWithCulturalInvariance(std::string_view text) { return engine::readNumber<float>(text); }
double toCulturalInvariantDouble(float number) { return *engine::readNumber<double>(engine::numberText(number)); }

}
