#pragma once

namespace Game {

// What the window at BlueprintPaths::MissionsPurchasePassModal opens with: it sells the pass of the season that runs.
struct SeasonPassLoadData {
    enum class Offers { Pass, PassWithRanks, Both } type = Offers::Both;
};

}
