/*
 * Connects the player's matches on the server with the game. Event pushes from the match and
 * battle topics go through deliver to the subscribers of each match; the followed match is one
 * such subscriber, whose events pass through hear into its session's log and on to the game.
 * Tickets that arrive with sideband data settle the promises that getMatchInfoByToken left waiting
 * for a match id. Invites are held in a list that pushes and the player's answers change.
 */
#include "features/matches/service/MatchService.h"

#include "core/services/ServiceLocator.h"
#include "features/battles/BattleMatchEvents.h"
#include "features/matches/MatchCommands.h"
#include "features/matches/MatchUserData.h"
#include "net/services/DivoServiceApi.h"
#include "play/input/Golfer.h"

namespace Game {

static const SubtypeOf<UserLobby, FriendMatchLobby> friendMatchLobby("FriendMatchLobby");

void UserLobby::describe(Fields<UserLobby>& f) {
    f("id", &UserLobby::id), f("creatorUserId", &UserLobby::creatorUserId), f("createTime", &UserLobby::createTime);
    f("matchTokens", &UserLobby::matchTokens), f("gameStates", &UserLobby::gameStates);
    f("rejectedUserIds", &UserLobby::rejectedUserIds), f("locked", &UserLobby::locked);
}
void FriendMatchLobby::describe(Fields<FriendMatchLobby>& f) {
    f.inherit<UserLobby>();
    f("friendUserId", &FriendMatchLobby::friendUserId), f("matchConfigId", &FriendMatchLobby::matchConfigId);
    f("matchId", &FriendMatchLobby::matchId);
}

MatchService::MatchService() : connection(getService<ConnectionServiceApi>()), users(getService<UserServiceApi>()) {
    auto& topic = connection.serverProxy()->topic<MatchTopic>();
    for (Topic* its : {&topic, &connection.serverProxy()->topic<BattleTopic>()})
        its->subscribe<MatchEventsMessage>(this, [this](const MatchEventsMessage& push) { deliver(push.events); });
    topic.subscribe<UserLobbyInvitesReceivedMessage>(this, [this](const UserLobbyInvitesReceivedMessage& push) {
        UserLobbies invites(push.userLobbies.begin(), push.userLobbies.end());
        // Null and locked lobbies go first, as receiveInvite dereferences each one. The held list
        // is up to date before listeners are told.
        std::erase_if(invites, [](auto& lobby) { return !lobby || lobby->locked; });
        for (auto& lobby : invites) receiveInvite(lobby);
        if (!invites.empty()) matchInvites.publish({{}, std::move(invites)});
    });
    topic.subscribe<UserLobbyUpdatedMessage>(this, [this](const UserLobbyUpdatedMessage& push) {
        if (!push.userLobby) return;
        push.userLobby->isNew = false;
        if (!push.userLobby->rejectedUserIds.empty()) lastDeclined = push.userLobby->id;
        if (push.userLobby->locked)
            removeInvite(push.userLobby->id);  // withdrawn: that friend can be challenged again
        else if (push.userLobby->creatorUserId != users.getUserId())
            receiveInvite(push.userLobby);
        // Listeners are told of a locked lobby or the player's own as well, though neither is held
        // as an invite.
        matchInvites.publish({{}, {push.userLobby}});
    });
    EventHub::instance()->subscribe<SidebandDataUpdatedEvent>(this, [this](const SidebandDataUpdatedEvent& event) {
        if (event.sidebandData && event.sidebandData->matchUserData) updateTickets(event.sidebandData->matchUserData);
    });
    EventHub::instance()->subscribe<DivoUpdatedEvent>(this, [this](const DivoUpdatedEvent& event) {
        // Without configs or without this entry the rule is switched off, not left as it was.
        const DivoConfig* config = event.configs ? event.configs->get("useOldPuttingLogic") : nullptr;
        World::current().part<Golfer::Rules>().useOldPuttingLogic = config && config->boolVal;
    });
}

// --- events

void MatchService::deliver(const std::vector<std::shared_ptr<MatchEvent>>& events) {
    // One push can mix matches: events A1, B1, A2 reach each subscriber of A as A1, A2 in one
    // call, and those of B as B1. Each match is looked up afresh, since a handler may have removed
    // the subscribers of the next one.
    Map<std::string, MatchEvents> byMatch;
    for (auto& event : events) byMatch[event->matchId].push_back(event);
    for (auto& [matchId, its] : byMatch) {
        const auto found = matchEventSubscribers.find(matchId);
        if (found == matchEventSubscribers.end()) continue;
        // Holding this list keeps it alive while handlers add or remove subscribers; those changes
        // count from the next delivery on.
        const auto present = found->second.list;
        for (auto& subscriber : *present)
            if (subscriber.object) subscriber.handler(its);
    }
}

void MatchService::listen(const std::string& matchId, MatchChannel channel) {
    if (channel == MatchChannel::Battles)
        connection.runCommand<SubscribeBattleEventsCommand>({matchId}).ifPossible();
    else
        connection.runCommand<StartMatchSubscriptionCommand>({matchId}).ifPossible();
}

void MatchService::addMatchEventsSubscriber(const std::string& matchId, Object* subscriber,
                                            std::function<void(const MatchEvents&)> handler, MatchChannel channel) {
    auto& present = matchEventSubscribers[matchId].list;
    // The first subscriber of a match opens the server's subscription; later ones share it, and
    // the channel given by the first stays in force.
    if (!present) {
        matchEventSubscribers[matchId].channel = channel;
        listen(matchId, channel);
    }
    auto changed = present ? std::make_shared<std::vector<EventsSubscriber>>(*present)
                           : std::make_shared<std::vector<EventsSubscriber>>();
    changed->push_back({subscriber, subscriber, std::move(handler)});
    present = std::move(changed);
}

void MatchService::removeMatchEventsSubscriber(const std::string& matchId, const Object* subscriber) {
    const auto found = matchEventSubscribers.find(matchId);
    if (found == matchEventSubscribers.end()) return;
    auto changed = std::make_shared<std::vector<EventsSubscriber>>(*found->second.list);
    const auto its = std::ranges::find(*changed, subscriber, &EventsSubscriber::identity);
    if (its != changed->end()) changed->erase(its);
    if (!changed->empty()) {
        found->second.list = std::move(changed);
        return;
    }
    // Read before the erase, which ends the life of the entry; the channel that opened the
    // subscription has to close it.
    const MatchChannel channel = found->second.channel;
    matchEventSubscribers.erase(found);
    if (channel == MatchChannel::Battles)
        connection.runCommand<UnsubscribeBattleEventsCommand>({matchId}).ifPossible();
    else
        connection.runCommand<StopMatchSubscriptionCommand>({matchId}).ifPossible();
}

// --- the match that is being played here

void MatchService::follow(std::shared_ptr<MatchSession> session, std::function<void(const MatchEvents&)> hears) {
    // Has to come first: stopFollowing takes the match id from the old session in present. Events
    // still held for that match are then dropped, and the hold ends with them.
    stopFollowing();
    heldEvents.reset();
    present = std::move(session);
    followed = present.get();
    presentHears = std::move(hears);
    sessionUpdated.publish({{}, present, {}});
    addMatchEventsSubscriber(
        present->matchInfo->id, this, [this](const MatchEvents& events) { hear(events); }, present->channel);
}

void MatchService::askAgain() {
    // Sends the subscribe command again and leaves the subscriber list alone, so the answers reach
    // hear by the usual path.
    if (followed) listen(present->matchInfo->id, present->channel);
}

void MatchService::stopFollowing() {
    if (std::exchange(followed, nullptr)) removeMatchEventsSubscriber(present->matchInfo->id, this);
}

// Holds do not nest: a second hold changes nothing, and one release ends it.
void MatchService::holdEvents(bool isHolding) {
    if (isHolding && !heldEvents) heldEvents.emplace();
    if (isHolding || !heldEvents) return;
    // The hold is lifted before hear runs, or hear would put these events back into the buffer. If
    // no match is followed any more, they are dropped.
    const MatchEvents meanwhile = *std::exchange(heldEvents, std::nullopt);
    if (followed) hear(meanwhile);
}

void MatchService::hear(const MatchEvents& events) {
    if (heldEvents) {
        heldEvents->insert(heldEvents->end(), events.begin(), events.end());
        return;
    }
    // A copy, since the handlers below may follow another match and so replace present.
    const auto session = present;
    const std::size_t before = session->log.events().size();
    for (auto& event : events) {
        session->log.take(event);
        if (auto action = std::dynamic_pointer_cast<const UserMatchActionEvent>(event); action && action->action)
            eventBus().Publish(GameUserMatchActionEvent(std::move(action)));
    }
    const auto& all = session->log.events();
    // Only what the log has grown by is passed on: if it held 5 events and has 7 after three were
    // taken, the last two go out.
    const MatchEvents kept(all.begin() + std::ptrdiff_t(before), all.end());
    if (kept.empty()) return;
    if (presentHears) presentHears(kept);
    sessionUpdated.publish({{}, session, kept});
    // Handlers may have moved on to another match meanwhile, and that one must not be stopped.
    if (session->log.matchCompleteEvent() && isFollowing(session.get())) stopFollowing();
}

// --- the player's matches

const MatchTicket* MatchService::findTicket(const std::string& matchToken) const {
    const auto user = users.getUser();
    return user ? user->matchUserData->activeMatches.get(matchToken) : nullptr;
}

std::optional<std::string> MatchService::getMatchIdByToken(const std::string& matchToken) const {
    const MatchTicket* ticket = findTicket(matchToken);
    return ticket && !ticket->matchId.empty() ? std::optional(ticket->matchId) : std::nullopt;
}

Promise<std::shared_ptr<MatchInfo>> MatchService::getMatchInfoByToken(const std::string& matchToken) {
    if (!findTicket(matchToken))
        return Promise<std::shared_ptr<MatchInfo>>::rejected(
            std::runtime_error("Unknown match token '" + matchToken + "'"));
    const auto known = getMatchIdByToken(matchToken);
    // While the id is unknown, the first request creates the promise and later ones for this token
    // share it; updateTickets settles it.
    const auto id = known ? Promise<std::string>::resolved(*known) : pendingMatchIdPromises[matchToken];
    return id.then(this, [this](auto& matchId) { return connection.runCommand<GetMatchInfoCommand>({matchId}); })
        .then(this, [](const MatchInfo& info) { return std::make_shared<MatchInfo>(info); });
}

void MatchService::updateTickets(const std::shared_ptr<MatchUserData>& tickets) {
    if (const auto user = users.getUser()) user->matchUserData = tickets;
    // Goes through a copy, because entries are erased on the way. A ticket without a match id
    // keeps its token waiting, one with an id resolves the promise, and a missing ticket rejects
    // it.
    for (auto& [token, id] : std::map(pendingMatchIdPromises)) {
        const MatchTicket* ticket = tickets->activeMatches.get(token);
        if (ticket && ticket->matchId.empty()) continue;
        const auto waiting = id;
        // Erased before it is settled, so that a request made from a callback does not find the
        // old promise.
        pendingMatchIdPromises.erase(token);
        if (ticket)
            waiting.resolve(ticket->matchId);
        else
            waiting.reject(std::runtime_error("Unknown matchToken"));
    }
}

Promise<> MatchService::sendUserMatchAction(std::shared_ptr<UserMatchAction> action) {
    if (!action) return Promise<>::rejected(std::runtime_error("Invalid UserMatchAction"));
    leaveBreadcrumb(*action);
    return connection.runCommand<ProcessUserMatchActionCommand>({std::move(action)}).then(this, [] {});
}

// --- invitations

void MatchService::receiveInvite(std::shared_ptr<const UserLobby> lobby) {
    // Keeps at most one invite per creator: a friend's second challenge replaces the first and
    // moves to the end. getInviteFromFriend can therefore take the first match.
    std::erase_if(matchInvitesReceived,
                  [&](auto& held) { return held->id == lobby->id || held->creatorUserId == lobby->creatorUserId; });
    matchInvitesReceived.push_back(std::move(lobby));
}
void MatchService::removeInvite(const std::string& userLobbyId) {
    std::erase_if(matchInvitesReceived, [&](auto& held) { return held->id == userLobbyId; });
}
// Just takes the invite off the held list; no command is sent. A rejected one, by contrast, stays
// held until the reject command has gone through.
void MatchService::acceptMatchInvite(const std::string& userLobbyId) { removeInvite(userLobbyId); }
Promise<> MatchService::rejectMatchInvite(const std::string& userLobbyId) {
    return connection.runCommand<RejectUserLobbyInviteCommand>({userLobbyId}).then(this, [this, userLobbyId] {
        removeInvite(userLobbyId);
    });
}
void MatchService::deferMatchInvite(const std::string& userLobbyId, const std::string& gameState) {
    connection.runCommand<DeferMatchInviteCommand>({userLobbyId, gameState}).ifPossible();
}
std::shared_ptr<const UserLobby> MatchService::getInviteFromFriend(const std::string& friendId) const {
    const auto found =
        std::ranges::find_if(matchInvitesReceived, [&](auto& held) { return held->creatorUserId == friendId; });
    return found == matchInvitesReceived.end() ? nullptr : *found;
}

}
