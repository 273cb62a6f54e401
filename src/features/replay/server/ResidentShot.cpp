#include "features/replay/server/ResidentShot.h"

#include <algorithm>

#include "engine/math/Functions.h"
#include "features/replay/GameModeEvents.h"
#include "play/input/SwingEvents.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

namespace {

// Seconds that each of a resident's steps takes.
constexpr float film = 4.2f, message = 2.8f, cameraToAim = 1.2f, letsGoOfRing = 0.6f, cameraToBall = 1.4f, pull = 0.9f,
                waitsForNeedle = 0.5f, looks = 1.2f, step = 0.1f;
constexpr float countdown = 5, shortMessage = 0.5f;
constexpr float longestDrag = 3;  // of the ring; then the resident looks at where it lies
constexpr float shortestLook = 2, longestLook = 5;

// Units of the canvas, and degrees, as the meters of swing and putt have them.
constexpr float fullPull = 500, mostPull = 600, longestPutt = 300, shortestPutt = 130, widestNeedle = 50;

float messageBefore(BeforeShot before) {
    return before == BeforeShot::Countdown ? countdown : before == BeforeShot::NextBall ? shortMessage : message;
}

bool isPutt(const ReplayShotData& shot) { return shot.shotSetupData->IsPutting(); }

float distanceAlong(const Vec3& from, const Vec3& to) { return glm::length(Vec2(to.x - from.x, to.z - from.z)); }

// How far the ball has to be pulled: a shot that carries to the aim is a full swing, one that falls short is less.
float pullOf(const ReplayShotData& shot) {
    const auto& results = shot.shotReplayData->results;
    const float aimed = std::max(distanceAlong(results.startPosition, shot.shotSetupData->aimPosition), 1.0f);
    if (isPutt(shot)) return std::clamp(shortestPutt + aimed * 4, shortestPutt, longestPutt);
    const float reached = results.carryDistance / aimed;
    const float power = reached < 1 ? (reached - 1) / 0.9f : (reached - 1) / 0.1f;
    return std::clamp(fullPull + power * 400, 300.0f, mostPull);
}

// Where on its arc the needle was, -1 to 1. From `pushAtMiddle` on, it was outside of the light middle.
float accuracyOf(const ReplayShotData& shot) {
    constexpr float middle = 0.24f, pushAtMiddle = 4, mostPush = 10;
    const float push = shot.shotSetupData->playerParameters.pushPull, off = std::abs(push);
    const float accuracy = off < pushAtMiddle
                               ? middle * off / pushAtMiddle
                               : middle + (1 - middle) * (off - pushAtMiddle) / (mostPush - pushAtMiddle);
    return std::copysign(std::min(accuracy, 1.0f), push);
}

class Player {
public:
    Player(const ReplayShotData& shot, Random chance) : shot(shot), chance(chance) {}

    std::vector<TimedPacket> play(BeforeShot before, float thinks) {
        add(std::make_shared<InitializeSpectatorShotPacket>(shot));
        does<ShotStartedEvent>();
        if (before == BeforeShot::Film) {
            does<FlyByStartedEvent>();
            now += film;
            does<FlyByCompleteEvent>();
        }
        isSetUp();
        auto& said = does<PreShotMessageEvent>();
        using enum PreShotMessage::MessageType;
        said.messageType = before == BeforeShot::Countdown ? readySetGo
                           : shot.shotIndex == 0           ? tournamentHoleStart
                                                           : determineMessage;
        said.holdTime = before == BeforeShot::Countdown ? 3 : before == BeforeShot::NextBall ? 0 : 2;
        now += messageBefore(before);
        if (isPutt(shot)) {
            does<GoToPuttingEvent>();
            now += cameraToAim + thinks;
        } else {
            aim(thinks);
            does<GoToSwingEvent>();
            now += cameraToBall;
        }
        pullBall();
        does<TookShotEvent>();
        add(std::make_shared<SpectatorShotSimPacket>(shot));
        now += shot.shotReplayData->results.totalTime + looks;
        does<ShotCompleteEvent>();
        return std::move(packets);
    }

private:
    void add(std::shared_ptr<SpectatorStreamPacket> packet) { packets.push_back({now, std::move(packet)}); }
    template <class Action>
    Action& does() {
        auto action = std::make_shared<Action>();
        action->time = now;
        add(std::make_shared<SpectatorUserActionPacket>(shot, action));
        return *action;
    }
    void isSetUp() {
        auto packet = std::make_shared<SpectatorPreShotSetupPacket>(shot);
        packet->shotSetupData = std::make_shared<ShotSetupDataModel>(*shot.shotSetupData);
        packet->shotSetupData->startingPosition = shot.shotReplayData->getFirstSnapshot()->position;
        add(std::move(packet));
    }

