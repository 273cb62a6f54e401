#pragma once
#include "engine/picture/Camera.h"
#include "play/modes/GameModeBaseDriver.h"

namespace Game {

class Hole;
class HolePicture;

// The way from the tee to the flag, for as long as nobody plays.
class TeeView : public Component {
public:
    Ref<Camera> view;
    Ref<Node> tee, ball, flag, cloth;

    void show(const Hole& hole, HolePicture& picture);

    static void describe(Fields<TeeView>& f);
};

// The hole that GolfGameSettings names, seen from there, for as long as nobody can play it.
class TeeViewMode : public GameModeBaseDriver {
public:
    void onBack();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    Promise<> onBackButton() override;
    static void describe(Fields<TeeViewMode>& f);

private:
    Routine showHole();
    void fetchContentAnew();
    Ref<Node> scene;
};
}
