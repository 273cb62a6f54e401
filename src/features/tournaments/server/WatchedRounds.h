#pragma once
#include "features/replay/server/SpectatorPage.h"
#include "features/tournaments/server/TournamentEntries.h"
#include "features/tournaments/server/TournamentTables.h"

namespace Game {

// A resident's round, as players watch it, from the start of the resident's present hole. The balls fly as they were
// recorded, in as many strokes as the table has for the resident, and each hole ends when it ends in the table.
class ResidentRoundStream final : public WatchedResident {
public:
    ResidentRoundStream(GameServer& server, TournamentTables& tables, TournamentGroup group, int stage,
                        const ResidentRound& round)
        : server(server), tables(tables), group(std::move(group)), stage(stage), round(round) {}

    SpectatorStreamPackets until(Instant when) override;

private:
    struct Due {
        Instant when;
        std::function<std::shared_ptr<SpectatorStreamPacket>()> make;
    };
    void begin();
    void prepare(std::size_t hole);
    void playHole(std::size_t hole, Instant from);
    void add(Instant when, std::shared_ptr<SpectatorStreamPacket> packet);
    void tell(Instant when, std::shared_ptr<ReplayGameAction> action);
    std::shared_ptr<SpectatorStreamPacket> standings();
    float secondsOfRound(Instant when) const;

    GameServer& server;
    TournamentTables& tables;
    const TournamentGroup group;
    const int stage;
    const ResidentRound round;
    std::shared_ptr<Inventory> inventory;
    std::vector<Due> due;  // of the present hole, in order
    std::size_t next = 0, nextHole = 0;
};

// Who may watch whose round of a tournament. All others may watch a player who is in a round. A player who is in none may
// watch one golfer: another player, or else a resident, of the player's own division if one of them is on the course.
class WatchedRounds {
public:
    struct Watching {
        std::string featured;  // the golfer; empty when there is nobody to watch
        std::set<std::string> spectators;
        bool operator==(const Watching&) const = default;
    };

    WatchedRounds(GameServer& server, TournamentPlans& plans, TournamentTables& tables, TournamentEntries& entries);
    Watching of(ServerPlayer& player, const TournamentPointer& tournament);

private:
    void letWatch(const WatchAsked& asked);
    std::set<std::string> othersThan(const std::string& id) const;
    const std::vector<std::string>& playersIn(const Tournament& tournament);
    std::string residentIn(ServerPlayer& player, const TournamentPointer& tournament, int stage);
    std::string residentOf(const TournamentGroup& group, int stage);

    GameServer& server;
    TournamentPlans& plans;
    TournamentTables& tables;
    TournamentEntries& entries;
    std::map<std::string, std::string> residents;             // who is watched, by group and stage
    std::map<std::string, std::vector<std::string>> playing;  // by tournament, at `playersSeenAt`
    Instant playersSeenAt{};
};

}
