/*
 * Fills the card of a challenge and groups such cards into rows for a list. Setting up a card
 * stores the challenge and writes its texts, pictures, progress and status from the challenge and
 * the current player. Afterwards a periodic ping refreshes just the remaining time and the status.
 * Rows are cut from a flat list of challenges, and a row hands each of its challenges to one card
 * and switches off the cards left over.
 */
#include "features/tournaments/challenge/TournamentHubVipItem.h"

#include <cmath>

#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/math/Palette.h"
#include "features/social/UserInfoManager.h"
#include "features/store/RewardSums.h"
#include "features/tournaments/TournamentUtils.h"
#include "features/tournaments/info/TournamentWays.h"
#include "net/PeriodicPing.h"
#include "ui/modals/SmallInfoPopup.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<TournamentHubVipItem> tournamentHubVipItemClass("TournamentHubVipItem");
static const ComponentClass<TournamentHubVipRow> tournamentHubVipRowClass("TournamentHubVipRow");

static constexpr int longestStarName = 14;

// The key is completed here, so "closed" looks up "vip.closed" among the tournament texts.
static std::string vipText(std::string_view key, const Replacements& values = {}) {
    return translate("tournaments", "vip." + std::string(key), values);
}

// Brass is the colour for what the switch leaves over. In practice that is FEATURED, as setStatus
// returns before asking for the colour of NONE.
static Color colorOf(ChallengeStatus status) {
    using enum ChallengeStatus;
    switch (status) {
        case IN_PROGRESS: return Palette::sky;
        case NEW: return Palette::heather;
        case LEAVING:
        case RETIRED_INCOMPLETE: return Palette::darkBrass;
        case COMPLETE:
        case RETIRED_COMPLETE: return Palette::mown;
        case FEATURED:
        case NONE: break;
    }
    return Palette::brass;
}

void TournamentHubVipItem::created() {
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        // Pings can arrive before setup(), when there is no challenge to read yet.
        if (challenge) updateTimeLeft(), setStatus(player());
    });
}

void TournamentHubVipItem::setup(ChallengePointer newChallenge) {
    // Compared before the move below replaces the old pointer. It is the pointer that counts, not
    // the id: the same object set up again keeps its pictures, while a new object for the same
    // challenge loads them again.
    const bool isNew = challenge != newChallenge;
    challenge = std::move(newChallenge);
    titleLabel->setText(challenge->getLocalizedName());
    const std::string badge = challenge->getDifficultyImageUrl();
    if (difficulty) difficulty->node().setActive(!badge.empty());
    if (isNew) {
        // Takes away the picture of the card's former challenge, which could otherwise stay
        // visible while the new one loads.
        image->setToDefaultImage();
        image->setImageUrl(challenge->getChallengeImageUrl()).ifPossible();
        if (difficulty && !badge.empty()) difficulty->setImageUrl(badge).ifPossible();
    }
    setupVipNames();
    const ChallengeStats stats = challenge->stats.value_or(ChallengeStats());
    if (betterScoreCount) betterScoreCount->setText(toText(stats.betterScoreCount, NumberFormat::Thousands));
    updateTimeLeft();
    const User& user = player();
    // The server's figures may be older than the player's own entry.
    const bool hasPlayed = user.challenge->entries.contains(challenge->id);
    // Somebody with an entry counts as at least one: a server count of 0 becomes 1, while 250
    // stays 250.
    if (playerCount)
        playerCount->setText(
            toText(std::max(stats.usersPlayedCount, std::int64_t(hasPlayed)), NumberFormat::Thousands));
    showProgress(user);
    setStatus(user);
}

// Also gives these players the same name and picture wherever else they are seen.
void TournamentHubVipItem::setupVipNames() {
    // A blueprint without this element also skips the name and picture overrides below, not just
    // the text on the card.
    if (!vipNames) return;
    TournamentDetailItem::Items names;
    if (challenge->metadata)
        for (const auto& star : challenge->metadata->userDisplayOverrides) {
            // The override gets the full name; only the text on this card is shortened.
            if (auto* players = UserInfoManager::instance()) players->addSocialInfoOverride(star.userId, star.userInfo);
            const std::string name = NameUtil::trimToLength(star.userInfo.name, longestStarName);
            names.push_back({.value = vipText("featured-user-name", {{"vipName", name}})});
        }
    // Has to be asked before the names are moved into the item.
    vipNames->node().setActive(!names.empty());
    vipNames->setupItem(std::move(names), Seconds(4), true);
}

