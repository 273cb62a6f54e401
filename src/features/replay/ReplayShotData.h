#pragma once
#include <string>

#include "engine/describe/Fields.h"
#include "models/GameDataVocabulary.h"
#include "models/Inventory.h"
#include "physics/shots/ShotReplayDataModel.h"
#include "physics/shots/ShotSetupDataModel.h"

// One shot as it is sent to the server, kept there and shown again.
namespace Game {

using namespace engine;

struct ReplayUserAction;
struct ShotOfRound;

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

struct ReplayCourseConfig {
    std::string courseAssetName, courseDisplayName;
    int holeIndex = -1, par = -1, pin = -1, tee = -1;
    int manifestId = -1;  // of the content that the course came from
    bool isDataValid() const { return manifestId >= 0 && !courseAssetName.empty() && par >= 0 && holeIndex >= 0; }
    static void describe(auto& f) {
        using C = ReplayCourseConfig;
        f("courseAssetName", &C::courseAssetName), f("courseDisplayName", &C::courseDisplayName);
        f("holeIndex", &C::holeIndex), f("par", &C::par), f("pin", &C::pin), f("tee", &C::tee);
        f("manifestId", &C::manifestId);
    }
};

struct ReplayDeviceData {
    std::string platform, deviceModel;
    int verticalScreenResolution = -1, horizontalScreenResolution = -1;
    static void describe(auto& f) {
        using D = ReplayDeviceData;
        f("platform", &D::platform), f("name", &D::deviceModel);
        f("vres", &D::verticalScreenResolution), f("hres", &D::horizontalScreenResolution);
    }
};

struct ReplayShotData {
    ReplayShotData() = default;
    ReplayShotData(std::string userId, int shotIndex, int serviceVersion);  // made now

    static constexpr float longestFlight = 31;  // seconds; after 30, the simulation ends each flight

    std::string replayId;  // given by the server
    std::string userId;
    std::optional<Instant> createdTime;
    std::shared_ptr<ReplayGameModeData> gameModeData;  // none for the small games
    std::optional<ReplayCourseConfig> courseConfig;
    std::optional<ReplayDeviceData> deviceData;
    int serviceVersion = 0;  // of the format
    int shotIndex = 0;       // on the hole, from 0
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    std::shared_ptr<ShotReplayDataModel> shotReplayData;
    std::shared_ptr<Inventory> inventory;
    int maxTrophyCount = 0, maxDivisionReached = 0;
    float shotTakenTime = 0;  // of earlier formats; below 0 the record is not valid
    std::string startingBallId;
    std::vector<std::string> startingPinIds;
    int eventHoleIndex = 0, holeAttempt = 0;
    std::string defaultShotName;
    bool hasBannerAds = false;
    std::vector<std::shared_ptr<ReplayUserAction>> userActions;  // in the order in which they happened

    ShotOfRound place() const;
    // Whether the record tells a whole shot: how the ball was hit, and a flight that ends where the ball is said to
    // lie. The server takes no other.
    bool isWhole() const;
    // Whether the shot can be watched: the record also has what the player did, from the first message to the end of
    // the shot.
    bool isDataValid() const;

    static void describe(Fields<ReplayShotData>& f);
};

}
