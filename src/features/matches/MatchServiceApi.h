#pragma once
#include <functional>

#include "core/events/EventBus.h"
#include "core/events/EventHub.h"
#include "engine/async/Promise.h"
#include "features/matches/MatchSession.h"

namespace Game {

// A friend's invitation to a match.
struct UserLobby {
    static constexpr auto unknownType = UnknownType::ReadAsBase;
    std::string id, creatorUserId;
    Instant createTime{};
    Map<std::string, std::string> matchTokens, gameStates;  // by user; a token only for who has it, once they are in
    std::set<std::string> rejectedUserIds;                  // who does not want to, for now
    bool locked = false;
    bool isNew = true;  // not an earlier one that has changed

    virtual ~UserLobby() = default;
    static void describe(Fields<UserLobby>& f);
};
struct FriendMatchLobby : UserLobby {
    std::string friendUserId, matchConfigId, matchId;
    static void describe(Fields<FriendMatchLobby>& f);
};
using UserLobbies = std::vector<std::shared_ptr<const UserLobby>>;

// Invitations that have come. A new subscriber hears of all that are still open.
struct MatchInvitesReceivedEvent : EventHubEvent {
    UserLobbies matchInvites;
};

// There is a match to play here, or something has happened in it; its log has that already. A new subscriber hears of
// the present match.
struct MatchSessionUpdatedEvent : EventHubEvent {
    MatchSessionPointer matchSession;
    std::vector<MatchEventPointer> matchEvents;  // none: the match was just found; new subscribers get all so far
};
// Somebody has done something in that match: another player, or the local one.
struct GameUserMatchActionEvent : EventBase {
    explicit GameUserMatchActionEvent(std::shared_ptr<const UserMatchActionEvent> event)
        : userMatchActionEvent(std::move(event)) {}
    std::shared_ptr<const UserMatchActionEvent> userMatchActionEvent;  // always with an action
};

// The way to the matches on the server, for all kinds of them: it tells what happens there, and sends what the player
// does.
class MatchServiceApi {
public:
    using MatchEvents = std::vector<MatchEventPointer>;

    virtual ~MatchServiceApi() = default;
    // Waits until the server has found a place for the player. Rejected for a token that the player's document does not
    // list, or no longer lists.
    virtual Promise<std::shared_ptr<MatchInfo>> getMatchInfoByToken(const std::string& matchToken) = 0;
    virtual Promise<> rejectMatchInvite(const std::string& userLobbyId) = 0;  // or takes the player's own back
    virtual void acceptMatchInvite(const std::string& userLobbyId) = 0;  // no longer holds it; joining is another step
    virtual void deferMatchInvite(const std::string& userLobbyId, const std::string& gameState) = 0;
    virtual std::optional<std::string> getMatchIdByToken(const std::string& matchToken) const = 0;
    // Settled when the server has the action, also after a lost connection. A shot arrives even if the game is killed
    // meanwhile.
    virtual Promise<> sendUserMatchAction(std::shared_ptr<UserMatchAction> action) = 0;

    // --- the match that is being played here, one at a time
    // From now on the session's log gets all that happens in the match, and `hears` is told what has just come. This
    // ends by itself with the match.
    virtual void follow(std::shared_ptr<MatchSession> session, std::function<void(const MatchEvents&)> hears) = 0;
    virtual void askAgain() = 0;  // what has happened so far, when nothing of it has come
    virtual void stopFollowing() = 0;
    virtual bool isFollowing(const MatchSession* session) const = 0;  // no longer when it is over, or was left
    virtual MatchSessionPointer getFollowed() const = 0;              // or none
    // Whether another one was followed since. The late answer of a server must not take its place.
    bool isFollowingAnotherThan(const MatchSessionPointer& before) const {
        const auto now = getFollowed();
        return now && now != before;
    }
    // Holds events back while the server is asked for the next match, which ends this one. If the holding ends without
    // another match, the events that have come meanwhile are told; after the next follow() they never are.
    virtual void holdEvents(bool isHolding) = 0;

    // --- any other
    // With the first subscriber, the server tells all that has happened so far, then each event as it comes. A
    // subscriber that is destroyed hears no more, but the server goes on telling.
    virtual void addMatchEventsSubscriber(const std::string& matchId, Object* subscriber,
                                          std::function<void(const MatchEvents&)> handler,
                                          MatchChannel channel = MatchChannel::Matches) = 0;
    virtual void removeMatchEventsSubscriber(const std::string& matchId, const Object* subscriber) = 0;
    virtual std::shared_ptr<const UserLobby> getInviteFromFriend(const std::string& friendId) const = 0;  // or none
    // Whether the friend has said no to the player's own invitation. They can be asked again after a minute.
    virtual bool isDeclined(const std::string& userLobbyId) const = 0;
};

}
