#pragma once
#include "models/GameDataVocabulary.h"
#include "models/GlobalGameData.h"
#include "models/Rewards.h"
#include "models/TournamentConfig.h"

namespace Game::MasteryPinCost {

// How many mastery pins a player spends who plays with them. The client shows these figures, and the server takes them.
int ofMatch(const GlobalGameData& gameData);
int ofBattle(const GlobalGameData& gameData, int stages);
int ofTournament(const GlobalGameData& gameData, const TournamentConfigItem::DivisionConfig& division);

}

namespace Game::PinOfReward {

// The course pin that has raised what a match or a battle pays. The claim's answer names it: after a new start of the
// game, nothing else would tell of it.
inline constexpr const char* attribute = "masteryPinTier";

inline void name(RewardedItem& prize, CourseMasteryTier tier) {
    prize.attributes[attribute] = std::string(enumText(tier));
}

// An attribute counts as something that was won, so this takes it out.
inline std::optional<CourseMasteryTier> take(RewardedItem& prize) {
    const Json* named = prize.attributes.get(attribute);
    if (!named) return std::nullopt;
    const auto tier = enumValue<CourseMasteryTier>(named->asText());
    prize.attributes.erase(attribute);
    return tier;
}

}
