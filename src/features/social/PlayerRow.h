#pragma once
#include "core/text/NameUtil.h"
#include "core/text/Translation.h"
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "ui/lists/ListViewItem.h"

namespace Game {

// A list row that shows a player.
template <class DataType>
class PlayerRow : public ListViewItem<DataType> {
public:
    void UpdateDirtyData() override { this->OnUpdateComplete(); }
    void Cleanup() override {
        if (profilePic) profilePic->reset();
        ListViewItem<DataType>::Cleanup();
    }

protected:
    // For UpdateImmediateData. A player who is known already appears at once, so that a list that is filled again each
    // second does not flicker. An answer that comes when the row already shows somebody else is ignored.
    void showPlayer(const std::string& userId, int longestName = 0) {
        const auto shown = this->sharedData();
        userNameField->setText(translate("common", "retrieving"));
        profilePic->reset();
        if (userId.empty() || !UserInfoManager::instance()) return;
        UserInfoManager::instance()
            ->getSocialUserInfoData(userId)
            .then(this,
                  [this, shown, longestName](const SocialUserInfo& player) {
                      if (this->sharedData() != shown) return;
                      userNameField->setText(NameUtil::trimToLength(player.name, longestName));
                      profilePic->setUserAndImage(player).ifPossible();
                  })
            .ifPossible();
    }

    Ref<Label> userNameField;
    Ref<ProfilePicController> profilePic;
};

}