    // Tries the ring in one place after the other until the time is up, so that somebody who watches sees it move.
    void aim(float thinks) {
        does<GoToAimEvent>();
        now += cameraToAim;
        const Vec3 start = shot.shotReplayData->getFirstSnapshot()->position, end = shot.shotSetupData->aimPosition;
        const Vec3 aside(start.z - end.z, 0, end.x - start.x);
        const auto roughly = [&] {
            const float far = chance.between(0.85f, 0.97f), beside = chance.between(-0.08f, 0.08f);
            return start + (end - start) * far + aside * beside;
        };
        Vec3 ring = roughly();
        while (thinks > longestDrag + longestLook) {
            const float looksAtIt = chance.between(shortestLook, longestLook);
            const Vec3 next = roughly();
            dragRing(std::exchange(ring, next), next, longestDrag);
            now += looksAtIt, thinks -= longestDrag + looksAtIt;
        }
        const float length = std::min(thinks, longestDrag);
        dragRing(ring, end, length);
        now += thinks - length + letsGoOfRing;
    }
    void dragRing(const Vec3& from, const Vec3& to, float length) {
        does<BallDragStartEvent>().position = Vec3(0);
        const float begun = now;
        for (; now < begun + length; now += step) ringAt(from, to, (now - begun) / length, false);
        now = begun + length;
        ringAt(from, to, 1, true);
    }
    void ringAt(const Vec3& first, const Vec3& end, float share, bool isLast) {
        const float way = share * share * (3 - 2 * share);
        auto& ring = does<TargetPositionUpdate>();
        ring.position = ring.fdcPosition = first + (end - first) * way;
        ring.isBallDragEnd = isLast;
    }

    void pullBall() {
        const Vec3 to(0, -pullOf(shot), 0);
        does<BallDragStartEvent>().position = Vec3(0);
        for (float passed = step; passed < pull; passed += step) {
            now += step;
            does<BallDragUpdateEvent>().position = to * (passed / pull);
        }
        now += step;
        does<BallDragUpdateEvent>().position = to;
        now += waitsForNeedle;
        auto& needle = does<NeedlePositionUpdateEvent>();
        needle.currentMinAngle = -widestNeedle, needle.currentMaxAngle = widestNeedle;
        needle.position = std::acos(-accuracyOf(shot)) / pi;  // it swings like a pendulum
        does<BallDragEndEvent>();
    }

    const ReplayShotData& shot;
    Random chance;
    float now = 0;
    std::vector<TimedPacket> packets;
};

}

float untilLetGo(const ReplayShotData& shot, BeforeShot before) {
    const float start = messageBefore(before) + cameraToAim + (before == BeforeShot::Film ? film : 0);
    const float swing = isPutt(shot) ? 0 : letsGoOfRing + cameraToBall;
    return start + swing + pull + waitsForNeedle;
}
float quickestShot(const ReplayShotData& shot, BeforeShot before) {
    return untilLetGo(shot, before) + shot.shotReplayData->results.totalTime + looks;
}

std::vector<TimedPacket> residentShot(const ReplayShotData& shot, BeforeShot before, float thinks, Random chance) {
    return Player(shot, chance).play(before, thinks);
}

}
