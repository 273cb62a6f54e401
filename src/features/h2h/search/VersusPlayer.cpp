/*
 * Shows one player beside the opponent around a match, and lets pictures and balls pass by while
 * an opponent is sought. search() starts that passing state and update() drives it through
 * showNextOfOthers(). show() ends it and fills in name, trophies, club and picture when the user's
 * data arrives. Club names come in later still, so shownClub remembers which one is wanted at the
 * moment.
 */
#include "features/h2h/search/VersusPlayer.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/tween/MotionSetting.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/equipment/InventoryServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "ui/widgets/GolfUIUtil.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<VersusPlayer> versusPlayerClass("VersusPlayer");

void VersusPlayer::describe(Fields<VersusPlayer>& f) {
    f.inherit<UserPicAndTrophy>();
    f("nameLabel", &VersusPlayer::nameLabel);
    f.optional("clubLabel", &VersusPlayer::clubLabel);
    f.optional("clubPointsLabel", &VersusPlayer::clubPointsLabel);
    f.optional("clubPointsPart", &VersusPlayer::clubPointsPart);
    f.optional("changeLabel", &VersusPlayer::changeLabel);
    f.optional("coinsLabel", &VersusPlayer::coinsLabel);
    f.optional("coinsPart", &VersusPlayer::coinsPart);
}

Promise<> VersusPlayer::show(const std::string& userId, int totalTrophies) {
    // Until it is known who this is. After a search, the last picture stands there so long.
    const bool isSomebodyElse = std::exchange(shownUser, userId) != userId;
    // The exchange stands first so that it runs for a known user too: each show() ends the search
    // and stops update().
    if (!std::exchange(isSearching, false) && isSomebodyElse) {
        userProfilePic->reset();
        nameLabel->setText(translate("common", "retrieving"));
    }
    setTrophyCount(totalTrophies, {});
    return UserInfoManager::instance()
        ->getSocialUserInfoData(userId)
        .then(this,
              [this](const SocialUserInfo& info) {
                  nameLabel->setText(info.name);
                  // Reads the member and not the argument, so that a gain() made while the data
                  // was under way still counts.
                  setTrophyCount(trophies, info);
                  showClub(ProfilePicController::clubOf(info));
                  return setUserDetails(info);
              })
        .ifPossible();
}

// The club's name appears once it is known: nobody waits for it.
void VersusPlayer::showClub(const std::string& guildId) {
    if (!clubLabel) return;
    shownClub = guildId;
    // Hidden before the request, so that a former club's name does not stand under a new player.
    // Without a club it stays hidden.
    clubLabel->node().setActive(false);
    if (guildId.empty()) return;
    getService<GuildServiceApi>()
        .getGuildSummary(guildId)
        .then(this,
              [this, guildId](const GuildSummary& club) {
                  // Another showClub() or tellInsteadOfClub() may have come in between. Both
                  // change shownClub, and the late name is dropped.
                  if (shownClub == guildId) writeBelowName(club.name);
              })
        .ifPossible();
}

void VersusPlayer::writeBelowName(const std::string& text) {
    clubLabel->node().setActive(true);
    clubLabel->setText(text);
}

static std::string withSign(int change) {
    // The amount is taken without its sign, because the sign is put before it below: 12 gives
    // "+12", -12 gives "–12", and 0 stays "0".
    const std::string amount = toText(std::abs(change), NumberFormat::Thousands);
    if (change == 0) return amount;
    return (change > 0 ? "+" : "–") + amount;
}

void VersusPlayer::gain(int change, int coins) {
    constexpr Seconds counting{1};
    // The member holds the new count at once, while the label takes a second to get there: 200
    // with a change of -15 runs from 200 to 185.
    const int before = std::exchange(trophies, trophies + change);
    if (change != 0) UIUtil::tweenBetweenValues(before, trophies, counting, *trophiesText, std::string("{0}"));
    changeLabel->node().setActive(change != 0);
    changeLabel->setText(withSign(change));
    changeLabel->setColor(change > 0 ? Palette::turf : Palette::hazard);
    coinsPart->setActive(coins > 0);
    coinsLabel->setText(withSign(coins));
}

void VersusPlayer::gainForClub(int clubPoints) {
    clubPointsPart->setActive(clubPoints > 0);
    clubPointsLabel->setText(withSign(clubPoints));
}

void VersusPlayer::tellInsteadOfClub(const std::string& text) {
    // A club summary still under way no longer matches, so it cannot write over this text.
    shownClub.clear();
    writeBelowName(text);
}

void VersusPlayer::showBall(const std::shared_ptr<const Inventory>& inventory) {
    const bool isKnown = inventory && !inventory->bags.empty();
    setBall(isKnown ? inventory->selectedBag().selectedBallId : "", Picture::AlsoFromTheWeb);
}

void VersusPlayer::showStake(int coins) {
    stake = coins;
    coinsPart->setActive(stake > 0);
    coinsLabel->setText(toText(stake, NumberFormat::Thousands));
}
void VersusPlayer::payStake(Seconds time) {
    // Forgets the stake while counting down from it, so a second call would run from 0 to 0.
    UIUtil::tweenBetweenValues(std::exchange(stake, 0), 0, time, *coinsLabel, std::string("{0}"));
}

void VersusPlayer::search() {
    showClub("");
    shownUser.clear();
    isSearching = true;
    nameLabel->setText("?");
    trophyContainer->node().setActive(false);
    passingBalls.clear();
    // Only balls whose assets are on the device, because showNextOfOthers() does not ask for
    // pictures from the web as showBall() does.
    for (const auto& [id, ball] : getService<InventoryServiceApi>().getBallProgressionItemList())
        if (ball && !ball->metadata.hidden && ball->refillType != RefillType::temporary &&
            GolfUIUtil::hasBallAssets(id))
            passingBalls.push_back(id);
    showNextOfOthers();
}

// During a search, ready-made pictures pass by, like those that players have, and the balls that there are.
void VersusPlayer::showNextOfOthers() {
    constexpr int pictures = 6;
    // The counter goes on from one search to the next. At 7, the picture is 7 % 6 + 1, "player-2",
    // and of four balls the one at index 3.
    userProfilePic->getProfilePicWebImage()->setResourceImageDefaultOnFail("player-" +
                                                                           std::to_string(shown % pictures + 1));
    setBall(passingBalls.empty() ? "" : passingBalls[std::size_t(shown) % passingBalls.size()]);
    ++shown;
}

// Players who want less motion see one at a time, without haste.
void VersusPlayer::update() {
    constexpr Seconds each{0.12}, unhurried{2};
    if (!isSearching) return;
    since += Seconds(world().time.delta);
    if (since < (world().part<MotionSetting>().isReduced() ? unhurried : each)) return;
    // The remainder is dropped, so a long frame brings one new picture and not several in a row.
    since = Seconds(0);
    showNextOfOthers();
}

}
