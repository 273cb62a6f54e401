/*
 * Shows the player's history in challenges: totals and shares at the top, and below them the
 * entered challenges of a chosen category. beginLoad gathers the profile, the club and the
 * unlocked challenges; afterLoad then fills the dropdown, draws the player's part once and the
 * list for the first time. Later changes of category or sorting redraw the list alone. Progress is
 * counted from the missions of each challenge against the player's entry, and the shares leave
 * closed challenges out while the two totals include them.
 */
#include <algorithm>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/interface/Look.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/PlayerAtAGlance.h"
#include "features/social/SocialUserServiceApi.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/challenge/TournamentHubVipItem.h"
#include "features/tournaments/challenge/TournamentVipSort.h"
#include "ui/lists/QorGeneralScrollAdapter.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/TextDropdown.h"

namespace Game {

static constexpr std::size_t maxChallengesPerRow = 2;

static int missionsDone(const Challenge& challenge) {
    const auto* entry = player().challenge->entries.get(challenge.id);
    // Goes through the missions of the challenge and not through the completed ids, so an id that
    // is repeated or no longer belongs to the challenge adds nothing. Missions A, B, C with A, A,
    // D completed give 1. The result can't exceed the number of missions, and without an entry it
    // is 0.
    return !entry ? 0 : int(std::ranges::count_if(challenge.missions, [&](const ChallengeMission& mission) {
        return std::ranges::count(entry->missionsCompleted, mission.missionId) > 0;
    }));
}

// Rounds the per cents up, so a player who has begun sees more than 0.
static void showShare(BarLook& bar, Label& percent, int done, int all) {
    bar.setShare(all > 0 ? float(done) / float(all) : 0);
    // Adding all - 1 before the whole-number division does the rounding: 1 of 8 gives (100 + 7) /
    // 8 = 13, while 0 of 8 gives 7 / 8 = 0. The bar takes the exact 0.125. With nothing to count
    // both are 0, which also avoids dividing by zero.
    percent.setText(inPercent(std::to_string(all > 0 ? (done * 100 + all - 1) / all : 0)));
}

// What the player has done in challenges: in all of them, and category by category.
class TournamentVipHistoryModalController final : public UIScreen {
public:
    struct CategoryProgress {  // of the challenges that are still open
        int challengesCompleted = 0, missionsCompleted = 0, totalChallenges = 0, totalMissions = 0;
        void accumulate(const CategoryProgress& other) {
            challengesCompleted += other.challengesCompleted, missionsCompleted += other.missionsCompleted;
            totalChallenges += other.totalChallenges, totalMissions += other.totalMissions;
        }
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const User& user = player();
        // A player without a club sends no request, and clubName stays empty.
        if (!user.guildUserData->activeGuild.empty())
            addLoadDependency(getService<GuildServiceApi>()
                                  .getGuildSummary(user.guildUserData->activeGuild)
                                  .then(this, [this](const GuildSummary& club) { clubName = club.name; })
                                  .ifPossible());
        addLoadDependency(getService<UserServiceApi>().getUserSummary(user.id).then(
            this, [this](const UserSummary& summary) { userSummary = summary; }));
        addLoadDependency(getService<SocialUserServiceApi>().getSocialUserInfo(user.id).then(
            this, [this](const SocialUserInfo& info) { socialUserInfo = info; }));
        // afterLoad and the counting dereference this result, so it has to be a dependency of the
        // load and not a request on the side.
        addLoadDependency(getService<ChallengeServiceApi>().getUnlockedChallenges().then(
            this, [this](const auto& all) { unlockedChallenges = all; }));
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        // Has to come before showPlayer and updateChallengesList, which both take their ids from
        // these categories.
        categoriesWithChallenges = TournamentUtils::getCategoriesSortedWithChallenges(*unlockedChallenges, true);
        // The choice for all categories takes place 0 of the dropdown, so each category sits one
        // place further on than in categoriesWithChallenges. shownIds takes that one off again.
        std::vector<std::string> names{translate("common", "all")};
        for (auto& [category, ids] : categoriesWithChallenges)
            names.push_back(TournamentUtils::getLocalizedCategoryName(category));
        // The options are set before the subscription, so this first choice doesn't call the
        // handler; the list is drawn once at the end instead.
        categories->setOptions(names, 0);
        categories->onValueChanged.subscribe(this, [this](int) { updateChallengesList(); });
        tournamentVipSort->changed.subscribe(this, [this] { updateChallengesList(); });
        showPlayer();
        updateChallengesList();
    }

    static void describe(Fields<TournamentVipHistoryModalController>& f) {
        using Window = TournamentVipHistoryModalController;
        f.inherit<UIScreen>();
        f("userProfileWidget", &Window::userProfileWidget);
        f("missionsCompleteLabel", &Window::missionsCompleteLabel);
        f("challengesCompleteLabel", &Window::challengesCompleteLabel);
        f("missionsPercent", &Window::missionsPercent), f("challengesPercent", &Window::challengesPercent);
        f("missionsProgress", &Window::missionsProgress), f("challengesProgress", &Window::challengesProgress);
        f("headerMissionsProgress", &Window::headerMissionsProgress);
        f("headerMissionsPercent", &Window::headerMissionsPercent);
        f("headerChallengesProgress", &Window::headerChallengesProgress);
        f("headerChallengesPercent", &Window::headerChallengesPercent), f("categoryShares", &Window::categoryShares);
        f("noChallengesText", &Window::noChallengesText), f("categories", &Window::categories);
        f("tournamentVipSort", &Window::tournamentVipSort), f("scrollAdapter", &Window::scrollAdapter);
        f("challengeItemBlueprint", &Window::challengeItemBlueprint);
    }

private:
    using Ids = std::vector<std::string>;

