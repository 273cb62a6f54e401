#pragma once
#include "net/commands/ClientCommand.h"

namespace Game {

// For testers: things of the player's, named by `valueType`. That is a CurrencyType, or one of these with an id as
// `subType`; of a bag that is its BagType. To others they change nothing.
namespace FakeRewardTypes {
inline constexpr const char *club = "club", *ball = "ball", *pin = "pin", *bag = "bag";
}

template <class Amount>
struct FakeRewardParams {
    std::string valueType, subType;
    Amount amount = 0;
    static void describe(Fields<FakeRewardParams>& f) {
        f("valueType", &FakeRewardParams::valueType), f("subType", &FakeRewardParams::subType);
        f("amount", &FakeRewardParams::amount);
    }
};
struct FakeRewardCommand : ClientCommand {
    using Params = FakeRewardParams<std::int32_t>;
};  // so many more
struct SetUserValueCommand : ClientCommand {
    using Params = FakeRewardParams<std::int64_t>;
};  // so many in all

}
