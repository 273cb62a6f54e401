#pragma once
#include "play/states/TappedState.h"

namespace Game {

// The film over the hole. A touch ends it.
class IntroFlybyState : public TappedState {
public:
    std::string imageUrl, detailsTitle, detailsSubTitle;  // set by the mode, for the caption
    Seconds captionAfter = 3s;                            // of the film, when it comes in

    void onEnterState() override;

protected:
    void load() override;
    void onTouch() override;

private:
    bool canTrackInput = true;  // nobody skips in a replay
};

}
