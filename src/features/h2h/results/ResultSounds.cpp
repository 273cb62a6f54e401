/*
 * Plays a transition sound at once and the sound of the result 0.6 seconds later, in real time,
 * through a call tied to the given screen; a result neither won nor tied sounds like a defeat.
 */
#include "features/h2h/results/ResultSounds.h"

#include "engine/tween/Tween.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

void playResult(engine::Object* screen, h2HRewardsDefn::PlacementType result) {
    using enum SoundClipTypes;
    using Result = h2HRewardsDefn::PlacementType;
    constexpr Seconds suspense{0.6};
    const bool hasWon = result == Result::WON, isTie = result == Result::TIED;
    GameSoundManager::play(isTie ? PG_TieTransition : hasWon ? PG_WinTransition : PG_LoseTransition);
    callLater(screen, suspense, [hasWon, isTie] {
        GameSoundManager::play(isTie ? PG_Tie : hasWon ? PG_Winner : PG_Loser);
        if (isTie) GameSoundManager::play(GP_CrowdPositiveLow);
    }).onRealTime();
}

}
