/*
 * Lets tests ask for kept shots as if the calls were synchronous: each request runs the phone
 * until the answer is there or the time is up.
 */
#pragma once
#include "../../Phone.h"
#include "core/services/ServiceLocator.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/play/ReplayShotGameModeController.h"
#include "features/replay/record/ReplayCatalog.h"

namespace Game {

// What the player has kept, as the server tells it.
inline std::vector<std::shared_ptr<ReplayShotSummary>> keptShots(Phone& phone) {
    const auto asked = getService<ReplayServiceApi>().getReplayCatalog(true);
    phone.runUntil([&] { return !asked.isPending(); }, 10);
    // A refusal or a missing answer gives an empty list, just as if nothing had been kept.
    return asked.isResolved() ? asked.value()->replaySummaries : std::vector<std::shared_ptr<ReplayShotSummary>>();
}

inline std::shared_ptr<ReplayShotData> keptShot(Phone& phone, const std::string& replayId) {
    const auto asked = getService<ReplayServiceApi>().getReplayShot(replayId);
    phone.runUntil([&] { return !asked.isPending(); }, 10);
    return asked.isResolved() ? asked.value() : nullptr;
}

// The mode in which a kept shot is seen again, or none.
inline ReplayShotGameModeController* shownShot() {
    // The cast gives null when no mode runs as well as when another one does, so isShownShotIn is
    // then false.
    return dynamic_cast<ReplayShotGameModeController*>(GameModeManager::getCurrentGameMode());
}
inline bool isShownShotIn(RecordedShotMode::ReplayModeState state) {
    return shownShot() && shownShot()->modeState() == state;
}

}
