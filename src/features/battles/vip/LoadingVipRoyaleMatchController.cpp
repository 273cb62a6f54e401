#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/Label.h"
#include "features/battles/BattleScreens.h"
#include "features/battles/home/BattleFacts.h"
#include "features/battles/windows/BattleWindows.h"
#include "features/replay/WatchModes.h"
#include "features/social/ProfilePicController.h"
#include "features/social/UserInfoManager.h"
#include "net/PeriodicPing.h"
#include "ui/views/FlowManager.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"
#include "ui/widgets/ToggleControllers.h"

namespace Game {

// The screen before the player watches somebody in a battle: who that is, and how long it takes until the battle
// begins. Then it leads there by itself, also when the battle begins earlier than planned.
class LoadingVipRoyaleMatchController final : public MenuScreen {
public:
    // Who can be watched in this battle.
    std::vector<std::string> getValidVipUsers() const {
        return selectedVipBattle ? selectedVipBattle->config->featuredUserIds : std::vector<std::string>();
    }
    const std::string& getSelectedVipUser() const { return selectedVipUserId; }
    void setSelectedVipUserById(const std::string& userId) {
        if (!std::ranges::count(getValidVipUsers(), userId)) return;
        selectedVipUserId = userId;
        updateUI();
    }

    void onSettings() {
        static constexpr Window<> settings{"Blueprints/Modals/BattleRoyale/BattleVIPSettingsModal"};
        openWindow(settings);
    }

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* given = data.as<LoadingVipRoyaleMatchLoadData>()) loadData = *given;
        getBattleInfoPromise.emplace("the schedule of battles");
        addLoadDependency(*getBattleInfoPromise);
        hear<BattleScheduleUpdatedEvent>(this,
                                         [this](const BattleScheduleUpdatedEvent& event) { handleSchedule(event); });
        MenuScreen::beginLoad(loadPromise, data, restoreState);
    }

    void afterLoad() override {
        MenuScreen::afterLoad();
        selectBattle();
        hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
    }

    static void describe(Fields<LoadingVipRoyaleMatchController>& f) {
        using S = LoadingVipRoyaleMatchController;
        f.inherit<MenuScreen>();
        f("eventName", &S::eventName), f("vipName", &S::vipName), f("timerField", &S::timerField);
        f("settingsButton", &S::settingsButton), f("ballImage", &S::ballImage);
        f("profilePicController", &S::profilePicController);
        f.method("onSettings", &S::onSettings);
    }

private:
    // A battle begins earlier when somebody enters it. That player may then be watched as well.
    void handleSchedule(const BattleScheduleUpdatedEvent& event) {
        scheduledBattles = event.scheduledBattles ? *event.scheduledBattles : BattleScheduleUpdatedEvent::Schedule();
        std::erase_if(scheduledBattles, [](auto& battle) { return !battle->config; });
        if (const auto first = std::exchange(getBattleInfoPromise, std::nullopt)) return first->resolve();
        if (!selectedVipBattle) return selectBattle();
        const auto newer = std::ranges::find(scheduledBattles, selectedVipBattle->id, &BattleInfo::id);
        if (newer != scheduledBattles.end()) showBattle(*newer);
    }

    // The earliest first.
    BattleScheduleUpdatedEvent::Schedule getScheduledVipBattles() const {
        const std::string me = getService<UserServiceApi>().getUserId().value_or("");
        BattleScheduleUpdatedEvent::Schedule battles;
        for (const BattleInfoPointer& battle : scheduledBattles) {
            const BattleConfig& config = *battle->config;
            const bool isOffered = !config.featuredUserIds.empty() && std::ranges::count(config.spectatorUserIds, me);
            if (config.isOpenJoinable() || (isOffered && config.isPending())) battles.push_back(battle);
        }
        std::ranges::stable_sort(battles, {}, [](auto& battle) { return battle->config->startTime; });
        return battles;
    }

    void selectBattle() {
        const auto battles = getScheduledVipBattles();
        const auto wanted = loadData.selectedBattleId.empty()
                                ? battles.begin()
                                : std::ranges::find(battles, loadData.selectedBattleId, &BattleInfo::id);
        showBattle(wanted == battles.end() ? nullptr : *wanted);
    }

    void showBattle(const BattleInfoPointer& battle) {
        selectedVipBattle = battle;
        const auto users = getValidVipUsers();
        if (!std::ranges::count(users, selectedVipUserId)) selectedVipUserId = users.empty() ? "" : users.front();
        updateUI();
    }

    void updateUI() {
        constexpr const char *ball = "basic", *frame = "battleFeatured.1";
        eventName->setText(selectedVipBattle ? localizedText(selectedVipBattle->config->getName())
                                             : translate("battle", "vip.no-event"));
        settingsButton->setActive(getValidVipUsers().size() > 1);
        GolfUIUtil::loadBallImageSetDefaultOnFail(ball, ballImage.get());
        if (selectedVipUserId.empty()) {
            vipName->setText(translate("battle", "vip.no-user"));
            profilePicController->reset();
        } else if (auto* players = UserInfoManager::instance()) {
            players->getSocialUserInfoData(selectedVipUserId)
                .then(this,
                      [this, id = selectedVipUserId](const SocialUserInfo& player) {
                          if (id != selectedVipUserId) return;
                          vipName->setText(player.name);
                          profilePicController->setUserAndImageOverrideFrameAndIcon(player, frame).ifPossible();
                      })
                .ifPossible();
        }
        updateTimer();
    }

    void updateTimer() {
        if (startLocking) return;
        timerField->node().setActive(selectedVipBattle != nullptr);
        if (!selectedVipBattle) return;
        const BattleConfig& battle = *selectedVipBattle->config;
        if (battle.startTime >= TimeUtil::gameTimeNow() || selectedVipUserId.empty())
            return timerField->setText(BattleFacts::untilStart(battle));
        startLocking = true;
        timerField->setText(translate("battle", "vip.starting"));
        FlowManager::instance()->loadGameMode(
            replayBattleGameMode, WatchedBattle{selectedVipBattle->id, selectedVipUserId}, battleStageLoadingScreen);
    }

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
static const ComponentClass<LoadingVipRoyaleMatchController> loadingVipMatchClass("LoadingVipRoyaleMatchController");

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
        if (!waitingScreen) return;
        auto& row = *vipRow.instantiate(selectedUserSection.get()).get<GeneralSelectionToggleController>();
        row.setData(name, id, id == waitingScreen->getSelectedVipUser(),
                    [this](GeneralSelectionToggleController& chosen) { onSelectedUserChanged(chosen); });
        rows.emplace_back(&row);
    }
    void onSelectedUserChanged(GeneralSelectionToggleController& chosen) {
        if (!waitingScreen) return;
        waitingScreen->setSelectedVipUserById(chosen.identifier());
        for (auto& row : rows) row->updateUI(waitingScreen->getSelectedVipUser());
    }

    Ref<LoadingVipRoyaleMatchController> waitingScreen;  // or none
    std::vector<Ref<GeneralSelectionToggleController>> rows;
    BlueprintRef vipRow;
    Ref<Node> selectedUserSection;
};
static const ComponentClass<BattleVIPSettingsModal> vipSettingsModalClass("BattleVIPSettingsModal");

}
