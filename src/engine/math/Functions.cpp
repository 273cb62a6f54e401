/*
 * Each function brings its argument into a small range around 0, where a short series is exact
 * enough, and then undoes that step by an identity. The arc sine and cosine go through the arc
 * tangent, and powers through logarithm and exponential. Everything in between stays in double;
 * only the public functions round to float, once, at the end.
 */
#include "engine/math/Functions.h"

#include <bit>

namespace engine {

namespace {

constexpr double halfPiHigh =
    1.57079632673412561417e+00;  // the first 33 bits of pi / 2, so that small multiples are exact
constexpr double halfPiLow = 6.07710050650619224932e-11;
constexpr double halfPi = 1.57079632679489661923;
constexpr double ln2High = 6.93147180369123816490e-01;  // the first 33 bits of ln 2
constexpr double ln2Low = 1.90821492927058770002e-10;

// Each term comes from the one before: i = 2 divides by 2 * 3, which makes -x^3 / 6. The last one
// is x^17.
double sineSeries(double x) {  // |x| <= pi / 4
    double square = x * x, term = x, sum = x;
    for (int i = 2; i <= 16; i += 2) sum += term *= -square / (i * (i + 1));
    return sum;
}

double cosineSeries(double x) {
    double square = x * x, term = 1, sum = 1;
    for (int i = 1; i <= 17; i += 2) sum += term *= -square / (i * (i + 1));
    return sum;
}

// Sine of an angle given in quarter turns beyond it: 0 is the sine, 1 the cosine.
double turned(double angle, int quarters) {
    if (!std::isfinite(angle)) return std::numeric_limits<double>::quiet_NaN();
    // The nearest quarter turn, so that rest stays within pi / 4. For the sine of 3, turns is 2
    // and rest -0.1416; case 2 then gives 0.1411.
    double turns = std::floor(angle / halfPi + 0.5);
    // Taking off the high part first loses almost nothing, and the low part then restores the
    // digits it lacks. A single halfPi would leave its rounding error, times turns, in rest.
    double rest = (angle - turns * halfPiHigh) - turns * halfPiLow;
    // fmod comes before the cast because the turns of a large float do not fit an int. It keeps
    // the sign, so 4 is added: -1 turn becomes 3, and the sine of -pi / 2 is -1.
    switch ((int(std::fmod(turns, 4.0)) + quarters + 4) & 3) {
        case 0: return sineSeries(rest);
        case 1: return cosineSeries(rest);
        case 2: return -sineSeries(rest);
        default: return -cosineSeries(rest);
    }
}

// Coefficients of a series, divided once, when the program is built.
template <std::size_t count, class Coefficient>
constexpr std::array<double, count> series(Coefficient coefficient) {
    std::array<double, count> all{};
    for (std::size_t i = 0; i < count; ++i) all[i] = coefficient(int(i));
    return all;
}

// Even and odd powers apart: the two sums are computed side by side.
template <std::size_t count>
double sumOf(const std::array<double, count>& coefficients, double x) {
    static_assert(count % 2 == 0);
    double square = x * x, even = 0, odd = 0;
    // Horner's scheme in x * x, from the highest power down. Four coefficients give even = c2 * x²
    // + c0 and odd = c3 * x² + c1.
    for (std::size_t i = count; i > 0; i -= 2) {
        odd = odd * square + coefficients[i - 1];
        even = even * square + coefficients[i - 2];
    }
    return even + odd * x;
}

double exponentialOf(double x) {
    if (std::isnan(x)) return x;
    // Far beyond what a float can hold, so these limits change no result. They keep twos within
    // -1010..1010, where the exponent bits built below make a normal double.
    if (x > 700) return std::numeric_limits<double>::infinity();
    if (x < -700) return 0;
    static constexpr auto factors = series<10>([](int i) {
        double factorial = 1;
        for (int n = 2; n <= i; ++n) factorial *= n;
        return 1 / factorial;
    });
    double twos = std::floor(x / ln2High + 0.5);
    double rest = (x - twos * ln2High) - twos * ln2Low;
    // e^x = e^rest * 2^twos, with rest at most about 0.35 either way. The power of two is made by
    // writing its biased exponent straight into the bits.
    return sumOf(factors, rest) * std::bit_cast<double>(std::uint64_t(int(twos) + 1023) << 52);
}

double logarithmOf(double x) {
    if (std::isnan(x) || x < 0) return std::numeric_limits<double>::quiet_NaN();
    if (x == 0) return -std::numeric_limits<double>::infinity();
    if (std::isinf(x)) return x;
    static constexpr auto factors = series<8>([](int i) { return 2.0 / (2 * i + 1); });
    std::uint64_t bits = std::bit_cast<std::uint64_t>(x);  // of a float: never too small for a double to be normal
    int twos = int(bits >> 52) - 1022;
    double part = std::bit_cast<double>((bits & 0xfffffffffffffu) | 0x3fe0000000000000u);  // 0.5 to 1
    // Moves part to 0.707..1.414, so that twos is 0 on both sides of x = 1 and nothing cancels
    // there. For 10, part 0.625 with twos 4 becomes 1.25 with 3.
    if (part < 0.70710678118654752440) part *= 2, --twos;
    // ln(part) = 2 * (s + s^3 / 3 + s^5 / 5 + ...), and |s| stays below 0.172, so eight terms are
    // enough.
    double s = (part - 1) / (part + 1);
    return twos * ln2High + (s * sumOf(factors, s * s) + twos * ln2Low);
}

double arcTangentOf(double x) {
    if (std::isnan(x)) return x;
    if (x < 0) return -arcTangentOf(-x);
    if (x > 1) return halfPi - arcTangentOf(1 / x);
    constexpr double arcTangentOfHalf = 0.46364760900080611621;
    double start = 0;
    // Takes off the known angle of 1 or 1/2, which leaves |x| at most 0.25 for the series. 0.6
    // becomes 0.1 / 1.3 = 0.077, beside a start of 0.4636.
    if (x > 0.75)
        start = halfPi / 2, x = (x - 1) / (1 + x);
    else if (x > 0.25)
        start = arcTangentOfHalf, x = (x - 0.5) / (1 + 0.5 * x);
    double square = x * x, factor = x, sum = x;
    for (int i = 3; i <= 29; i += 2) sum += (factor *= -square) / i;
    return start + sum;
}

double arcTangent2Of(double y, double x) {
    if (x > 0) return arcTangentOf(y / x);
    // The quotient cannot tell opposite directions apart, so the left half gets half a turn more,
    // towards the side of y: (1, -1) gives -pi / 4 + pi. signbit also counts -0 as below.
    if (x < 0) return arcTangentOf(y / x) + (std::signbit(y) ? -2 : 2) * halfPi;
    if (y == 0) return std::signbit(x) ? (std::signbit(y) ? -2 : 2) * halfPi : y;
    return std::isnan(x) || std::isnan(y) ? std::numeric_limits<double>::quiet_NaN() : y > 0 ? halfPi : -halfPi;
}

}

float sine(float angle) { return float(turned(angle, 0)); }
float cosine(float angle) { return float(turned(angle, 1)); }
float tangent(float angle) { return float(turned(angle, 0) / turned(angle, 1)); }
// Sine and cosine of the wanted angle serve as y and x. Outside -1..1 the root is not a number,
// and so is the result.
float arcSine(float value) { return float(arcTangent2Of(value, std::sqrt(1 - double(value) * value))); }
float arcCosine(float value) { return float(arcTangent2Of(std::sqrt(1 - double(value) * value), value)); }
float arcTangent(float value) { return float(arcTangentOf(value)); }
float arcTangent2(float y, float x) { return float(arcTangent2Of(y, x)); }
float exponential(float value) { return float(exponentialOf(value)); }
float logarithm(float value) { return float(logarithmOf(value)); }

float power(float base, float exponent) {
    if (exponent == 0 || base == 1) return 1;
    if (base == 0) return exponent > 0 ? 0.0f : std::numeric_limits<float>::infinity();
    if (base > 0) return float(exponentialOf(exponent * logarithmOf(base)));
    // A base below 0 has real powers only for whole exponents. The size comes from its absolute
    // value, and an odd exponent brings the sign back: (-2)^3 gives -8.
    if (exponent != std::floor(exponent)) return std::numeric_limits<float>::quiet_NaN();
    double size = exponentialOf(exponent * logarithmOf(-double(base)));
    return float(std::fmod(exponent, 2.0f) == 0 ? size : -size);
}

}
