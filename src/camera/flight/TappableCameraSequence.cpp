#include "camera/flight/TappableCameraSequence.h"

#include "engine/interface/PointerInput.h"
#include "presentation/PlayParts.h"

namespace Game {

bool TappableCameraSequence::canTrackInputs() const {
    const auto& modes = PlayParts::current().modes;
    const bool onlyLooks = modes && modes->isReplay();
    const bool isLearning = PlayParts::isPlaying(GameModeKind::Tutorial);  // which is enough
    return golfer && isLocalGolfer() && canUseFairwayLocator() && !onlyLooks && !isLearning;
}

void TappableCameraSequence::Setup() {
    ShotPartCameraSequence::Setup();
    tapped = false;
    finger.reset();
}

void TappableCameraSequence::update() {
    constexpr float steady = 6;  // pixels: a finger that slips further wants something else
    ShotPartCameraSequence::update();
    if (!isFilming() || !canTrackInputs()) return;
    auto& input = world().part<Input>();
    for (const auto& pointer : input.pointers()) {
        if (input.wentDown(pointer) && !world().part<PointerInput>().isOverInterface(pointer.id)) finger = pointer.id;
        if (!input.wentUp(pointer) || finger != pointer.id) continue;
        finger.reset();
        if (glm::distance(pointer.position, pointer.start) >= steady) continue;
        tapped = true;
        return complete();
    }
}

}
