#pragma once
#include "core/text/NameUtil.h"
#include "core/text/Translation.h"
#include "engine/interface/Label.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "ui/lists/ListViewItem.h"

namespace Game {

// A row of a list that shows somebody who plays.
template <class DataType>
class PlayerRow : public ListViewItem<DataType> {
public:
    void UpdateDirtyData() override { this->OnUpdateComplete(); }
    void Cleanup() override {
        if (profilePic) profilePic->reset();
        ListViewItem<DataType>::Cleanup();
    }

protected:
    // For UpdateImmediateData. Who is known already is there at once, so that a list that is told anew each second does
    // not flicker. The row may show somebody else by the time that an answer comes.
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
