#pragma once
#include "engine/interface/Button.h"
#include "models/UserSummary.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/MessagePlate.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

// Shown while the player watches another golfer: the golfer's name, and the result of each shot. Messages are copied,
// and all of them go when the state is left.
class WatchModeUI final : public BaseGameStateUI {
public:
    static constexpr Seconds HIDE_DURATION{0.2}, SHOW_HIDE_MESSAGE_LENGTH{0.3};

    void setWatchInfo(const SocialUserInfo& socialUserInfo);

    // Replaces the message before. `watchModePromise`, which is also returned, resolves when the message has gone. It
    // never resolves if the state is left before that, or if another message replaces this one.
    Promise<> showPostShotMessage(const Promise<>& watchModePromise, const PostShotMessage& shotMessage);
    void showPreShotMessage(const PreShotMessage& shotMessage);
    void forceRemoveMessage();  // removes both messages at once, but does nothing if only one is shown

    // For modes that let the player leave before the end. Hidden at first.
    Button* getMainButton() const { return mainButton.get(); }
    Label* getMainButtonText() const;

    void created() override;
    static void describe(Fields<WatchModeUI>& f);

protected:
    void onEnterState() override {}
    void onExitState() override { cleanUp(); }

private:
    void cleanUp();

    Ref<Label> watchModeMsg, bottomText, shotResultMessage, shotDistance;
    Ref<Button> mainButton;
    Sequence preShotSequence, postShotSequence;
};

}
