#include "features/equipment/server/GearPage.h"

#include "features/equipment/server/InventoryPage.h"
#include "features/equipment/service/PinCommands.h"
#include "physics/ground/GolfPhysicsUtils.h"
#include "server/GameDataPage.h"

namespace Game {

namespace {

constexpr std::size_t keptPlays = 20;  // whose prop pins can still be asked for

// What the player's latest plays were played with, and what their prop pins have paid.
struct GearOfPlays {
    struct Play {
        std::string id;
        int stage = 0, tour = 0;
        std::vector<std::string> pinIds;
        Map<int, std::vector<PropPinResult>> results;  // by the hole's index
        static void describe(Fields<Play>& f) {
            f("id", &Play::id), f("stage", &Play::stage), f("tour", &Play::tour), f("pinIds", &Play::pinIds);
            f("results", &Play::results);
        }
    };
    std::vector<Play> plays;  // the latest last
    static void describe(Fields<GearOfPlays>& f) { f("plays", &GearOfPlays::plays); }
};

template <class Plays>
auto findPlay(Plays& plays, const std::string& id, int stage) {
    const auto found = std::ranges::find_if(
        plays, [&](const GearOfPlays::Play& play) { return play.id == id && play.stage == stage; });
    return found == plays.end() ? nullptr : &*found;
}

std::shared_ptr<BallProgressionItem> ballDefinition(const ServerCall& call, const std::string& id) {
    const auto* found = gameDataOf(call.server).ballProgressionConfig.get(id);
    return found ? *found : nullptr;
}
std::shared_ptr<PinProgressionItem> pinDefinition(const ServerCall& call, const std::string& id) {
    const auto* found = gameDataOf(call.server).pinProgressionConfig.get(id);
    return found ? *found : nullptr;
}

bool isUnlimited(const ServerCall& call, const std::string& ballId) {
    const auto ball = ballDefinition(call, ballId);
    return ball && ball->refillType == RefillType::unlimited;
}

// The chosen ball, or an unlimited one when it is used up. None when the player has neither.
std::shared_ptr<InventoryBall> ballToPlay(ServerCall& call, const Inventory& inventory, const InventoryBag& bag) {
    const auto* chosen = inventory.balls.get(bag.selectedBallId);
    if (chosen && ((*chosen)->quantity > 0 || isUnlimited(call, bag.selectedBallId))) return *chosen;
    for (auto& [id, ball] : inventory.balls)
        if (isUnlimited(call, id)) return ball;
    return nullptr;
}

// --- prop pins

using Prop = PropPinReward::PropTypes;

bool isMet(const PropPinReward& reward, const HolePlayed& hole) {
    auto longest = [&](ShotPlayed::Kind kind) {
        float yards = -1;
        for (auto& shot : hole.shots)
            if (shot.kind == kind && shot.isForTheRecord) yards = std::max(yards, shot.yards);
        return yards;
    };
    switch (reward.propType) {
        case Prop::parRelativeScore: return hole.isHoled && float(hole.score()) <= reward.propParam;
        case Prop::holeInOne: return hole.isHoled && hole.strokes == 1;
        case Prop::driveDistance: return longest(ShotPlayed::Kind::Drive) >= reward.propParam;
        case Prop::puttDistance:
            return longest(ShotPlayed::Kind::Putt) * GolfPhysicsUtils::YARDS_TO_FEET >= reward.propParam;
        default: return false;
    }
}
bool isMet(const PropPinReward& reward, const MatchPlayed& match) {
    if (match.end != MatchPlayed::End::Won) return false;
    return reward.propType == (match.isTiebreakerPlayed ? Prop::winTiebreaker : Prop::winRegulation);
}

PropPinProgressionItem::GameModeRequired modeOf(PlayedIn mode) {
    using enum PropPinProgressionItem::GameModeRequired;
    switch (mode) {
        case PlayedIn::Match: return H2H;
        case PlayedIn::Tournament: return Tournament;
        case PlayedIn::Battle: return Battle;
        default: return Any;
    }
}

// Gives the best of the pin's rewards whose condition is met.
template <class Deed>
PropPinResult judge(const PropPinProgressionItem& pin, const Deed& deed) {
    PropPinResult result{.pinId = pin.pinId};
    const auto rewards = pin.getRewards();
    for (std::size_t i = 0; i < rewards.size(); ++i)
        if (isMet(rewards[i], deed)) {
            result.rewardTier = int(i);
            result.rewardBoost = RewardBoost{rewards[i].amount, pin.increaseType, pin.rewardType};
        }
    return result;
}

template <class Deed>
void judgePins(ServerCall& call, const Deed& deed) {
    constexpr bool isMatch = std::is_same_v<Deed, MatchPlayed>;
    auto* play = findPlay(call.player.change<GearOfPlays>().plays, deed.on.id, deed.on.stage);
    if (!play) return;
    for (auto& id : play->pinIds) {
        const auto pin = std::dynamic_pointer_cast<PropPinProgressionItem>(pinDefinition(call, id));
        if (!pin || !pin->appliesToGameMode(modeOf(deed.on.mode))) continue;
        if ((pin->pinMission == PropPinProgressionItem::PinMission::H2HOutcome) != isMatch) continue;
        const bool isOnTour = deed.on.mode != PlayedIn::Match || pin->toursAllowed.empty() ||
                              std::ranges::find(pin->toursAllowed, play->tour) != pin->toursAllowed.end();
        if (isOnTour) play->results[deed.on.holeIndex].push_back(judge(*pin, deed));
    }
}

class GearPage : public ServerPage {
public:
    explicit GearPage(GameServer& server) {
        server.hear<HolePlayed>([](ServerCall& call, const HolePlayed& hole) { judgePins(call, hole); });
        server.hear<MatchPlayed>([](ServerCall& call, const MatchPlayed& match) { judgePins(call, match); });
        server.hear<FriendMatchPlayed>(
            [](ServerCall& call, const FriendMatchPlayed& match) { judgePins<MatchPlayed>(call, match); });
        server.on<GetPropPinResultsCommand>([](ServerCall& call, const GetPropPinResultsCommand::Params& params) {
            return GetPropPinResultsCommand::Result{
                propPinResults(call, params.matchId, params.stageIndex, params.holeIndex)};
        });
    }
};
const ServerPageClass<GearPage> gearPage;

}

GearUsedUp useUpGear(ServerCall& call, const Occasion& on, int tour) {
    GearUsedUp used;
    Inventory& inventory = inventoryOf(call);
    const InventoryBag* bag = bagOf(inventory);
    if (!bag) return used;
    if (const auto ball = ballToPlay(call, inventory, *bag)) {
        used.ballId = ball->ballId;
        if (!isUnlimited(call, ball->ballId)) --ball->quantity;
        int latest = 0;  // the lower, the later
        for (auto& [id, each] : inventory.balls) latest = std::min(latest, each->lastUsedIndex.value_or(0));
        ball->lastUsedIndex = latest - 1;
        tellChanged(call, ball);
    }
    for (auto& id : bag->selectedPinIds) {
        const auto* pin = inventory.pins.get(id);
        if (!pin || (*pin)->quantity <= 0) continue;
        used.pinIds.push_back(id);
        const auto definition = pinDefinition(call, id);
        if (definition && definition->refillType == RefillType::unlimited) continue;
        --(*pin)->quantity;
        tellChanged(call, *pin);
    }
    auto& plays = call.player.change<GearOfPlays>().plays;
    auto* play = findPlay(plays, on.id, on.stage);
    if (!play) {
        if (plays.size() >= keptPlays) plays.erase(plays.begin());
        play = &plays.emplace_back(GearOfPlays::Play{.id = on.id, .stage = on.stage, .tour = tour});
    }
    play->pinIds = used.pinIds;
    call.server.tell(call, used);
    return used;
}

std::vector<PropPinResult> propPinResults(const ServerCall& call, const std::string& playId, int stage, int holeIndex) {
    const auto* play = findPlay(call.player.get<GearOfPlays>().plays, playId, stage);
    const auto* results = play ? play->results.get(holeIndex) : nullptr;
    return results ? *results : std::vector<PropPinResult>();
}

std::vector<RewardBoost> boostsOf(const std::vector<PropPinResult>& results) {
    std::vector<RewardBoost> boosts;
    for (auto& result : results)
        if (result.rewardBoost) boosts.push_back(*result.rewardBoost);
    return boosts;
}

}
