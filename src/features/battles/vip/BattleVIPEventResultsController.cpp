/*
 * Fills two result screens for battles with featured players: one sets the player's row beside
 * each featured row in turn, the other shows the figures of somebody who was watched. The first
 * checks and copies its load data in beginLoad, fills the player's own side once in afterLoad,
 * then goes through showFeatured for each featured player and turnTo for each change of page.
 * These share currentFeaturedUserIndex and page. Names and pictures arrive later through promises,
 * so a callback has to fit whatever is on show by then. The second screen borrows textOf and
 * percentileOf, so figures read alike on both.
 */
#include <numeric>

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Picture.h"
#include "engine/interface/Pictures.h"
#include "engine/math/Palette.h"
#include "features/battles/home/FeaturedPlayers.h"
#include "features/battles/vip/BattleWallOfFameList.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/social/UserInfoManager.h"
#include "play/ui/GolfTextUtil.h"
#include "presentation/audio/RadioManager.h"
#include "ui/theme/UISounds.h"
#include "ui/views/UIScreen.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

// Overrides the frame around a featured player's picture. The player's own picture is set without
// an override.
static constexpr const char* vipFrame = "battleFeatured.1";

// How many of all players, in per cent, have as many points or fewer. Takes the largest entry that the points reach.
static int percentileOf(const Map<int, int>& scorePercentiles, int points) {
    // The map leads from a percentage to the points it needs. With {10: 100, 50: 300, 90: 800} and
    // 350 points, the entries 10 and 50 are reached and the result is 50. All entries are looked
    // at, so the order of the map does not matter. With no entry reached, or an empty map, the
    // result stays 0.
    int best = 0;
    for (const auto& [percentile, needed] : scorePercentiles)
        if (needed <= points) best = std::max(best, percentile);
    return best;
}

// One figure of the player beside that of a featured player. Marks say who was better, not the colours alone.
class BattleVIPStatItem final : public Component {
public:
    // More is better for the first three, less for AVG_DISTANCE and AVG_TIME. A new value needs a
    // case in valueOf, or it counts as 0, and a decision on lessIsBetter in setData.
    enum class StatType { SCORE, SHOTS, HOLE_OUTS, AVG_DISTANCE, AVG_TIME };
    StatType type = StatType::SCORE;

    // The type has to be set before this call, as it picks the figure, the direction of the
    // comparison and the wording.
    void setData(const BattleStageLeaderboard::Row& user, const BattleStageLeaderboard::Row& opponent) {
        const bool lessIsBetter = type == StatType::AVG_DISTANCE || type == StatType::AVG_TIME;
        const float own = valueOf(type, user), other = valueOf(type, opponent);
        // The tie is tested before isBetter, so on a tie the latter has no effect. That is why the
        // opponent's side can simply be given !isBetter.
        const auto mark = [this](Picture& sign, Label& text, bool isTie, bool isBetter) {
            sign.setSprite(world().part<Pictures>().find(isTie      ? "icons/minus"
                                                         : isBetter ? "icons/done"
                                                                    : "icons/close"));
            const Color color = isTie ? Palette::darkBrass : isBetter ? Palette::turf : Palette::hazard;
            sign.setColor(color), text.setColor(color);
        };
        userStat->setText(textOf(type, own));
        opponentStat->setText(textOf(type, other));
        // Comparing the texts makes a tie of figures whose difference is lost in rounding:
        // distances of 11.8 and 12.3 both read 12, and both sides get the minus sign. Both labels
        // must therefore be filled before this line.
        const bool isTie = userStat->text() == opponentStat->text();  // as players read it
        const bool isBetter = lessIsBetter ? own < other : own > other;
        mark(*userMark, *userStat, isTie, isBetter);
        mark(*opponentMark, *opponentStat, isTie, !isBetter);
    }

    // The figure that is compared, and how it is written.
    static float valueOf(StatType type, const BattleStageLeaderboard::Row& row) {
        switch (type) {
            case StatType::SCORE: return float(row.points);
            case StatType::SHOTS: return float(row.shotCount);
            case StatType::HOLE_OUTS: return float(row.holeOutCount);
            case StatType::AVG_DISTANCE:
                // The distances are added up and not divided by their number: 3, 4.5 and 10 give
                // 17.5. The start value must be a float, since std::accumulate sums in the type of
                // that value and an int would cut off the fractions.
                return std::accumulate(row.bestShotDistances.begin(), row.bestShotDistances.end(), 0.0f);
            case StatType::AVG_TIME:
                // A row without shots or without swing time gives 0 instead of a division by zero.
                // Otherwise a total of 42 over 12 shots gives 3.5.
                return row.aimSwingTimeTotal > 0 && row.shotCount > 0 ? row.aimSwingTimeTotal / float(row.shotCount)
                                                                      : 0;
        }
        return 0;
    }

