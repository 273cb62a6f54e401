#pragma once
#include "features/battles/server/BattleStars.h"

namespace Game {

// Which battles players see: those they have entered, and the ones to come. They are taken from the calendar, and each
// player is told when something has changed for them.
class BattleSchedule {
public:
    static constexpr std::string_view chatBegins = "battle-lobby-";  // a lobby's chat; the battle's id follows
    static constexpr Duration latestStart = 30s;                     // later than this, a battle counts as missed
    static constexpr Duration leastInLobby = 5s;

    BattleSchedule(GameServer& server, BattlePlans& plans, BattleStars& stars)
        : server(server), plans(plans), stars(stars) {}

    // The battle that can be entered now. There is always one: when it begins early, another one takes its time.
    BattlePointer openBattle();
    BattleState stateOf(const Battle& battle);
    Instant startOf(const Battle& battle);
    // For a tester: the open battle begins after this wait. If nobody is in it by then, the calendar counts again.
    void arrange(Duration wait);
    std::optional<Instant> arrangedStart(const Battle& battle);  // none when the calendar counts

    // The battle without what its places pay: the client asks for that.
    std::shared_ptr<BattleInfo> asSeenBy(ServerPlayer& player, const BattlePointer& battle);

    void begin(ServerPlayer& player);  // whose client knows nothing yet
    void forget(const std::string& userId) { told.erase(userId); }
    bool isTold(const std::string& userId) const { return told.contains(userId); }
    void tellAll();  // everybody who is connected

private:
    struct Shown {
        BattlePointer battle;
        std::string signature;  // changes when clients have to hear of it
    };
    struct Told {  // what a client has heard since it was started
        std::string signature;
        std::map<std::string, std::string> changing;  // by battle, where the client has the configuration
    };
    const BattleLobby& lobbyOf(const Battle& battle) { return server.shared().get<BattleLobby>(battle.id); }
    std::string whatChanges(const Battle& battle);  // of its configuration, but for the featured players
    Shown shown(const BattlePointer& battle);
    bool isInList(const Battle& battle);  // as one to come
    std::vector<Shown> upcoming();        // the same for everybody
    std::vector<BattlePointer> withStars();
    std::vector<BattlePointer> latelyOver(ServerPlayer& player);
    bool isOver(const Battle& battle);
    void tell(ServerPlayer& player, const std::vector<Shown>& toCome);

    GameServer& server;
    BattlePlans& plans;
    BattleStars& stars;
    std::map<std::string, Told> told;
};

}
