/*
 * Opens the player's ball collection and keeps the button's look in step with events. Settings
 * tell whether the collection has been viewed, school updates whether it is unlocked, and ball
 * selections which picture to show. The last known answer about the visit is stored, so that
 * either of the first two events can work out the badge anew.
 */
#include "assets/WebImage.h"
#include "core/events/Hear.h"
#include "features/equipment/BallWindows.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "models/UserEvents.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

// A button that leads to the player's own balls: Components/BallCollectionButton. It has a badge until the first visit.
// With a picture `ball` it shows the ball in play.
class BallCollectionButton final : public Component {
public:
    void open() {
        // The button stays in place while the collection is locked, so the press itself has to be
        // checked.
        if (!passesSchool(QSchoolUnlock::BallCollection)) return;
        openWindow(ballCollectionScreen);
    }
    void created() override {
        hear<GlobalSettingsUpdatedEvent>(this, [this](const GlobalSettingsUpdatedEvent& event) {
            // An event without settings counts as nothing new, which keeps the badge off.
            isNew = event.globalSettings && !event.globalSettings->hasViewedBallCollection;
            showBadge();
        });
        hear<QSchoolUpdatedEvent>(this, [this](const QSchoolUpdatedEvent&) { showBadge(); });
        // Without a picture the ball event isn't subscribed to, which is why the handler below can
        // use it unchecked.
        if (!ball) return;
        hear<InventoryBallSelectedEvent>(this, [this](const InventoryBallSelectedEvent& event) {
            if (event.inventoryBall)
                GolfUIUtil::loadBallImageSetDefaultOnFail(event.inventoryBall->ballId, ball.get()).ifPossible();
            else
                ball->setToDefaultImage();
        });
    }
    static void describe(Fields<BallCollectionButton>& f) {
        f("badge", &BallCollectionButton::badge);
        f.optional("ball", &BallCollectionButton::ball);
        f.method("open", &BallCollectionButton::open);
    }

private:
    // A collection that is new but still locked gets no badge, as a press wouldn't lead there yet.
    void showBadge() { badge->setActive(isNew && isUnlockedBySchool(QSchoolUnlock::BallCollection)); }
    bool isNew = false;
    Ref<Node> badge;
    Ref<WebImage> ball;
};
const ComponentClass<BallCollectionButton> ballCollectionButtonClass("BallCollectionButton");

}

}
