#pragma once
#include "play/input/InputDrag.h"
#include "play/states/GolfGameState.h"

namespace Game {

// A moment that ends when the player taps anywhere. Buttons in its interface are only there to be seen.
class TappedState : public GolfGameState {
public:
    void onEnterState() override;

protected:
    virtual void onTouch() {}  // a finger comes down, or was down when the state was entered
    virtual void onPress() {}  // the finger is lifted again

    void shutDown(Leaving how) override;

private:
    Ref<InputDrag> inputDrag;  // only while entered
};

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
