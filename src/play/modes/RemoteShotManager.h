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

// Shows the shots of other players on the hole that is being played. Each of them has a golfer of their own, a
// ghost, whose ball flies as it was recorded. Modes use this only while its node is active, and switch the node off
// while a hole loads.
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
        std::optional<Instant> finishedTime;  // since then the ball is hidden, and the ghost may make room for another
    };
    enum class Avatar { Hidden, Shown };

    int maxShots = 0;               // ghosts at once; 0 shows none
    int shotFadeOffTimeInSecs = 0;  // for which a ball that has stopped can be seen; 0: until its next shot, but a
                                    // ball in the cup disappears at once
    std::string expectedUser;       // others leave room for this one

    void initialize(int mostShots, int fadeOffTimeInSecs) {
        maxShots = mostShots, shotFadeOffTimeInSecs = fadeOffTimeInSecs;
    }
    // If there is no room for another ghost, the shot is not shown.
    void launchBall(ShotData shotData, Avatar avatar);
    const RemotePlayerContainer* getRemotePlayer(const std::string& userId) const { return remotePlayers.get(userId); }
    void cleanup();

    void created() override;
    void destroyed() override;

private:
    bool makeRoom(const std::string& userId);
    RemotePlayerContainer makeGhost(const std::string& userId);
    void handleBallStopped(const Ball& ball);
    static void celebrate();
    void startFadeOffTimer(const std::string& userId);
    static void clearFadeOffTimer(RemotePlayerContainer& ghost);
    static void end(RemotePlayerContainer& ghost);

    OrderedMap<std::string, RemotePlayerContainer> remotePlayers;
};

}
