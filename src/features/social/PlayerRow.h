#pragma once
#include "core/text/NameUtil.h"
#include "core/text/Translation.h"
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "ui/lists/ListViewItem.h"

namespace Game {

// A row of a list that shows somebody who plays. His name and picture come later than the rest of it.
template <class DataType>
class PlayerRow : public ListViewItem<DataType> {
public:
    void Cleanup() override {
        if (profilePic) profilePic->reset();
        ListViewItem<DataType>::Cleanup();
    }

protected:
    // For UpdateImmediateData: until he is known.
    void awaitPlayer() {
        userNameField->setText(translate("common", "retrieving"));
        profilePic->reset();
    }
    // For UpdateDirtyData, which ends with it. The row may show somebody else by the time that the answer comes.
    void showPlayer(const std::string& userId, int longestName = 0) {
        const auto shown = this->sharedData();
        if (!profilePic || userId.empty() || !UserInfoManager::instance()) return this->OnUpdateComplete();
        UserInfoManager::instance()
            ->getSocialUserInfoData(userId)
            .then(this,
                  [this, shown, longestName](const SocialUserInfo& player) {
                      if (this->sharedData() != shown) return;
                      userNameField->setText(NameUtil::trimToLength(player.name, longestName));
                      profilePic->setUserAndImage(player).ifPossible();
                  })
            .ifPossible()
            .finally(this, [this] { this->OnUpdateComplete(); });
    }

    Ref<Label> userNameField;
    Ref<ProfilePicController> profilePic;
};

}
