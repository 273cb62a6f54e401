/*
 * Remembers with which pins the player's latest plays were played, judges the tasks of prop pins
 * and pays for them. wearPins stores a play at its start; payHole judges its pins when a hole is
 * told, and payPins when a match is over. Both go through judgePins, which keeps the best result
 * of each pin, and raise, which turns results into amounts. Rounds and battles are paid with the
 * hole, other plays wait for payPins. Everything meets in the plays of GearOfPlays, found by id
 * and stage, so a play that is not stored there pays nothing.
 */
#include "features/equipment/server/PropPins.h"

#include "features/equipment/PinServiceApi.h"
#include "features/equipment/service/InventoryCommands.h"
#include "features/progression/RewardSeasonUserData.h"
#include "features/progression/server/ShotDeed.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr std::size_t keptPlays = 20;  // whose pins can still be asked for

using Results = std::vector<PropPinResult>;

// What the player's latest plays were played with, and what their prop pins have paid.
struct GearOfPlays {
    struct Play {
        std::string id;
        int stage = 0;
        PlayedIn mode{};
        // The play's own copy, so emptying the places in the bag after a hole does not change what
        // is judged.
        std::vector<std::string> pinIds;
        Map<int, Results> results;  // by the hole's index in a round, otherwise all at 0
        bool isRound() const { return mode == PlayedIn::Tournament || mode == PlayedIn::Challenge; }
        static void describe(Fields<Play>& f) {
            f("id", &Play::id), f("stage", &Play::stage), f("mode", &Play::mode), f("pinIds", &Play::pinIds);
            f("results", &Play::results);
        }
    };
    std::vector<Play> plays;  // the latest last
    static void describe(Fields<GearOfPlays>& f) { f("plays", &GearOfPlays::plays); }
};
using Play = GearOfPlays::Play;

template <class Plays>
auto findPlay(Plays& plays, const std::string& id, int stage) {
    // The result points into the vector, so it holds only until a play is added or removed.
    const auto found =
        std::ranges::find_if(plays, [&](const Play& play) { return play.id == id && play.stage == stage; });
    return found == plays.end() ? nullptr : &*found;
}

// --- whether a task is done

using Prop = PropPinReward::PropTypes;

bool isMet(const PropPinReward& reward, const HolePlayed& hole) {
    auto longest = [&](ShotPlayed::Kind kind) {
        // Stays at -1 when no shot of this kind is for the record, which is below every real
        // distance.
        float yards = -1;
        for (auto& shot : hole.shots)
            if (shot.kind == kind && shot.isForTheRecord) yards = std::max(yards, shot.yards);
        return yards;
    };
    switch (reward.propType) {
        // Lower scores count too: with a propParam of -1, scores of -1 and -2 meet it and 0 does
        // not.
        case Prop::parRelativeScore: return hole.isHoled && float(hole.score()) <= reward.propParam;
        case Prop::holeInOne:  // in a battle each ball is played on its own
            return hole.on.mode == PlayedIn::Battle ? std::ranges::any_of(hole.shots, &ShotPlayed::isHoled)
                                                    : hole.isHoled && hole.strokes == 1;
        case Prop::driveDistance: return asRead(longest(ShotPlayed::Kind::Drive)) >= reward.propParam;
        case Prop::puttDistance:
            return asRead(longest(ShotPlayed::Kind::Putt) * GolfPhysicsUtils::YARDS_TO_FEET) >= reward.propParam;
        default: return false;
    }
}
bool isMet(const PropPinReward& reward, const MatchPlayed& match) {
    if (match.end != MatchPlayed::End::Won) return false;
    // A won match meets one of the two outcomes, never both.
    return reward.propType == (match.isTiebreakerPlayed ? Prop::winTiebreaker : Prop::winRegulation);
}

// Has the best of the pin's rewards whose condition is met.
template <class Deed>
PropPinResult judge(const PropPinProgressionItem& pin, const Deed& deed) {
    PropPinResult result{.pinId = pin.pinId};
    const auto rewards = pin.getRewards();
    // Goes on after a hit, so the last reward that is met wins and the list has to run from the
    // lowest to the best. If 200, 250 and 300 yards are asked for, a drive of 260 ends at tier 1.
    // When none is met, the result is returned without a boost.
    for (std::size_t i = 0; i < rewards.size(); ++i)
        if (isMet(rewards[i], deed)) {
            result.rewardTier = int(i);
            result.rewardBoost = RewardBoost{rewards[i].amount, pin.increaseType, pin.rewardType};
        }
    return result;
}

