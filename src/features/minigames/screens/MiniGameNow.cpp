/*
 * Takes a snapshot of a small game by joining the event that its service holds with the player's
 * own shot data, so that the screens needn't know which service a game belongs to. A screen calls
 * of() first and asks the result for its pause, rewards, logo or the download of its hole. Config
 * and shots are copies and don't follow later changes, so a screen takes a new snapshot for each
 * update. The rewards are read from the service again when asked for.
 */
#include "features/minigames/screens/MiniGameNow.h"

#include "account/UserServiceApi.h"
#include "assets/WebImage.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/minigames/MiniGamesServiceApi.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/play/MiniGamePlay.h"
#include "features/minigames/service/RingRewards.h"
#include "ui/widgets/DownloadBarController.h"

namespace Game {

namespace {

// Fills what both kinds of event have in common; of() adds the player's shots, which lie in
// different user data for each game.
template <class Config>
MiniGameNow eventNow(MiniGames game, const char* texts, const MiniGameEvent<Config>& event) {
    MiniGameNow now;
    now.game = game, now.texts = texts;
    now.config = event.config;
    now.rings = event.maxTargetRings, now.shotsWithPurchase = event.numPaidShotsWithPurchase;
    return now;
}

// The index in the result is the ring's number, so a ring without a reward keeps its place as an
// empty entry. With 3 rings and nothing for ring 1, the result is reward, none, reward.
template <class Row, class Config>
std::vector<std::optional<BagRewardPreview::RewardDefn>> rewardsByRing(const std::vector<Row>& rows,
                                                                       const MiniGameEvent<Config>& event,
                                                                       MiniGameShotType type) {
    std::vector<std::optional<BagRewardPreview::RewardDefn>> byRing;
    for (int ring = 0; ring < event.maxTargetRings; ++ring) {
        const Row* row = rewardOfRing(rows, event.config, type, ring);
        byRing.push_back(row ? std::optional(row->rewardDefn) : std::nullopt);
    }
    return byRing;
}

}

std::optional<MiniGameNow> MiniGameNow::of(MiniGames game) {
    const User& user = player();
    std::optional<MiniGameNow> now;
    if (game == MiniGames::LUCKY_SHOT) {
        const auto event = getService<LuckyShotServiceApi>().getCurrentLuckyShotEventData();
        // The screens read the course's name through configItem without a check of their own, so
        // no snapshot may leave here without one.
        if (!event || !event->config.courseDefn.configItem) return std::nullopt;
        now = eventNow(game, "luckyShot", *event);
        now->shots = *user.luckyShotUserData, now->isRestricted = user.luckyShotUserData->luckyShotRestriction;
    } else {
        const auto event = getService<MiniGamesServiceApi>().getCurrentMiniGamesEventData();
        if (!event || !event->config.courseDefn.configItem) return std::nullopt;
        now = eventNow(game, "miniGolf", *event);
        now->difficulty = event->config.difficulty;
        // Without golf data for this player, the shots keep their defaults and the game counts as
        // unrestricted.
        if (const auto& golf = user.miniGamesUserData->miniGolf)
            now->shots = *golf, now->isRestricted = golf->miniGolfRestriction;
    }
    return now;
}

std::string MiniGameNow::pause() const {
    // A missing cooldown counts as the default instant, long past, so the difference is negative
    // and the text empty.
    const Duration left = shots.cooldownEndTime.value_or(Instant()) - TimeUtil::gameTimeNow();
    if (left < Duration()) return "";
    return translate("miniGameSelect", isRestricted ? "closed-to-you" : "pause",
                     {{"time", TimeUtilFormatter::timeRemainingFormat(left)}});
}

std::vector<std::optional<BagRewardPreview::RewardDefn>> MiniGameNow::rewards(MiniGameShotType type) const {
    if (game == MiniGames::LUCKY_SHOT) {
        const auto& service = getService<LuckyShotServiceApi>();
        // The event is fetched anew and dereferenced unchecked, so call this only while the
        // service still has the event that of() found.
        return rewardsByRing(service.getRewards(), *service.getCurrentLuckyShotEventData(), type);
    }
    const auto& service = getService<MiniGamesServiceApi>();
    return rewardsByRing(service.getRewards(), *service.getCurrentMiniGamesEventData(), type);
}

void MiniGameNow::showLogo(WebImage& image, MiniGameShotType type) const {
    const bool isFree = type == MiniGameShotType::free;
    image.setResourceImageDefaultOnFail(game == MiniGames::LUCKY_SHOT ? luckyShotLogo(type) : miniGolfLogo(type));
    const std::string& address = isFree ? config.metadata.overrideLogoFree : config.metadata.overrideLogoPremium;
    if (!address.empty()) image.replaceBy(address).ifPossible();  // if that fails, the built-in one stays
}

Promise<> MiniGameNow::bringHole(DownloadBarController& bar) const {
    // Only filled because the call asks for it; the promise alone tells the caller when to go on.
    bool isNeeded = false;
    return bar.downloadCoursesIfNeeded({{config.courseDefn.configItem->asset, config.courseDefn.hole}}, isNeeded);
}

std::string freeShotsOrTime(int freeShots, const std::optional<Instant>& eventEnd) {
    if (freeShots > 0) return translate("menu", "mode.label.free-shot-available");
    if (!eventEnd) return "";
    const std::string left = TimeUtilFormatter::timeRemainingFormat(*eventEnd - TimeUtil::gameTimeNow());
    return translate("menu", "mini-games-left", {{"time", left}});
}

}
