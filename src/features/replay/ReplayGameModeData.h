#pragma once
#include <string>

#include "engine/describe/Fields.h"
#include "models/GameDataVocabulary.h"

namespace Game {

using namespace engine;

// What a mode tells its recorder about itself, for those who watch a shot later. A mode that tells nothing is not
// recorded. Texts of the server stay as they came: `localizedText` reads them in the language of the moment.
struct ReplayGameModeData {
    virtual ~ReplayGameModeData() = default;
    float needleSpeed = 0;  // added to that of the ball

    virtual const std::string& eventName() const = 0;  // where it was played
    static void describe(auto& f) { f("needleSpeed", &ReplayGameModeData::needleSpeed); }
};

struct H2HReplayGameModeData final : ReplayGameModeData {
    std::string tourName;
    const std::string& eventName() const override { return tourName; }
    static void describe(Fields<H2HReplayGameModeData>& f);
};
struct TournamentReplayGameModeData final : ReplayGameModeData {
    std::string tournamentName, logoImageUrl;
    DivisionType divisionType{};
    const std::string& eventName() const override { return tournamentName; }
    static void describe(Fields<TournamentReplayGameModeData>& f);
};
struct BattleReplayGameModeData final : ReplayGameModeData {
    std::string battleId, battleDisplayName;
    DivisionType divisionType{};
    const std::string& eventName() const override { return battleDisplayName; }
    static void describe(Fields<BattleReplayGameModeData>& f);
};

}
