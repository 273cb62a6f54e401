#pragma once
#include "engine/world/Component.h"
#include "models/User.h"
#include "ui/widgets/ToggleControllers.h"

namespace Game {

// The switches of the settings. What the player wants of the game is stored with the account; the sound settings stay
// on this device.
class SettingsSwitches : public Component {
public:
    void create();  // shows the current settings, and follows the switches
    static void describe(Fields<SettingsSwitches>& f);

private:
    void update() override;  // F11 works here, too
    using Switch = Ref<OnOffToggleController>;
    struct ClientSwitch;
    static const ClientSwitch clientSwitches[];
    struct ReminderSwitch;
    static const ReminderSwitch reminderSwitches[];
    void leaveOutWhatIsMissing();
    void createTargetedAdvertising(const TargetedAdsConsentState& consent);
    void onTargetedAdvertisementToggle(bool isOn);

    Switch music, soundEffects, announcer, analytics, targetedAdvertising, fullScreen;
    Switch shotArcs, onlineStatus, friendsPush, friendsOnlinePush, friendsOnlineInGame, clubInvitations, removePins;
    Switch remindOfBags, remindOfEvents, remindOfLeague, remindOfOffers, remindToComeBack;
    Ref<Node> targetedAdvertisingRow, others;
};

}