void TournamentHubVipItem::showProgress(const User& user) {
    const auto* entry = user.challenge->entries.get(challenge->id);
    const std::size_t done = entry ? entry->missionsCompleted.size() : 0;
    // A challenge without missions shows 0 and avoids a division by zero. With 1 of 8 missions
    // done the share is 0.125, which is 12.5 percent and is written as 12; 3 of 8 give 37.5 and
    // 38.
    const float share = challenge->missions.empty() ? 0 : float(done) / float(challenge->missions.size());
    progressPercent->setText(inPercent(std::to_string(std::lrint(share * 100))));  // halves go to the even number
    progressImage->setShareAtOnce(share);
}

void TournamentHubVipItem::setStatus(const User& user) {
    // Comes first, because the returns below for a missing tag or a status of NONE must not keep
    // the reward mark from being updated.
    if (growl) growl->setActive(challengeHasUnclaimedReward(user, challenge->id));
    if (!statusTag || !statusTagLabel) return;
    const ChallengeStatus status = TournamentUtils::getChallengeStatus(*challenge, user);
    statusTag->node().setActive(status != ChallengeStatus::NONE);
    if (status == ChallengeStatus::NONE) return;
    // The status text is part of the key, so a new or renamed status needs its own translation.
    statusTagLabel->setText(vipText("tag." + inLowerCase(enumText(status))));
    const Color color = colorOf(status);
    statusTag->setColor(color);
    statusTagLabel->setColor(color == Palette::brass ? Palette::ink : Palette::cream);
}

void TournamentHubVipItem::updateTimeLeft() {
    // Being over wins over leaving. The close time is read only in the leaving case, so
    // isWithinCloseDuration() must be false for a challenge that has none.
    const bool isOver = challenge->isPastCloseTime(), isLeaving = challenge->isWithinCloseDuration();
    timeLeftContainer->setActive(isOver || isLeaving);
    if (isOver)
        timeLeftLabel->setText(vipText("closed"));
    else if (isLeaving)
        timeLeftLabel->setText(TimeUtilFormatter::timeRemainingFormatShort(*challenge->closeTime - TimeUtil::now()));
}

void TournamentHubVipItem::onTapStat(int statIndex) {
    static constexpr const char* keys[] = {"all-missions-completed-count", "player-count"};
    SmallInfoPopup::LoadData words;
    // The index comes from the blueprint, so it is checked before it reaches the array. Index 1
    // gives "vip.player-count" as the title and "vip.player-count-desc" as the explanation.
    if (statIndex >= 0 && statIndex < int(std::size(keys)))
        words = {vipText(keys[statIndex]), vipText(std::string(keys[statIndex]) + "-desc")};
    openWindow(smallInfoPopup, words);
}

void TournamentHubVipItem::onViewEventBtn() {
    if (challenge) openChallenge(challenge).catchError(tellFailure);
}

std::vector<std::shared_ptr<SimpleBaseModel>> TournamentHubVupRowDataModel::rowsOf(
    const std::vector<ChallengePointer>& challenges, const std::string& templateName, std::size_t inRow) {
    std::vector<std::shared_ptr<SimpleBaseModel>> rows;
    for (auto next = challenges.begin(); next != challenges.end();) {
        // The last row takes what remains: five challenges with two in a row give rows of 2, 2 and
        // 1. inRow must be at least 1, since with 0 the loop would not advance.
        const auto end = next + std::min(std::ptrdiff_t(inRow), challenges.end() - next);
        rows.push_back(std::make_shared<TournamentHubVupRowDataModel>(templateName, std::vector(next, end)));
        next = end;
    }
    return rows;
}

void TournamentHubVipRow::show(TournamentHubVupRowDataModel& row) {
    // Runs over the cards, not the challenges, so a row must not hold more challenges than its
    // blueprint has cards.
    for (std::size_t i = 0; i < rowItems.size(); ++i) {
        const bool isUsed = i < row.challenges.size();
        rowItems[i]->node().setActive(isUsed);
        if (isUsed) rowItems[i]->setup(row.challenges[i]);
    }
}

}
