/*
 * Turns a tournament's configuration and the player's entry into texts: the standing in a stage,
 * the countdown to the next change, and the list of facts about a round. factsOf checks the
 * division and stage, then builds most lines through factOf, which leaves the wording to small
 * helpers. The remaining lines depend on the entry, the equipment lock or the number of stages.
 * All results are built anew at each call, so replays and times are as fresh as the last call.
 */
#include "features/tournaments/info/TournamentFacts.h"

#include <set>

#include "account/UserServiceApi.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "features/matches/MatchInfo.h"
#include "features/store/StoreUIUtil.h"
#include "features/tournaments/entry/RoundOffer.h"
#include "models/GearAttributes.h"
#include "play/ui/GolfTextUtil.h"

namespace Game {

namespace {

using Kind = RoundStatus::Kind;

std::string tell(std::string_view key, const Replacements& values = {}) {
    return translate("tournaments", key, values);
}

// The score is the player's strokes minus par for as many holes as the scorecard has reached.
// After 4 holes with par 16 and 14 strokes it is -2, which toParText puts into words. If any part
// of that sum is missing, the text says just that a round is in progress.
std::string scoreSoFar(const TournamentInfo& tournament, const TournamentEntry& entry, const MatchInfo& round) {
    const std::string user = getService<UserServiceApi>().getUserId().value_or("");
    const auto* card = round.scorecard ? round.scorecard->playerScorecards.get(user) : nullptr;
    // A missing scorecard or card ends up as hole 0, which the check further down catches before
    // either is read.
    const int hole = card ? round.scorecard->getCurrentHoleIndex(user) : 0;
    const DivisionOf<TournamentConfigItem> division(tournament.config, entry.division);
    const std::size_t stage = std::size_t(tournament.config->getActiveStageIndex());
    if (hole < 1 || !division || stage >= division->stages.size()) return tell("round-in-progress");
    const int score = card->getStrokesOfHoles(hole) - division->stages[stage].getParOfHoles(hole);
    return tell("round-in-progress-info", {{"score", toParText(score)}, {"index", std::to_string(hole)}});
}

// Compares the viewed stage with the current one where the player has no rounds to report. A
// missed cut marks the current stage, the one before it, and any stage that the entry lists
// without a completed round. With current 1 and no missed cut, stage 0 has been advanced from,
// stage 1 says nothing and stage 2 starts later.
Kind statusInLaterStages(const CutState& cut, const std::optional<TournamentEntry>& entry, int current, int viewed) {
    if (cut.isMissed) {
        const auto* stage = entry ? entry->stages.get(viewed) : nullptr;
        const bool isUnfinished = stage && stage->roundsCompleted == 0;
        if (isUnfinished || current == viewed || current == viewed + 1) return Kind::MISSED_CUT;
    }
    return current == viewed ? Kind::NONE : viewed < current ? Kind::ADVANCED : Kind::STARTS;
}

}

// Returns at the first rule that applies. An entry in the current stage is answered in full by the
// inner block, so the comparison of stages below is for other stages and for players who have not
// entered this one.
RoundStatus RoundStatus::of(const TournamentInfo& tournament, int viewedStage, const MatchInfo* roundUnderWay) {
    const auto& config = *tournament.config;
    const int active = config.getActiveStageIndex();
    // A stage that has ended gives way to the next one unless the whole tournament is over, so the
    // last stage stays current after the end.
    const int current = config.hasStageEnded(active) && !config.hasEnded() ? active + 1 : active;
    const CutState cut = CutState::of(tournament);
    const auto entry = getService<TournamentServiceApi>().getUserTournamentEntry(tournament.id);
    if (cut.isAwaited) return {};
    if (entry && current == viewedStage && tournament.hasEntered(viewedStage)) {
        // Both are needed: the match that the caller passes in, and an entry that still has an
        // active match.
        if (roundUnderWay && entry->activeMatch)
            return {Kind::IN_PROGRESS, scoreSoFar(tournament, *entry, *roundUnderWay)};
        // Entered, but without a completed round in this stage, there is nothing to tell yet.
        if (!entry->getStageRoundsCompleted(current)) return {};
        const RoundOffer next = RoundOffer::of(tournament, {tournament.config, entry->division});
        // Once the tournament is no longer playable, the lack of replays is no news and the count
        // of rounds is shown.
        if (config.isPlayable() && !next.canReplay()) return {Kind::COMPLETED, tell("exceeded-replay-alert-body")};
        return {Kind::COMPLETED, tell("rounds-completed", {{"quantity", std::to_string(entry->getRoundsCompleted())}})};
    }
    if (!config.isMultiStage()) return {};
    switch (const Kind kind = statusInLaterStages(cut, entry, current, viewedStage)) {
        case Kind::MISSED_CUT: return {kind, tell("missed-cutline")};
        case Kind::ADVANCED: return {kind, tell("status-advanced")};
        case Kind::STARTS: {
            const Duration left = config.getStageStartTime(viewedStage) - TimeUtil::gameTimeNow();
            return {kind, tell("status-starts", {{"time", TimeUtilFormatter::timeRemainingFormat(left)}})};
        }
        default: return {};
    }
}

// Picks the next moment that matters: the start of the active stage, its end, or the start of the
// stage after it. After the last stage there is none, and the time left is zero.
StageCountdown StageCountdown::of(const TournamentConfigItem& config) {
    const int active = config.getActiveStageIndex(), stages = int(config.stages.size());
    auto until = [&](const char* key, int stage, Instant when) {
        // Several stages need a text with the stage's number, so "ends" becomes
        // "ends-multi-stage". Stage indices start at 0 and are shown from 1.
        const std::string which = std::string(key) + (config.isMultiStage() ? "-multi-stage" : "");
        // A moment that has just passed would give a negative time, which is cut to zero.
        return StageCountdown{tell(which, {{"current", std::to_string(stage + 1)}, {"total", std::to_string(stages)}}),
                              std::max(when - TimeUtil::gameTimeNow(), Duration(0))};
    };
    if (!config.hasStarted()) return until("starts", active, config.getStageStartTime(active));
    if (config.isPlayable()) return until("ends", active, config.getStageEndTime(active));
    if (active + 1 >= stages) return {tell("ended")};
    return until("starts", active + 1, config.getStageStartTime(active + 1));
}

namespace {

using Item = TournamentDetailItem::ItemData;
using Type = TournamentDetailItem::DetailType;

std::string factNumber(int value) { return toText(value, NumberFormat::Thousands); }
std::string factText(std::string_view key, const Replacements& values = {}) { return translate("common", key, values); }

// One name when all holes agree, else "Mixed".
template <class F>
std::string nameOfAll(const std::vector<TournamentConfigItem::HoleInfo>& holes, F nameOf) {
    // The set drops repeated names: 18 holes with one name leave one entry, and a second name is
    // enough for the mixed text. No holes at all give dots.
    std::set<std::string> names;
    for (const auto& hole : holes) names.insert(nameOf(hole));
    return names.empty() ? "..." : names.size() == 1 ? *names.begin() : factText("Mixed-tee-name");
}

Item prizeOf(const TournamentConfigItem::DivisionConfig& division) {
    const auto& preview = division.scaledRewardPreview;
    if (!preview || preview->rewards.empty())
        return {translate("tournaments", "prize-empty-bold"), Type::FirstPrize, "icons/trophy"};
    // The first row of the preview is taken as the first prize, so the order of the rows matters.
    // The currency sign is a sprite tag within the text.
    const std::string coins = toText(preview->rewards.front().coins, NumberFormat::Thousands) + " " +
                              StoreUIUtil::getSpriteTagByCurrencyType(CurrencyType::Virtual, false);
    return {translate("tournaments", "prize-bold", {{"quantity", coins}}), Type::FirstPrize, "icons/trophy"};
}

// The price of the next round for players who miss the cut after this one, or "no" if they cannot buy their way back.
std::string priceOfNext(const TournamentConfigItem::DivisionConfig& division, int stage) {
    // In the last stage this equals the number of stages, and the answer is "no". The size is
    // compared first because the price is read from that same index.
    const auto next = std::size_t(stage) + 1;
    const bool hasPrice = next < division.stages.size() && division.stages[next].rebuyPrice;
    return hasPrice ? StoreUIUtil::getPriceText(*division.stages[next].rebuyPrice) : factText("no");
}

std::string scoreTypeOf(const TournamentConfigItem& config) {
    // A single stage is settled first, since resetStageScores makes a difference only between
    // stages.
    return factText(!config.isMultiStage()    ? "score-type.single-round"
                    : config.resetStageScores ? "score-type.per-round"
                                              : "score-type.cumulative");
}

}

// The caller must pass a stage that belongs to the division, as nothing here checks it. The type
// is handed back in the item along with text and icon.
Item factOf(Type type, const TournamentConfigItem& config, const TournamentConfigItem::DivisionConfig& division,
            const TournamentConfigItem::DivisionStageConfig& stage) {
    const auto& holes = stage.holeInfo;
    const std::string quantity = factNumber(int(holes.size()));
    switch (type) {
        case Type::FirstPrize: return prizeOf(division);
        case Type::Tee:
            return {factText("tee-bold", {{"tee", factText(std::string(enumText(division.teeType)) + "-tee-name")}}),
                    type, "icons/map-pin"};
        case Type::Course: {
            const auto name =
                nameOfAll(holes, [](auto& hole) { return hole.configItem ? hole.configItem->getName() : "..."; });
            return {factText("course-bold", {{"name", name}, {"quantity", quantity}}), type, "icons/golf"};
        }
        case Type::PinLocation: {
            const auto pins =
                nameOfAll(holes, [](auto& hole) { return TournamentConfigItem::getPinTypeName(hole.pinType); });
            return {factText("pin-location-bold", {{"location", pins}}), type, "icons/flag"};
        }
        case Type::PracticeAllowed: {
            const char* allowed = config.practicePinsEnabled ? "practice-on" : "practice-off";
            return {factText("practice-allowed", {{"allow", factText(allowed)}}), type, "icons/target"};
        }
        case Type::WindSpeed:
            return {
                factText("wind-speed-bold", {{"min", factNumber(stage.windMin)}, {"max", factNumber(stage.windMax)}}),
                type, "icons/wind"};
        case Type::Holes: return {factText("holes-bold", {{"quantity", quantity}}), type, "icons/golf"};
        case Type::MeterSpeed: return {getNeedleSpeedText(division.needleSpeed), type, "icons/gauge"};
        case Type::ScoreType:
            return {factText("score-type", {{"type", scoreTypeOf(config)}}), type, "icons/list-numbers"};
    }
    // Reached only by a value outside the enum. Without a default case, compilers can warn when a
    // new type is left out of the switch.
    throw std::out_of_range("There is no such detail");
}

std::vector<TournamentDetailItem::Items> factsOf(const TournamentInfo& tournament,
                                                 const DivisionOf<TournamentConfigItem>& division, int stage) {
    // The sign is checked before the cast to an unsigned index, where -1 would become a huge
    // number. Callers get an empty list for an unknown division or stage.
    if (!division || stage < 0 || stage >= int(division->stages.size())) return {};
    const auto& config = *tournament.config;
    const auto& played = division->stages[std::size_t(stage)];
    const auto entry = getService<TournamentServiceApi>().getActiveUserTournamentEntry(tournament.id);
    // Without an active entry no replay has been used. With 3 allowed and 1 used, 2 are left; the
    // line below shows 0 should more be used than the division allows.
    const int replays = division->maxReplays - (entry ? entry->getStageReplays(stage) : 0);
    const auto fact = [&](Type type) { return factOf(type, config, *division, played); };

    // The order here is the order on screen. The outer braces make a line and the inner ones its
    // values; with a single value a line does not cycle.
    std::vector<TournamentDetailItem::Items> facts{
        {fact(Type::FirstPrize)},
        {fact(Type::Course)},
        {fact(Type::Tee)},
        {fact(Type::PinLocation)},
        {fact(Type::PracticeAllowed)},
        {fact(Type::WindSpeed)},
        {fact(Type::MeterSpeed)},
        {{factText("replays-bold", {{"quantity", factNumber(std::max(replays, 0))}}), Type::ScoreType, "icons/repeat"}},
        {fact(Type::ScoreType)}};
    // These extra lines have no type of their own and borrow ScoreType; their icon is given
    // separately.
    const auto add = [&](std::string text, const char* icon) {
        facts.push_back({{std::move(text), Type::ScoreType, icon}});
    };
    if (tournament.isEquipmentLocked()) add(factText("gear-type", {{"value", factText("fixed")}}), "icons/lock");
    if (config.isMultiStage()) {
        // A cut line below 1 means that the stage has none.
        add(played.cutLine < 1 ? factText("cutline-none-bold")
                               : factText("cutline-bold", {{"amount", factNumber(played.cutLine)}}),
            "icons/scissors");
        add(factText("name-and-value", {{"name", factText("buy-back")}, {"value", priceOfNext(*division, stage)}}),
            "icons/arrow-u-up-left");
    }
    return facts;
}

}
