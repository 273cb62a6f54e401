#pragma once
#include "engine/interface/Label.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/social/ProfilePicController.h"
#include "ui/views/MenuScreen.h"

namespace Game {

// Before the player watches somebody in a battle: whom, and how long it takes until it begins. Then it leads there by
// itself, also when that is earlier than it was.
class LoadingVipRoyaleMatchController final : public MenuScreen {
public:
    std::vector<std::string> getValidVipUsers() const;  // whom he can watch in this battle
    const std::string& getSelectedVipUser() const { return selectedVipUserId; }
    void setSelectedVipUserById(const std::string& userId);
    void onSettings();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<LoadingVipRoyaleMatchController>& f);

private:
    void handleSchedule(const BattleScheduleUpdatedEvent& event);
    BattleScheduleUpdatedEvent::Schedule getScheduledVipBattles() const;  // the earliest first
    void selectBattle();
    void showBattle(const BattleInfoPointer& battle);
    void updateUI();
    void updateTimer();

    LoadingVipRoyaleMatchLoadData loadData;
    BattleScheduleUpdatedEvent::Schedule scheduledBattles;
    BattleInfoPointer selectedVipBattle;  // or none
    std::string selectedVipUserId;
    bool startLocking = false;  // he is on his way there
    std::optional<Promise<>> getBattleInfoPromise;

    Ref<Label> eventName, vipName, timerField;
    Ref<Node> settingsButton;
    Ref<WebImage> ballImage;
    Ref<ProfilePicController> profilePicController;
};

}
