#include "features/tournaments/hub/TournamentMenu.h"

#include "app/FlowManager.h"
#include "assets/BlueprintPaths.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolGate.h"
#include "features/tournaments/TournamentEvents.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/hub/HubList.h"
#include "features/tournaments/info/RoundStatus.h"
#include "features/tournaments/rewards/TournamentResults.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

struct HeardSchedule : Object {
    std::vector<TournamentInfoPointer> tournaments;
};

std::vector<MenuEntries::Banner> bannersNow(const std::vector<TournamentInfoPointer>& schedule) {
    std::vector<MenuEntries::Banner> banners;
    for (const auto& tournament : schedule) {
        const auto& config = *tournament->config;
        const auto picture = GolfUIUtil::getTournamentImage(&config, "toaster");
        if (!config.isPlayable() || config.ignoreToaster() || !tournament->userEligible || !picture) continue;
        const auto status = textOf(determineTournamentStatus(*tournament));
        MenuEntries::Banner banner{.id = tournament->id, .start = config.getStartTime()};
        banner.title = localizedText(config.displayName);
        banner.caption = status.empty() ? translate("tournaments", "hub.title") : status;
        banner.picture = *picture;
        banner.countdown = TimeUtilFormatter::timeRemainingFormatShort(StageCountdown::of(config).left);
        banner.open = [tournament] {
            if (!passesSchool(QSchoolUnlock::Tournaments)) return;
            FlowManager::instance()
                ->loadFrontEndScreen(BlueprintPaths::TournamentInfoScreen, TournamentInfoLoadData{tournament})
                .catchError([](const Failure&) {});
        };
        banners.push_back(std::move(banner));
    }
    return banners;
}

}

void addTournamentsTo(MenuEntries& menu) {
    using enum MenuEntries::Moment;
    menu.widgets.push_back({.place = MenuEntries::Place::Modes, .rank = 1, .blueprint = "Components/TournamentWidget"});
    const auto heard = std::make_shared<HeardSchedule>();
    hear<TournamentScheduleUpdatedEvent>(heard.get(), [schedule = heard.get()](const auto& event) {
        if (event.scheduledTournaments) schedule->tournaments = *event.scheduledTournaments;
    });
    menu.banners.push_back({"tournaments", [heard] { return bannersNow(heard->tournaments); }});
    menu.results.push_back(
        {TournamentResult, "tournament", TournamentResults::waitingResults, TournamentResults::showResult});
    menu.results.push_back(
        {RoundResult, "tournament round", TournamentResults::waitingRounds, TournamentResults::showRound});
}

}
