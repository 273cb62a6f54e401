#include "features/tournaments/info/TournamentFacts.h"

#include <set>

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "features/store/StoreUIUtil.h"

namespace Game {

namespace {

using Item = TournamentDetailItem::ItemData;
using Type = TournamentDetailItem::DetailType;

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
    if (!preview || preview->rewards.empty()) return {translate("tournaments", "prize-empty-bold"), Type::FirstPrize, "icons/trophy"};
    const std::string coins = toText(preview->rewards.front().coins, NumberFormat::Thousands) + " " +
                              StoreUIUtil::getSpriteTagByCurrencyType(CurrencyType::Virtual, false);
    return {translate("tournaments", "prize-bold", {{"quantity", coins}}), Type::FirstPrize, "icons/trophy"};
}

std::string scoreTypeOf(const TournamentConfigItem& config) {
    return factText(!config.isMultiStage()      ? "score-type.single-round"
                    : config.resetStageScores ? "score-type.per-round"
                                              : "score-type.cumulative");
}

}

std::vector<TournamentDetailItem::Items> factsOf(const TournamentInfo& tournament,
                                                 const DivisionOf<TournamentConfigItem>& division, int stage) {
    if (!division || stage < 0 || stage >= int(division->stages.size())) return {};
    const auto& config = *tournament.config;
    const auto& played = division->stages[std::size_t(stage)];
    const auto& holes = played.holeInfo;
    const auto number = [](int value) { return toText(value, NumberFormat::Thousands); };
    const std::string course = nameOfAll(holes, [](auto& hole) { return hole.configItem ? hole.configItem->getName() : "..."; });
    const std::string pins = nameOfAll(holes, [](auto& hole) { return TournamentConfigItem::getPinTypeName(hole.pinType); });
    const auto entry = getService<TournamentServiceApi>().getActiveUserTournamentEntry(tournament.id);
    const int replays = division->maxReplays - (entry ? entry->getStageReplays(stage) : 0);

    std::vector<TournamentDetailItem::Items> facts{
        {prizeOf(*division)},
        {{factText("course-bold", {{"name", course}, {"quantity", number(int(holes.size()))}}), Type::Course, "icons/golf"}},
        {{factText("tee-bold", {{"tee", factText(std::string(enumText(division->teeType)) + "-tee-name")}}), Type::Tee, "icons/map-pin"},
         {factText("pin-location-bold", {{"location", pins}}), Type::PinLocation, "icons/flag"},
         {factText("practice-allowed", {{"allow", factText(config.practicePinsEnabled ? "practice-on" : "practice-off")}}),
          Type::PracticeAllowed, "icons/target"}},
        {{factText("wind-speed-bold", {{"min", number(played.windMin)}, {"max", number(played.windMax)}}), Type::WindSpeed, "icons/wind"},
         {factText("meter-speed-bold", {{"speed", number(GolfUtils::GetNeedleSpeedConversion(float(division->needleSpeed)))}}),
          Type::MeterSpeed, "icons/gauge"}},
        {{factText("replays-bold", {{"quantity", number(std::max(replays, 0))}}), Type::ScoreType, "icons/repeat"},
         {factText("score-type", {{"type", scoreTypeOf(config)}}), Type::ScoreType, "icons/list-numbers"}}};
    if (tournament.isEquipmentLocked())
        facts.back().push_back({factText("gear-type", {{"value", factText("fixed")}}), Type::ScoreType, "icons/lock"});
    if (config.isMultiStage())
        facts.push_back({{played.cutLine < 1 ? factText("cutline-none-bold")
                                             : factText("cutline-bold", {{"amount", number(played.cutLine)}}),
                          Type::ScoreType, "icons/scissors"},
                         {factText("buy-back") + ": " + factText(played.rebuyPrice ? "yes" : "no"), Type::ScoreType,
                          "icons/arrow-u-up-left"}});
    return facts;
}

}
