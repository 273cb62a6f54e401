#pragma once
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"

namespace Game {

class DownloadBarController;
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

    // For each ring, from the innermost outwards; none if the game data has no reward for it.
    std::vector<std::optional<BagRewardPreview::RewardDefn>> rewards(MiniGameShotType type) const;
    void showLogo(WebImage& image, MiniGameShotType type) const;
    // Resolves when its hole is there. Rejected after the player was told that it cannot be had.
    Promise<> bringHole(DownloadBarController& bar) const;
};

// What the buttons in the menu say: that there are free shots, or else how long the event still lasts.
std::string freeShotsOrTime(int freeShots, const std::optional<Instant>& eventEnd);

}
