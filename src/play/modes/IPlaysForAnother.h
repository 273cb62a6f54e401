#pragma once
#include <optional>

namespace Game {

// A mode that plays somebody else's shots again, with that player's things.
class IPlaysForAnother {
public:
    virtual ~IPlaysForAnother() = default;
    // The highest division of a league: by it some places for pins are open. None of a record that does not tell it.
    virtual std::optional<int> maxDivisionReached() const = 0;
};

}
