#include "features/battles/vip/BattleVIPEventResultsController.h"

#include <numeric>

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/States.h"
#include "engine/interface/Pictures.h"
#include "engine/math/Palette.h"
#include "features/social/UserInfoManager.h"
#include "play/ui/GolfTextUtil.h"
#include "presentation/audio/RadioManager.h"
#include "ui/theme/UISounds.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

static const ComponentClass<BattleVIPStatItem> vipStatItemClass("BattleVIPStatItem");
static const ComponentClass<BattleVIPEventResultsController> vipEventResultsClass("BattleVIPEventResultsController");

static constexpr const char* vipFrame = "battleFeatured.1";

int percentileOf(const Map<int, int>& scorePercentiles, int points) {
    int best = 0;
    for (const auto& [percentile, needed] : scorePercentiles)
        if (needed <= points) best = std::max(best, percentile);
    return best;
}

// --- a figure

void BattleVIPStatItem::describe(Fields<BattleVIPStatItem>& f) {
    using Item = BattleVIPStatItem;
    f.optional("type", &Item::type);
    f("userStat", &Item::userStat), f("opponentStat", &Item::opponentStat);
    f("userMark", &Item::userMark), f("opponentMark", &Item::opponentMark);
}

float BattleVIPStatItem::valueOf(StatType type, const BattleStageLeaderboard::Row& row) {
    switch (type) {
        case StatType::SCORE: return float(row.points);
        case StatType::SHOTS: return float(row.shotCount);
        case StatType::HOLE_OUTS: return float(row.holeOutCount);
        case StatType::AVG_DISTANCE:
            return std::accumulate(row.bestShotDistances.begin(), row.bestShotDistances.end(), 0.0f);
        case StatType::AVG_TIME:
            return row.aimSwingTimeTotal > 0 && row.shotCount > 0 ? row.aimSwingTimeTotal / float(row.shotCount) : 0;
    }
    return 0;
}

std::string BattleVIPStatItem::textOf(StatType type, float value) {
    if (type == StatType::AVG_TIME)
        return translate("common", "time.short-seconds", {{"first", GolfTextUtil::getDecimalText(value, 2)}});
    const std::string number = toText(std::llround(value), NumberFormat::Thousands);
    return type == StatType::SCORE ? number + " " + translate("common", "points-abbreviation") : number;
}

void BattleVIPStatItem::setData(const BattleStageLeaderboard::Row& user, const BattleStageLeaderboard::Row& opponent) {
    const bool lessIsBetter = type == StatType::AVG_DISTANCE || type == StatType::AVG_TIME;
    const float own = valueOf(type, user), other = valueOf(type, opponent);
    const auto mark = [this](Picture& sign, Label& text, bool isTie, bool isBetter) {
        sign.setSprite(world().part<Pictures>().find(isTie ? "icons/minus" : isBetter ? "icons/done" : "icons/close"));
        const Color color = isTie ? Palette::darkBrass : isBetter ? Palette::turf : Palette::hazard;
        sign.setColor(color), text.setColor(color);
    };
    const bool isTie = own == other, isBetter = lessIsBetter ? own < other : own > other;
    userStat->setText(textOf(type, own));
    opponentStat->setText(textOf(type, other));
    mark(*userMark, *userStat, isTie, isBetter);
    mark(*opponentMark, *opponentStat, isTie, !isBetter);
}

// --- the comparison

