#include "features/battles/server/BattleStars.h"

#include "features/battles/server/ResidentBattleStream.h"

namespace Game {

std::string BattleStars::View::text() const {
    std::string all = isSpectator ? "watches" : "";
    for (auto& id : featured) all += " " + id;
    return all;
}

const BattleEntry* BattleStars::entryOf(ServerPlayer& player, const Battle& battle) const {
    const auto& data = player.get<User>().battleUserData;
    return data ? data->activeEntries.get(battle.id) : nullptr;
}

BattleStars::View BattleStars::seenBy(ServerPlayer& player, const Battle& battle) {
    if (!battle.plan->isWithStars) return {};
    const BattleEntry* entry = entryOf(player, battle);
    const DivisionType division = entry ? entry->division : highestDivisionOf(server, player);
    View view{.featured = {}, .isSpectator = !entry};
    const auto& entrants = server.shared().get<BattleLobby>(battle.id).entrants;
    const auto first =
        std::ranges::find_if(entrants, [&](auto& entrant) { return !entry || entrant.division == division; });
    const bool isSelf = first != entrants.end() && first->userId == player.id;
    if (first != entrants.end() && !isSelf) view.featured.push_back(first->userId);
    if (const std::string& resident = starOf(battle, division); !resident.empty()) view.featured.push_back(resident);
    if (isSelf && server.connectedPlayers().size() > 1) view.featured.push_back(player.id);
    return view;
}

bool BattleStars::isWatched(const Battle& battle, DivisionType division) {
    return battle.plan->isWithStars && std::ranges::any_of(server.connectedPlayers(), [&](ServerPlayer* player) {
               return !entryOf(*player, battle) && highestDivisionOf(server, *player) == division;
           });
}

std::string BattleStars::letWatch(ServerCall& call, const BattlePointer& battle, const WatchAsked& asked) {
    if (!battle->plan->isWithStars) return {};
    if (!server.shared().get<BattleLobby>(battle->id).hasBegun) {
        if (!std::ranges::count(seenBy(call.player, *battle).featured, asked.userId)) return {};
        return letWatch(battle, highestDivisionOf(server, call.player), asked);
    }
    for (auto& division : battle->config->divisions) {
        const std::string id = BattleReferee::idOf(battle->id, division.divisionType);
        if (!server.shared().has<BattleMatch>(id)) continue;
        const BattleMatch& match = server.shared().get<BattleMatch>(id);
        const bool isHere = std::ranges::count(match.residents, asked.userId) ||
                            std::ranges::count(match.players, asked.userId, &BattlePlayer::userId);
        const bool isOut = !match.complete.empty() && !match.complete.back().isAdvancing(asked.userId);
        if (isHere && !isOut && !match.isOver) return letWatch(battle, division.divisionType, asked);
    }
    return {};
}
// Makes the stream of a resident who is watched. Players' own clients send theirs.
std::string BattleStars::letWatch(const BattlePointer& battle, DivisionType division, const WatchAsked& asked) {
    const std::string matchId = BattleReferee::idOf(battle->id, division);
    asked.isPlaying = true;
    if (const Resident* golfer = findResident(server, asked.userId))
        asked.resident = std::make_unique<ResidentBattleStream>(server, field, battle, matchId, *golfer);
    return matchId;
}

const std::string& BattleStars::starOf(const Battle& battle, DivisionType division) {
    constexpr std::size_t mostKnown = 64;
    static const std::string none;
    if (!battle.plan->isWithStars) return none;
    if (residents.size() > mostKnown) residents.clear();
    auto& chosen = residents[battle.id + std::string(enumText(division))];
    if (!chosen.empty()) return chosen;
    if (const Resident* star = BattleField::starOf(server, battle, division)) chosen = star->id;
    return chosen;
}

}
