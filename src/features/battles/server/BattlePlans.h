#pragma once
#include "models/BattleConfig.h"
#include "server/Calendar.h"
#include "server/Ground.h"

// Which battles there are, as content/events/battles.json lists them. The README beside it explains the file.
namespace Game {

struct BattlePlan {                             // a series of battles
    Map<std::string, std::string> name;         // by language
    std::vector<BattleConfig::HoleInfo> holes;  // one for each stage
    std::vector<int> cutLines;                  // likewise: how many go on
    // By place; coins are thousandths of the division's purse.
    std::vector<BagRewardPreview::RewardDefn> prizes;
    Map<DivisionType, int> purses;
    bool isWithStars = false;  // some of those who play are featured, and others may watch them
    BattleConfig config;       // everything else
    static void describe(Fields<BattlePlan>& f);
};

// One battle: past, running, or still to come.
struct Battle {
    std::string id;  // the same for ever
    // It begins at its `startTime`, unless somebody enters before.
    std::shared_ptr<const BattleConfig> config;
    const BattlePlan* plan;  // the same one as long as nothing changes in the battle
    Ground ground;           // the newest one, until somebody enters

    const BattleConfig::DivisionConfig* division(DivisionType type) const;  // or none
    const BattleConfig::StageConfig& stage(DivisionType type, int index) const {
        return division(type)->stages.at(std::size_t(index));
    }
    int stages() const { return int(config->stages.size()); }
};
using BattlePointer = std::shared_ptr<const Battle>;

// In the calendar one battle begins after the other. When a battle begins early, because somebody has entered it,
// another one takes its time, and so on: `earlyOnes` counts them.
class BattlePlans {
public:
    explicit BattlePlans(GameServer& server);

    void whenWritten(std::function<void()> hearer) { calendar.follow(std::move(hearer)); }  // by the host, anew
    BattlePointer find(const std::string& id);  // none if the host has called it off
    void keepGround(const Battle& battle);      // when somebody enters, or it begins
    BattlePointer nextAfter(Instant when);
    BattlePointer nextToBegin();  // leaves out those that have begun already
    // Battles with featured players have an hour of their own: when one begins early, no other one takes its time.
    BattlePointer nextWithStars(Instant after);

private:
    enum class Stars { None, Featured };
    std::optional<Calendar<BattlePlan>::Run> next(Instant after, Stars stars) const;
    BattlePointer battle(Calendar<BattlePlan>::Run run, int earlyOnes);
    BattlePointer made(const Calendar<BattlePlan>::Run& run, int earlyOnes);

    GameServer& server;
    Calendar<BattlePlan> calendar;
    std::map<std::string, BattlePointer> known;
};

}
