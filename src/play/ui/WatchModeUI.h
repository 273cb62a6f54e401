#pragma once
#include "engine/interface/Button.h"
#include "models/UserSummary.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/MessagePlate.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

// Over a golfer who is being watched: his name, and what came of each of his shots. Messages are copied, and all go
// when the state is left.
class WatchModeUI final : public BaseGameStateUI {
public:
    static constexpr Seconds HIDE_DURATION{0.2}, SHOW_HIDE_MESSAGE_LENGTH{0.3};

    void setWatchInfo(const SocialUserInfo& socialUserInfo);

    // In place of the one before. `watchModePromise`, which is also returned, resolves when the message has gone: never
    // when the state was left before, or when another message took its place.
    Promise<> showPostShotMessage(const Promise<>& watchModePromise, const PostShotMessage& shotMessage);
    void showPreShotMessage(const PreShotMessage& shotMessage);
    void forceRemoveMessage();  // both at once; one that is shown alone stays

    // For modes in which one need not wait to the end. Switched off at first.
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