void keepBest(Results& results, PropPinResult result) {
    // A pin has one entry in a list. The holes of a match share the list at 0, so a better hole
    // replaces a worse one instead of adding a second result.
    const auto before = std::ranges::find(results, result.pinId, &PropPinResult::pinId);
    if (before == results.end())
        results.push_back(std::move(result));
    else if (result.rewardTier > before->rewardTier)
        *before = std::move(result);
}

template <class Deed>
void judgePins(const ServerCall& call, Play& play, const Deed& deed) {
    constexpr bool isMatch = std::is_same_v<Deed, MatchPlayed>;
    const auto& known = gameDataOf(call.server).pinProgressionConfig;
    for (auto& id : play.pinIds) {
        const auto* found = known.get(id);
        const auto* pin = found ? dynamic_cast<const PropPinProgressionItem*>(found->get()) : nullptr;
        // Pins whose mission is the outcome of a match are judged only by MatchPlayed, other prop
        // pins only by HolePlayed.
        if (!pin || (pin->pinMission == PropPinProgressionItem::PinMission::H2HOutcome) != isMatch) continue;
        keepBest(play.results[play.isRound() ? deed.on.holeIndex : 0], judge(*pin, deed));
    }
}

// --- what it pays

// Raises the values one pin after the other, and puts into each result what it has added. Returns the points, which are
// not given yet.
RewardedItem raise(MatchPay& pays, Results& results) {
    using enum RewardBoost::RewardTypes;
    int seasonPoints = 0, clubPoints = 0;
    const auto sumOf = [&](RewardBoost::RewardTypes type) -> int& {
        switch (type) {
            case Virtual: return pays.coins;
            case Trophies: return pays.trophies;
            case SeasonPoints: return seasonPoints;
            case GuildPoints: break;
        }
        return clubPoints;
    };
    for (PropPinResult& result : results) {
        if (!result.rewardBoost) continue;
        RewardBoost& boost = *result.rewardBoost;
        int& value = sumOf(boost.rewardType);
        // Each pin starts from the value that the ones before it have raised. If two pins add a
        // tenth each to 100 coins, the first is noted with 10 and the second with 11.
        int raised = PinServiceApi::getValueBoostedByProps({result}, value, boost.rewardType);
        // Trophies neither pass mostTrophies nor sink. From 30 with a most of 35, a raise to 40
        // ends at 35. With a most of 20 they stay at 30; the max is needed there to keep the
        // bounds of the clamp in order.
        if (boost.rewardType == Trophies) raised = std::clamp(raised, value, std::max(pays.mostTrophies, value));
        boost.amount = raised - value, boost.increaseType = RewardBoost::IncreaseType::Flat;
        value = raised;
    }
    // A task that was done but added nothing is dropped. One that was not done has no boost and
    // stays in the list.
    std::erase_if(results, [](auto& result) { return result.rewardBoost && result.rewardBoost->amount == 0; });
    RewardedItem points;
    points.rewardSeasonPoints = seasonPoints, points.clubSeasonPoints = clubPoints;
    return points;
}

void payHole(ServerCall& call, const HolePlayed& hole) {
    auto* play = findPlay(call.player.change<GearOfPlays>().plays, hole.on.id, hole.on.stage);
    if (!play) return;
    play->mode = hole.on.mode;  // older states lack it
    judgePins(call, *play, hole);
    if (!play->isRound() && play->mode != PlayedIn::Battle) return;  // a match pays at its end
    MatchPay pays;
    // raise works on the stored list itself, so propPinResults later returns the amounts that were
    // added.
    RewardedItem things = raise(pays, play->results[play->isRound() ? hole.on.holeIndex : 0]);
    things.virtualCoins = pays.coins;
    if (things.getNumberOfRewards() > 0) giveReward(call, things);
    if (pays.coins > 0 && play->mode != PlayedIn::Challenge) call.server.tell(call, PinsPaid{hole.on, pays.coins});
}

