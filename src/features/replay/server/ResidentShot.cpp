#include "features/replay/server/ResidentShot.h"

#include <algorithm>

#include "engine/math/Functions.h"
#include "features/replay/GameModeEvents.h"
#include "play/input/SwingEvents.h"
#include "play/ui/PreShotMessage.h"

namespace Game {

namespace {

// Seconds that each of a resident's steps takes.
constexpr float film = 4.2f, cameraToAim = 1.2f, letsGoOfRing = 0.6f, cameraToBall = 1.4f, pull = 0.9f,
                waitsForNeedle = 0.5f, looks = 1.2f, step = 0.1f;
constexpr float longestDrag = 3;  // of the ring; then the resident looks at where it lies
constexpr float shortestLook = 2, longestLook = 5;

// Units of the canvas, and degrees, as the meters of swing and putt have them.
constexpr float fullPull = 500, mostPull = 600, leastPull = 300, powerRange = 400, widestNeedle = 50;
constexpr float longestPutt = 300, shortestPutt = 130, puttOfFoot = 4;

// What the golfer reads before a shot, in seconds: how long it stays, and when the camera goes on.
struct Reading {
    float holdTime, length;
};
Reading messageBefore(BeforeShot before) {
    switch (before) {
        case BeforeShot::Message:
        case BeforeShot::Film: return {2, 2.8f};
        case BeforeShot::Countdown: return {3, 5};
        case BeforeShot::NextBall: return {0, 0.5f};
    }
    return {};
}

bool isPutt(const ReplayShotData& shot) { return shot.shotSetupData->IsPutting(); }

float distanceAlong(const Vec3& from, const Vec3& to) { return glm::length(Vec2(to.x - from.x, to.z - from.z)); }

// How far the ball has to be pulled: a shot that carries to the aim is a full swing, one that falls short is less.
float pullOf(const ReplayShotData& shot) {
    constexpr float lost = 0.9f, gained = 0.1f;  // of the way to the aim, without any power and with too much
    const auto& results = shot.shotReplayData->results;
    const float aimed = std::max(distanceAlong(results.startPosition, shot.shotSetupData->aimPosition), 1.0f);
    if (isPutt(shot)) return std::min(shortestPutt + aimed * puttOfFoot, longestPutt);
    const float beyond = results.carryDistance / aimed - 1, power = beyond / (beyond < 0 ? lost : gained);
    return std::clamp(fullPull + power * powerRange, leastPull, mostPull);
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

// Writes down one shot, step by step.
class ShotScript {
public:
    ShotScript(const ReplayShotData& shot, Random chance) : shot(shot), chance(chance) {}

    std::vector<TimedPacket> write(BeforeShot before, float thinks) {
        add(std::make_shared<InitializeSpectatorShotPacket>(shot));
        does<ShotStartedEvent>();
        if (before == BeforeShot::Film) {
            does<FlyByStartedEvent>();
            now += film;
            does<FlyByCompleteEvent>();
        }
        setUp();
        readMessage(before);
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
    void setUp() {
        auto packet = std::make_shared<SpectatorPreShotSetupPacket>(shot);
        packet->shotSetupData = std::make_shared<ShotSetupDataModel>(*shot.shotSetupData);
        packet->shotSetupData->startingPosition = shot.shotReplayData->getFirstSnapshot()->position;
        add(std::move(packet));
    }
    void readMessage(BeforeShot before) {
        using enum PreShotMessage::MessageType;
        const auto usual = shot.shotIndex == 0 ? tournamentHoleStart : determineMessage;
        auto& message = does<PreShotMessageEvent>();
        message.messageType = before == BeforeShot::Countdown ? readySetGo : usual;
        message.holdTime = messageBefore(before).holdTime;
        now += messageBefore(before).length;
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
    const float start = messageBefore(before).length + cameraToAim + (before == BeforeShot::Film ? film : 0);
    const float swing = isPutt(shot) ? 0 : letsGoOfRing + cameraToBall;
    return start + swing + pull + waitsForNeedle;
}
float quickestShot(const ReplayShotData& shot, BeforeShot before) {
    return untilLetGo(shot, before) + shot.shotReplayData->results.totalTime + looks;
}

std::vector<TimedPacket> residentShot(const ReplayShotData& shot, BeforeShot before, float thinks, Random chance) {
    return ShotScript(shot, chance).write(before, thinks);
}

}
