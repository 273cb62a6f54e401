#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: gives or takes things that the player owns, named by `valueType`. That is a CurrencyType, or one of
// these with an id as `subType`; for a bag, `subType` is its BagType. For players who are not testers nothing changes.
namespace FakeRewardTypes {
inline constexpr const char *club = "club", *ball = "ball", *pin = "pin", *bag = "bag";
}

template <class Amount>
struct FakeRewardParams {
    std::string valueType, subType;
    Amount amount = 0;
    static void describe(auto& f) {
        f("valueType", &FakeRewardParams::valueType), f("subType", &FakeRewardParams::subType);
        f("amount", &FakeRewardParams::amount);
    }
};
// Gives the player so many more.
struct FakeRewardCommand : ClientCommand {
    using Params = FakeRewardParams<std::int32_t>;
};
// Gives the player so many in all.
struct SetUserValueCommand : ClientCommand {
    using Params = FakeRewardParams<std::int64_t>;
};

}
