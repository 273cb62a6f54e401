/*
 * Fills the lobby of the cups: a list view that opens the newest cup at first, and the row that
 * shows one cup. A row writes place, points and badge for the whole cup and its two parts, then
 * shows either the final badge or a calendar. When the row has fully opened, the calendar turns by
 * one day. Buttons in the row lead to the leaderboard or ask the screen above for another view of
 * the same cup.
 */
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/cup/CrestalCupListView.h"
#include "features/leaderboards/cup/CrestalCupScreenController.h"
#include "features/leaderboards/cup/CrestalCupUtils.h"
#include "ui/modals/TellFailure.h"
#include "ui/theme/UISounds.h"
#include "ui/views/InputLockManager.h"

namespace Game {

namespace {

// For the whole turn: half of it, 0.2 s, closes the old number and the other half opens the new
// one.
constexpr Seconds pageTurn = 0.4s;

// All cups of a player; the newest one is open.
class CrestalCupLobbyViewController final : public CrestalCupListView {
public:
    // This view stays while the player looks at a part of a cup, and comes back with the same row open. The cup has
    // gone on meanwhile, so the rows are shown anew.
    void afterLoad() override {
        CrestalCupListView::afterLoad();
        showRows();
    }

    static void describe(Fields<CrestalCupLobbyViewController>& f) { f.inherit<CrestalCupListView>(); }

private:
    // Runs only while the list holds no rows, so the showRows after a return does not force the
    // first row open again.
    void firstBuild(CrestalCupList::Data& rows) override { rows.front()->defaultExpandRow = true; }
};
const ComponentClass<CrestalCupLobbyViewController> lobbyViewClass("CrestalCupLobbyViewController");

// What a cup has brought in all its parts; while it runs, a calendar turns to the days that are left.
class CrestalCupLobbyRow final : public CrestalCupAccordionItem {
public:
    void openCrestalCupLeaderboards() { openLeaders(CrestalCupLeaderboardType::OVERALL); }

    // Of the same cup.
    void onLoadCrestalCupView(int viewIndex) {
        // The screen is looked up from the row's node at each press. A row without data, or a
        // screen that is already leaving, ignores the press.
        auto* screen = node().findAbove<CrestalCupScreenController>();
        if (!data() || !screen || isLeaving(*screen)) return;
        lockedWhile("CRESTAL_CUP_LOBBY_BUTTON_LOCK", screen->loadCrestalCupUIView(viewIndex, data()->id()))
            .catchError(tellFailure);
    }

    static void describe(Fields<CrestalCupLobbyRow>& f) {
        using R = CrestalCupLobbyRow;
        f.inherit<CrestalCupAccordionItem>();
        f("trophyBadgeImage", &R::trophyBadgeImage), f("royaleTrophyBadgeImage", &R::royaleTrophyBadgeImage);
        f("tournamentTrophyBadgeImage", &R::tournamentTrophyBadgeImage), f("trophyBadgeObject", &R::trophyBadgeObject);
        f("dateAnimationObject", &R::dateAnimationObject);
        f("dateDayLabel", &R::dateDayLabel), f("dateUnitLabel", &R::dateUnitLabel);
        f("crestalPlacementLabel", &R::crestalPlacementLabel), f("crestalPointsLabel", &R::crestalPointsLabel);
        f("royalePlacementLabel", &R::royalePlacementLabel), f("royalePointsLabel", &R::royalePointsLabel);
        f("tournamentPlacementLabel", &R::tournamentPlacementLabel),
            f("tournamentPointsLabel", &R::tournamentPointsLabel);
        f.method("openCrestalCupLeaderboards", &R::openCrestalCupLeaderboards);
        f.method("onLoadCrestalCupView", &R::onLoadCrestalCupView);
    }

private:
    void showInside() override {
        // The three parts differ only in which standing they read and where they write it, so a
        // change here reaches all of them.
        const auto show = [&](CrestalCupType part, const auto& badge, const auto& place, const auto& points) {
            const auto standing = CrestalCupUtils::standingIn(data()->entry, part);
            showCupBadge(badge, standing.badge);
            place->setText(CrestalCupUtils::placementOrdinalFormatter(standing.rank), Marks::Read);
            points->setText(CrestalCupUtils::crestalCupPointsFormatter(standing.score), Marks::Read);
        };
        show(CrestalCupType::OVERALL, trophyBadgeImage, crestalPlacementLabel, crestalPointsLabel);
        show(CrestalCupType::BATTLE, royaleTrophyBadgeImage, royalePlacementLabel, royalePointsLabel);
        show(CrestalCupType::TOURNAMENT, tournamentTrophyBadgeImage, tournamentPlacementLabel, tournamentPointsLabel);
        const bool hasEnded = data()->hasEnded();
        trophyBadgeObject->setActive(hasEnded);
        dateAnimationObject->setActive(!hasEnded);
        // Today's number is written at once, so the label is right even before the row has opened
        // and the calendar turns.
        showDays(totalDaysRemaining());
    }

    void onExpandComplete() override { turnCalendar(); }

    void showDays(int days) {
        const std::string number = std::to_string(days);
        dateDayLabel->setText(number);
        dateUnitLabel->setText(translate("crestalCup", "days-left", {{"value", number}}));
    }

    int totalDaysRemaining() const {
        // Whole days, rounded down, but at least 1: with 2 days and 5 hours left it gives 2, with
        // 5 hours left floor gives 0 and the result is 1. A time already past also gives 1.
        const Duration left = data()->entry.endTime - TimeUtil::now();
        return std::max(1, int(std::chrono::floor<std::chrono::days>(left).count()));
    }

    // Turns the calendar from yesterday's number to today's.
    void turnCalendar() {
        // showInside switches the calendar off for a cup that has ended, and then there is nothing
        // to turn.
        if (!data() || !dateAnimationObject->isActive()) return;
        // A turn that is still running would go on writing the same scale and number, so it is
        // stopped before the new one starts.
        turning.kill();
        showDays(totalDaysRemaining() + 1);
        const auto squeeze = [this](float height) { dateDayLabel->node().setLocalScale({1, height, 1}); };
        // The number changes at height 0, where nobody can see the swap. With 3 days left the
        // label shows 4, shrinks, and grows again as 3.
        turning = tween(this, 1.0f, 0.0f, pageTurn / 2, squeeze).onComplete([this, squeeze] {
            // The row may have lost its data during the first half.
            if (!data()) return;
            showDays(totalDaysRemaining());
            UISounds::playSfx("sfx_UI_CrsCup_DaysRemainingFlip");
            // Kept in the same member, so that a new turn can stop the second half too.
            turning = tween(this, 0.0f, 1.0f, pageTurn / 2, squeeze);
        });
    }

    Tween turning;
    Ref<WebImage> trophyBadgeImage, royaleTrophyBadgeImage, tournamentTrophyBadgeImage;
    Ref<Node> trophyBadgeObject, dateAnimationObject;
    Ref<Label> dateDayLabel, dateUnitLabel, crestalPlacementLabel, crestalPointsLabel, royalePlacementLabel,
        royalePointsLabel, tournamentPlacementLabel, tournamentPointsLabel;
};
const ComponentClass<CrestalCupLobbyRow> lobbyRowClass("CrestalCupLobbyRow");

}

}
