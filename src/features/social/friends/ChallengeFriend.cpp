/*
 * Takes the player from a friend's name to a lobby shared with that friend. `challengeFriend`
 * opens the choice of a tour, and the choice made there leads to `goToLobby`, which asks the
 * server for a lobby and opens its screen. Two things are kept in the world between these steps:
 * the tour screen, and a count of the lobbies asked for, by which a late answer can tell whether
 * it is still the latest.
 */
#include "features/social/friends/ChallengeFriend.h"

#include "account/UserServiceApi.h"
#include "app/FatalMessageManager.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/h2h/H2HServiceApi.h"
#include "features/h2h/MatchScreens.h"
#include "features/matches/MatchServiceApi.h"
#include "features/social/FriendWindows.h"
#include "features/social/SocialUserData.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/UIManager.h"

namespace Game {

// The screen for choosing a tour, when it was opened for a match with a friend. It is opened for other matches, too.
struct TourForFriend {
    Ref<UIView> screen;
    int lobbiesAsked = 0;  // so far, of the server
};

// If the player has gone on meanwhile, the friend is not kept waiting either. The server itself ends a lobby when it is
// asked for the next one, or gives the same one again.
static void goToLobby(const std::string& friendId, const std::string& status,
                      const std::shared_ptr<const H2HConfigItem>& tour, CurrencyType currency, bool usingMasteryPin) {
    // The currency decides which of the tour's two prices is the fee: sponsorship tickets take
    // `sponsorshipCost`, anything else `friendChallengeCoinCost`.
    const bool isTicket = currency == CurrencyType::SponsorshipTicketsH2H;
    const CurrencyPrice fee{float(isTicket ? tour->sponsorshipCost : tour->friendChallengeCoinCost), currency};
    auto* interface = UIManager::instance();
    // Taken before the server is asked. If it is empty when the answer comes, the player has left.
    const Ref<Object> place = UIManager::placeOfPlayer();
    int& asked = World::current().part<TourForFriend>().lobbiesAsked;
    // This request's own number, while `asked` goes on counting through the reference.
    const int number = ++asked;
    lockedWhile("FRIEND_LOBBY_LOCK", getService<H2HServiceApi>().initiateFriendMatch(*tour, friendId, fee, status))
        .then(interface,
              [=, &asked](const std::string& userLobbyId) {
                  if (!place) {
                      // Only the latest request may turn its lobby down. If request 1 is answered
                      // after request 2 was sent, 1 is not 2 and the lobby is left alone, since
                      // request 2 may have been given the same one.
                      if (number == asked) getService<MatchServiceApi>().rejectMatchInvite(userLobbyId).ifPossible();
                      return;
                  }
                  interface->getUILayer(LayerType::Popups)->unloadAndHideAllViews();
                  openWindow(friendsLobbyScreen, {.h2hConfigItem = tour,
                                                  .currencyType = currency,
                                                  .opponentUserId = friendId,
                                                  .rematchMatchId = {},
                                                  .userLobbyId = userLobbyId,
                                                  .usingMasteryPin = usingMasteryPin});
              })
        .catchError(place.get(), [interface](const Failure&) {
            // A fatal message that is already up must not be joined by a second popup.
            if (const auto* fatal = FatalMessageManager::instance(); fatal && fatal->busy()) return;
            interface->openGenericPopup(translate("common", "alert"), translate("friends", "error-already-in-match"));
        });
}

bool challengeFriend(const std::string& friendId, const std::string& name, bool isOnline) {
    auto* interface = UIManager::instance();
    if (getService<MatchServiceApi>().getInviteFromFriend(friendId)) {
        interface->openGenericPopup(translate("friends", "challenge-cannot-create-title"),
                                    translate("friends", "challenge-cannot-create-body", {{"user", name}}));
        return false;
    }
    TourSelectionData choice;
    choice.isFriendTourSelection = true;
    // Called when a tour is picked, so it holds copies. The friend's status is the one from the
    // moment of the invitation, even if it changes while the player chooses.
    choice.onItemSelected = [friendId, status = std::string(isOnline ? "online" : "offline")](
                                const auto& tour, CurrencyType currency, bool usingMasteryPin) {
        goToLobby(friendId, status, tour, currency, usingMasteryPin);
    };
    loadWindow(tourSelectionScreen, choice)
        .then(interface, [](const Ref<UIView>& screen) { World::current().part<TourForFriend>().screen = screen; })
        .ifPossible();
    // True means that the choice of a tour is being opened. There is no lobby yet, and the player
    // may still turn back.
    return true;
}

// Adds friendly matches and matches for trophies together and leaves ties out: 3 and 2 wins
// against 1 and 0 losses give "5 – 1".
std::string winsAndLosses(const std::string& friendId) {
    const auto* stats = player().friendChallenge->stats.get(friendId);
    if (!stats) return "0 – 0";
    return std::to_string(stats->wins + stats->winsForTrophies) + " – " +
           std::to_string(stats->losses + stats->lossesForTrophies);
}

// The screen is remembered once it has loaded, so this is false while it loads. The reference may
// remain after the screen has closed, hence the second test.
bool isChoosingTourForFriend() {
    const auto& screen = World::current().part<TourForFriend>().screen;
    return screen && screen->isShowing;
}

}
