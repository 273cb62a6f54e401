#pragma once
#include "server/GameServer.h"

// Anybody can make guests without end, and each may keep something. So guests are newcomers until they have finished a
// hole or secured their account, and there is room for a limited number of newcomers: a further one takes the place of
// another one. What all players share is not theirs to use up, either, nor is the room for connections.
namespace Game {

struct Newcomers {
    static constexpr std::size_t most = 500;
    std::vector<std::string> ids;  // the oldest first
    std::set<std::string> begun;   // those of them who would lose something: a lesson, or a shot in a match
    static void describe(Fields<Newcomers>& f) { f("ids", &Newcomers::ids), f("begun", &Newcomers::begun); }

    static bool contain(GameServer& server, const std::string& playerId) {
        const auto& ids = server.shared().get<Newcomers>().ids;
        return std::ranges::count(ids, playerId) > 0;
    }
    static void add(GameServer& server, const std::string& playerId) {
        server.shared().change<Newcomers>().ids.push_back(playerId);
    }
    static void remove(GameServer& server, const std::string& playerId) {
        if (!contain(server, playerId)) return;
        auto& all = server.shared().change<Newcomers>();
        std::erase(all.ids, playerId), all.begun.erase(playerId);
        if (ServerPlayer* player = server.findPlayer(playerId)) player->keepPlace();
    }
    static void noteBeginning(GameServer& server, const std::string& playerId) {
        if (contain(server, playerId) && !server.shared().get<Newcomers>().begun.contains(playerId))
            server.shared().change<Newcomers>().begun.insert(playerId);
    }
    // Who is there beside this player, and may play with them at any moment. Newcomers are busy with their first hole.
    static std::vector<ServerPlayer*> othersThan(GameServer& server, const std::string& playerId) {
        auto others = server.connectedPlayers();
        const auto& ids = server.shared().get<Newcomers>().ids;
        const std::set<std::string> newcomers(ids.begin(), ids.end());
        std::erase_if(others, [&](auto* other) { return other->id == playerId || newcomers.contains(other->id); });
        return others;
    }
    // Who has to go before another one comes, if anybody: one who is not there rather than one who is, then one who has
    // nothing to lose, and of several the oldest. When all are there and have begun, it is the other one who is kept out.
    static std::string leaving(GameServer& server) {
        constexpr Duration aMoment = std::chrono::minutes(1);  // in which a lost connection comes back
        const auto& [ids, begun] = server.shared().get<Newcomers>();
        if (ids.size() < most) return {};
        std::set<std::string> present;
        for (const ServerPlayer* player : server.connectedPlayers(aMoment)) present.insert(player->id);
        const auto rank = [&](auto& id) { return std::pair(present.contains(id), begun.contains(id)); };
        const std::string& first = *std::ranges::min_element(ids, {}, rank);
        if (rank(first) == std::pair(true, true))
            throw KeptOut("SERVER_FULL", "too many newcomers play their first hole");
        return first;
    }
};

}
