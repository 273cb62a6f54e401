#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/services/SceneBehaviourSingleton.h"
#include "physics/ground/PhysicsTuning.h"
#include "physics/ground/Wind.h"

namespace Game {

struct GlobalGameDataEvent;
struct SocialUserInfo;

// The physics tuning in use and the hole being played. Game modes write the hole when they load it; everybody reads.
class GolfGameSettings : public SceneBehaviourSingleton<GolfGameSettings> {
public:
    std::string currentCourseAssetName;  // empty until a hole was loaded
    int currentHoleNumber = 0, currentHolePar = 0;
    int startingTee = 0, startingPin = 0;  // -1 in battles

    // For testers; shot play looks here.
    struct DebugSettings {
        bool disableCurl = false, disablePower = false,
             disableAccuracy = false;  // the swing leaves them as they were aimed
        bool leaveShotPreviewLine = false;
        bool maxAttribs = false;  // curl and spin as far as they go, whatever club and ball
        bool tryToSinkShot = false;
        std::optional<Wind> wind;  // of every shot
        // Nothing reads them.
        std::vector<std::shared_ptr<SocialUserInfo>> hashedBots;
    } debugSettings;

    const std::shared_ptr<const PhysicsTuningData>& physicsTuningData() const { return tuning; }
    void setPhysicsTuningData(std::shared_ptr<const PhysicsTuningData> data);
    // The same by type and material; none before the tuning has come.
    static std::shared_ptr<const PhysicsTuning> currentTuning() { return instance() ? instance()->tables : nullptr; }

    // A step of the start-up, after the login: ends once the tuning is there. Later game data replaces it.
    Routine startupInitializer();
    void handleGlobalGameDataUpdatedEvent(const GlobalGameDataEvent& event);

    // "[Links-h3-par4-t0-pin1]", for error logs; empty without settings.
    static std::string getCurrentCourseHoleInfoString();

private:
    std::shared_ptr<const PhysicsTuningData> tuning;
    std::shared_ptr<const PhysicsTuning> tables;
};

// The id of the head-to-head match being played, or empty. A part of the world: the match's mode sets it; shot records
// carry it.
struct CurrentMatch {
    std::string id;
};

}
