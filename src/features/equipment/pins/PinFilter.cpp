/*
 * Builds the lists of pins a player can pick from, one function for stat pins and one for prop
 * pins. Both walk the game data through visiblePins, which drops pins that are hidden, missing
 * from the inventory or used up, and keeps those that pass the chosen filter. The results are then
 * sorted, with the order of the game data deciding between equals.
 */
#include "features/equipment/pins/PinFilter.h"

namespace Game {

namespace {

// The pins of one kind, in the order of the game data. Nobody can choose a hidden pin.
template <class Kind, class Keeps>
std::vector<OwnedPin> visiblePins(const Inventory& inventory, const GlobalGameData& gameData, Keeps keeps) {
    std::vector<OwnedPin> pins;
    for (auto& [id, config] : gameData.pinProgressionConfig) {
        // The cast sorts out the kind: a config of another kind gives null and is skipped below.
        const auto* kind = dynamic_cast<const Kind*>(config.get());
        const OwnedPin* owned = inventory.pins.get(id);
        if (!kind || kind->metadata.hidden || !owned || !*owned) continue;
        // An unlimited pin stays in the list at quantity 0, whereas a pin with any other refill
        // type needs at least one left.
        const bool canBeUsed = (*owned)->quantity > 0 || kind->refillType == RefillType::unlimited;
        if (canBeUsed && keeps(*kind)) pins.push_back(*owned);
    }
    return pins;
}

// Called only from the default branch of fits, after the options that are about a stat have been
// dealt with there.
ClubType clubTypeOf(StatFilterOption option) {
    switch (option) {
        case StatFilterOption::Wood: return ClubType::Wood;
        case StatFilterOption::LongIron: return ClubType::LongIron;
        case StatFilterOption::ShortIron: return ClubType::ShortIron;
        case StatFilterOption::Wedge: return ClubType::Wedge;
        case StatFilterOption::RoughIron: return ClubType::RoughIron;
        case StatFilterOption::SandWedge: return ClubType::SandWedge;
        default: return ClubType::Driver;
    }
}

bool fits(const StatPinProgressionItem& pin, StatFilterOption option) {
    switch (option) {
        case StatFilterOption::All: return true;
        // A pin can match Power through the club or through the ball, while the other stats below
        // look at the club modifier alone.
        case StatFilterOption::Power:
            return pin.clubModifier == ClubStatType::CarryDistance || pin.ballModifier == BallStatType::PowerMulti;
        case StatFilterOption::Accuracy: return pin.clubModifier == ClubStatType::Accuracy;
        case StatFilterOption::TopSpin: return pin.clubModifier == ClubStatType::TopSpin;
        case StatFilterOption::BackSpin: return pin.clubModifier == ClubStatType::BackSpin;
        case StatFilterOption::Curl: return pin.clubModifier == ClubStatType::Curl;
        // The options left over name a club, so the pin decides whether it works with that club.
        default: return pin.appliesToClub(clubTypeOf(option));
    }
}

bool fits(const PropPinProgressionItem& pin, PropFilterOption option) {
    using Mission = PropPinProgressionItem::PinMission;
    using Reward = RewardBoost::RewardTypes;
    switch (option) {
        case PropFilterOption::All: return true;
        case PropFilterOption::ClubPoints: return pin.rewardType == Reward::GuildPoints;
        case PropFilterOption::Coins: return pin.rewardType == Reward::Virtual;
        case PropFilterOption::SeasonPoints: return pin.rewardType == Reward::SeasonPoints;
        case PropFilterOption::Trophies: return pin.rewardType == Reward::Trophies;
        case PropFilterOption::DriveDistance: return pin.pinMission == Mission::DriveDistance;
        case PropFilterOption::HoleScore: return pin.pinMission == Mission::HoleScore;
        case PropFilterOption::MatchResult: return pin.pinMission == Mission::H2HOutcome;
        case PropFilterOption::PuttLength: return pin.pinMission == Mission::PuttDistance;
    }
    // Reached only by a value that is none of the options, which can happen because callers cast a
    // plain index to the enum. Such a value matches no pin.
    return false;
}

}

std::vector<OwnedPin> statPinsOf(const Inventory& inventory, const GlobalGameData& gameData, StatFilterOption option) {
    auto pins = visiblePins<StatPinProgressionItem>(inventory, gameData,
                                                    [option](const auto& pin) { return fits(pin, option); });
    // Without a filter the list is not sorted at all and keeps the order of the game data.
    if (option == StatFilterOption::All) return pins;
    const auto amount = option >= StatFilterOption::Driver ? &StatPinProgressionItem::increaseClubAmount
                                                           : &StatPinProgressionItem::increaseBallAmount;
    // Highest amount first, then highest quantity: amount 5 with 4 left comes before 5 with 1
    // left, and both come before 3 with 9 left. A pin without statConfig counts as 0.
    std::ranges::stable_sort(pins, std::greater(), [amount](const OwnedPin& pin) {
        return std::pair(pin->statConfig ? (*pin->statConfig).*amount : 0, pin->quantity);
    });
    return pins;
}

std::vector<OwnedPin> propPinsOf(const Inventory& inventory, const GlobalGameData& gameData, PropFilterOption option,
                                 std::optional<GameModeRequired> mode) {
    auto pins = visiblePins<PropPinProgressionItem>(inventory, gameData, [&](const auto& pin) {
        return fits(pin, option) && (!mode || pin.appliesToGameMode(*mode));
    });
    // Only the quantity counts here, and the sorting applies to All as well, unlike for stat pins.
    std::ranges::stable_sort(pins, std::greater(), [](const OwnedPin& pin) { return pin->quantity; });
    return pins;
}

}