    // Takes the bare value and no row, so that the spectator screen can write its figures with it
    // too.
    static std::string textOf(StatType type, float value) {
        if (type == StatType::AVG_TIME)
            return translate("common", "time.short-seconds", {{"first", GolfTextUtil::getDecimalText(value, 2)}});
        // Rounds to the nearest whole number, halves away from zero, so 17.5 is written as 18.
        // Only a score gets the abbreviation for points behind it.
        const std::string number = toText(std::llround(value), NumberFormat::Thousands);
        return type == StatType::SCORE ? number + " " + translate("common", "points-abbreviation") : number;
    }

    static void describe(Fields<BattleVIPStatItem>& f) {
        using Item = BattleVIPStatItem;
        f.optional("type", &Item::type);
        f("userStat", &Item::userStat), f("opponentStat", &Item::opponentStat);
        f("userMark", &Item::userMark), f("opponentMark", &Item::opponentMark);
    }

private:
    Ref<Label> userStat, opponentStat;
    Ref<Picture> userMark, opponentMark;
};

// Compares the player with each of the featured players, on a page each: who was better, and in what. From there, the
// player may look at the wall of fame, or meet the stars once more. "Continue" passes by both.
class BattleVIPEventResultsController final : public UIScreen {
public:
    // Looks at the index alone, not at the open page. With three entries, index 1 leads to the
    // last one; from index 2 the next would be 3, which is not below the size, so the screen is
    // dismissed.
    void onContinue() {
        const int next = currentFeaturedUserIndex + 1;
        next < std::ssize(loadData.featuredUserLBEntries) ? showFeatured(next) : dismiss();
    }

    // Undoes one layer per call: first the open player details, then the wall or the stars, then
    // the step to the current featured player. On the first comparison nothing is left to undo and
    // the screen stays open.
    void onBack() {
        if (playerInfo->node().isActive()) return playerInfo->close();
        if (page != Page::Comparison) return turnTo(Page::Comparison);
        if (currentFeaturedUserIndex > 0) showFeatured(currentFeaturedUserIndex - 1);
    }

    // Without an answer the wall is empty.
    void onWallOfFame() {
        turnTo(Page::WallOfFame);
        noEntriesText->setActive(true);
        // The entries are asked for anew on each visit to the page.
        getService<BattleServiceApi>()
            .getBattleWallOfFameEntries()
            .then(this,
                  [this](const std::vector<BattleWallOfFameEntry>& entries) {
                      noEntriesText->setActive(entries.empty());
                      // The mark goes by user, so several entries of the same featured player can
                      // be highlighted. It is decided when the answer arrives, against the
                      // featured player shown at that moment.
                      wallOfFame->show(entries, [this](auto& entry) { return entry.userId == featuredRow().userId; });
                  })
            .ifPossible();
    }

    void onStars() {
        turnTo(Page::Stars);
        std::vector<std::string> ids;
        // The stars page gets all featured players, not just the one being compared.
        for (const auto& row : loadData.featuredUserLBEntries) ids.push_back(row.userId);
        stars->show(ids);
        const auto* radio = RadioManager::instance();
        // All three conditions are needed: the name is read from radioAnnouncerData, which may be
        // missing, and an announcer who is switched off is not to be mentioned.
        const bool isOnAir = radio && radio->isAnnouncerOn() && radio->radioAnnouncerData;
        announcerText->setText(
            isOnAir ? translate("battle", "event-results-with-announcer", {{"name", radio->radioAnnouncerData->name}})
                    : translate("battle", "event-results-without-announcer"));
    }

