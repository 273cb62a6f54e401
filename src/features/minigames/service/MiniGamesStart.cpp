#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
#include "core/text/Translation.h"
#include "engine/describe/Enumeration.h"
#include "features/minigames/MiniGamesUserData.h"
#include "features/minigames/screens/MiniGameNow.h"
#include "features/minigames/service/MiniGamesService.h"
#include "models/GameNotification.h"

namespace Game {

static bool areThere() { return MiniGameNow::of(MiniGames::MINI_GOLF) || MiniGameNow::of(MiniGames::LUCKY_SHOT); }

// The main menu has one button for the small games. It leads to both of them, or only to the lucky shot as long as the
// school has not opened mini golf. What is not open yet is only mentioned under "Play".
static bool areBothOpen() {
    return isUnlockedBySchool(QSchoolUnlock::MiniGolf) &&
           std::ranges::any_of(std::array{MiniGames::MINI_GOLF, MiniGames::LUCKY_SHOT}, [](MiniGames game) {
               const auto now = MiniGameNow::of(game);
               return now && now->pause().empty();
           });
}
static bool isLuckyShotAlone() {
    if (isUnlockedBySchool(QSchoolUnlock::MiniGolf)) return false;
    const auto now = MiniGameNow::of(MiniGames::LUCKY_SHOT);
    return now && now->isOpen() && getService<LuckyShotServiceApi>().isLuckyShotActive();
}

// New free shots come when the event ends, or when the pause after it ends.
static std::vector<MenuEntries::Reminder> luckyShotReminders() {
    const auto& shots = player().luckyShotUserData;
    if (!shots->cooldownEndTime && !shots->eventEndTime) return {};
    const Instant when = std::max(shots->cooldownEndTime.value_or(Instant()), shots->eventEndTime.value_or(Instant()));
    return {{.type = std::string(enumText(NotificationType::LUCKY_SHOT_AVAILABLE)),
             .when = when,
             .text = translate("notification", "luckyShot")}};
}

const Feature minigamesFeature("minigames", [](FeatureStart& game) {
    game.addService<LuckyShotServiceApi, LuckyShotService>();
    game.addService<MiniGamesServiceApi, MiniGamesService>();
    game.menu.reminders.push_back({.name = "lucky shot", .rank = 6, .list = luckyShotReminders});
    game.menu.widgets.push_back({MenuEntries::Place::Strip, 3, "Components/MiniGamesToaster", areBothOpen});
    game.menu.widgets.push_back({MenuEntries::Place::Strip, 3, "Components/LuckyShotToaster", isLuckyShotAlone});
    game.menu.widgets.push_back({MenuEntries::Place::Modes, 3, "Components/MiniGamesCard", areThere});
});
}
