#pragma once
#include "features/battles/server/BattleField.h"
#include "features/replay/server/SpectatorPage.h"

namespace Game {

// A resident in a battle, as players see it who watch: the running stage from its beginning on, and each stage after
// it, until the resident is out. The balls are those of the table, and they fly at the times that it gives.
class ResidentBattleStream final : public WatchedResident {
public:
    ResidentBattleStream(GameServer& server, BattleField& field, BattlePointer battle, std::string matchId,
                         const Resident& golfer)
        : server(server), field(field), battle(std::move(battle)), matchId(std::move(matchId)), golfer(golfer) {}

    SpectatorStreamPackets until(Instant when) override;  // none before the battle has begun

private:
    struct Due {
        Instant when;
        std::shared_ptr<SpectatorStreamPacket> packet;
    };
    void begin(const BattleMatch& match);
    void playStage(const BattleMatch& match);
    void playBalls(const BattleMatch& match, const std::vector<BattleField::ResidentBall>& balls);
    ReplayShotData recordOf(const BattleMatch& match, const BattleField::ResidentBall& ball) const;
    // `late`: so much later than the table has it.
    void tellPoints(const BattleField::ResidentBall& ball, const ReplayShotData& shot, Duration late,
                    std::vector<int>& best);
    void endStage(const BattleMatch& match);
    void add(Instant when, std::shared_ptr<SpectatorStreamPacket> packet) { due.push_back({when, std::move(packet)}); }
    template <class Action>
    Action& tell(Instant when);

    GameServer& server;
    BattleField& field;
    const BattlePointer battle;
    const std::string matchId;
    const Resident& golfer;
    std::shared_ptr<Inventory> inventory;  // none before the first packet
    Instant start{};                       // the actions' times count from here
    std::vector<Due> due;                  // of the present stage, in order
    std::size_t next = 0;
    int stage = -1;
    bool isStageOver = false;
};

}
