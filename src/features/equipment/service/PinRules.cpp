/*
 * Decides whether a pin may join those already worn, and which division opens a place on the bag.
 * A pin is first sorted by what it raises, then held against each worn pin in turn until one
 * clashes.
 */
#include "features/equipment/service/PinRules.h"

#include "models/GlobalGameData.h"

namespace Game {

namespace {

bool raisesBall(const PinProgressionItem& pin) {
    const auto* stat = dynamic_cast<const StatPinProgressionItem*>(&pin);
    return stat && stat->ballModifier != BallStatType::None;
}
// A pin that raises both ball and clubs counts as a ball pin, because this asks for no ball
// modifier.
bool raisesClubs(const PinProgressionItem& pin) {
    const auto* stat = dynamic_cast<const StatPinProgressionItem*>(&pin);
    return stat && stat->ballModifier == BallStatType::None && stat->clubModifier != ClubStatType::None;
}

// One side has to raise All while the other raises something of the same sort: All against a
// single stat clashes, All against None doesn't.
template <class Stat>
bool clash(const StatPinProgressionItem& pin, const PinProgressionItem& other, Stat StatPinProgressionItem::*modifier) {
    const auto* stat = dynamic_cast<const StatPinProgressionItem*>(&other);
    return stat && stat->*modifier != Stat::None && (stat->*modifier == Stat::All || pin.*modifier == Stat::All);
}

}

PinClash clashOf(const PinProgressionItem& pin, const std::vector<std::shared_ptr<PinProgressionItem>>& worn) {
    // This is also the answer for a shared group, so a ball pin that meets its own group reports
    // BallStat, not Group.
    const PinClash ownKind = raisesBall(pin)    ? PinClash::BallStat
                             : raisesClubs(pin) ? PinClash::ClubStat
                                                : PinClash::Group;
    for (auto& other : worn) {
        if (!other) continue;
        // Pins without a group never match here, or all of them would exclude one another.
        if (!pin.pinGroup.empty() && other->pinGroup == pin.pinGroup) return ownKind;
        if (ownKind == PinClash::Group) continue;
        // The cast holds because a kind other than Group means that a dynamic_cast to this type
        // has succeeded above.
        const auto& stat = static_cast<const StatPinProgressionItem&>(pin);
        if (ownKind == PinClash::BallStat ? clash(stat, *other, &StatPinProgressionItem::ballModifier)
                                          : clash(stat, *other, &StatPinProgressionItem::clubModifier))
            return ownKind;
    }
    return PinClash::None;
}

std::optional<int> divisionThatOpens(const GlobalGameData& gameData, int place) {
    if (place <= 0) return std::nullopt;
    // Place 1 looks up "unlockPinSlot1" with 5 as its usual number, place 2 looks up
    // "unlockPinSlot2" with 8.
    const int usual = place == 1 ? 5 : 8;
    return numberSetting(gameData, "unlockPinSlot" + std::to_string(place), usual);
}

}
