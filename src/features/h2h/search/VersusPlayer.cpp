#include "features/h2h/search/VersusPlayer.h"

#include "core/text/NumberExtensions.h"
#include "features/social/UserInfoManager.h"

namespace Game {

static const ComponentClass<VersusPlayer> versusPlayerClass("VersusPlayer");

void VersusPlayer::describe(Fields<VersusPlayer>& f) {
    f("picture", &VersusPlayer::picture);
    f("nameLabel", &VersusPlayer::nameLabel);
    f("trophiesLabel", &VersusPlayer::trophiesLabel);
    f("trophiesPart", &VersusPlayer::trophiesPart);
}

Promise<> VersusPlayer::show(const std::string& userId, int trophies) {
    isSearching = false;
    trophiesLabel->setText(toText(trophies, NumberFormat::Thousands));
    trophiesPart->setActive(true);
    Promise<> isThere("a player of the match is shown");
    UserInfoManager::instance()
        ->getSocialUserInfoData(userId)
        .then(this,
              [this](const SocialUserInfo& info) {
                  nameLabel->setText(info.name);
                  return picture->setUserAndImage(info);
              })
        .then(this, [isThere] { isThere.resolve(); })
        .catchError(this, [isThere](const Failure&) { isThere.resolve(); });
    return isThere;
}

void VersusPlayer::search() {
    isSearching = true;
    nameLabel->setText("?");
    trophiesPart->setActive(false);
}

// Ready-made pictures, as players have them.
void VersusPlayer::update() {
    constexpr Seconds each{0.12};
    constexpr int pictures = 6;
    if (!isSearching || (since += Seconds(world().time.delta)) < each) return;
    since = Seconds(0);
    shown = shown % pictures + 1;
    (void)picture->getProfilePicWebImage()->setResourceImageDefaultOnFail("player-" + std::to_string(shown));
}

}
