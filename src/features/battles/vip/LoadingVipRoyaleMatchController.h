#pragma once
#include "engine/interface/Label.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/social/ProfilePicController.h"
#include "ui/views/MenuScreen.h"

namespace Game {

// The screen before the player watches somebody in a battle: who that is, and how long it takes until the battle
// begins. Then it leads there by itself, also when the battle begins earlier than planned.
class LoadingVipRoyaleMatchController final : public MenuScreen {
public:
    std::vector<std::string> getValidVipUsers() const;  // who can be watched in this battle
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
    bool startLocking = false;  // the player is on the way there
    std::optional<Promise<>> getBattleInfoPromise;

    Ref<Label> eventName, vipName, timerField;
    Ref<Node> settingsButton;
    Ref<WebImage> ballImage;
    Ref<ProfilePicController> profilePicController;
};

}
