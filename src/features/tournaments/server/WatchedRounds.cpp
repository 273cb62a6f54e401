#include "features/tournaments/server/WatchedRounds.h"

#include "features/leaderboards/server/LeagueGroup.h"
#include "features/tournaments/server/ResidentRoundStream.h"

namespace Game {

WatchedRounds::WatchedRounds(GameServer& server, TournamentPlans& plans, TournamentTables& tables,
                             TournamentEntries& entries)
    : server(server), plans(plans), tables(tables), entries(entries) {
    server.hear<WatchAsked>([this](ServerCall&, const WatchAsked& asked) {
        if (asked.mode == GameModeType::Tournament) letWatch(asked);
    });
    server.hear<StreamOffered>([this](ServerCall& call, const StreamOffered& offered) {
        offered.isWanted |= this->entries.refereeOf(call, offered.matchId).has_value();
    });
}

void WatchedRounds::letWatch(const WatchAsked& asked) {
    const auto tournament = plans.find(asked.eventId);
    const auto stage = tournament ? tournament->stageOn(server.now()) : std::nullopt;
    if (!stage) return;
    if (ServerPlayer* player = server.findPlayer(asked.userId)) {
        asked.isPlaying = !entries.roundUnderWay(*player, asked.eventId).empty();
        return;
    }
    for (auto& division : tournament->config->divisions) {
        const TournamentGroup group{tournament, division.divisionType};
        const auto* round = tables.residentRound(group, *stage, asked.userId);
        if (!round || !round->isOn(server.now())) continue;
        asked.isPlaying = true;
        asked.resident = std::make_unique<ResidentRoundStream>(server, tables, group, *stage, *round);
        return;
    }
}

WatchedRounds::Watching WatchedRounds::of(ServerPlayer& player, const TournamentPointer& tournament) {
    const auto stage = tournament->stageOn(server.now());
    if (!stage) return {};
    if (!entries.roundUnderWay(player, tournament->id).empty()) return {player.id, othersThan(player.id)};
    for (auto& id : playersIn(*tournament))
        if (id != player.id) return {id, {player.id}};
    const std::string resident = residentIn(player, tournament, *stage);
    return resident.empty() ? Watching{} : Watching{resident, {player.id}};
}

std::set<std::string> WatchedRounds::othersThan(const std::string& id) const {
    constexpr std::size_t most = 10;  // they stand for all
    std::set<std::string> others;
    for (auto& each : server.playerIds())
        if (each != id && others.size() < most) others.insert(each);
    return others;
}

// Looks them up once for all tournaments and all askers of this moment: there may be hundreds.
const std::vector<std::string>& WatchedRounds::playersIn(const Tournament& tournament) {
    if (std::exchange(playersSeenAt, server.now()) != server.now()) {
        playing.clear();
        for (ServerPlayer* player : server.connectedPlayers()) {
            bool isStreamed = false;
            server.tell(server.callOf(*player), StreamAsked{player->id, isStreamed});
            const auto& data = player->get<User>().tournamentUserData;
            if (!isStreamed || !data) continue;
            for (auto& [id, entry] : data->activeEntries)
                if (const std::string match = entries.roundUnderWay(*player, id);
                    !match.empty() && isListening(*player, match))
                    playing[id].push_back(player->id);
        }
    }
    return playing[tournament.id];
}

std::string WatchedRounds::residentIn(ServerPlayer& player, const TournamentPointer& tournament, int stage) {
    std::vector<DivisionType> wanted{highestDivisionOf(server, player)};
    for (auto& division : tournament->config->divisions) wanted.push_back(division.divisionType);
    for (const DivisionType type : wanted)
        if (tournament->division(type))
            if (const std::string id = residentOf({tournament, type}, stage); !id.empty()) return id;
    return {};
}

// Stays with the same resident until that round is finished.
std::string WatchedRounds::residentOf(const TournamentGroup& group, int stage) {
    std::string& chosen = residents[group.idOf(stage)];
    const auto* round = chosen.empty() ? nullptr : tables.residentRound(group, stage, chosen);
    if (!round || !round->isOn(server.now())) round = tables.onCourse(group, stage, server.now());
    return chosen = round ? round->golfer->id : "";
}

}
