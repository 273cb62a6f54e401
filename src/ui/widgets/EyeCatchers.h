#pragma once
#include "engine/interface/Graphic.h"

namespace Game {

using namespace engine;

// Two lights that run across a button. They run once, unless `doLoop` is set, and not at all with reduced motion.
class ButtonGlint : public Component {
public:
    Ref<Graphic> glintTop, glintBottom;
    bool doLoop = true;
    float glintMoveSpeed = 0.7f;  // seconds for one crossing

    void Start();  // does nothing while it runs
    void Stop();

    void started() override { Start(); }
    void enabled() override {
        if (hasPlaces) Start();  // again: what it lies on had been hidden
    }
    void disabled() override { Stop(); }
    static void describe(Fields<ButtonGlint>& f);

private:
    Routine sweep();
    void putBack();
    Vec2 glintTopPos{0}, glintBottomPos{0};
    RoutineId glintSequence = 0;
    bool hasPlaces = false;
};

// Something with a reward that can be claimed, or cannot be claimed yet.
class IClaimable {
public:
    virtual ~IClaimable() = default;
    Event<bool> onClaimUpdate;
    virtual bool getIsClaimable() const = 0;
};

// Lifts a button as long as the IClaimable beside it has something to claim; without one, as long as it is there. Not at
// all with reduced motion. In the menus it does so once, as the page comes:
//     PrimaryButton claim  text=common.collect
//       + ClaimReadyAnimation  claimButton=claim doLoop=false lifted=1.06
class ClaimReadyAnimation : public Component {
public:
    Ref<Element> claimButton;
    std::vector<Ref<Graphic>> glints;  // the first two move
    float glintMoveSpeed = 0.7f;
    bool doLoop = true;
    float lifted = 1.2f;  // how large the button becomes

    void started() override;
    static void describe(Fields<ClaimReadyAnimation>& f);

private:
    void refreshUI();
    Routine invite();
    Ref<IClaimable> claimable;
    bool isClaimable = false;
    RoutineId readySequence = 0;
};

// What this stands on grows smaller and larger without end, slowly: something is on its way. It keeps still for players
// who want less motion.
class Breathing final : public Component {
public:
    float least = 0.9f;  // of its size
    float seconds = 1;   // one way

    void started() override;
    static void describe(auto& f) {
        f.optional("least", &Breathing::least);
        f.optional("seconds", &Breathing::seconds);
    }
};

}
