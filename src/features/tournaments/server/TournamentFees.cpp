/*
 * Decides whether a player may begin a round and at what price, then takes that price or gives it
 * back. feeOf checks the calendar, the division and the rounds already begun, and then prices the
 * round as a replay, a later stage or a first entry. Its answer holds either a refusal or the
 * prices to choose from. payFee takes one of them and notes it in the player's TournamentTerms,
 * from which giveFeesBack later returns everything. A refusal has no prices either, and payFee
 * takes an empty list as free, so callers must look at the refusal first.
 */
#include "features/tournaments/server/TournamentFees.h"

#include "features/equipment/server/GearPage.h"
#include "features/leaderboards/CrestalCupUserData.h"
#include "features/leaderboards/server/LeagueGroup.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/store/server/EventMoney.h"
#include "features/store/server/Rewards.h"
#include "server/ChangeRecord.h"

namespace Game {

using FinishesRule = TournamentConfigItem::TournamentFinishesRule;

// The pointer leads into the player's document, so it is only good while that entry stays there.
const TournamentEntry* tournamentEntryOf(ServerPlayer& player, const std::string& tournamentId) {
    const auto& data = player.get<User>().tournamentUserData;
    return data ? data->activeEntries.get(tournamentId) : nullptr;
}

// --- who may enter

// How often the player has finished well enough; none if they did not take part.
static std::optional<int> finishes(ServerPlayer& player, TournamentTables& tables, const FinishesRule& rule) {
    const auto& data = player.get<User>().tournamentUserData;
    // Stays empty until a matching entry turns up, so that 0 means "took part, but never well
    // enough". With maxFinalRank 10 and final ranks 3 and 40 the count is 1.
    std::optional<int> count;
    if (!data) return count;
    for (auto& entry : data->completedEntries) {
        // An entry whose group can't be found is passed over, and doesn't count as having taken
        // part either.
        const auto group = std::ranges::count(rule.tournamentIds, entry.tournamentId)
                               ? tables.findGroup(entry.tournamentInstanceId)
                               : std::nullopt;
        if (!group) continue;
        const auto rows = tables.table(*group, std::nullopt);
        const auto row = std::ranges::find(rows, player.id, &TournamentLeaderboard::Entry::userId);
        // A missing row or rank adds 0, but still makes the count present: the player did take
        // part.
        const bool isGood = row != rows.end() && row->rank && *row->rank <= rule.maxFinalRank;
        count = count.value_or(0) + isGood;
    }
    return count;
}

// The same for cups. A rule without any counts all of them.
static std::optional<int> finishes(const User& user, const TournamentConfigItem::CrestalCupFinishesRule& rule) {
    std::optional<int> count;
    if (!user.crestalCupUserData) return count;
    for (auto& entry : user.crestalCupUserData->completedEntries) {
        // Cuts the id at the marker: "spring_***_7" becomes "spring". Without a marker find gives
        // npos, and substr keeps the whole id.
        const std::string id = entry.crestalCupId.substr(0, entry.crestalCupId.find("_***_"));
        const bool isMeant = rule.crestalCupIds.empty() || std::ranges::count(rule.crestalCupIds, id);
        // A cup without a positive rank is skipped altogether, so it isn't even a participation.
        if (isMeant && entry.crestalCupRank > 0)
            count = count.value_or(0) + (entry.crestalCupRank <= rule.maxFinalRank);
    }
    return count;
}

// A rule names whole series of seasons, or single ones.
static bool hasPassOf(const User& user, const std::vector<std::string>& seasons) {
    const auto& entry = user.rewardSeason ? user.rewardSeason->activeEntry : std::nullopt;
    return entry && entry->boughtSeasonPass && std::ranges::any_of(seasons, [&](const std::string& season) {
               // The hyphen keeps apart series whose names begin alike: "s1" covers "s1" and
               // "s1-2", but not "s10-2".
               return entry->seasonId == season || entry->seasonId.starts_with(season + "-");
           });
}

// Only the dynamic type tells what kind of rule this is, so the kinds are tried in turn. A new
// kind needs a branch here; until then it ends at the last line, and nobody meets it.
static TournamentQualification meets(ServerPlayer& player, TournamentTables& tables, const Tournament& tournament,
                                     const TournamentConfigItem::EntryRequirement& requirement) {
    using enum TournamentQualification;
    using Config = TournamentConfigItem;
    const User& user = player.get<User>();
    const auto byFinishes = [](const std::optional<int>& count, int quantity) {
        // With quantity 2, no count gives DID_NOT_PARTICIPATE, 1 gives UNQUALIFIED_RANK and 2
        // gives QUALIFIED. The first two must stay apart, because feeOfEntry lets only
        // UNQUALIFIED_RANK buy a way in.
        return !count ? DID_NOT_PARTICIPATE : *count < quantity ? UNQUALIFIED_RANK : QUALIFIED;
    };
    const auto ifTrue = [](bool isMet) { return isMet ? QUALIFIED : DID_NOT_PARTICIPATE; };
    if (const auto* rule = dynamic_cast<const FinishesRule*>(&requirement))
        return byFinishes(finishes(player, tables, *rule), rule->quantity);
    if (const auto* cups = dynamic_cast<const Config::CrestalCupFinishesRule*>(&requirement))
        return byFinishes(finishes(user, *cups), cups->quantity);
    if (const auto* pass = dynamic_cast<const Config::CrestalPassRule*>(&requirement))
        return ifTrue(pass->rewardSeasonIds.empty() || hasPassOf(user, pass->rewardSeasonIds));
    // Claims are looked up by the name in the tournament's config, not by its id.
    if (dynamic_cast<const Config::PromoCodeRule*>(&requirement))
        return ifTrue(user.promoCodes && user.promoCodes->claimHistory.contains(tournament.config->name));
    if (dynamic_cast<const Config::UserListRule*>(&requirement))
        return ifTrue(std::ranges::count(tournament.plan->players, player.id) > 0);
    return DID_NOT_PARTICIPATE;
}

bool canBeWritten(const TournamentConfigItem::EntryRequirement& requirement) {
    return !dynamic_cast<const TournamentConfigItem::UserListRule*>(&requirement) &&
           !dynamic_cast<const TournamentConfigItem::RealMoneyPurchaseRule*>(&requirement);
}

TournamentQualification qualificationOf(ServerPlayer& player, TournamentTables& tables, const Tournament& tournament) {
    // The first rule that isn't met gives the answer, so the order of the rules counts: a
    // DID_NOT_PARTICIPATE ahead of an UNQUALIFIED_RANK hides the chance to pay unqualifiedCost.
    for (auto& requirement : tournament.config->entryRequirements)
        if (const auto answer = meets(player, tables, tournament, *requirement);
            answer != TournamentQualification::QUALIFIED)
            return answer;
    return TournamentQualification::QUALIFIED;
}

bool isFull(TournamentTables& tables, const TournamentGroup& group) {
    // The group's division must exist in its tournament, since the pointer isn't checked here. A
    // limit of 0 means no limit.
    const int most = group.tournament->division(group.division)->maxParticipants;
    return most > 0 && tables.golfers(group) >= most;
}

// --- what it costs

// The player chooses among the prices that there are. If one of them is 0, the round is free.
static TournamentFee oneOf(std::initializer_list<std::optional<CurrencyPrice>> prices) {
    TournamentFee fee;
    for (auto& price : prices) {
        if (!price) continue;
        // Also drops the prices gathered so far: 500 and 0 together give an empty list, not a
        // choice between them.
        if (price->price == 0) return {};
        fee.prices.push_back(*price);
    }
    return fee;
}

// For the first round of a later stage: for who got through, or buys themselves back.
static TournamentFee feeOfLaterStage(ServerCall& call, const TournamentGroup& group, const TournamentEntry* entry,
                                     const PlayTournamentCommand::Params& wish) {
    // One completed round in the stage before is the least that a later stage asks for.
    if (!entry || entry->getStageRoundsCompleted(wish.stageIndex - 1) == 0) return {{}, "NOT_QUALIFIED"};
    if (!entry->eliminatedStageIndex) return {};
    // The wish to buy back holds for one stage only: with buysBackInto 1, stage 2 stays closed.
    const bool buysBack = call.player.get<TournamentTerms>(wish.tournamentId).buysBackInto == wish.stageIndex;
    if (!buysBack) return {{}, "NOT_QUALIFIED"};
    return oneOf({group.stage(wish.stageIndex).rebuyPrice});
}

static TournamentFee feeOfEntry(ServerCall& call, TournamentTables& tables, const TournamentGroup& group,
                                const TournamentConfigItem::DivisionConfig& division) {
    const auto qualification = qualificationOf(call.player, tables, *group.tournament);
    const bool isQualified = qualification == TournamentQualification::QUALIFIED;
    // Falling short by rank can be made up with money where the division has an unqualifiedCost;
    // no other shortfall can. getEntryCost below then picks the price for the unqualified.
    if (!isQualified && !(qualification == TournamentQualification::UNQUALIFIED_RANK && division.unqualifiedCost))
        return {{}, "NOT_QUALIFIED"};
    if (isFull(tables, group)) return {{}, "DIVISION_FULL"};
    return oneOf({division.getEntryCost(!isQualified), division.sponsorshipCost});
}

TournamentFee feeOf(ServerCall& call, TournamentTables& tables, const TournamentGroup& group,
                    const PlayTournamentCommand::Params& wish) {
    const auto* division = group.tournament ? group.tournament->division(wish.division) : nullptr;
    if (!division || !group.tournament->isOn(wish.stageIndex, call.server.now())) return {{}, "TOURNAMENT_NOT_OPEN"};
    const TournamentEntry* entry = tournamentEntryOf(call.player, wish.tournamentId);
    if (entry && entry->division != wish.division) return {{}, "OTHER_DIVISION"};
    const auto* stage = entry ? entry->stages.get(wish.stageIndex) : nullptr;
    const int begun = stage ? stage->roundsStarted : 0;
    // With two rounds begun in this stage, only replayNumber 2 goes on.
    if (wish.replayNumber != begun) return {{}, "OUT_OF_DATE"};  // the player has seen another price

    // Positive when the player's highest division is above the one wished for: highest 5 and
    // wished 3 give 2, which a maxDivisionsOver of 1 refuses. The other way round gives -2, and
    // the sign is turned for maxDivisionsUnder.
    const int above = int(highestDivisionOf(call.server, call.player)) - int(wish.division);
    // Who has entered may rise meanwhile, and goes on.
    if (!entry && wish.stageIndex == 0 && division->maxDivisionsOver && above > *division->maxDivisionsOver)
        return {{}, "DIVISION_TOO_LOW"};
    if (division->maxDivisionsUnder && -above > *division->maxDivisionsUnder) return {{}, "DIVISION_TOO_HIGH"};

    // The first round isn't a replay: with maxReplays 2 a stage allows three rounds, and the
    // fourth is refused because 3 have begun.
    if (begun > division->maxReplays) return {{}, "NO_REPLAY_LEFT"};
    if (begun > 0) return oneOf({division->replayCost, division->sponsorshipCost});
    if (wish.stageIndex > 0) return feeOfLaterStage(call, group, entry, wish);
    return feeOfEntry(call, tables, group, *division);
}

static bool payPrice(ServerCall& call, const CurrencyPrice& price) {
    // Real money isn't charged here: the price uses up an entry token from the player's document.
    if (price.currency != CurrencyType::RealMoney) return pay(call, price);
    return useEntryToken(changeRecord(call, &User::tournamentUserData).realMoneyTokens, price.price);
}

bool payFee(ServerCall& call, const TournamentFee& fee, const PlayTournamentCommand::Params& wish) {
    if (fee.prices.empty()) return true;
    // If two prices share a currency, the first one counts, so the order given to oneOf matters.
    const auto price = std::ranges::find(fee.prices, wish.currencyType, &CurrencyPrice::currency);
    if (price == fee.prices.end()) return false;
    const bool isOwnMoney = price->currency != CurrencyType::RealMoney;  // else there is a token for just this price
    if (isOwnMoney && wish.expectedPrice && wish.expectedPrice != price->price) return false;
    if (!payPrice(call, *price)) return false;
    // Noted only once the payment has gone through, so giveFeesBack can't return what was never
    // taken.
    call.player.change<TournamentTerms>(wish.tournamentId).paid.push_back(*price);
    return true;
}

void giveFeesBack(ServerCall& call, const std::string& tournamentId) {
    // A copy, because the stored terms are removed before anything is given back. A second call
    // then has nothing left to return.
    const TournamentTerms terms = call.player.get<TournamentTerms>(tournamentId);
    call.player.remove<TournamentTerms>(tournamentId);
    if (terms.masteryPins > 0) giveMasteryPins(call, terms.masteryPins);
    // Real money comes back as a token of the same amount, which payPrice can use up again.
    for (auto& price : terms.paid)
        if (price.currency == CurrencyType::RealMoney)
            changeRecord(call, &User::tournamentUserData).realMoneyTokens.push_back(price.price);
        else
            giveBack(call, price);
}

}
