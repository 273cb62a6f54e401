/*
 * Gathers the names of those whose gift failed with NOT_A_FRIEND and shows them together in a
 * single popup, once the lookups are done.
 */
#include "features/social/gifts/FriendSelectorController.h"

#include "core/text/Translation.h"
#include "engine/text/PlainText.h"
#include "features/social/UserInfoManager.h"
#include "ui/views/UIManager.h"

namespace Game {

void tellWhoIsNoFriend(const GiftResults& results) {
    // Shared by the callbacks, which outlive this call.
    const auto names = std::make_shared<std::string>();
    const auto add = detached([names](const SocialUserInfo& info) { addToList(*names, info.name); });
    std::vector<Promise<>> known;
    for (auto& [id, result] : results)
        if (result.exception && result.exception->errorCode == "NOT_A_FRIEND")
            known.push_back(UserInfoManager::instance()->getSocialUserInfoData(id).then(add).ifPossible());
    // Other errors are passed over here, so a result without this one opens no popup.
    if (known.empty()) return;
    allOf(known).then(detached([names] {
        UIManager::instance()->openGenericPopup(translate("common", "alert"),
                                                translate("social", "not-friends", {{"names", *names}}));
    }));
}

}
