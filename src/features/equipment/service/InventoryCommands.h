#pragma once
#include "features/equipment/PinServiceApi.h"
#include "models/Inventory.h"
#include "net/commands/ClientCommand.h"

namespace Game {

// Each answer also brings what has changed in the player's inventory. A command for something that the player may not
// do changes nothing, and is answered all the same.
struct UpgradeClubCommand : ClientCommand {
    struct Params {
        std::string clubId;
        int level = 0;  // the one to reach, so that a command that comes twice is paid once
        static void describe(auto& f) { f("clubId", &Params::clubId), f("level", &Params::level); }
    };
    struct Result {
        std::shared_ptr<InventoryClub> updatedInventoryClub;  // none for a club that the player does not have
        static void describe(auto& f) { f("updatedInventoryClub", &Result::updatedInventoryClub); }
    };
};

// What the next shot is played with. It waits for no other answer, since the shot doesn't either.
struct GearChoice : ClientCommand {
    static constexpr bool goesAtOnce = true;
};

struct SelectClubCommand : GearChoice {
    struct Params {
        std::string clubId;
        static void describe(auto& f) { f("clubId", &Params::clubId); }
    };
};

struct SelectBallCommand : GearChoice {
    struct Params {
        std::string ballId, from;
        static void describe(auto& f) { f("ballId", &Params::ballId), f("from", &Params::from); }
    };
};

struct SelectPinCommand : GearChoice {
    struct Params {
        std::optional<std::string> pinId;  // none empties the place
        int slotIndex = 0;
        static void describe(auto& f) { f("pinId", &Params::pinId), f("slotIndex", &Params::slotIndex); }
    };
};

struct GetPropPinResultsCommand : ClientCommand {
    static constexpr Kind kind = Question;
    struct Params {
        std::string matchId;
        int holeIndex = 0, stageIndex = 0;
        static void describe(auto& f) {
            f("matchId", &Params::matchId), f("holeIndex", &Params::holeIndex), f("stageIndex", &Params::stageIndex);
        }
    };
    struct Result {
        std::vector<PropPinResult> propPinResults;
        static void describe(auto& f) { f("propPinResults", &Result::propPinResults); }
    };
};

}
