#pragma once
#include "server/GameServer.h"

// Anybody can make guests without end, and each may keep something. So guests are newcomers until they have finished a
// hole or secured their account, and there is room for a limited number of newcomers: a further one takes the place of
// the oldest. What all players share is not theirs to use up, either, nor is the room for connections.
namespace Game {

struct Newcomers {
    static constexpr std::size_t most = 500;
    std::vector<std::string> ids;  // the oldest first
    static void describe(Fields<Newcomers>& f) { f("ids", &Newcomers::ids); }

    static bool contain(GameServer& server, const std::string& playerId) {
        const auto& ids = server.shared().get<Newcomers>().ids;
        return std::ranges::count(ids, playerId) > 0;
    }
    static void add(GameServer& server, const std::string& playerId) {
        server.shared().change<Newcomers>().ids.push_back(playerId);
    }
    static void remove(GameServer& server, const std::string& playerId) {
        if (!contain(server, playerId)) return;
        std::erase(server.shared().change<Newcomers>().ids, playerId);
        if (ServerPlayer* player = server.findPlayer(playerId)) player->keepPlace();
    }
    // Who is there beside this player, and may play with them at any moment. Newcomers are busy with their first hole.
    static std::vector<ServerPlayer*> othersThan(GameServer& server, const std::string& playerId) {
        auto others = server.connectedPlayers();
        const auto& ids = server.shared().get<Newcomers>().ids;
        const std::set<std::string> newcomers(ids.begin(), ids.end());
        std::erase_if(others, [&](auto* other) { return other->id == playerId || newcomers.contains(other->id); });
        return others;
    }
    // Who has to go before another one comes, if anybody: the oldest of those who are not there, if there is one.
    static std::string leaving(GameServer& server) {
        const auto& ids = server.shared().get<Newcomers>().ids;
        if (ids.size() < most) return {};
        std::set<std::string> present;
        for (const ServerPlayer* player : server.connectedPlayers()) present.insert(player->id);
        const auto away = std::ranges::find_if(ids, [&](auto& id) { return !present.contains(id); });
        return away == ids.end() ? ids.front() : *away;
    }
};

}
