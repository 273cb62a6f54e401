/*
 * Offers a button that opens the news screen and a badge that counts what waits there. The badge
 * listens to three events: two bring lists that it keeps, the third only makes it look at the
 * player's grants again. After each of them it builds the whole list of ids anew and hands it to
 * its base class. When the news screen is shown or hidden, the badge marks its entries as seen.
 */
#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "features/news/MessagingServiceApi.h"
#include "features/news/inbox/NewsScreenController.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// The button on the home screen that leads to the news: Components/NewsButton.
struct NewsButton final : Component {
    void open() {
        AnalyticsUtils::post("enter-menu", {{"MENU", "news"}});
        if (auto* flow = FlowManager::instance())  // which tells the player when there is no way there
            flow->loadFrontEndScreen(newsScreen).catchError(tellFailure);
    }
    static void describe(Fields<NewsButton>& f) { f.method("open", &NewsButton::open); }
};
const ComponentClass<NewsButton> newsButtonClass("NewsButton");

// Counts the news, letters and gifts that the player has not seen.
class NewsBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        hear<MessagingUpdatedEvent>(this, [this](const MessagingUpdatedEvent& event) {
            // Kept, because the other two events do not bring the news, yet each count needs them.
            messages = event.messages;
            count();
        });
        hear<UserMessagingUpdatedEvent>(this, [this](const UserMessagingUpdatedEvent& event) {
            letters = event.messages;
            count();
        });
        hear<GlobalRewardsToClaimUpdatedEvent>(this, [this](const GlobalRewardsToClaimUpdatedEvent&) { count(); });
    }
    static void describe(Fields<NewsBadgeController>& f) { f.inherit<BadgeController>(); }

private:
    void count() {
        // Gathers ids and not just a number: two news, a grant with the id 42 and one letter give
        // four entries, the grant as "42".
        std::vector<std::string> ids;
        for (auto& message : messages)
            if (std::dynamic_pointer_cast<NewsMessageItem>(message) ||
                std::dynamic_pointer_cast<RewardMessageItem>(message))
                ids.push_back(message->id);
        for (auto& grant : player().rewards->rewardsToClaim)
            if (std::ranges::count(giftReasons, grant->reason)) ids.push_back(std::to_string(grant->grantId));
        for (auto& letter : letters) ids.push_back(letter.id);
        setAmountIfNeeded("NewsBadge", ids);
    }
    void handleOnViewDidShow(UIView& view) override { seen(view); }
    void handleOnViewHide(UIView& view) override { seen(view); }
    // Called for views of all kinds, so the type is tested first: other screens leave the badge as
    // it is.
    void seen(const UIView& view) {
        if (dynamic_cast<const NewsScreenController*>(&view)) markSeen(true);
    }

    MessagingUpdatedEvent::Messages messages;
    std::vector<UserMessageItem> letters;
};
const ComponentClass<NewsBadgeController> newsBadgeClass("NewsBadgeController");

}

}
