#pragma once
#include <optional>

namespace Game {

// A mode that plays somebody else's shots again, with that player's things.
class IPlaysForAnother {
public:
    virtual ~IPlaysForAnother() = default;
    // The player's highest division in a league, which decides how many slots for pins are open. None if the
    // record does not say.
    virtual std::optional<int> maxDivisionReached() const = 0;
};

}
