#pragma once
#include "play/input/InputDrag.h"
#include "play/states/GolfGameState.h"

namespace Game {

class IntroFlyByStateUI;

// The film over the hole. A touch ends it.
class IntroFlybyState : public GolfGameState {
public:
    std::string imageUrl, detailsTitle, detailsSubTitle;  // set by the mode, for the caption

    void onEnterState() override;
    void onExitState() override;
    void onCancelState() override;
    void update() override;
    void unload() override;

protected:
    void load() override;

private:
    void clearUp();

    Ref<InputDrag> inputDrag;  // only while entered
    Ref<IntroFlyByStateUI> ui;
    bool canTrackInput = true;  // nobody skips in a replay
};

}
