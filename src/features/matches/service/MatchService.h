/*
 * Keeps what the client knows of the player's matches and invitations behind one service
 * interface. Several subscribers can listen to a match, but one session at a time is followed, and
 * its events are buffered while a hold is on. All of this is plain shared state without a lock, so
 * calls and pushes have to come on one thread.
 */
#pragma once
#include "account/UserServiceApi.h"
#include "core/events/EventHub.h"
#include "features/matches/MatchServiceApi.h"
#include "features/matches/MatchUserData.h"
#include "models/SidebandData.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class MatchService final : public Object, public MatchServiceApi {
public:
    MatchService();
    Promise<std::shared_ptr<MatchInfo>> getMatchInfoByToken(const std::string& matchToken) override;
    Promise<> rejectMatchInvite(const std::string& userLobbyId) override;
    void acceptMatchInvite(const std::string& userLobbyId) override;
    void deferMatchInvite(const std::string& userLobbyId, const std::string& gameState) override;
    std::optional<std::string> getMatchIdByToken(const std::string& matchToken) const override;
    Promise<> sendUserMatchAction(std::shared_ptr<UserMatchAction> action) override;
    void addMatchEventsSubscriber(const std::string& matchId, Object* subscriber,
                                  std::function<void(const MatchEvents&)> handler, MatchChannel channel) override;
    void removeMatchEventsSubscriber(const std::string& matchId, const Object* subscriber) override;
    void follow(std::shared_ptr<MatchSession> session, std::function<void(const MatchEvents&)> hears) override;
    void askAgain() override;
    void stopFollowing() override;
    // A null session never counts as followed; without the check it would equal the null pointer
    // that stands for following nothing.
    bool isFollowing(const MatchSession* session) const override { return session && followed == session; }
    MatchSessionPointer getFollowed() const override { return followed ? present : nullptr; }
    void holdEvents(bool isHolding) override;
    std::shared_ptr<const UserLobby> getInviteFromFriend(const std::string& friendId) const override;
    bool isDeclined(const std::string& userLobbyId) const override { return lastDeclined == userLobbyId; }

private:
    struct EventsSubscriber {
        Ref<Object> object;
        // Used only to compare addresses, so an entry can be found and removed even when object no
        // longer refers to anything.
        const Object* identity;
        std::function<void(const MatchEvents&)> handler;
    };
    struct Subscribers {
        // Kept from the first subscriber, because leaving takes a different command for each
        // channel.
        MatchChannel channel{};
        // Replaced, never changed: subscribers leave while they are being told.
        std::shared_ptr<const std::vector<EventsSubscriber>> list;
    };

    // Notes what the player has told the server of the match, for crash reports. Never throws.
    static void leaveBreadcrumb(const UserMatchAction& action);
    const MatchTicket* findTicket(const std::string& matchToken) const;
    void listen(const std::string& matchId, MatchChannel channel);
    void deliver(const std::vector<std::shared_ptr<MatchEvent>>& events);
    void hear(const MatchEvents& events);
    void updateTickets(const std::shared_ptr<MatchUserData>& tickets);
    void receiveInvite(std::shared_ptr<const UserLobby> lobby);
    void removeInvite(const std::string& userLobbyId);

    ConnectionServiceApi& connection;
    UserServiceApi& users;
    std::map<std::string, Subscribers> matchEventSubscribers;  // by match
    // By token.
    std::map<std::string, Promise<std::string>> pendingMatchIdPromises;
    std::shared_ptr<MatchSession> present;  // the last one that was followed
    // Null or equal to present.get(), which keeps the session alive; stopping clears this pointer
    // but leaves present.
    const MatchSession* followed = nullptr;
    std::function<void(const MatchEvents&)> presentHears;
    // Having a value means that events are being held, even while the list is still empty.
    std::optional<MatchEvents> heldEvents;
    // Tells the whole log so far, while hear publishes only the newly kept events.
    Published<MatchSessionUpdatedEvent> sessionUpdated{[this](auto& tell) {
        if (present) tell({{}, present, present->log.events()});
    }};
    UserLobbies matchInvitesReceived;
    std::string lastDeclined;  // of the player's own
    // Tells all invites held, while a push publishes just the lobbies it brought.
    Published<MatchInvitesReceivedEvent> matchInvites{[this](auto& tell) { tell({{}, matchInvitesReceived}); }};
};

}
