#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "features/replay/list/ReplayScreenController.h"
#include "models/User.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/widgets/BadgeController.h"

namespace Game {

namespace {

// The button that leads from home to the kept shots (Components/ReplaysButton).
struct ReplaysButton final : Component {
    void open() {
        if (auto* flow = FlowManager::instance()) flow->loadFrontEndScreen(replayScreen).catchError(tellFailure);
    }
    static void describe(Fields<ReplaysButton>& f) { f.method("open", &ReplaysButton::open); }
};
const ComponentClass<ReplaysButton> replaysButtonClass("ReplaysButton");

// Shows how many kept shots the player has not watched, or a dot until the player has opened the list once. It counts
// anew when a screen is shown, because shots are kept while the badge is out of sight.
class ReplayBadgeController final : public BadgeController {
public:
    void created() override {
        BadgeController::created();
        count();
    }
    static void describe(Fields<ReplayBadgeController>& f) { f.inherit<BadgeController>(); }

private:
    void handleOnViewDidShow(UIView&) override { count(); }
    void count() {
        const auto* users = serviceIfAny<UserServiceApi>();
        const auto user = users ? users->getUser() : nullptr;
        if (!user) return setAmount(0);
        const GlobalSettings& seen = *user->clientSettings;
        if (seen.unseenReplays.empty() && !seen.hasViewedReplays)
            setNew();
        else
            setAmount(int(seen.unseenReplays.size()));
    }
};
const ComponentClass<ReplayBadgeController> replayBadgeClass("ReplayBadgeController");

}

}
