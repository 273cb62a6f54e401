#include "features/tournaments/hub/TournamentMenu.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentEvents.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/hub/HubList.h"
#include "features/tournaments/info/RoundStatus.h"
#include "features/tournaments/rewards/TournamentResults.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

struct HeardEvents : Object {
    std::vector<TournamentInfoPointer> tournaments;
    std::shared_ptr<const ChallengeServiceApi::Challenges> challenges;  // none before the server has told
};

// Only tournaments that the player can enter or plays in have a banner.
std::vector<MenuEntries::Banner> bannersNow(const std::vector<TournamentInfoPointer>& schedule) {
    std::vector<MenuEntries::Banner> banners;
    if (!isUnlockedBySchool(QSchoolUnlock::Tournaments)) return banners;
    const auto& service = getService<TournamentServiceApi>();
    for (const auto& tournament : schedule) {
        const auto& config = *tournament->config;
        const auto picture = GolfUIUtil::getTournamentImage(&config, "toaster");
        if (!userCanViewTournament(service.getUserTournamentEntry(tournament->id), *tournament))
            continue;  // the player has missed its first round
        if (!config.isPlayable() || config.ignoreToaster() || !tournament->userEligible || !picture) continue;
        if (hasHidden(*tournament)) continue;
        const auto status = determineTournamentStatus(*tournament);
        const bool isPlaying = status == TournamentHubItemStatus::IN_PROGRESS && config.isMultiStage();
        const std::string caption = isPlaying ? roundOf(config) : textOf(status);
        MenuEntries::Banner banner{.id = tournament->id, .start = config.getStartTime()};
        banner.title = localizedText(config.displayName);
        banner.caption = caption.empty() ? translate("tournaments", "hub.title") : caption;
        banner.picture = *picture;
        banner.countdown = TimeUtilFormatter::timeRemainingFormatShort(StageCountdown::of(config).left);
        banner.open = [tournament] {
            AnalyticsUtils::post("enter-menu", {{"MENU", "TOURNAMENTS"}});
            FlowManager::instance()
                ->loadFrontEndScreen(tournamentInfoScreen, TournamentInfoLoadData{tournament})
                .catchError(tellFailure);
        };
        banners.push_back(std::move(banner));
    }
    return banners;
}

// Challenges with a picture for it have a banner, until the end time that they give.
std::vector<MenuEntries::Banner> challengeBannersNow(HeardEvents& heard) {
    getService<ChallengeServiceApi>().getUnlockedChallenges().then(
        &heard, [&heard](const auto& all) { heard.challenges = all; });
    std::vector<MenuEntries::Banner> banners;
    if (!heard.challenges || !isUnlockedBySchool(QSchoolUnlock::Tournaments)) return banners;
    for (const auto& [id, challenge] : *heard.challenges) {
        const auto& data = challenge->metadata;
        if (!data || data->vipToasterImage.empty()) continue;
        if (data->vipToasterEndTime && *data->vipToasterEndTime <= TimeUtil::now()) continue;
        MenuEntries::Banner banner{.id = id, .rank = 2, .start = Instant::max()};
        banner.title = challenge->getLocalizedName();
        banner.caption = translate("tournaments", "vip.title");
        banner.picture = challenge->getToasterImageUrl();
        banner.open = [id = id] {
            AnalyticsUtils::post("enter-menu", {{"MENU", "Challenges"}});
            FlowManager::instance()->loadInternalHyperlink("tournaments/challenge/" + id).catchError(tellFailure);
        };
        banners.push_back(std::move(banner));
    }
    return banners;
}

}

void addTournamentsTo(MenuEntries& menu) {
    using enum MenuEntries::Moment;
    menu.widgets.push_back({.place = MenuEntries::Place::Modes, .rank = 1, .blueprint = "Components/TournamentWidget"});
    const auto heard = std::make_shared<HeardEvents>();
    hear<TournamentScheduleUpdatedEvent>(heard.get(), [schedule = heard.get()](const auto& event) {
        if (event.scheduledTournaments) schedule->tournaments = *event.scheduledTournaments;
    });
    menu.banners.push_back({"tournaments", [heard] { return bannersNow(heard->tournaments); }});
    menu.banners.push_back({"challenges", [heard] { return challengeBannersNow(*heard); }});
    menu.reminders.push_back({.name = "tournaments", .rank = 8, .list = tournamentReminders});
    menu.arrivals.push_back(
        {BagGrants, "tournaments that end from now on", [](UIView&) { return TournamentResults::beginVisit(); }});
    menu.results.push_back(
        {TournamentResult, "tournament", TournamentResults::waitingResults, TournamentResults::showResult});
    menu.results.push_back(
        {RoundResult, "tournament round", TournamentResults::waitingRounds, TournamentResults::showRound});
}

}
