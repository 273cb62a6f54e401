/*
 * Works out who is online and tells friends when that changes. A login or a return puts a player
 * into OnlinePlayers. Once a second the players there are looked at, and whoever has had no
 * connection for the length of `shortCut` is taken out again. presenceOf turns this state, or a
 * resident's hours and visits, into what friends see. Since tellFriendsOf asks presenceOf, the
 * state must be written before friends are told.
 */
#include "features/social/server/Friends.h"

#include "analytics/server/PushedLines.h"
#include "features/matches/server/MatchPage.h"
#include "features/social/server/ResidentFriends.h"
#include "features/social/server/Residents.h"
#include "features/social/service/FriendCommands.h"
#include "server/OneByOne.h"

namespace Game {

namespace {

constexpr Duration shortCut = 30s;  // without a connection: friends hear nothing of it
constexpr Duration notesTheTime = 60s;

// In the shared state: players from their login until they have had no connection for a while.
struct OnlinePlayers {
    struct Online {
        bool isShown = true;  // as the player's settings say
        // Set at the first look that finds no connection and cleared when one is back. In between,
        // the player still counts as online.
        std::optional<Instant> lostAt;
        std::string mode;  // see `whatPlays`
        static void describe(Fields<Online>& f) {
            f("isShown", &Online::isShown), f("lostAt", &Online::lostAt), f("mode", &Online::mode);
        }
    };
    Map<std::string, Online> players;
    Instant noted{};  // when the server last noted that it runs
    static void describe(Fields<OnlinePlayers>& f) {
        f("players", &OnlinePlayers::players), f("noted", &OnlinePlayers::noted);
    }
};
struct LastSeen {  // online, as friends know it
    Instant when{};
    static void describe(Fields<LastSeen>& f) { f("when", &LastSeen::when); }
};
struct ResidentVisit {  // in the shared state, by resident: online outside of their hours
    Instant until{};
    static void describe(Fields<ResidentVisit>& f) { f("until", &ResidentVisit::until); }
};

bool wantsToBeSeen(ServerPlayer& player) {
    const auto& settings = player.get<User>().clientSettings;
    return !settings || settings->showOnlineStatus;
}

// The words by which clients put off an invitation; nothing in the menus.
std::string whatPlays(ServerPlayer& player) {
    const auto& tickets = player.get<User>().matchUserData;
    // Passes over matches that the player has a ticket for but is not listening to. The first one
    // left decides: an id that starts with h2h gives in-h2h, one that starts with battle gives
    // in-royale, and others count as tournaments.
    for (auto& [token, ticket] : tickets ? tickets->activeMatches : Map<std::string, MatchTicket>()) {
        if (!isListening(player, ticket.matchId)) continue;
        if (ticket.matchId.starts_with("h2h")) return "in-h2h";
        return ticket.matchId.starts_with("battle") ? "in-royale" : inTournament;
    }
    return {};
}

// When a resident was last online by their own hours.
Instant leftAt(const Resident& resident, Instant now) {
    // Steps back by whole hours until the resident was up in the minute before. At 14:20, for
    // somebody whose hours ended at 11:00, it passes 14:00, 13:00 and 12:00 and stops at 11:00, as
    // they were up at 10:59. It takes at most 24 steps, so it ends even for a resident who is
    // never up.
    Instant hour = std::chrono::floor<std::chrono::hours>(now);
    for (int back = 0; back < 24 && !resident.isUp(hour - 1min); ++back) hour -= std::chrono::hours(1);
    return hour;
}

// Follows who comes and goes, and tells friends.
class PresencePage : public ServerPage {
public:
    explicit PresencePage(GameServer& gameServer) : server(gameServer) {
        server.hear<ResidentComesOnline>([this](ServerCall&, const ResidentComesOnline& deed) {
            server.shared().change<ResidentVisit>(deed.residentId).until = server.now() + deed.stays;
        });
        server.when(PlayerMoment::LoggedIn, [this](ServerPlayer& player) { welcome(player); });
        server.when(PlayerMoment::Returned, [this](ServerPlayer& player) {
            if (online().contains(player.id) || !player.has<User>()) return;
            // With this entry in place, welcome takes the player for one who was there already.
            changeOnline()[player.id];  // a return is not worth a line on the devices of friends
            welcome(player);
        });
        server.when(PlayerMoment::Gone, [this](ServerPlayer& player) { remove(player.id); });
        server.every(1s, [this] { lookAround(); });
    }

private:
    const Map<std::string, OnlinePlayers::Online>& online() const {
        return server.shared().get<OnlinePlayers>().players;
    }
    Map<std::string, OnlinePlayers::Online>& changeOnline() { return server.shared().change<OnlinePlayers>().players; }
    void remove(const std::string& playerId) {
        changeOnline().erase(playerId);
        residentsUp.erase(playerId);
    }

    void welcome(ServerPlayer& player) {
        // Must be read before the entry is written below.
        const bool hasJustCome = !online().contains(player.id);  // not after a short cut
        const bool isShown = wantsToBeSeen(player);
        // Starts afresh, with no lost connection and no mode. The next look fills in the mode, and
        // tells friends of it if the player is shown.
        changeOnline()[player.id] = {.isShown = isShown};
        FriendPresenceUpdatedMessage all;
        // Remembers what this message says about residents, so that tellOfResidents later sends
        // only what differs.
        auto& up = residentsUp[player.id];
        up.clear();
        for (auto& [id, each] : player.get<FriendData>().friends) {
            const PresenceInfo presence = all.updatedPresenceInfo[id] = presenceOf(server, id);
            if (presence.connected && findResident(server, id)) up[id] = presence.mode;
        }
        player.push<FriendTopic>(std::move(all));
        tellFriendsOf(player);
        if (!isShown || !hasJustCome) return;
        for (auto& [id, each] : player.get<FriendData>().friends)
            if (ServerPlayer* other = server.findPlayer(id))
                pushLine(server, *other, PushedLine::FriendOnline, player.get<User>().username);
    }

