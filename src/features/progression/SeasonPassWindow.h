#pragma once

namespace Game {

// What the window at BlueprintPaths::MissionsPurchasePassModal opens with. The window sells the pass of
// the present season.
struct SeasonPassLoadData {
    enum class Offers { Pass, PassWithRanks, Both } type = Offers::Both;
};

}
