#pragma once
#include "features/battles/server/BattleField.h"
#include "features/matches/server/MatchReferee.h"
#include "server/OneByOne.h"

namespace Game {

// How a player stands in a running stage; null for somebody who is not in it.
std::shared_ptr<BattleStageRankingUpdatedEvent> rankingOf(const BattleStageLeaderboard& table, int stage,
                                                          const std::string& userId);

// Judges one division of a battle, stage by stage. Nobody waits for anybody: the clock of a stage is the same for all,
// and the residents' shots are known from its beginning.
class BattleReferee final : public MatchReferee {
public:
    static constexpr std::string_view idBegins = "battle-";
    static std::string idOf(const std::string& battleId, DivisionType division) {
        return std::string(idBegins) + battleId + "-" + std::string(enumText(division));
    }

    struct Finished {  // somebody's battle is over
        BattlePlayer* player;
        int stage;  // the last one that they played; the battle may have gone on since
        bool isFinalStage;
    };

    BattleReferee(GameServer& server, BattleField& field, BattlePointer its, const std::string& matchId);
    bool isOver() const override { return battleMatch.isOver; }
    MatchInfo info() const override;
    Ground ground() const override { return battle.ground; }
    void follow(const std::string& userId, SentMatchEvents& missed) override;
    void hasRead(const std::string&) override {}  // the player's ticket ends with the battle
    void moveAlong(Duration lost) override;

    void begin();
    // Does what is due by now. What fails for one player is left out by `apart`, and the battle goes on.
    std::vector<Finished> goOn(OneByOne& apart);
    static Instant nextDue(const BattleMatch& match, const BattleConfig& config);

    // The shot that has just counted, for those who see it fly.
    std::shared_ptr<BattleUserShotTakenAction> counted;

    std::string winner() const;  // empty before the end

    BattleMatch& battleMatch;

private:
    void giveClock(MatchPlayer&) override {}  // all share the stage's clock
    void afterShot(MatchPlayer& player) override;
    int mostShots() const override { return std::numeric_limits<int>::max(); }
    MatchHoleInfo hole(int index) const override;
    BallPlace placeOf(const MatchPlayer& player, const HoleInPlay& played) const override;
    GearUsedUp useGear(ServerCall& call) override;
    void show(const std::shared_ptr<UserShotTakenAction>& shot) override;
    void keep(const SentMatchEvents&) override {}  // the match itself is enough to tell them again

    void beginStage(int stage, Instant start);
    bool runStage(OneByOne& apart, std::vector<Finished>& finished);
    bool closeStage();
    void openWindow(MatchPlayer& player) const;
    bool isAnybodyAwaited(const BattleClock& clock);
    std::vector<Finished> endStage(OneByOne& apart);
    std::shared_ptr<BattleStageStartedEvent> stageStarted(const BattleStageLeaderboard& table,
                                                          const std::string& userId) const;
    std::shared_ptr<BattleStageInputStartedEvent> inputStarted() const;
    std::shared_ptr<BattleStageResultsEvent> results() const;
    void tell(const std::vector<std::string>& userIds, std::shared_ptr<MatchEvent> event) const;
    std::vector<std::string> everybody() const;
    void announce(std::string_view line, Instant when) const;
    void announceShot(const BattlePlayer& player) const;
    template <class E>
    std::shared_ptr<E> made() const {
        auto event = MatchReferee::made<E>();
        if constexpr (std::is_base_of_v<BattleStageEvent, E>) event->stageIndex = battleMatch.stage;
        return event;
    }
    const BattleConfig::DivisionConfig& division() const { return *battle.division(battleMatch.division); }
    const BattleConfig::StageConfig& stage() const { return battle.stage(battleMatch.division, battleMatch.stage); }

    BattleField& field;
    const BattlePointer its;
    const Battle& battle;
};

}