void BattleVIPEventResultsController::describe(Fields<BattleVIPEventResultsController>& f) {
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

void BattleVIPEventResultsController::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                                const ViewData& restoreState) {
    const auto* given = data.as<BattleVIPEventResultsLoadData>();
    if (!given || !given->userLBEntry || given->featuredUserLBEntries.empty())
        throw NonFatalException("There is nobody to compare with");
    loadData = *given;
    wallOfFame->onMoreInfo.subscribe(this, [this](const BattleWallOfFameEntry& entry) { playerInfo->setData(entry); });
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void BattleVIPEventResultsController::afterLoad() {
    UIScreen::afterLoad();
    const auto& own = *loadData.userLBEntry;
    userPercentileRank->setText(
        inPercent(std::to_string(percentileOf(loadData.divisionStats.scorePercentiles, own.points))));
    GolfUIUtil::loadBallImageSetDefaultOnFail(own.ballId, userBallImage.get());
    if (auto* players = UserInfoManager::instance())
        players->getSocialUserInfoData(own.userId)
            .then(this,
                  [this](const SocialUserInfo& player) {
                      userName->setText(player.name);
                      userProfilePic->setUserAndImage(player).ifPossible();
                  })
            .ifPossible();
    showFeatured(0);
}

void BattleVIPEventResultsController::showFeatured(int index) {
    currentFeaturedUserIndex = index;
    const auto& row = featuredRow();
    vipPercentileRank->setText(
        inPercent(std::to_string(percentileOf(loadData.globalStats.scorePercentiles, row.points))));
    GolfUIUtil::loadBallImageSetDefaultOnFail(row.ballId, opponentBallImage.get());
    for (const auto& stat : stats) stat->setData(*loadData.userLBEntry, row);
    vipName->setText("");
    if (auto* players = UserInfoManager::instance())
        players->getSocialUserInfoData(row.userId)
            .then(this,
                  [this, id = row.userId](const SocialUserInfo& player) {
                      if (featuredRow().userId != id) return;
                      vipName->setText(player.name);
                      vipProfilePic->setUserAndImageOverrideFrameAndIcon(player, vipFrame).ifPossible();
                  })
            .ifPossible();
    if (!isSelf()) page = Page::Comparison;  // the sound of who has won is enough
    turnTo(Page::Comparison);
    if (isSelf()) return;
    const bool hasWon = didUserWinAgainstCurrentVip();
    resultField->setText(translate("battle", hasWon ? "vip.won" : "vip.lost"));
    UISounds::playSfx(hasWon ? "sfx_ui_VIP_reveal_win" : "sfx_ui_VIP_reveal_lose");
}

// A player without a rank has lost.
bool BattleVIPEventResultsController::didUserWinAgainstCurrentVip() const {
    const auto own = loadData.userLBEntry->rank, other = featuredRow().rank;
    return own && (!other || *own < *other);
}

void BattleVIPEventResultsController::turnTo(Page newPage) {
    if (page != newPage) UISounds::playSfx("sfx_ui_VIP_eventResults_transition");
    page = newPage;
    setState(node(), page == Page::WallOfFame ? "wall" : page == Page::Stars ? "lobby" : isSelf() ? "self" : "");
    backButton->setActive(page != Page::Comparison || currentFeaturedUserIndex > 0);
    if (playerInfo->node().isActive()) playerInfo->close();
}

void BattleVIPEventResultsController::onContinue() {
    const int next = currentFeaturedUserIndex + 1;
    next < std::ssize(loadData.featuredUserLBEntries) ? showFeatured(next) : dismiss();
}

void BattleVIPEventResultsController::onBack() {
    if (playerInfo->node().isActive()) return playerInfo->close();
    if (page != Page::Comparison) return turnTo(Page::Comparison);
    if (currentFeaturedUserIndex > 0) showFeatured(currentFeaturedUserIndex - 1);
}

Promise<> BattleVIPEventResultsController::onBackButton() {
    onBack();
    return Promise<>::resolved();
}

// --- the pages beside it

// Without an answer the wall is empty.
void BattleVIPEventResultsController::onWallOfFame() {
    turnTo(Page::WallOfFame);
    noEntriesText->setActive(true);
    getService<BattleServiceApi>()
        .getBattleWallOfFameEntries()
        .then(this,
              [this](const std::vector<BattleWallOfFameEntry>& entries) {
                  noEntriesText->setActive(entries.empty());
                  wallOfFame->show(entries, [this](auto& entry) { return entry.userId == featuredRow().userId; });
              })
        .ifPossible();
}

void BattleVIPEventResultsController::onStars() {
    turnTo(Page::Stars);
    std::vector<std::string> ids;
    for (const auto& row : loadData.featuredUserLBEntries) ids.push_back(row.userId);
    stars->show(ids);
    const auto* radio = RadioManager::instance();
    const bool isOnAir = radio && radio->isAnnouncerOn() && radio->radioAnnouncerData;
    announcerText->setText(
        isOnAir ? translate("battle", "event-results-with-announcer", {{"name", radio->radioAnnouncerData->name}})
                : translate("battle", "event-results-without-announcer"));
}

}
