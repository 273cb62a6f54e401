#pragma once
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/MiniGameShots.h"
#include "features/minigames/MiniGamesServiceApi.h"

namespace Game {

class WebImage;

// What the screens show of a small game, as it stands at this moment: its event and what the player has left there.
struct MiniGameNow {
    MiniGames game{};
    std::string texts;  // the language file of its own
    MiniGameEventConfig config;
    int rings = 0, shotsWithPurchase = 0;
    MiniGameShots shots;

    QSchoolUnlock feature() const {
        return game == MiniGames::LUCKY_SHOT ? QSchoolUnlock::LuckyShot : QSchoolUnlock::MiniGolf;
    }
    bool isOpen() const { return isUnlockedBySchool(feature()); }

    // None as long as the server has sent no event, or one on a course that nobody knows.
    static std::optional<MiniGameNow> of(MiniGames game);

    // Free shots go first; paid also when there are none at all.
    MiniGameShotType nextShot() const {
        return shots.freeShotsRemaining > 0 ? MiniGameShotType::free : MiniGameShotType::paid;
    }
    // By ring, from the innermost; none where the game data promises nothing.
    std::vector<std::optional<BagRewardPreview::RewardDefn>> rewards(MiniGameShotType type) const;
    void showLogo(WebImage& image, MiniGameShotType type) const;

private:
    int miniGameHole = 0;  // mini golf's, from 1
};

}
