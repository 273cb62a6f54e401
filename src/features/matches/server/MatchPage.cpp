/*
 * Receives clients' match commands and hands them on through server.tell(), whose handlers answer
 * by filling references to local variables. The matches a player listens to are kept in two sets
 * in the player's state, one for each topic. follow() and leave() change these sets, and
 * tellMatch() reads them to decide who gets a message and on which topic.
 */
#include "features/matches/server/MatchPage.h"

#include "features/battles/BattleMatchEvents.h"
#include "features/equipment/CourseMasteryUserData.h"
#include "features/matches/MatchCommands.h"
#include "features/matches/MatchUserData.h"
#include "models/User.h"
#include "server/ChangeRecord.h"

namespace Game {

namespace {

// The matches that the present run of a player's client listens to. Part of the player's state.
struct FollowedMatches {
    std::set<std::string> ids, battles;  // those of the second list on the topic of battles
    static void describe(Fields<FollowedMatches>& f) {
        f("ids", &FollowedMatches::ids), f("battles", &FollowedMatches::battles);
    }
};

// Passes what clients ask and do to the page whose match it is.
class MatchPage : public ServerPage {
public:
    explicit MatchPage(GameServer& server) {
        using MatchParams = MatchCommand::Params;
        // Ids left from the run before would make isListening() true for a client that has not
        // asked yet.
        server.when(PlayerMoment::Came, [](ServerPlayer& player) {
            if (player.has<FollowedMatches>()) player.remove<FollowedMatches>();
        });
        server.on<StartMatchSubscriptionCommand>([&server](ServerCall& call, const MatchParams& params) {
            return MatchSubscriptionCommand::Result{follow(server, call, params.matchId, &FollowedMatches::ids)};
        });
        server.on<StopMatchSubscriptionCommand>([&server](ServerCall& call, const MatchParams& params) {
            return MatchSubscriptionCommand::Result{leave(server, call, params.matchId, &FollowedMatches::ids)};
        });
        using BattleParams = BattleSubscriptionCommand::Params;
        server.on<SubscribeBattleEventsCommand>([&server](ServerCall& call, const BattleParams& params) {
            return battleAnswer(follow(server, call, params.matchId, &FollowedMatches::battles));
        });
        server.on<UnsubscribeBattleEventsCommand>([&server](ServerCall& call, const BattleParams& params) {
            return battleAnswer(leave(server, call, params.matchId, &FollowedMatches::battles));
        });
        server.on<GetMatchInfoCommand>([&server](ServerCall& call, const MatchParams& params) {
            std::optional<MatchInfo> info;
            // The result is read right after this, so a handler has to fill it before tell()
            // returns. If none does, it stays empty and the client gets a refusal.
            server.tell(call, MatchAsked{params.matchId, info});
            if (!info) throw ServerRefusal("INVALID_DATA", "no match " + params.matchId);
            return *info;
        });
        server.on<ProcessUserMatchActionCommand>(
            [&server](ServerCall& call, const ProcessUserMatchActionCommand::Params& params) {
                // A null action, or one in another user's name that is not a BotShotListAction, is
                // dropped without an error: the client gets the same empty answer.
                const auto& action = params.action;  // none of a kind that this server does not know
                if (action && (action->userId == call.player.id || dynamic_cast<BotShotListAction*>(action.get())))
                    server.tell(call, MatchActed{action});
                return Empty();
            });
    }

private:
    using Followed = std::set<std::string> FollowedMatches::*;

    // Serves both topics, with `list` picking the set to change. A match without info returns
    // false before the player's state is touched.
    static bool follow(GameServer& server, ServerCall& call, const std::string& matchId, Followed list) {
        std::optional<MatchInfo> info;
        server.tell(call, MatchAsked{matchId, info});
        if (!info) return false;
        (call.player.change<FollowedMatches>().*list).insert(matchId);
        // The id has to be in the set by now, because tellMatch() sends only to players whose sets
        // have it. Inserted later, the missed events would not be sent.
        SentMatchEvents missed;
        server.tell(call, MatchFollowed{matchId, missed});
        tellMatch(server, matchId, {call.player.id}, missed);
        return true;
    }
    static bool leave(GameServer& server, ServerCall& call, const std::string& matchId, Followed list) {
        // erase() gives 1 or 0, so a second stop for the same match returns false and sends no
        // MatchLeft.
        const bool wasThere = (call.player.change<FollowedMatches>().*list).erase(matchId);
        if (wasThere) server.tell(call, MatchLeft{matchId});
        return wasThere;
    }
    static BattleSubscriptionCommand::Result battleAnswer(bool isDone) {
        BattleSubscriptionCommand::Result answer;
        if (!isDone) answer.exception = ServiceException{"no such battle", "INVALID_DATA", ""};
        return answer;
    }
};
const ServerPageClass<MatchPage> matchPage;

}

// Overwrites the trophies of each tour but adds to totalMaxTrophies: entries with maxTrophies of
// 300 and 500 raise the total by 800, and a second call on the same info would raise it again.
void takeStanding(MatchPlayerInfo& info, const Map<int, TourEntry>& entries) {
    for (auto& [tour, entry] : entries) {
        info.trophies[tour] = entry.trophies;
        info.totalMaxTrophies += entry.maxTrophies;
    }
}

// The user must have an inventory. Without h2hUserData or courseMastery, the fields that these
// would fill keep their defaults.
MatchPlayerInfo matchPlayerOf(ServerPlayer& player, bool usesMasteryPin) {
    const User& user = player.get<User>();
    MatchPlayerInfo info{.userId = player.id, .botConfig = {}, .inventory = user.inventory->clone()};
    if (user.h2hUserData) takeStanding(info, user.h2hUserData->entries);
    if (usesMasteryPin && user.courseMastery) info.masteryPinTier = user.courseMastery->masteryPinTier;
    return info;
}

// A ticket whose token is already in the list replaces the earlier one.
void openMatchTicket(ServerCall& call, MatchTicket ticket) {
    changeRecord(call, &User::matchUserData).activeMatches[ticket.token] = ticket;
}
void closeMatchTicket(ServerCall& call, const std::string& token) {
    changeRecord(call, &User::matchUserData).activeMatches.erase(token);
}

bool isListening(ServerPlayer& player, const std::string& matchId) {
    const auto& followed = player.get<FollowedMatches>();
    return followed.ids.contains(matchId) || followed.battles.contains(matchId);
}

void tellMatch(GameServer& server, const std::string& matchId, const std::vector<std::string>& userIds,
               const SentMatchEvents& events) {
    if (events.empty()) return;
    MatchEventsMessage message;
    message.events = events;
    // Copying the list copied only pointers, so this writes the id into the caller's own events.
    for (auto& event : message.events) event->matchId = matchId;
    for (auto& id : userIds) {
        // An id without a player is passed over. A player with the match in both sets gets the
        // message twice, once on each topic.
        ServerPlayer* player = server.findPlayer(id);
        if (!player) continue;
        const auto& followed = player->get<FollowedMatches>();
        if (followed.ids.contains(matchId)) player->push<MatchTopic>(message);
        if (followed.battles.contains(matchId)) player->push<BattleTopic>(message);
    }
}

}
