#pragma once
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/MiniGameShots.h"
#include "features/minigames/MiniGamesServiceApi.h"

namespace Game {

class WebImage;

// What the screens show of a small game at this moment: its event, and what the player has left there.
struct MiniGameNow {
    MiniGames game{};
    std::string texts;  // the name of its own language file
    MiniGameEventConfig config;
    int rings = 0, shotsWithPurchase = 0;
    MiniGameShots shots;
    std::optional<MiniGameDifficulty> difficulty;  // of mini golf's lane
    bool isRestricted = false;                     // while it rests, others can play

    QSchoolUnlock feature() const {
        return game == MiniGames::LUCKY_SHOT ? QSchoolUnlock::LuckyShot : QSchoolUnlock::MiniGolf;
    }
    bool isOpen() const { return isUnlockedBySchool(feature()); }
    std::string pause() const;  // how long it still rests; empty if it doesn't

    // None as long as the server has sent no event, or if the event's course is unknown.
    static std::optional<MiniGameNow> of(MiniGames game);

    // Free shots are used first. If none of either kind are left, the next one is a paid shot.
    MiniGameShotType nextShot() const {
        return shots.freeShotsRemaining > 0 ? MiniGameShotType::free : MiniGameShotType::paid;
    }
    // For each ring, from the innermost outwards; none if the game data has no reward for it.
    std::vector<std::optional<BagRewardPreview::RewardDefn>> rewards(MiniGameShotType type) const;
    void showLogo(WebImage& image, MiniGameShotType type) const;

private:
    int miniGameHole = 0;  // mini golf's, from 1
};

}
