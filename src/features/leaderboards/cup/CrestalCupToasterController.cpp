/*
 * Runs the button on the home screen that leads to the cup. An updated cup arrives as an event,
 * which renews the picture, the lock, the place and the time; the periodic ping renews just the
 * time. updateUI determines isAccessible first, because the timer and the place both depend on it.
 * A tap checks the access again and either opens the cup screen or explains why it is locked.
 */
#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/CrestalCupServiceApi.h"
#include "features/leaderboards/CrestalCupWindows.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "models/User.h"
#include "net/PeriodicPing.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/GameColors.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

namespace Game {

namespace {

constexpr float lockedAlpha = 0.7f;

// Place 10 is still gold, 11 to 50 are silver and 51 is bronze. The 0 of a cup not seen yet also
// falls under gold.
const char* themeOf(int placement) {
    if (placement <= 10) return "gold";
    return placement <= 50 ? "silver" : "bronze";
}

// The cup opens with the second division.
bool isCupOpenToPlayer() {
    const auto& divisions = getService<LeagueServiceApi>().getLeagueDivisions();
    const auto reached =
        std::ranges::find(divisions, player().leagueUserData->maxDivisionIdReached, &LeagueDivisionDefn::id);
    // Relies on the list being in order from the first division up. A division that is not in the
    // list counts as locked, just like the first one.
    return reached != divisions.end() && reached != divisions.begin();
}

// The way from home to the cup: how long it runs and where the player stands. Locked in the first division.
class CrestalCupToasterController final : public Component {
public:
    void goToCrestalCup() {
        // Asks afresh instead of using isAccessible, which is renewed only when a cup event comes.
        if (!isCupOpenToPlayer()) {
            UIManager::instance()->openGenericPopup(translate("crestalCup", "alert-locked-title"),
                                                    translate("crestalCup", "alert-locked-body"));
            return;
        }
        FlowManager::instance()
            ->loadFrontEndScreen(crestalCupTrophyScreen, CrestalCupScreenLoadData{player().id})
            .catchError(tellFailure);
        // Sent without waiting for the screen to load; a tap on the locked button returns earlier
        // and is not counted.
        AnalyticsUtils::post("enter-menu", {{"MENU", "CRESTAL_CUP"}, {"LOCATION_OPENED", "toaster"}});
    }

    void created() override {
        hear<UserCrestalCupUpdatedEvent>(this, [this](const UserCrestalCupUpdatedEvent& event) {
            const auto& cups = event.crestalCupUserData;
            // Set before the two calls below, which both read it. Without cup data the entry is
            // cleared, so an old cup does not linger.
            activeCupEntry = cups ? cups->activeEntry : std::nullopt;
            loadToasterImages();
            updateUI();
        });
        // Nothing but the remaining time changes between cup events, so the ping leaves the
        // picture and the place alone.
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
    }

    static void describe(Fields<CrestalCupToasterController>& f) {
        using T = CrestalCupToasterController;
        f("timer", &T::timer), f("placementLabel", &T::placementLabel), f("placementSceneNode", &T::placementSceneNode);
        f("cautionSceneNode", &T::cautionSceneNode), f("lockIcon", &T::lockIcon), f("lockCanvasGrp", &T::lockCanvasGrp);
        f("placementColor", &T::placementColor), f("backgroundImage", &T::backgroundImage);
        f.method("goToCrestalCup", &T::goToCrestalCup);
    }

private:
    void loadToasterImages() {
        const std::string picture = activeCupEntry ? activeCupEntry->toasterImageUrl : "";
        // Stores the new address and compares it with the old one in one step, so an event that
        // brings the same picture does not load it again.
        if (std::exchange(shownPicture, picture) == picture) return;
        if (picture.empty()) return backgroundImage->setToDefaultImage();
        backgroundImage->setImageUrl(picture).ifPossible();  // when it fails, the default picture stays
    }

    void updateUI() {
        // Must come first: setupPlacementLabel and updateTimer use the result.
        isAccessible = isCupOpenToPlayer();
        lockIcon->setActive(!isAccessible);
        lockCanvasGrp->setAlpha(isAccessible ? 1 : lockedAlpha);
        // Without a running cup the old end time stays, and so the timer says that the cup is
        // complete instead of that one starts soon.
        if (activeCupEntry) activeCupExpireTime = activeCupEntry->endTime;
        const bool isNew = !player().clientSettings->hasViewedCrestalCup;
        const int place = activeCupEntry ? activeCupEntry->crestalCupRank : 0;
        // Rank 12 is shown as 12. Rank 0 gives the caution mark if the player has never viewed the
        // cup, and hides everything if they have.
        setupPlacementLabel(place > 0 || isNew ? std::optional(place) : std::nullopt);
        updateTimer();
    }

    void updateTimer() {
        const auto text = [](const char* key) { return translate("crestalCup", key); };
        // The order sets the priority: the lock hides any time, and a missing end time has to be
        // caught before it is dereferenced below.
        if (!isAccessible) return timer->setText(text("toaster-locked"));
        if (!activeCupExpireTime) return timer->setText(text("toaster-start-soon"));
        const Duration left = *activeCupExpireTime - TimeUtil::now();
        // A cup that ends at this very moment already counts as complete, so the time shown is
        // always above zero.
        timer->setText(left <= Duration()
                           ? text("toaster-complete")
                           : text("toaster-end-noRep") + " " + TimeUtilFormatter::timeRemainingFormat(left));
    }

    // None hides it, 0 marks a cup not seen yet.
    void setupPlacementLabel(std::optional<int> placement) {
        placementSceneNode->setActive(isAccessible && placement.has_value());
        // Beyond this point the placement has a value, as the node is switched on only with one.
        if (!placementSceneNode->isActive()) return;
        const bool hasPlace = *placement >= 1;
        placementLabel->node().setActive(hasPlace);
        // The label and the caution mark exclude each other; whichever applies, the other is
        // switched off, since the node is reused for later cups.
        cautionSceneNode->setActive(!hasPlace);
        if (hasPlace) placementLabel->setText(CrestalCupUtils::placementOrdinalFormatter(placement), Marks::Read);
        placementColor->setColor(GameColors::getThemeByName(themeOf(*placement)).backgroundColor);
    }

    std::optional<CrestalCupEntry> activeCupEntry;
    std::optional<Instant> activeCupExpireTime;  // also of the one that is over, until the next
    // False until the first cup event, so a ping that comes earlier shows the locked text.
    bool isAccessible = false;
    std::string shownPicture;

    Ref<Label> timer, placementLabel;
    Ref<Node> placementSceneNode, cautionSceneNode, lockIcon;
    Ref<CanvasGroup> lockCanvasGrp;
    Ref<Face> placementColor;
    Ref<WebImage> backgroundImage;
};
const ComponentClass<CrestalCupToasterController> toasterClass("CrestalCupToasterController");

}

}
