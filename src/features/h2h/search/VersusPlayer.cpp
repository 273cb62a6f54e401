#include "features/h2h/search/VersusPlayer.h"

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "features/clubs/GuildServiceApi.h"
#include "features/social/UserInfoManager.h"
#include "ui/widgets/UIUtil.h"

namespace Game {

static const ComponentClass<VersusPlayer> versusPlayerClass("VersusPlayer");

void VersusPlayer::describe(Fields<VersusPlayer>& f) {
    f("picture", &VersusPlayer::picture);
    f("nameLabel", &VersusPlayer::nameLabel);
    f("trophiesLabel", &VersusPlayer::trophiesLabel);
    f("trophiesPart", &VersusPlayer::trophiesPart);
    f.optional("clubLabel", &VersusPlayer::clubLabel);
    f.optional("clubPointsLabel", &VersusPlayer::clubPointsLabel);
    f.optional("clubPointsPart", &VersusPlayer::clubPointsPart);
    f.optional("changeLabel", &VersusPlayer::changeLabel);
    f.optional("coinsLabel", &VersusPlayer::coinsLabel);
    f.optional("coinsPart", &VersusPlayer::coinsPart);
}

Promise<> VersusPlayer::show(const std::string& userId, int trophies) {
    isSearching = false;
    shownTrophies = trophies;
    trophiesLabel->setText(toText(trophies, NumberFormat::Thousands));
    trophiesPart->setActive(true);
    Promise<> isThere("a player of the match is shown");
    UserInfoManager::instance()
        ->getSocialUserInfoData(userId)
        .then(this,
              [this](const SocialUserInfo& info) {
                  nameLabel->setText(info.name);
                  trophiesPart->setActive(!info.celebrity);  // a star's are nobody's business
                  showClub(ProfilePicController::clubOf(info));
                  return picture->setUserAndImage(info);
              })
        .then(this, [isThere] { isThere.resolve(); })
        .catchError(this, [isThere](const Failure&) { isThere.resolve(); });
    return isThere;
}

// The club's name appears once it is known: nobody waits for it.
void VersusPlayer::showClub(const std::string& guildId) {
    if (!clubLabel) return;
    shownClub = guildId;
    clubLabel->node().setActive(false);
    if (guildId.empty()) return;
    getService<GuildServiceApi>()
        .getGuildSummary(guildId)
        .then(this,
              [this, guildId](const GuildSummary& club) {
                  clubLabel->node().setActive(shownClub == guildId);
                  clubLabel->setText(club.name);
              })
        .ifPossible();
}

static std::string withSign(int change) {
    const std::string amount = toText(std::abs(change), NumberFormat::Thousands);
    return change > 0 ? "+" + amount : change < 0 ? "–" + amount : amount;
}

void VersusPlayer::gain(int trophies, int coins) {
    constexpr Seconds counting{1};
    constexpr int shortFrom = 10;  // characters: all of it is shown
    const int before = std::exchange(shownTrophies, shownTrophies + trophies);
    if (trophies != 0) UIUtil::tweenBetweenValues(before, shownTrophies, counting, *trophiesLabel, shortFrom);
    changeLabel->node().setActive(trophies != 0);
    changeLabel->setText(withSign(trophies));
    changeLabel->setColor(trophies > 0 ? Palette::turf : Palette::hazard);
    coinsPart->setActive(coins > 0);
    coinsLabel->setText(withSign(coins));
}

void VersusPlayer::gainForClub(int clubPoints) {
    clubPointsPart->setActive(clubPoints > 0);
    clubPointsLabel->setText(withSign(clubPoints));
}

void VersusPlayer::search() {
    showClub("");
    isSearching = true;
    nameLabel->setText("?");
    trophiesPart->setActive(false);
}

// During a search, ready-made pictures pass by, like those that players have.
void VersusPlayer::update() {
    constexpr Seconds each{0.12};
    constexpr int pictures = 6;
    if (!isSearching || (since += Seconds(world().time.delta)) < each) return;
    since = Seconds(0);
    shown = shown % pictures + 1;
    (void)picture->getProfilePicWebImage()->setResourceImageDefaultOnFail("player-" + std::to_string(shown));
}

}
