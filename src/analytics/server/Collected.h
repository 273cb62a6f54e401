#pragma once
#include "analytics/CollectorCommands.h"
#include "server/GameServer.h"

// What the collector knows of people, and how a browser shows it to the people who make the game.
namespace Game {

// What analytics know of a person, by the person's id. The platform's keep a record of their own, by `onPlatform`.
struct ProductProfile {
    static std::string onPlatform(const std::string& person) { return person + " platform"; }
    Json properties = Json::object();
    double charged = 0;  // dollars
    static void describe(Fields<ProductProfile>& f) {
        f("properties", &ProductProfile::properties), f("charged", &ProductProfile::charged);
    }
};

// How long the player's game has taken to start the last time.
struct StartTimes {
    static constexpr std::size_t most = 100, longest = 200;  // steps; bytes
    TimingManager::TimingResults results;
    static void describe(Fields<StartTimes>& f) { f("results", &StartTimes::results); }
};

// Who has signed in lately, the latest first. To look through all players would take too long.
struct LatelyHere {
    static constexpr std::size_t most = 100;
    std::vector<std::string> ids;
    static void describe(Fields<LatelyHere>& f) { f("ids", &LatelyHere::ids); }
};

std::string pageOfLatelyHere(GameServer& server);                   // with links to all other pages
std::string pageOfSteps(GameServer& server);                        // how far newcomers come
std::string pageOf(GameServer& server, const std::string& person);  // all that is known of one

// Told when an account ends, for each device that only this player has used lately.
struct DeviceForgotten {
    const std::string& device;
};

// A link to the page of one player, by an id that this server has made.
std::string linkToPlayer(GameServer& server, const std::string& playerId);

}
