#pragma once
#include <algorithm>
#include <optional>
#include <sstream>
#include <stdexcept>

namespace Tarnwick {

// A range from its start to its end; the end itself is not part of it. Without a start or an end it is open on that
// side.
template <class T>
struct Interval {
    std::optional<T> Start, End;

    static Interval Create(T start, T end) { return {std::move(start), std::move(end)}; }
    static Interval CreateLowerBound(T start) { return {std::move(start), std::nullopt}; }
    static Interval CreateUpperBound(T end) { return {std::nullopt, std::move(end)}; }
    static Interval CreateNoBounds() { return {}; }

    bool IsInRange(const T& item) const { return !(Start && item < *Start) && (!End || item < *End); }
    T Clamp(T value) const {  // may return the end itself
        if (Start && value < *Start) value = *Start;
        if (End && *End < value) value = *End;
        return value;
    }
    // True if a bound of one interval lies in the other. So it is true for two that touch, and false for two without
    // any bounds.
    bool Overlaps(const Interval& other) const {
        auto hasBoundOf = [](const Interval& a, const Interval& b) {
            return (b.Start && a.IsInRange(*b.Start)) || (b.End && a.IsInRange(*b.End));
        };
        return hasBoundOf(other, *this) || hasBoundOf(*this, other);
    }
    static Interval Merge(const Interval& int1, const Interval& int2) {
        if (!int1.Overlaps(int2)) throw std::invalid_argument("Interval ranges do not overlap.");
        Interval whole;
        if (int1.Start && int2.Start) whole.Start = std::min(*int1.Start, *int2.Start);
        if (int1.End && int2.End) whole.End = std::max(*int1.End, *int2.End);
        return whole;
    }
    std::string ToString() const {  // "[1, 5]", "[-Inf, +Inf]"
        std::ostringstream text;
        Start ? text << '[' << *Start : text << "[-Inf";
        End ? text << ", " << *End : text << ", +Inf";
        text << ']';
        return text.str();
    }
};

}
