#pragma once

// Sine, power and their kin with the same bits on every processor and in every build. The system's library gives others
// from one machine to the next, and a recorded shot must fly the same everywhere. Computed in double from IEEE basic
// operations only; the result is within one unit in the last place of a float. Angles are radians.
namespace engine {

inline constexpr float pi = 3.14159265358979323846f;
inline constexpr float degrees = pi / 180.0f;    // angle * degrees: from degrees to radians
inline constexpr float toDegrees = 180.0f / pi;  // angle * toDegrees: from radians to degrees

float sine(float angle);
float cosine(float angle);
float tangent(float angle);
float arcSine(float value);    // not a number outside -1..1
float arcCosine(float value);  // not a number outside -1..1
float arcTangent(float value);
float arcTangent2(float y, float x);
float exponential(float value);
float logarithm(float value);  // natural
float power(float base, float exponent);

}
