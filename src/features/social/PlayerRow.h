/*
 * Joins list rows to the shared display of a player, and resets the picture when a row is cleaned
 * up, so that late answers for its former player are ignored.
 */
#pragma once
#include "features/social/ProfilePicController.h"
#include "ui/lists/ListViewController.h"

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
    void showPlayer(const std::string& userId, int longestName = 0) {
        Game::showPlayer(*profilePic, userNameField, userId, longestName);
    }

    Ref<Label> userNameField;
    Ref<ProfilePicController> profilePic;
};

}
