#pragma once
#include "features/replay/film/RecordingManager.h"
#include "features/replay/list/PlayedReplay.h"
#include "features/replay/play/RecordedShotMode.h"
#include "features/replay/play/ReplayHeader.h"

namespace Game {

// Shows a kept shot again: the hole and the shot's name, then what the player saw, from the aim until the ball rests,
// and then the beginning again. Nobody touches anything meanwhile; the back key ends it at any time.
//
// INTRO is the start screen, where one can watch, share or leave. WATCH shows the shot's name, while the cameras still
// circle.
class ReplayShotGameModeController final : public RecordedShotMode, public IRecordingComplete {
public:
    GameModeKind kind() const override { return GameModeKind::ReplayShot; }

    // --- bound by the blueprint
    void onWatch();
    void onShare();
    void onExit();        // to the list
    void onExitReplay();  // back to the start screen; not while the ball drops into the cup
    Promise<> onBackButton() override;
    void exitMode() override { onExit(); }

    void recordingAvailable(const std::string& previewFileName) override;
    void recordingFailed(const std::string& errorMessage) override;

    void reset() override;
    void update() override;
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<ReplayShotGameModeController>& f);

protected:
    void createGameStates() override;
    void leave() override;

private:
    void film(RecordingManager& films);
    void watch();
    void endPlayback();
    void showStart(bool isShown);
    void tell(const std::string& context) const;

    std::shared_ptr<const ReplayShotData> shot;
    bool isSharing = false;  // what is seen goes into a film
    Tween next;              // what comes after a while

    Ref<ReplayPlaybackState> replayPlaybackState;
    Ref<CanvasGroup> start, introGolfUI, shareUI;
    Ref<Node> backButton;
    Ref<ReplayHeader> startHeader, introHeader;
};

}
