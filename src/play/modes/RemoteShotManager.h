#pragma once
#include "core/services/SceneBehaviourSingleton.h"
#include "engine/async/Promise.h"
#include "engine/object/OrderedMap.h"
#include "engine/time/Time.h"
#include "physics/shots/ShotReplayDataModel.h"
#include "physics/shots/ShotSetupDataModel.h"

namespace Game {

class Ball;
class Golfer;

// Shows what others shoot on the hole that is being played: each has a golfer of his own, a ghost, whose ball flies as
// it was recorded. Modes ask for it while its node is active, and switch that off while a hole loads.
class RemoteShotManager : public SceneBehaviourSingleton<RemoteShotManager> {
public:
    struct ShotData {
        std::string userId;
        std::shared_ptr<ShotSetupDataModel> shotSetupData;
        std::shared_ptr<ShotReplayDataModel> shotReplayData;
    };
    struct RemotePlayerContainer {
        Ref<Golfer> golfer;
        ShotData shotData;  // the latest
        std::optional<Promise<>> fadeOffTimer;
        std::optional<Instant> finishedTime;  // since then his ball is hidden, and he may make room for another one
    };
    enum class Avatar { Hidden, Shown };

    int maxShots = 0;               // ghosts at once; 0 shows none
    int shotFadeOffTimeInSecs = 0;  // a ball that lies still is seen for so long; 0: until it flies again. One in the
                                    // cup goes at once then.

    void initialize(int mostShots, int fadeOffTimeInSecs) {
        maxShots = mostShots, shotFadeOffTimeInSecs = fadeOffTimeInSecs;
    }
    // Without a place for him the shot is not shown.
    void launchBall(ShotData shotData, Avatar avatar);
    const RemotePlayerContainer* getRemotePlayer(const std::string& userId) const { return remotePlayers.get(userId); }
    void cleanup();

    void created() override;
    void destroyed() override;

private:
    bool makeRoom();
    RemotePlayerContainer makeGhost(const std::string& userId);
    void handleBallStopped(const Ball& ball);
    static void celebrate();
    void startFadeOffTimer(const std::string& userId);
    static void clearFadeOffTimer(RemotePlayerContainer& ghost);
    static void end(RemotePlayerContainer& ghost);

    OrderedMap<std::string, RemotePlayerContainer> remotePlayers;
};

}
