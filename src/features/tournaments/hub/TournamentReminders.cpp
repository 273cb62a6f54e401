#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/hub/TournamentMenu.h"
#include "models/GameNotification.h"

namespace Game {

static constexpr Duration beforeStageEnds = std::chrono::hours(3);  // when to remind players who have not played

// For each tournament that the player is in: its end, and for the present round its end, too, or a call to play it if
// that is still to be done.
std::vector<MenuEntries::Reminder> tournamentReminders() {
    std::vector<MenuEntries::Reminder> reminders;
    const auto add = [&](NotificationType type, Instant when, std::string_view key, const Replacements& values = {}) {
        reminders.push_back({std::string(enumText(type)), when, translate("notification", key, values)});
    };
    for (const auto& [id, entry] : player().tournamentUserData->activeEntries) {
        const auto tournament = getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(id);
        if (!tournament) continue;
        const auto& config = *tournament->config;
        add(NotificationType::TOURNAMENT_COMPLETE, config.getEndTime(), "tournamentComplete");
        if (entry.eliminatedStageIndex) continue;
        const int stage = config.getActiveStageIndex();
        if (entry.getStageRoundsCompleted(stage) == 0)
            add(NotificationType::TOURNAMENT_STAGE_NO_SUBMIT, config.getStageEndTime() - beforeStageEnds,
                config.isMultiStage() ? "tournament-stageNoSubmit-multi-body" : "tournament-stageNoSubmit-single-body");
        else if (stage + 1 < std::ssize(config.stages))
            add(NotificationType::TOURNAMENT_STAGE_COMPLETE, config.getStageEndTime(), "tournament-stageComplete-body",
                {{"stageIndex", std::to_string(stage + 1)}});
    }
    return reminders;
}

}
