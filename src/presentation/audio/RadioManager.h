#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "net/services/DivoServiceApi.h"
#include "presentation/audio/RadioPlayer.h"

namespace Game {

struct DivoUpdatedEvent;

// Decides when an announcer is heard and on which channel, which the server's switches name. While the announcer speaks,
// the music rests and sounds are softer.
class RadioManager : public SceneBehaviourSingleton<RadioManager> {
public:
    std::optional<RadioAnnouncerData> radioAnnouncerData;
    Event<> onAnnouncerStateChange;  // the player's switch was set

    void startRadio();
    void stopRadio();
    bool isMicHot() const { return wantRadioPlaying && (currentRadioChannel || divoChannelName); }
    bool isAnnouncerOn() const;
    bool hasStation() const { return divoChannelName && !divoChannelName->empty(); }  // somebody to listen to
    void setAnnouncerState(bool isOn);
    std::string getCurrentRadioChannel() const { return currentRadioChannel.value_or(""); }
    void resetUserSettings();
    const RadioPlayer& player() const { return *radioPlayer; }

    void created() override;

private:
    std::string settingKey() const;
    void onSwitches(const DivoUpdatedEvent& event);
    void reconcile();
    void startChannel();
    void stopChannel();
    static void makeRoom(bool isSpeaking);

    Ref<RadioPlayer> radioPlayer;
    std::string userId;
    bool wantRadioPlaying = false;
    std::optional<std::string> currentRadioChannel, divoChannelName;
};

}
