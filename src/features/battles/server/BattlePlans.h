#pragma once
#include "models/BattleConfig.h"
#include "server/Calendar.h"

// Which battles there are: content/events/battles.json and its README say it.
namespace Game {

struct BattlePlan {                             // what a series brings
    Map<std::string, std::string> name;         // by language
    std::vector<BattleConfig::HoleInfo> holes;  // one for each stage
    std::vector<int> cutLines;                  // likewise: how many go on
    // By place; coins are thousandths of the division's purse.
    std::vector<BagRewardPreview::RewardDefn> prizes;
    Map<DivisionType, int> purses;
    bool isWithStars = false;  // some of those who play are featured, and others may watch them
    BattleConfig config;       // all else
    static void describe(Fields<BattlePlan>& f);
};

// One that takes place, or has, or will.
struct Battle {
    std::string id;                              // the same for ever
    std::shared_ptr<const BattleConfig> config;  // it begins at its `startTime`, unless somebody enters before
    const BattlePlan* plan;

    const BattleConfig::DivisionConfig* division(DivisionType type) const;  // or none
    int stages() const { return int(config->stages.size()); }
};
using BattlePointer = std::shared_ptr<const Battle>;

// By the calendar one battle begins after the other. When one begins early, since somebody has entered it, another one
// takes its time, and so on: `nextAt` counts them.
class BattlePlans {
public:
    explicit BattlePlans(GameServer& server);

    BattlePointer find(const std::string& id);  // none of a series that is gone
    BattlePointer nextAfter(Instant when, int earlyOnes = 0);
    // Those with featured players have an hour of their own: one that begins early has no other in its place.
    BattlePointer nextWithStars(Instant after);

private:
    std::optional<Calendar<BattlePlan>::Run> next(Instant after, bool isWithStars) const;
    BattlePointer made(const Calendar<BattlePlan>::Run& run, int earlyOnes);

    GameServer& server;
    Calendar<BattlePlan> calendar;
    std::map<std::string, BattlePointer> known;
};

}
