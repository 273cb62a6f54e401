/*
 * Shows the divisions as a list and, after a league has ended, moves the player's picture from the
 * old division to the new one. beginLoad() settles both divisions and fills the list; once the
 * rows are populated, openAtPlayer() scrolls to them and, if they differ, starts move() after a
 * short wait. During the move a separate element, climber, stands in for the picture in the row.
 * Rows are filled through showPlayerIn(), which decides who is marked.
 */
#include "account/UserServiceApi.h"
#include "core/text/Translation.h"
#include "engine/interface/Face.h"
#include "engine/interface/Label.h"
#include "engine/math/Palette.h"
#include "engine/tween/MotionSetting.h"
#include "features/leaderboards/DivisionPicture.h"
#include "features/leaderboards/LeagueServiceApi.h"
#include "features/leaderboards/league/LeagueEndResults.h"
#include "features/social/ProfilePicController.h"
#include "models/User.h"
#include "ui/lists/ListViewController.h"
#include "ui/views/UIView.h"

namespace Game {

namespace {

constexpr Seconds beforeTheMove = 0.7s, moveTime = 0.8s;  // of the player's picture, from division to division

struct DivisionItemData {
    LeagueDivisionDefn division;
    bool isUserRow = false;  // the player is in it
};

class DivisionItem : public ListRow<DivisionItemData> {
public:
    static void describe(Fields<DivisionItem>& f) {
        using I = DivisionItem;
        f("highlight", &I::highlight), f("divisionNameLabel", &I::divisionNameLabel);
        f("rewardPercentLabel", &I::rewardPercentLabel), f("divisionImage", &I::divisionImage);
        f("profilePic", &I::profilePic);
    }

private:
    void show(const DivisionItemData& row) override {
        // Colour and picture are set for both cases, so that a row shown again with other data
        // doesn't keep the player's look.
        highlight->setColor(row.isUserRow ? Palette::dew : Palette::cream);
        divisionNameLabel->setText(row.division.getDivisionName());
        rewardPercentLabel->setText("+" + inPercent(std::to_string(row.division.bonusCardPrct)));
        showDivision(*divisionImage, row.division.id);
        profilePic->node().setActive(row.isUserRow);
        const User& user = player();
        if (row.isUserRow) profilePic->setUserAndImage({user.id, user.username, user.profilePicURL}).ifPossible();
    }

    Ref<Face> highlight;
    Ref<Label> divisionNameLabel, rewardPercentLabel;
    Ref<WebImage> divisionImage;
    Ref<ProfilePicController> profilePic;
};
const ComponentClass<DivisionItem> divisionItemClass("DivisionItem");

// The ladder of all divisions, the highest on top. It opens at the player's own. At the end of a league the player's
// picture first stands in the old division, and moves to the new one from there.
class DivisionListController : public UIView {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        ownDivision = divisionIdOf(player().leagueUserData);
        if (const auto* ended = data.as<LeagueEndResultsLoadData>()) {
            // The result of the league takes precedence over the division in the user data.
            // divisionBefore is set only here, so without a result nothing moves.
            ownDivision = ended->newDivisionId;
            divisionBefore = ended->previousLeagueEntry.divisionId;
        }
        showPlayerIn(divisionBefore ? divisionBefore : ownDivision);
        UIView::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIView::afterLoad();
        list->onListViewPopulated.subscribe(this, [this](auto&) { openAtPlayer(); });
    }

    static void describe(Fields<DivisionListController>& f) {
        f.inherit<UIView>();
        f("list", &DivisionListController::list), f("climber", &DivisionListController::climber);
        f("climberPicture", &DivisionListController::climberPicture);
    }

private:
    void showPlayerIn(std::optional<int> divisionId) {
        std::vector<DivisionItemData> rows;
        // An empty divisionId equals no id, so showPlayerIn({}) marks no row.
        for (const LeagueDivisionDefn& division : getService<LeagueServiceApi>().getLeagueDivisions())
            rows.push_back({division, divisionId == division.id});
        // Ids 1, 2, 3 are shown as 3, 2, 1: the larger id counts as the higher division.
        std::ranges::stable_sort(rows, std::greater(), [](const DivisionItemData& row) { return row.division.id; });
        list->showAll(rows);
    }

    // Gives null for an empty id or one without a row; callers check for that.
    const ListViewItemData* rowOf(std::optional<int> divisionId) const {
        for (auto& row : list->getData())
            if (row->value.division.id == divisionId) return row.get();
        return nullptr;
    }

    void openAtPlayer() {
        // Once is enough: move() fills the list again, and being called for that could start the
        // move anew.
        list->onListViewPopulated.unsubscribe(this);
        const auto *own = rowOf(ownDivision), *before = rowOf(divisionBefore);
        if (!own) return;
        // Scrolls so that the middle between both rows lies in the middle of the window. Rows at
        // 300 and 500 give 400, and a window 600 high then scrolls to 100.
        const float middle = before ? (own->position + before->position) / 2 : own->position;
        (void)list->verticalScrollTo(middle - list->scrollRect()->window().height() / 2);
        if (before && before != own) callLater(this, beforeTheMove, [this] { move(); }).onRealTime();
    }

    void move() {
        // Looked up again, since the list may have changed during the wait.
        const auto *before = rowOf(divisionBefore), *own = rowOf(ownDivision);
        const User& user = player();
        if (!before || !own) return;
        // Copied as numbers, because showPlayerIn() below gives the list new data and the row
        // pointers must not be used after that.
        const float from = before->position, to = own->position, height = own->size();
        climberPicture->setUserAndImage({user.id, user.username, user.profilePicURL}).ifPossible();
        // Under the list's own node, so that the climber shares the coordinates of the rows and
        // scrolls with them.
        climber->node().setParent(&list->rectTransform().node());
        list->placeAsRow(*climber, from, height);
        climber->node().setActive(true);
        // Unmarks the old row, or the picture would be seen there and on the climber at once.
        showPlayerIn({});
        tween(this, from, to, world().part<MotionSetting>().ofMove(moveTime),
              [this, height](float place) { list->placeAsRow(*climber, place, height); })
            .ease(Ease::inOutCubic)
            .onRealTime()
            .onComplete([this] {
                // The new row takes over the picture before the climber is hidden, so that it
                // doesn't vanish in between.
                showPlayerIn(ownDivision);
                climber->node().setActive(false);
            });
    }

    std::optional<int> divisionBefore, ownDivision;
    Ref<ListOf<DivisionItem>> list;
    Ref<Element> climber;
    Ref<ProfilePicController> climberPicture;
};
const ComponentClass<DivisionListController> divisionListClass("DivisionListController");

const ComponentClass<ListOf<DivisionItem>> divisionRowsClass("DivisionList");

}

}
