/*
 * Fills a club from the game data and compares clubs in two ways. Equals allows a small relative
 * difference through nearlyEquals, while CompareTo orders by exact values, so two clubs may be
 * equal and still have an order.
 */
#include "physics/shots/ClubParameters.h"

#include <cmath>

namespace Game {

// The name comes from the club type, not from the id: two clubs of one type share it.
void ClubParameters::CopyFrom(const ClubInfo& info) {
    name = enumText(info.clubType);
    clubType = info.clubType;
    clubId = info.id;
    speed = info.initialSpeed;
    speedPitch = info.speedPitch;
    pitchAngle = info.pitchAngle;
    launchAngle = info.launchAngle;
    backspinDecay = info.backSpinDecay;
    sideSpinPct = info.sideSpin;
    backspinMin = info.backSpinMin;
    backspinMax = info.backSpinMax;
    backspinMinPower = info.backSpinMinPower;
    backspinFullPower = info.backSpinMaxPower;
}

bool ClubParameters::Equals(const ClubParameters& other) const {
    if (this == &other) return true;
    using P = ClubParameters;
    // Pointers to the members, so that one loop compares them all. A new number counts for
    // equality only once it is listed here.
    static constexpr float P::*values[] = {
        &P::backspinDecay, &P::backspinFullPower, &P::backspinMax, &P::backspinMin, &P::backspinMinPower,
        &P::sideSpinPct,   &P::launchAngle,       &P::speed,       &P::pitchAngle,  &P::speedPitch};
    for (auto value : values)
        if (!nearlyEquals(this->*value, other.*value)) return false;
    return name == other.name;
}

// The first value that differs decides. A result of 0 says nothing about spin or name.
int ClubParameters::CompareTo(const ClubParameters& other) const {
    using P = ClubParameters;
    for (auto value : {&P::launchAngle, &P::speed, &P::pitchAngle, &P::speedPitch}) {
        if (this->*value < other.*value) return -1;
        if (this->*value > other.*value) return 1;
    }
    return 0;
}

// The difference is measured against the size of the values: 177 and 177.001 are equal (about
// 0.0000056), 177 and 177.002 are not (about 0.0000113).
bool ClubParameters::nearlyEquals(float a, float b) {
    if (a == b) return true;
    // Equal infinities have passed above. What is left here would make the division below
    // meaningless, and NaN equals nothing.
    if (!std::isfinite(a) || !std::isfinite(b)) return false;
    double size = std::max(a, b);
    // When the larger one is 0 the other is negative, and dividing by that one avoids a division
    // by 0.
    if (size == 0) size = std::min(a, b);
    return std::abs(double(a) - double(b)) / std::abs(size) <= 0.00001;
}

void ClubParameters::describe(Fields<ClubParameters>& f) {
    f("name", &ClubParameters::name);
    f("clubType", &ClubParameters::clubType);
    f("clubId", &ClubParameters::clubId);
    f("speed", &ClubParameters::speed);
    f("speedPitch", &ClubParameters::speedPitch);
    f("pitchAngle", &ClubParameters::pitchAngle);
    f("launchAngle", &ClubParameters::launchAngle);
    f("backspinDecay", &ClubParameters::backspinDecay);
    f("sideSpinPct", &ClubParameters::sideSpinPct);
    f("backspinMin", &ClubParameters::backspinMin);
    f("backspinMax", &ClubParameters::backspinMax);
    f("backspinMinPower", &ClubParameters::backspinMinPower);
    f("backspinFullPower", &ClubParameters::backspinFullPower);
}

}
