/*
 * Connects tournaments and challenges to the menu by registering functions that the menu can call
 * when it needs their content. Schedules and challenges that arrive are kept in one shared
 * HeardEvents, from which the banner functions build a new list at each call. Tournaments are
 * first filtered, then cut down to one for each series, then turned into banners. Reminders take
 * another path: they start from the player's active entries and look up each tournament in the
 * unfiltered schedule.
 */
#include "features/tournaments/hub/TournamentMenu.h"

#include "account/UserServiceApi.h"
#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/leaderboards/QSchoolServiceApi.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "features/tournaments/TournamentServiceApi.h"
#include "features/tournaments/TournamentUserData.h"
#include "features/tournaments/TournamentWindows.h"
#include "features/tournaments/hub/HubList.h"
#include "features/tournaments/info/TournamentFacts.h"
#include "features/tournaments/rewards/TournamentResults.h"
#include "models/GameNotification.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/FlowManager.h"
#include "ui/widgets/GolfUIUtil.h"

namespace Game {

namespace {

// Shared by the two banner functions given to the menu, which keep it alive. The schedule listener
// and the challenge request are tied to it as their owner.
struct HeardEvents : Object {
    std::vector<TournamentInfoPointer> tournaments;
    std::shared_ptr<const ChallengeServiceApi::Challenges> challenges;  // none before the server has told
};

// What the player wants to hear of first, among the tournaments of one series.
enum class StripTurn { Playing, Open, Submitted, Results, BeginsSoon };

// The order of the values in StripTurn matters, since bannersNow compares them and the smaller one
// wins. The end is tested first, then whether play is possible; only then does the status count,
// and any status but the two named gives Open.
StripTurn turnOf(const TournamentInfo& tournament) {
    if (tournament.config->hasEnded()) return StripTurn::Results;
    if (!tournament.config->isPlayable()) return StripTurn::BeginsSoon;
    const auto status = determineTournamentStatus(tournament);
    return status == TournamentHubItemStatus::IN_PROGRESS ? StripTurn::Playing
           : status == TournamentHubItemStatus::SUBMITTED ? StripTurn::Submitted
                                                          : StripTurn::Open;
}

// A tournament that has ended needs no eligibility, so its results can still be shown. The other
// conditions hold for it as well.
bool isOnStrip(const TournamentInfo& tournament) {
    const auto& config = *tournament.config;
    const auto entry = getService<TournamentServiceApi>().getUserTournamentEntry(tournament.id);
    return userCanViewTournament(entry, tournament) && (tournament.userEligible || config.hasEnded()) &&
           !config.ignoreToaster() && !hasHidden(tournament);
}

MenuEntries::Banner bannerOf(const TournamentInfoPointer& tournament, const std::string& picture) {
    const auto& config = *tournament->config;
    // Its text is the caption before play begins, and its remaining time is the countdown for as
    // long as the tournament has not ended.
    const auto next = StageCountdown::of(config);
    MenuEntries::Banner banner{.id = tournament->id, .start = config.getStartTime()};
    banner.title = localizedText(config.displayName);
    banner.picture = picture;
    if (config.hasEnded()) {
        banner.caption = translate("common", "label.view-results");
    } else if (!config.isPlayable()) {
        banner.caption = next.text;
    } else {
        const auto status = determineTournamentStatus(*tournament);
        // With several stages, a player in the middle of one sees which round it is instead of the
        // general status.
        const bool isPlaying = status == TournamentHubItemStatus::IN_PROGRESS && config.isMultiStage();
        banner.caption = isPlaying ? roundOf(config) : textOf(status);
        // Not every status need have a text; the title of the hub then fills the gap.
        if (banner.caption.empty()) banner.caption = translate("tournaments", "hub.title");
    }
    if (!config.hasEnded()) banner.countdown = TimeUtilFormatter::timeRemainingFormatShort(next.left);
    // Holds its own copy of the pointer, as the banner can be opened long after the schedule has
    // been replaced.
    banner.open = [tournament] {
        AnalyticsUtils::post("enter-menu", {{"MENU", "TOURNAMENTS"}});
        FlowManager::instance()
            ->loadFrontEndScreen(tournamentInfoScreen, TournamentInfoLoadData{tournament})
            .catchError(tellFailure);
    };
    return banner;
}

// The tournaments that the player can enter or plays in, those that begin soon, and the results of those just over; of
// each series only one.
std::vector<MenuEntries::Banner> bannersNow(const std::vector<TournamentInfoPointer>& schedule) {
    std::vector<MenuEntries::Banner> banners;
    if (!isUnlockedBySchool(QSchoolUnlock::Tournaments)) return banners;
    std::map<std::string, TournamentInfoPointer> bySeries;
    const auto importance = [](const TournamentInfo& tournament) {
        // Pairs compare by their first part, and by the second only on a tie. One being played
        // that ends on Sunday comes before an open one that ends on Friday; of two open ones, the
        // one that ends sooner wins.
        return std::pair(turnOf(tournament), tournament.config->getEndTime());
    };
    for (const auto& tournament : schedule) {
        if (!isOnStrip(*tournament)) continue;
        // The series is the id up to its last hyphen: "spring-cup-12" gives "spring-cup". An id
        // without a hyphen is kept whole, because substr then runs to the end. A new series starts
        // with a null pointer, which the next line fills at once, so no null stays in the map.
        auto& shown = bySeries[tournament->id.substr(0, tournament->id.rfind('-'))];
        if (!shown || importance(*tournament) < importance(*shown)) shown = tournament;
    }
    // The picture is looked up after the choice. If the chosen tournament has none, its series
    // gets no banner, and no other of the series takes its place.
    for (const auto& [series, tournament] : bySeries)
        if (const auto picture = GolfUIUtil::getTournamentImage(tournament->config.get(), "toaster"))
            banners.push_back(bannerOf(tournament, *picture));
    return banners;
}

// Challenges with a picture for it have a banner while they are open, or until an earlier end that they give.
std::vector<MenuEntries::Banner> challengeBannersNow(HeardEvents& heard) {
    // Asks anew at each call. An answer that comes after this call has moved on is kept in heard
    // for the next one, so the first call may return no banners.
    getService<ChallengeServiceApi>().getUnlockedChallenges().then(
        &heard, [&heard](const auto& all) { heard.challenges = all; });
    std::vector<MenuEntries::Banner> banners;
    if (!heard.challenges || !isUnlockedBySchool(QSchoolUnlock::Tournaments)) return banners;
    for (const auto& [id, challenge] : *heard.challenges) {
        const auto& data = challenge->metadata;
        if (!data || data->vipToasterImage.empty() || challenge->isPastCloseTime()) continue;
        // A challenge whose available time still lies ahead is not open yet; one without such a
        // time is not held back.
        if (challenge->hasAvailableTime() && !challenge->isPastAvailableTime()) continue;
        // At the exact moment of the end the banner is already gone.
        if (data->vipToasterEndTime && *data->vipToasterEndTime <= TimeUtil::now()) continue;
        MenuEntries::Banner banner{.id = id, .rank = 2, .start = Instant::max()};
        banner.title = challenge->getLocalizedName();
        banner.caption = translate("tournaments", "vip.title");
        banner.picture = challenge->getToasterImageUrl();
        // Copies the id, since a later answer can replace the map it comes from before the banner
        // is opened.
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
    // The listener gets only a plain pointer and does not own heard; the two banner functions
    // below do. Without them it would be gone when this function returns.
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

static constexpr Duration beforeStageEnds = std::chrono::hours(3);  // when to remind players who have not played

// For each tournament that the player is in: its end, and for the present round its end, too, or a call to play it if
// that is still to be done.
std::vector<MenuEntries::Reminder> tournamentReminders() {
    std::vector<MenuEntries::Reminder> reminders;
    const auto add = [&](NotificationType type, Instant when, std::string_view key, const Replacements& values = {}) {
        reminders.push_back({std::string(enumText(type)), when, translate("notification", key, values)});
    };
    // Entries whose tournament is no longer in the schedule are passed over, as their times are
    // unknown.
    for (const auto& [id, entry] : player().tournamentUserData->activeEntries) {
        const auto tournament = getService<TournamentServiceApi>().getTournamentFromUnfilteredSchedule(id);
        if (!tournament) continue;
        const auto& config = *tournament->config;
        add(NotificationType::TOURNAMENT_COMPLETE, config.getEndTime(), "tournamentComplete");
        // Comes after the reminder of the end, which eliminated players still get; those about
        // rounds are not for them.
        if (entry.eliminatedStageIndex) continue;
        const int stage = config.getActiveStageIndex();
        // With no round completed and a stage that ends at 18:00, the call to play is set for
        // 15:00. Otherwise the stage's end is announced, but not for the last stage, where the
        // tournament's own end serves. Of three stages, index 1 gives 2 < 3 and the text says "2",
        // counted from one; index 2 gives 3 < 3 and adds nothing.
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
