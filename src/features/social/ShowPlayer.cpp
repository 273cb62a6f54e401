#include "features/social/ProfilePicController.h"

#include "core/text/PlayerText.h"
#include "core/text/Translation.h"
#include "features/social/UserInfoManager.h"

namespace Game {

// Whoever is known already appears at once, so that a list that is filled again each second does not flicker.
void showPlayer(ProfilePicController& picture, const Ref<Label>& name, const std::string& userId, int longestName) {
    picture.reset();
    name->setText(userId.empty() ? "" : translate("common", "retrieving"));
    if (userId.empty() || !UserInfoManager::instance()) return;
    auto& button = picture.node().getOrAdd<ProfileButton>();
    button.userId = userId;
    UserInfoManager::instance()
        ->getSocialUserInfoData(userId)
        .then(&picture,
              [&picture, &button, name, userId, longestName](const SocialUserInfo& info) {
                  if (button.userId != userId) return;
                  if (name) name->setText(NameUtil::trimToLength(info.name, longestName));
                  picture.setUserAndImage(info).ifPossible();
              })
        .ifPossible();
}

}
