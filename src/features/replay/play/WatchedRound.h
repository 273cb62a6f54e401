#pragma once
#include "features/replay/record/ReplayGameData.h"

namespace Game {

// Somebody's round, put together from the packets that come while it is being played.
class WatchedRound {
public:
    struct Shot {
        std::shared_ptr<ReplayShotData> record;  // grows until the shot is over
        double beganAt = 0;                      // as `now` was then
        // Whether the shot can be shown from the player's place: it has begun, and the ball's place and the wind are
        // known.
        bool canBeShown() const;
    };

    void take(const std::shared_ptr<SpectatorStreamPacket>& packet, double now);  // seconds

    const std::shared_ptr<ReplayGameData>& data() const { return round; }  // none before the first packet
    const std::string& matchId() const { return match; }
    const std::vector<Shot>& shots() const { return inOrder; }       // as they began
    std::optional<double> lastActionAt() const { return actionAt; }  // when the newest of the round came

private:
    void begin(const InitializeSpectatorShotPacket& packet, double now);
    void apply(const SpectatorShotPacket& packet, ReplayShotData& shot);
    std::shared_ptr<ReplayShotData> find(const ShotOfRound& shot) const;

    std::shared_ptr<ReplayGameData> round;
    std::string match;
    std::vector<Shot> inOrder;
    std::vector<std::shared_ptr<SpectatorShotPacket>> early;  // about a shot that has not come yet
    std::optional<double> actionAt;
};

// The time on somebody else's clock, some seconds behind: what has come last falls due so much later. The clock goes on
// evenly, however unevenly things arrive, and jumps when they are far from its time.
class FollowingClock {
public:
    static constexpr float behind = 2.5f;
    void heard(float newest, double now);
    float read(double now) const { return began ? float(now - *began) : 0; }

private:
    std::optional<double> began;
};

}
