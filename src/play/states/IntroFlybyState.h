#pragma once
#include "play/states/TappedState.h"

namespace Game {

// The film over the hole. A touch ends it.
class IntroFlybyState : public TappedState {
public:
    // Set by the mode, for the caption.
    std::string imageUrl, detailsTitle, detailsSubTitle;
    Seconds captionAfter = 3s;  // how far into the film it appears

    void onEnterState() override;

protected:
    void load() override;
    void onTouch() override;

private:
    bool canTrackInput = true;  // false in a replay: nobody can skip it there
};

}
