#include "features/tournaments/info/TournamentFacts.h"

#include <set>

#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/store/StoreUIUtil.h"
#include "models/GearAttributes.h"

namespace Game {

namespace {

using Item = TournamentDetailItem::ItemData;
using Type = TournamentDetailItem::DetailType;

std::string factNumber(int value) { return toText(value, NumberFormat::Thousands); }
std::string factText(std::string_view key, const Replacements& values = {}) { return translate("common", key, values); }

// One name when all holes agree, else "Mixed".
template <class F>
std::string nameOfAll(const std::vector<TournamentConfigItem::HoleInfo>& holes, F nameOf) {
    std::set<std::string> names;
    for (const auto& hole : holes) names.insert(nameOf(hole));
    return names.empty() ? "..." : names.size() == 1 ? *names.begin() : factText("Mixed-tee-name");
}

Item prizeOf(const TournamentConfigItem::DivisionConfig& division) {
    const auto& preview = division.scaledRewardPreview;
    if (!preview || preview->rewards.empty())
        return {translate("tournaments", "prize-empty-bold"), Type::FirstPrize, "icons/trophy"};
    const std::string coins = toText(preview->rewards.front().coins, NumberFormat::Thousands) + " " +
                              StoreUIUtil::getSpriteTagByCurrencyType(CurrencyType::Virtual, false);
    return {translate("tournaments", "prize-bold", {{"quantity", coins}}), Type::FirstPrize, "icons/trophy"};
}

// The price of the next round for players who miss the cut after this one, or "no" if they cannot buy their way back.
std::string priceOfNext(const TournamentConfigItem::DivisionConfig& division, int stage) {
    const auto next = std::size_t(stage) + 1;
    const bool hasPrice = next < division.stages.size() && division.stages[next].rebuyPrice;
    return hasPrice ? StoreUIUtil::getPriceText(*division.stages[next].rebuyPrice) : factText("no");
}

std::string scoreTypeOf(const TournamentConfigItem& config) {
    return factText(!config.isMultiStage()    ? "score-type.single-round"
                    : config.resetStageScores ? "score-type.per-round"
                                              : "score-type.cumulative");
}

}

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
    throw std::out_of_range("There is no such detail");
}

std::vector<TournamentDetailItem::Items> factsOf(const TournamentInfo& tournament,
                                                 const DivisionOf<TournamentConfigItem>& division, int stage) {
    if (!division || stage < 0 || stage >= int(division->stages.size())) return {};
    const auto& config = *tournament.config;
    const auto& played = division->stages[std::size_t(stage)];
    const auto entry = getService<TournamentServiceApi>().getActiveUserTournamentEntry(tournament.id);
    const int replays = division->maxReplays - (entry ? entry->getStageReplays(stage) : 0);
    const auto fact = [&](Type type) { return factOf(type, config, *division, played); };

    std::vector<TournamentDetailItem::Items> facts{
        {fact(Type::FirstPrize)},
        {fact(Type::Course)},
        {fact(Type::Tee), fact(Type::PinLocation), fact(Type::PracticeAllowed)},
        {fact(Type::WindSpeed), fact(Type::MeterSpeed)},
        {{factText("replays-bold", {{"quantity", factNumber(std::max(replays, 0))}}), Type::ScoreType, "icons/repeat"},
         fact(Type::ScoreType)}};
    if (tournament.isEquipmentLocked())
        facts.back().push_back({factText("gear-type", {{"value", factText("fixed")}}), Type::ScoreType, "icons/lock"});
    if (config.isMultiStage())
        facts.push_back(
            {{played.cutLine < 1 ? factText("cutline-none-bold")
                                 : factText("cutline-bold", {{"amount", factNumber(played.cutLine)}}),
              Type::ScoreType, "icons/scissors"},
             {factText("name-and-value", {{"name", factText("buy-back")}, {"value", priceOfNext(*division, stage)}}),
              Type::ScoreType, "icons/arrow-u-up-left"}});
    return facts;
}

}