    // Of all categories, one after the other. A challenge that is in several of them comes once.
    Ids allIds() const {
        Ids all;
        // Keeps the place where an id is met first: [a, b] and [b, c] give a, b, c. Without the
        // test, b would count twice in the shares and appear twice in the list.
        for (auto& [category, ids] : categoriesWithChallenges)
            for (auto& id : ids)
                if (!std::ranges::count(all, id)) all.push_back(id);
        return all;
    }
    Ids shownIds() const {
        const int chosen = categories->value();
        // Choice 3 reads the category at index 2; choice 0, or less, means all of them.
        return chosen > 0 ? categoriesWithChallenges.at(std::size_t(chosen - 1)).second : allIds();
    }

    CategoryProgress progressOf(const Ids& challenges) const {
        CategoryProgress progress;
        for (const auto& id : challenges) {
            // The ids come from categories that were built out of this same map, so each is
            // expected to be in it; at() throws otherwise.
            const Challenge& challenge = *unlockedChallenges->at(id);
            const int all = int(challenge.missions.size()), done = missionsDone(challenge);
            // One challenge adds itself as a small progress of its own: 2 of 3 missions done adds
            // 0 completed challenges, 2 missions, 1 challenge in total and 3 missions in total. A
            // closed one adds nothing to either side of the share.
            if (!challenge.isPastCloseTime()) progress.accumulate({done == all, done, 1, all});
        }
        return progress;
    }

    // The two numbers count closed challenges, too.
    void showPlayer() {
        userProfileWidget->SetData(socialUserInfo, userSummary, clubName, "", 0);
        int missions = 0, challenges = 0;
        for (const auto& [id, challenge] : *unlockedChallenges) {
            // missionsDone would give 0 here anyway; the test matters for a challenge without
            // missions, which would otherwise count as completed because 0 equals 0.
            if (!player().challenge->entries.contains(id)) continue;
            const int done = missionsDone(*challenge);
            missions += done;
            // The comparison adds 1 when each mission is done and 0 when not.
            challenges += done == int(challenge->missions.size());
        }
        missionsCompleteLabel->setText(toText(missions, NumberFormat::Thousands));
        challengesCompleteLabel->setText(toText(challenges, NumberFormat::Thousands));
        // Taken over the categories and without closed challenges, so these shares can't be worked
        // out from the two numbers above.
        const CategoryProgress all = progressOf(allIds());
        showShare(*headerMissionsProgress, *headerMissionsPercent, all.missionsCompleted, all.totalMissions);
        showShare(*headerChallengesProgress, *headerChallengesPercent, all.challengesCompleted, all.totalChallenges);
    }

    // Reads the dropdown and the sorting anew, so the same method serves the first drawing and
    // both subscriptions.
    void updateChallengesList() {
        const Ids ids = shownIds();
        const CategoryProgress progress = progressOf(ids);
        // With all categories chosen these bars would repeat the ones in the header, as both count
        // the ids of allIds.
        categoryShares->setActive(categories->value() > 0);
        showShare(*missionsProgress, *missionsPercent, progress.missionsCompleted, progress.totalMissions);
        showShare(*challengesProgress, *challengesPercent, progress.challengesCompleted, progress.totalChallenges);
        TournamentVipSort::Challenges entered;
        // The list holds only challenges the player has entered, while the shares above also count
        // those not yet begun. A category can therefore show a share of 0 and an empty list.
        for (const auto& id : ids)
            if (player().challenge->entries.contains(id)) entered.push_back(unlockedChallenges->at(id));
        const auto shown = tournamentVipSort->chosenOf(entered);
        scrollAdapter->data.ResetItems(
            TournamentHubVupRowDataModel::rowsOf(shown, challengeItemBlueprint->name(), maxChallengesPerRow));
        noChallengesText->node().setActive(shown.empty());
        // Tells a list emptied by the player's own choice of filters from one that has nothing to
        // show. The text is set even while its node is hidden.
        noChallengesText->setText(translate("tournaments", tournamentVipSort->isAnythingLeftOut()
                                                               ? "vip.history.no-challenges-search"
                                                               : "vip.history.no-challenges"));
    }

    // Null until the load has brought it. Shared and const, so this window reads the challenges
    // but can't change them.
    std::shared_ptr<const ChallengeServiceApi::Challenges> unlockedChallenges;
    // Category and the ids of its challenges, in the order of the dropdown. Sorting this later
    // without setting the options again would make a choice show the wrong category.
    std::vector<std::pair<std::string, Ids>> categoriesWithChallenges;
    SocialUserInfo socialUserInfo;
    UserSummary userSummary;
    std::string clubName;  // empty without a club

    Ref<UserProfilePlayerInfoWidget> userProfileWidget;
    Ref<Label> missionsCompleteLabel, challengesCompleteLabel, missionsPercent, challengesPercent, noChallengesText;
    Ref<BarLook> missionsProgress, challengesProgress;              // of the chosen category
    Ref<BarLook> headerMissionsProgress, headerChallengesProgress;  // of all
    Ref<Label> headerMissionsPercent, headerChallengesPercent;
    Ref<Node> categoryShares;
    Ref<TextDropdown> categories;
    Ref<TournamentVipSort> tournamentVipSort;
    Ref<QorGeneralScrollAdapter> scrollAdapter;
    BlueprintRef challengeItemBlueprint;
};
static const ComponentClass<TournamentVipHistoryModalController> vipHistoryClass("TournamentVipHistoryModalController");

}
