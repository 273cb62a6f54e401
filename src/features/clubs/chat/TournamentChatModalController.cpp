/*
 * Keeps a chat window in step with the player's membership, and provides the button that opens it.
 * Both listen for changes of the player's club data. The screen compares the active club with
 * `shown`, closes the old chat, fetches the new club and opens its chat when the answer arrives;
 * the button merely appears or disappears.
 */
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "engine/interface/Button.h"
#include "features/clubs/ChatView.h"
#include "features/clubs/GuildServiceApi.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"
#include "ui/views/ViewExample.h"

// Shows the chat of the player's club during a round.
namespace Game {

namespace {

class TournamentChatModalController final : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        hear<GuildUserDataUpdatedEvent>(this, [this](const GuildUserDataUpdatedEvent&) { showClubChat(); });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    static void describe(Fields<TournamentChatModalController>& f) {
        f.inherit<UIScreen>();
        f("title", &TournamentChatModalController::title);
        f("clubChatView", &TournamentChatModalController::clubChatView);
    }

private:
    // A player who is removed from the club can read no further, even in the middle of a sentence.
    void showClubChat() {
        const std::string active = player().guildUserData->activeGuild;
        // Other changes of the membership data leave an open chat as it is.
        if (active == shown) return;
        if (clubChatView->getInitStatus()) clubChatView->unInit();
        // Set before the request, so that the answer can be checked against it and a further event
        // for the same club does not ask again.
        shown = active;
        if (active.empty()) return;
        getService<GuildServiceApi>()
            .getGuildInfo(active)
            .then(this,
                  [this](const GuildInfoPointer& club) {
                      // Drops late answers. If the player moves from club A to B before A's
                      // answer, its id no longer matches; if they move on to A again, the second
                      // answer for A finds the chat already open.
                      if (club->id != shown || clubChatView->getInitStatus()) return;
                      title->setText(club->name);
                      clubChatView->init(club);
                  })
            .catchError(tellFailure);
    }
    Ref<Label> title;
    Ref<ClubChatView> clubChatView;
    std::string shown;  // the club
};
const ComponentClass<TournamentChatModalController> tournamentChatModalClass("TournamentChatModalController");

constexpr Window<> tournamentChatModal{"Blueprints/Screens/Chat/TournamentChatModal"};
const ViewExample tournamentChatExample(tournamentChatModal);

// The button that opens this chat, for members of a club. This component stands on the element around the button.
class ClubChatButton final : public Component {
public:
    void open() { openWindow(tournamentChatModal); }
    void created() override {
        hear<GuildUserDataUpdatedEvent>(this, [this](const GuildUserDataUpdatedEvent&) {
            // Switches the button's node and not this component's own, which stands around it and
            // stays on to hear the next change.
            chatButton->node().setActive(getService<GuildServiceApi>().isUserInGuild());
        });
    }
    static void describe(Fields<ClubChatButton>& f) {
        f("chatButton", &ClubChatButton::chatButton);
        f.method("open", &ClubChatButton::open);
    }

private:
    Ref<Button> chatButton;
};
const ComponentClass<ClubChatButton> clubChatButtonClass("ClubChatButton");

}

}