    void lookAround() {
        if (online().empty()) return;
        // Read before it is renewed below, as it tells when the server last ran. If it says 12:00
        // and the server is back at 12:05, a player who has not returned counts as lost since
        // 12:00. That is more than 30 seconds ago, so they are taken out and, unless they hide,
        // were last seen at 12:00.
        const Instant noted = server.shared().get<OnlinePlayers>().noted;
        // After a restart: players who were online when the server stopped have been gone since then.
        if (std::exchange(hasJustBegun, false))
            for (auto& [id, each] : changeOnline())
                if (!each.lostAt) each.lostAt = noted;
        if (server.now() - noted >= notesTheTime) server.shared().change<OnlinePlayers>().noted = server.now();
        // look may take a player out of the map that this loop walks, so it is handed to laterFor
        // and not called here.
        for (auto& [id, each] : online()) laterFor(server, id, [this](ServerPlayer& player) { look(player); });
    }

    void look(ServerPlayer& player) {
        const auto* known = online().get(player.id);
        if (!known) return;
        // A copy, because remove erases the entry while its values are still needed.
        const OnlinePlayers::Online before = *known;
        const bool isLinked = player.isConnected();
        // A player cut off at 12:00:00 and back at 12:00:20 was never away for friends. Still cut
        // off at 12:00:30, they are taken out and were last seen at 12:00:00.
        if (!isLinked && before.lostAt && server.now() - *before.lostAt >= shortCut) {
            remove(player.id);
            // Somebody who hides leaves without a word, and the time they were last seen stays as
            // it was.
            if (before.isShown) hasGone(player, *before.lostAt);
            return;
        }
        if (isLinked && before.lostAt) changeOnline().at(player.id).lostAt.reset();
        if (!isLinked && !before.lostAt) changeOnline().at(player.id).lostAt = server.now();
        const bool isShown = wantsToBeSeen(player);
        if (isShown != before.isShown) {
            changeOnline().at(player.id).isShown = isShown;
            isShown ? tellFriendsOf(player) : hasGone(player, server.now());
        }
        if (const std::string mode = whatPlays(player); mode != before.mode) {
            // Noted even for those who hide, so that friends see the right mode once they show
            // themselves.
            changeOnline().at(player.id).mode = mode;
            if (isShown) tellFriendsOf(player);
        }
        tellOfResidents(player);
    }

    void hasGone(ServerPlayer& player, Instant when) {
        // Written first, since presenceOf reads it for the message.
        player.change<LastSeen>().when = when;
        tellFriendsOf(player);
    }
    void tellFriendsOf(ServerPlayer& player) {
        FriendPresenceUpdatedMessage message;
        message.updatedPresenceInfo[player.id] = presenceOf(server, player.id);
        for (auto& [id, each] : player.get<FriendData>().friends)
            if (ServerPlayer* present = online().contains(id) ? server.findPlayer(id) : nullptr)
                present->push<FriendTopic>(message);
    }
    // Residents come and go by their hours, and play tournaments.
    void tellOfResidents(ServerPlayer& player) {
        FriendPresenceUpdatedMessage changed;
        auto& up = residentsUp[player.id];
        for (auto& [id, each] : player.get<FriendData>().friends) {
            if (!findResident(server, id)) continue;
            const PresenceInfo presence = presenceOf(server, id);
            const auto known = up.find(id);
            // Skips a resident whose state is as last sent: there with the same mode, or away and
            // not in the list. Whoever is away after this line is in the list, so `known` can be
            // erased.
            if (presence.connected ? known != up.end() && known->second == presence.mode : known == up.end()) continue;
            if (presence.connected)
                up[id] = presence.mode;
            else
                up.erase(known);
            changed.updatedPresenceInfo[id] = presence;
        }
        if (!changed.updatedPresenceInfo.empty()) player.push<FriendTopic>(std::move(changed));
    }

    GameServer& server;
    bool hasJustBegun = true;
    // By player: those whom they see online, and what these do.
    std::map<std::string, std::map<std::string, std::string>> residentsUp;
};
const ServerPageClass<PresencePage> presencePage;

}

PresenceInfo presenceOf(GameServer& server, const std::string& userId) {
    const Instant now = server.now();
    if (const Resident* resident = findResident(server, userId)) {
        const Instant visit = server.shared().get<ResidentVisit>(userId).until;
        const bool isThere = resident->isUp(now) || now < visit;
        // With hours that ended at 11:00 and a visit until 12:30, a friend who looks at 14:20 sees
        // 12:30, the later of the two.
        return {.connected = isThere,
                .mode = isThere && inTournamentUntil(*resident, now) ? inTournament : "",
                .lastSeen = isThere ? now : std::max(leftAt(*resident, now), visit)};
    }
    const auto* online = server.shared().get<OnlinePlayers>().players.get(userId);
    // Players who hide fall through to the answer for those who are away.
    if (online && online->isShown) return {.connected = true, .mode = online->mode, .lastSeen = now};
    ServerPlayer* player = server.findPlayer(userId);
    return {.connected = false, .mode = {}, .lastSeen = player ? player->get<LastSeen>().when : Instant()};
}

}
