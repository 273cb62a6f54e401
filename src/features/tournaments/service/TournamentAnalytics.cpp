/*
 * Posts analytics events when a tournament round starts or is paused. Both methods gather their
 * own fields, add those of commonFields and hand the result to AnalyticsUtils. An exception on the
 * way is reported and goes no further, so a failed event doesn't keep the caller from going on.
 */
#include "analytics/AnalyticsUtils.h"
#include "core/time/TimeUtil.h"
#include "features/tournaments/service/TournamentService.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

// What all events of a tournament have: where in it they happened, as far as that is known.
static Json::Object commonFields(const std::string& id, const std::optional<TournamentEntry>& entry,
                                 const TournamentMatchSession* session, const TournamentInfoPointer& info) {
    Json::Object fields{{"MODE", "tournament"}, {"TOURNAMENT_ID", id}};
    fields["TOURNAMENT_INSTANCE_ID"] = entry ? entry->tournamentInstanceId : "unknown";
    if (entry) fields["EVENT_DIFFICULTY"] = std::string(enumText(entry->division));
    // Without a session there are no holes to speak of, so the event carries just the mode, the
    // ids and, with an entry, the division.
    if (!session) return fields;
    fields["HOLES_COMPLETED"] =
        session->log.lastHoleCompleteEvent() ? session->log.lastHoleCompleteEvent()->holeIndex : 0;
    fields["EVENT_HOLE"] = session->log.lastHoleStartedEvent() ? session->log.lastHoleStartedEvent()->holeIndex : 0;
    fields["EVENT_NAME"] = info ? info->config->name : "Unknown";
    return fields;
}

void TournamentService::postStart(const std::string& id, int stageIndex, Start start) const try {
    const auto info = find(id);
    const auto entry = getUserTournamentEntry(id);
    const Division division = info && entry ? Division(info->config, entry->division) : Division();
    // An empty division also stands for a missing tournament or entry, so everything below may use
    // `info` and `entry` unchecked.
    if (!division) return;
    const int replays = entry->getStageReplays(info->config->getActiveStageIndex());
    const CurrencyPrice entryCost = info->getEntryCost(*division).value_or(CurrencyPrice());
    const CurrencyPrice price = replays > 0 ? division->replayCost.value_or(CurrencyPrice()) : entryCost;
    const bool isFirst = start == Start::New && replays == 0;
    // A new start after two replays of the stage is a restart with play number 3. Buying back and
    // continuing have their own names, which replace this one whatever the number of replays.
    const char* context = isFirst ? "tournament_start" : "tournament_restart";
    if (start == Start::BuyingBack) context = "tournament_buy_back";
    if (start == Start::Continuing) context = "tournament_resume";
    Json::Object fields{{"CONTEXT", context},
                        {"ENTRY_FEE", int(price.price)},
                        {"ENTRY_CURRENCY", std::string(enumText(entryCost.currency))},
                        {"PLAY_NUMBER", replays + 1},
                        {"REPLAYS_LEFT", division->maxReplays - replays},
                        {"TOTAL_STAGES", int(info->config->stages.size())},
                        {"CURRENT_STAGE", stageIndex}};
    for (auto& [key, value] : AnalyticsUtils::playersDivisions()) fields[key] = value;
    // insert leaves a key alone that is already there, so the fields set above win over the common
    // ones; the players' divisions, in contrast, overwrite.
    for (auto& [key, value] : commonFields(id, entry, currentMatchSession.get(), info)) fields.insert(key, value);
    AnalyticsUtils::post("tournament", fields);
    if (isFirst) AnalyticsUtils::sendOneTimeEventIfNecessary("entered-tournaments-1");
} catch (...) {
    reportFailure(Failure::current());
}

void TournamentService::postPause(const std::string& id) const try {
    // Needs a match session, because the division is read through it at once.
    const auto& division = currentMatchSession->division;
    // The settings may be missing; the event then goes out with an empty course and hole 0.
    const auto* settings = GolfGameSettings::instance();
    // The time remaining runs to the end of the whole tournament, by the game's clock, and not to
    // the end of the stage.
    Json::Object fields{{"CONTEXT", "tournament_pause"},
                        {"COURSE", settings ? settings->currentCourseAssetName : ""},
                        {"HOLE", settings ? settings->currentHoleNumber : 0},
                        {"TIME_REMAINING", toText(division.config->getEndTime() - TimeUtil::gameTimeNow())},
                        {"TOTAL_STAGES", int(division.config->stages.size())},
                        {"CURRENT_STAGE", division.config->getActiveStageIndex()}};
    for (auto& [key, value] : commonFields(id, getActiveUserTournamentEntry(id), currentMatchSession.get(), find(id)))
        fields.insert(key, value);
    AnalyticsUtils::post("tournament", fields);
} catch (...) {
    reportFailure(Failure::current());
}

}
