/*
 * Lists the featured players who can be watched and passes the choice on to the waiting screen on
 * the Screen layer. afterLoad finds that screen and asks for each name, addRow makes a row once a
 * name is there, and onSelectedUserChanged reports a tap. The selection itself is kept by the
 * waiting screen; the rows only mirror it.
 */
#include "features/battles/vip/LoadingVipRoyaleMatchController.h"
#include "features/social/UserInfoManager.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/ToggleControllers.h"

namespace Game {

// Lets the player choose whom to watch, out of all who are featured in the battle.
class BattleVIPSettingsModal final : public UIScreen {
public:
    Promise<> onBackButton() override {
        dismiss();
        return Promise<>::resolved();
    }

    void afterLoad() override {
        UIScreen::afterLoad();
        auto* view = UIManager::instance()->getUILayer(LayerType::Screen)->getCurrentView();
        // The cast gives null if another screen, or none, is current. The list of users is then
        // empty and the section is hidden.
        waitingScreen = dynamic_cast<LoadingVipRoyaleMatchController*>(view);
        const auto users = waitingScreen ? waitingScreen->getValidVipUsers() : std::vector<std::string>();
        selectedUserSection->setActive(!users.empty());
        for (const std::string& id : users)
            if (auto* players = UserInfoManager::instance())
                players->getSocialUserInfoData(id)
                    .then(this, [this, id](const SocialUserInfo& player) { addRow(id, player.name); })
                    .ifPossible();
    }

    static void describe(Fields<BattleVIPSettingsModal>& f) {
        f.inherit<UIScreen>();
        f("vipRow", &BattleVIPSettingsModal::vipRow);
        f("selectedUserSection", &BattleVIPSettingsModal::selectedUserSection);
    }

private:
    void addRow(const std::string& id, const std::string& name) {
        // Runs from a callback after afterLoad, also when no waiting screen was found, so the
        // reference is tested again before use.
        if (!waitingScreen) return;
        auto& row = *vipRow.instantiate(selectedUserSection.get()).get<GeneralSelectionToggleController>();
        row.setData(name, id, id == waitingScreen->getSelectedVipUser(),
                    [this](GeneralSelectionToggleController& chosen) { onSelectedUserChanged(chosen); });
        rows.emplace_back(&row);
    }
    void onSelectedUserChanged(GeneralSelectionToggleController& chosen) {
        if (!waitingScreen) return;
        waitingScreen->setSelectedVipUserById(chosen.identifier());
        // All rows are updated, so that the one chosen before loses its mark. They go by what the
        // waiting screen reports and not by the tapped row.
        for (auto& row : rows) row->updateUI(waitingScreen->getSelectedVipUser());
    }

    Ref<LoadingVipRoyaleMatchController> waitingScreen;  // or none
    std::vector<Ref<GeneralSelectionToggleController>> rows;
    BlueprintRef vipRow;
    Ref<Node> selectedUserSection;
};
static const ComponentClass<BattleVIPSettingsModal> vipSettingsModalClass("BattleVIPSettingsModal");

}
