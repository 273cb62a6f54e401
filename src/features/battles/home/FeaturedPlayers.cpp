/*
 * Takes turns showing a list of players: each is loaded, faded in, left for a while and faded out
 * before the next. One tween handle, cycle, holds the current wait or fade, so a new list can stop
 * the old round.
 */
#include "features/battles/home/FeaturedPlayers.h"

#include "core/text/Translation.h"
#include "features/social/UserInfoManager.h"

namespace Game {

static const ComponentClass<FeaturedPlayers> featuredPlayersClass("FeaturedPlayers");

static constexpr const char* featuredFrame = "battleFeatured.1";

void FeaturedPlayers::describe(Fields<FeaturedPlayers>& f) {
    f("profilePic", &FeaturedPlayers::profilePic), f("canvasGroup", &FeaturedPlayers::canvasGroup);
    f.optional("vipNameField", &FeaturedPlayers::vipNameField);
}

void FeaturedPlayers::show(const std::vector<std::string>& newUserIds) {
    node().setActive(!newUserIds.empty());
    // The same list again leaves the running round alone instead of starting over.
    if (newUserIds == userIds) return;
    userIds = newUserIds, next = 0;
    cycle.kill();
    if (!userIds.empty()) showNext();
}

void FeaturedPlayers::showNext() {
    static constexpr Seconds staysFor{4}, fadeTime{0.5};
    // The index wraps around: with two players, next goes 0, 1, 2 and picks the first, second and
    // first.
    const std::string id = userIds[next++ % userIds.size()];
    const int asked = ++request;
    if (auto* players = UserInfoManager::instance())
        players->getSocialUserInfoData(id)
            .then(this,
                  [this, asked](const SocialUserInfo& player) {
                      if (asked != request) return;
                      profilePic->setUserAndImageOverrideFrameAndIcon(player, featuredFrame).ifPossible();
                      if (vipNameField)
                          vipNameField->setText(translate("battle", "vip.radio-name", {{"vipName", player.name}}));
                      canvasGroup->fadeTo(1, fadeTime);
                  })
            .ifPossible();
    // A single player stays visible, with no round to run.
    if (userIds.size() < 2) return;
    // The timer's handle is replaced by the fade's, so kill() in show() reaches whichever is
    // running.
    cycle = callLater(this, staysFor,
                      [this] { cycle = canvasGroup->fadeTo(0, fadeTime).onComplete([this] { showNext(); }); });
}

}
