/*
 * Makes a random share of the loading views fail, by adding a rejected load dependency to a view
 * as its loading begins.
 */
#pragma once
#include "core/Failures.h"
#include "engine/random/Random.h"
#include "ui/views/UIManager.h"

namespace Game {

// Lets a share of all screens fail to load.
struct FailingScreens {
    explicit FailingScreens(unsigned seed) : random(seed) {}

    // After a new start there are other layers.
    void follow(UIManager& interface) {
        // Subscribing twice to the same layers would draw twice for each view.
        if (watched == &interface) return;
        watched = &interface;
        for (LayerType type :
             {LayerType::Screen, LayerType::Gameplay, LayerType::HUD, LayerType::Background, LayerType::Notification})
            interface.getUILayer(type)->onViewBeginLoad.subscribe(&owner, [this](UIView* view) {
                // Called before the draw, so it can still change share for this view.
                if (beforeEach) beforeEach(*view);
                if (random.unit() >= share) return;
                ++failed;
                view->addLoadDependency(Promise<>::rejected(NonFatalException(view->name() + " fails")));
            });
    }

    Random random;
    // At 0 no view fails.
    float share = 0;
    int failed = 0;
    std::function<void(UIView&)> beforeEach;

private:
    Ref<UIManager> watched;
    Object owner;
};

}
