#include "features/matches/server/MatchPage.h"

#include "features/matches/service/MatchCommands.h"
#include "models/FeatureRecords.h"
#include "models/User.h"

namespace Game {

namespace {

// Of a player: the matches that the present run of his client listens to.
struct FollowedMatches {
    std::set<std::string> ids;
    static void describe(Fields<FollowedMatches>& f) { f("ids", &FollowedMatches::ids); }
};

// The way from clients to the page whose match it is.
class MatchPage : public ServerPage {
public:
    explicit MatchPage(GameServer& server) {
        using MatchParams = MatchCommand::Params;
        server.when(PlayerMoment::Came, [](ServerPlayer& player) {
            if (player.has<FollowedMatches>()) player.remove<FollowedMatches>();
        });
        server.on<StartMatchSubscriptionCommand>([&server](ServerCall& call, const MatchParams& params) {
            std::optional<MatchInfo> info;
            server.tell(call, MatchAsked{params.matchId, info});
            if (!info) return MatchSubscriptionCommand::Result{false};
            call.player.change<FollowedMatches>().ids.insert(params.matchId);
            SentMatchEvents missed;
            server.tell(call, MatchFollowed{params.matchId, missed});
            tellMatch(server, params.matchId, {call.player.id}, missed);
            return MatchSubscriptionCommand::Result{true};
        });
        server.on<StopMatchSubscriptionCommand>([&server](ServerCall& call, const MatchParams& params) {
            const bool wasThere = call.player.change<FollowedMatches>().ids.erase(params.matchId);
            if (wasThere) server.tell(call, MatchLeft{params.matchId});
            return MatchSubscriptionCommand::Result{wasThere};
        });
        server.on<GetMatchInfoCommand>([&server](ServerCall& call, const MatchParams& params) {
            std::optional<MatchInfo> info;
            server.tell(call, MatchAsked{params.matchId, info});
            if (!info) throw ServerRefusal("INVALID_DATA", "no match " + params.matchId);
            return *info;
        });
        server.on<ProcessUserMatchActionCommand>(
            [&server](ServerCall& call, const ProcessUserMatchActionCommand::Params& params) {
                const auto& action = params.action;  // none of a kind that this server does not know
                if (action && (action->userId == call.player.id || dynamic_cast<BotShotListAction*>(action.get())))
                    server.tell(call, MatchActed{action});
                return Empty();
            });
    }
};
const ServerPageClass<MatchPage> matchPage;

}

void takeStanding(MatchPlayerInfo& info, const Map<int, TourEntry>& entries) {
    for (auto& [tour, entry] : entries) {
        info.trophies[tour] = entry.trophies;
        info.totalMaxTrophies += entry.maxTrophies;
    }
}

MatchPlayerInfo matchPlayerOf(ServerPlayer& player, bool usesMasteryPin) {
    const User& user = player.get<User>();
    MatchPlayerInfo info{.userId = player.id, .botConfig = {}, .inventory = user.inventory->clone()};
    if (user.h2hUserData) takeStanding(info, user.h2hUserData->entries);
    if (usesMasteryPin && user.courseMastery) info.masteryPinTier = user.courseMastery->masteryPinTier;
    return info;
}

void openMatchTicket(ServerCall& call, MatchTicket ticket) {
    auto& tickets = call.player.change<User>().matchUserData;
    if (!tickets) tickets = std::make_shared<MatchUserData>();
    tickets->activeMatches[ticket.token] = ticket;
    call.sideband().matchUserData = tickets;
}
void closeMatchTicket(ServerCall& call, const std::string& token) {
    auto& tickets = call.player.change<User>().matchUserData;
    if (!tickets) tickets = std::make_shared<MatchUserData>();
    tickets->activeMatches.erase(token);
    call.sideband().matchUserData = tickets;
}

bool isListening(ServerPlayer& player, const std::string& matchId) {
    return player.get<FollowedMatches>().ids.contains(matchId);
}

void tellMatch(GameServer& server, const std::string& matchId, const std::vector<std::string>& userIds,
               const SentMatchEvents& events) {
    if (events.empty()) return;
    MatchEventsMessage message;
    message.events = events;
    for (auto& event : message.events) event->matchId = matchId;
    for (auto& id : userIds)
        if (ServerPlayer* player = server.findPlayer(id); player && isListening(*player, matchId))
            player->push<MatchTopic>(message);
}

}
