#pragma once
#include "PlayedHole.h"  // beside this file: benchmarks use it too
#include "engine/input/Input.h"
#include "play/input/AimMarks.h"
#include "play/states/AimState.h"
#include "play/states/AimSwingState.h"

namespace Game {

// A player who aims the first shot on a par 4, with fingers that a test moves.
struct AimedHole : PlayedHole {
    struct Mode : Object, IContainsGolfer {
        Ref<Golfer> player;
        Golfer* getGolfer() const override { return player.get(); }
    };

    AimedHole() {
        load("whisper", 1);
        teeUp();
        cameras = Node::create("cameras").add<GolfCameraManager>();
        mode.player = player;
        data.golferContainer = &mode;
        aim = Node::create("aim").add<AimState>();
        aim->objectData = data;
        TargetAimer::current()->setPosition(player->shotSetupData->aimPosition);
        aim->setGolfer(*player);
        aim->onEnterState();
        run(5);
    }
    void run(int frames) {
        for (int i = 0; i < frames; ++i) world.frame();
    }
    Vec3 target() { return TargetAimer::current()->Position(); }
    Vec3 ball() { return player->ball->position(); }
    // Pixels from the top left, as fingers come.
    Vec2 fingerOver(const Vec3& place) {
        const Vec3 seen = cameras->CurrentCamera()->toScreen(place);
        return {seen.x, world.part<Scenery>().screenSize().y - seen.y};
    }
    void touch(InputKind kind, const Vec2& place) {
        world.part<Input>().push({.kind = kind, .pointer = 1, .position = place});
        world.frame();
    }
    float yards() { return glm::distance(ball(), target()) / 3; }

    Ref<GolfCameraManager> cameras;
    Mode mode;
    AimSwingSubStateLoadData data;
    Ref<AimState> aim;
};

}