    Promise<> onBackButton() override {
        onBack();
        return Promise<>::resolved();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        const auto* given = data.as<BattleVIPEventResultsLoadData>();
        // Once this check is passed, the other methods dereference userLBEntry and read the first
        // featured row without testing again. Loosening it would break afterLoad, which does both
        // at once.
        if (!given || !given->userLBEntry || given->featuredUserLBEntries.empty())
            throw NonFatalException("There is nobody to compare with");
        loadData = *given;
        // Subscribed here and not in onWallOfFame, which can run many times and would add a
        // further subscription on each visit.
        wallOfFame->onMoreInfo.subscribe(this,
                                         [this](const BattleWallOfFameEntry& entry) { playerInfo->setData(entry); });
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        const auto& own = *loadData.userLBEntry;
        // The player is measured against the statistics of the division, while showFeatured
        // measures featured players against the global ones. The same points can therefore give
        // different percentages on the two sides.
        userPercentileRank->setText(
            inPercent(std::to_string(percentileOf(loadData.divisionStats.scorePercentiles, own.points))));
        GolfUIUtil::loadBallImageSetDefaultOnFail(own.ballId, userBallImage.get());
        // The own row stays the same while the screen is open, so this answer can be used whenever
        // it comes, unlike the one in showFeatured.
        if (auto* players = UserInfoManager::instance())
            players->getSocialUserInfoData(own.userId)
                .then(this,
                      [this](const SocialUserInfo& player) {
                          userName->setText(player.name);
                          userProfilePic->setUserAndImage(player).ifPossible();
                      })
                .ifPossible();
        // Fills the other half of the page and picks its state, for which loadData must be in
        // place.
        showFeatured(0);
    }

    static void describe(Fields<BattleVIPEventResultsController>& f) {
        using S = BattleVIPEventResultsController;
        f.inherit<UIScreen>();
        f("resultField", &S::resultField), f("vipName", &S::vipName), f("userName", &S::userName);
        f("vipPercentileRank", &S::vipPercentileRank), f("userPercentileRank", &S::userPercentileRank);
        f("vipProfilePic", &S::vipProfilePic), f("userProfilePic", &S::userProfilePic);
        f("userBallImage", &S::userBallImage), f("opponentBallImage", &S::opponentBallImage);
        f("backButton", &S::backButton), f("stats", &S::stats), f("wallOfFame", &S::wallOfFame);
        f("noEntriesText", &S::noEntriesText), f("playerInfo", &S::playerInfo), f("stars", &S::stars);
        f("announcerText", &S::announcerText);
        f.method("onContinue", &S::onContinue), f.method("onBack", &S::onBack);
        f.method("onWallOfFame", &S::onWallOfFame), f.method("onStars", &S::onStars);
    }

private:
    // The access is checked and throws std::out_of_range for a bad index. onContinue tests the
    // upper end and onBack the lower one before they move the index.
    const BattleStageLeaderboard::Row& featuredRow() const {
        return loadData.featuredUserLBEntries.at(std::size_t(currentFeaturedUserIndex));
    }
    enum class Page { Comparison, WallOfFame, Stars };
    // A featured player can meet their own row among the entries. That page gets a state of its
    // own and no verdict.
    bool isSelf() const { return featuredRow().userId == loadData.userLBEntry->userId; }

    // A player without a rank has lost.
    bool didUserWinAgainstCurrentVip() const {
        // A lower rank is better: 2 against 5 is a win, 5 against 5 is not. If the player's own
        // rank is missing, the first test settles it, whether or not the other has one.
        const auto own = loadData.userLBEntry->rank, other = featuredRow().rank;
        return own && (!other || *own < *other);
    }

    void showFeatured(int index) {
        // Must come first, since featuredRow, isSelf and turnTo all read the index.
        currentFeaturedUserIndex = index;
        const auto& row = featuredRow();
        vipPercentileRank->setText(
            inPercent(std::to_string(percentileOf(loadData.globalStats.scorePercentiles, row.points))));
        GolfUIUtil::loadBallImageSetDefaultOnFail(row.ballId, opponentBallImage.get());
        for (const auto& stat : stats) stat->setData(*loadData.userLBEntry, row);
        // The name and picture of the previous featured player would otherwise stand beside the
        // new figures until the answer arrives.
        vipName->setText("");
        vipProfilePic->reset();
        if (auto* players = UserInfoManager::instance())
            players->getSocialUserInfoData(row.userId)
                .then(this,
                      [this, id = row.userId](const SocialUserInfo& player) {
                          // The player may have moved on in the meantime. If the answer for the
                          // first featured player arrives while the second is shown, the ids
                          // differ and it is dropped.
                          if (featuredRow().userId != id) return;
                          vipName->setText(player.name);
                          vipProfilePic->setUserAndImageOverrideFrameAndIcon(player, vipFrame).ifPossible();
                      })
                .ifPossible();
        // With page already set, turnTo sees no change and plays no transition. On the player's
        // own page no result sound follows, so page is left alone and a transition from another
        // page can still be heard.
        if (!isSelf()) page = Page::Comparison;  // the sound of who has won is enough
        turnTo(Page::Comparison);
        if (isSelf()) return;
        const bool hasWon = didUserWinAgainstCurrentVip();
        resultField->setText(translate("battle", hasWon ? "vip.won" : "vip.lost"));
        UISounds::playSfx(hasWon ? "sfx_ui_VIP_reveal_win" : "sfx_ui_VIP_reveal_lose");
    }