class PropPinsPage : public ServerPage {
public:
    explicit PropPinsPage(GameServer& server) {
        server.hear<HolePlayed>([](ServerCall& call, const HolePlayed& hole) { payHole(call, hole); });
        server.on<GetPropPinResultsCommand>([](ServerCall& call, const GetPropPinResultsCommand::Params& params) {
            return GetPropPinResultsCommand::Result{
                propPinResults(call, params.matchId, params.stageIndex, params.holeIndex)};
        });
    }
};
const ServerPageClass<PropPinsPage> propPinsPage;

bool hasRoomForTrophies(const ServerCall& call, int tour) {
    // A tour without settings has no room. A player without an entry for the tour has no trophies
    // there yet, so there is room.
    const auto* config = gameDataOf(call.server).h2hConfig.get(tour);
    const auto& standing = call.player.get<User>().h2hUserData;
    const auto* entry = standing ? standing->entries.get(tour) : nullptr;
    return config && (!entry || entry->trophies < (*config)->maxTrophies);
}

PropPinProgressionItem::GameModeRequired modeOf(PlayedIn mode) {
    using enum PropPinProgressionItem::GameModeRequired;
    switch (mode) {
        case PlayedIn::Match: return H2H;
        case PlayedIn::Tournament:
        case PlayedIn::Challenge: return Tournament;
        case PlayedIn::Battle: return Battle;
        default: return Any;
    }
}

}

void payPins(ServerCall& call, const MatchPlayed& match, MatchPay& pays) {
    auto* play = findPlay(call.player.change<GearOfPlays>().plays, match.on.id, match.on.stage);
    if (!play) return;
    judgePins(call, *play, match);
    // The list at 0 also holds what the holes of the match have earned, so both are paid here.
    // Coins and trophies stay in `pays` for the caller; only the points are given at once.
    const RewardedItem points = raise(pays, play->results[0]);
    if (points.getNumberOfRewards() > 0) giveReward(call, points);
}

std::vector<PropPinResult> propPinResults(const ServerCall& call, const std::string& playId, int stage, int holeIndex) {
    const auto* play = findPlay(call.player.get<GearOfPlays>().plays, playId, stage);
    // Outside rounds the hole index is ignored, since everything is kept at 0. An unknown play
    // gives an empty list.
    return play ? play->results.valueOr(play->isRound() ? holeIndex : 0) : Results();
}

bool canPay(const ServerCall& call, const PropPinProgressionItem& pin, const Occasion& on, int tour) {
    if (!pin.appliesToGameMode(modeOf(on.mode))) return false;
    // A tour of 0 and an empty list both mean no restriction. With tours 1 and 2 allowed, tour 3
    // is refused.
    if (tour > 0 && !pin.toursAllowed.empty() && !std::ranges::count(pin.toursAllowed, tour)) return false;
    const User& user = call.player.get<User>();
    // The player must be able to receive this kind of reward: trophies need room below the
    // maximum, guild points an active guild, season points an active entry.
    switch (pin.rewardType) {
        case RewardBoost::RewardTypes::Trophies: return hasRoomForTrophies(call, tour);
        case RewardBoost::RewardTypes::GuildPoints:
            return user.guildUserData && !user.guildUserData->activeGuild.empty();
        case RewardBoost::RewardTypes::SeasonPoints: return user.rewardSeason && user.rewardSeason->activeEntry;
        default: return true;
    }
}

void wearPins(ServerCall& call, const Occasion& on, const std::vector<std::string>& pinIds) {
    auto& plays = call.player.change<GearOfPlays>().plays;
    auto* play = findPlay(plays, on.id, on.stage);
    if (!play) {
        // With 20 plays kept, the oldest leaves before the next is added. The pointer is taken
        // afterwards, because erasing and adding can move the plays.
        if (plays.size() >= keptPlays) plays.erase(plays.begin());
        play = &plays.emplace_back(Play{.id = on.id, .stage = on.stage, .mode = on.mode});
    }
    // A second call for the same play replaces its pins but keeps the results it already has.
    play->pinIds = pinIds;
}

}