    // The one place where a page is changed: sound, state, back button and player details are kept
    // in step here. The old page must be compared before it is overwritten.
    void turnTo(Page newPage) {
        if (page != newPage) UISounds::playSfx("sfx_ui_VIP_eventResults_transition");
        page = newPage;
        // The "self" state applies to the comparison only; the wall and the stars look the same
        // whoever is featured.
        setState(node(), page == Page::WallOfFame ? "wall" : page == Page::Stars ? "lobby" : isSelf() ? "self" : "");
        // Hidden only on the first comparison, the one place where onBack has nothing to do.
        backButton->setActive(page != Page::Comparison || currentFeaturedUserIndex > 0);
        // close plays a sound, so it is called only for details that are open.
        if (playerInfo->node().isActive()) playerInfo->close();
    }

    BattleVIPEventResultsLoadData loadData;
    int currentFeaturedUserIndex = 0;
    Page page = Page::Comparison;

    Ref<Label> resultField, vipName, userName, vipPercentileRank, userPercentileRank, announcerText;
    Ref<ProfilePicController> vipProfilePic, userProfilePic;
    Ref<WebImage> userBallImage, opponentBallImage;
    Ref<Node> backButton, noEntriesText;
    std::vector<Ref<BattleVIPStatItem>> stats;
    Ref<BattleWallOfFameList> wallOfFame;
    Ref<BattleWallOfFamePlayerInfo> playerInfo;
    Ref<FeaturedPlayers> stars;
};

static const ComponentClass<BattleVIPStatItem> vipStatItemClass("BattleVIPStatItem");
static const ComponentClass<BattleVIPEventResultsController> vipEventResultsClass("BattleVIPEventResultsController");

// Opens after the player has watched somebody in a battle, and says how that one has done.
class BattleVIPEventSpectatorResultsController final : public UIScreen {
public:
    Promise<> onBackButton() override {
        dismiss();
        return Promise<>::resolved();
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        // Data of another type are passed over without an error, and the figures then come from
        // loadData as it was constructed.
        if (const auto* given = data.as<BattleVIPEventSpectatorResultsLoadData>()) loadData = *given;
        using enum BattleVIPStatItem::StatType;
        const auto& figures = loadData.roundResultStatsUpdate;
        const auto text = [](BattleVIPStatItem::StatType type, float value) {
            return BattleVIPStatItem::textOf(type, value);
        };
        percentileRank->setText(inPercent(std::to_string(percentileOf(figures.scorePercentiles, figures.score))));
        // The counts pass through the same textOf as the comparison, which takes a float for each
        // type.
        score->setText(text(SCORE, float(figures.score))), shots->setText(text(SHOTS, float(figures.shots)));
        holeOuts->setText(text(HOLE_OUTS, float(figures.holeOuts)));
        sumDistance->setText(text(AVG_DISTANCE, figures.totalFeetFromPin));
        avgTime->setText(text(AVG_TIME, figures.averageShotTime));
        // Without a user id no request is made, and the figures stand without a new name or
        // picture.
        if (auto* players = UserInfoManager::instance(); players && !loadData.userId.empty())
            players->getSocialUserInfoData(loadData.userId)
                .then(this,
                      [this](const SocialUserInfo& player) {
                          vipProfileName->setText(player.name);
                          vipProfilePic->setUserAndImage(player).ifPossible();
                      })
                .ifPossible();
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }

    void closed() override {
        // Whoever handed over a promise learns here that the screen has closed. It may be missing,
        // and resolveIfPending leaves room for it to have been settled before.
        if (loadData.hidePromise) loadData.hidePromise->resolveIfPending();
    }

    static void describe(Fields<BattleVIPEventSpectatorResultsController>& f) {
        using Window = BattleVIPEventSpectatorResultsController;
        f.inherit<UIScreen>();
        f("vipProfilePic", &Window::vipProfilePic), f("vipProfileName", &Window::vipProfileName);
        f("percentileRank", &Window::percentileRank), f("score", &Window::score), f("shots", &Window::shots);
        f("holeOuts", &Window::holeOuts), f("sumDistance", &Window::sumDistance), f("avgTime", &Window::avgTime);
    }

private:
    BattleVIPEventSpectatorResultsLoadData loadData;
    Ref<ProfilePicController> vipProfilePic;
    Ref<Label> vipProfileName, percentileRank, score, shots, holeOuts, sumDistance, avgTime;
};
static const ComponentClass<BattleVIPEventSpectatorResultsController> vipSpectatorResultsClass(
    "BattleVIPEventSpectatorResultsController");

}
