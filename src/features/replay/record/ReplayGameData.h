#pragma once
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "models/ReplayAction.h"

namespace Game {

// A whole round as somebody played it: the shots, and what the player saw between them.
struct ReplayGameData : RoundStart {
    using Shots = std::vector<std::shared_ptr<ReplayShotData>>;

    std::string replayId;  // given by the server
    std::string userId;
    int serviceVersion = 0;  // of the format
    std::optional<Instant> createdTime;
    ReplayGameActions gameActions;  // in the order in which they happened
    Shots replayShotsData;          // likewise
    // By hole, attempt and shot, all from 0. Only for a round that is put together from a stream: a shot that has not
    // come leaves its place empty.
    Map<int, Map<int, Shots>> replayShotsDataPerHole;

    static void describe(auto& f) {
        using G = ReplayGameData;
        f("replayId", &G::replayId), f("userId", &G::userId), f("serviceVersion", &G::serviceVersion);
        f("createdTime", &G::createdTime), f("gameActions", &G::gameActions), f("replayShotData", &G::replayShotsData);
        f("replayShotsDataPerHole", &G::replayShotsDataPerHole), f("division", &G::division), f("stage", &G::stage);
        f("startingBallId", &G::startingBallId), f("inventory", &G::inventory), f("startingPinIds", &G::startingPinIds);
        f("maxTrophyCount", &G::maxTrophyCount), f("manifestId", &G::manifestId);
    }
};

// The packets in which a round comes to those who watch it. A round begins with the first packet here. Each shot begins
// with its own, before all others that name the shot. What packets hold never changes: it is written on other threads,
// and kept by the server.
struct SpectatorStreamPacket {
    virtual ~SpectatorStreamPacket() = default;
    static void describe(Fields<SpectatorStreamPacket>&) {}
};
using SpectatorStreamPackets = std::vector<std::shared_ptr<SpectatorStreamPacket>>;

struct InitializeSpectatorGamePacket final : SpectatorStreamPacket, RoundStart {
    InitializeSpectatorGamePacket() = default;
    InitializeSpectatorGamePacket(std::string userId, std::string matchId, Instant begins, RoundStart start)
        : RoundStart(std::move(start)), userId(std::move(userId)), createdTime(begins), matchId(std::move(matchId)) {}
    std::string userId;
    int serviceVersion = 1;  // of the format of ReplayGameData
    std::optional<Instant> createdTime;
    std::string matchId;
    static void describe(auto& f) {
        using P = InitializeSpectatorGamePacket;
        f("userId", &P::userId), f("serviceVersion", &P::serviceVersion), f("createdTime", &P::createdTime);
        f("matchId", &P::matchId), f("division", &P::division), f("stage", &P::stage);
        f("startingBallId", &P::startingBallId), f("inventory", &P::inventory), f("startingPinIds", &P::startingPinIds);
        f("maxTrophyCount", &P::maxTrophyCount), f("manifestId", &P::manifestId);
    }
};

// The record of the shot, before the player has done anything.
struct InitializeSpectatorShotPacket final : SpectatorStreamPacket, ReplayShotData {
    InitializeSpectatorShotPacket() = default;
    explicit InitializeSpectatorShotPacket(const ReplayShotData& shot);
    static void describe(auto& f) {
        using R = ReplayShotData;
        f("userId", &R::userId), f("createdTime", &R::createdTime), f("gameModeData", &R::gameModeData);
        f("courseConfig", &R::courseConfig), f("deviceData", &R::deviceData), f("serviceVersion", &R::serviceVersion);
        f("shotIndex", &R::shotIndex), f("holeAttempt", &R::holeAttempt), f("shotSetupData", &R::shotSetupData);
        f("shotReplayData", &R::shotReplayData), f("inventory", &R::inventory), f("maxTrophyCount", &R::maxTrophyCount);
        f("maxDivisionReached", &R::maxDivisionReached), f("shotTakenTime", &R::shotTakenTime);
        f("startingBallId", &R::startingBallId), f("startingPinsId", &R::startingPinIds);
        f("eventHoleIndex", &R::eventHoleIndex), f("defaultShotName", &R::defaultShotName);
        f("hasBannerAds", &R::hasBannerAds);
    }
};

struct SpectatorGameActionPacket final : SpectatorStreamPacket {
    SpectatorGameActionPacket() = default;
    explicit SpectatorGameActionPacket(std::shared_ptr<ReplayGameAction> action) : gameActions{std::move(action)} {}
    ReplayGameActions gameActions;
    static void describe(auto& f) { f("gameActions", &SpectatorGameActionPacket::gameActions); }
};

// About one shot of the round.
struct SpectatorShotPacket : SpectatorStreamPacket, ShotOfRound {
    SpectatorShotPacket() = default;
    explicit SpectatorShotPacket(const ReplayShotData& shot) : ShotOfRound(shot.place()) {}
    static void describe(auto& f) {
        using P = SpectatorShotPacket;
        f("shotIndex", &P::shotIndex), f("holeIndex", &P::holeIndex), f("holeAttempt", &P::holeAttempt);
    }
};
struct SpectatorPreShotSetupPacket final : SpectatorShotPacket {  // before the player aims
    SpectatorPreShotSetupPacket() = default;
    explicit SpectatorPreShotSetupPacket(const ReplayShotData& shot)
        : SpectatorShotPacket(shot), shotSetupData(shot.shotSetupData) {}
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    static void describe(Fields<SpectatorPreShotSetupPacket>& f);
};
struct SpectatorShotSimPacket final : SpectatorShotPacket {  // the ball is on its way
    SpectatorShotSimPacket() = default;
    explicit SpectatorShotSimPacket(const ReplayShotData& shot)
        : SpectatorShotPacket(shot),
          shotReplayData(shot.shotReplayData),
          shotSetupData(shot.shotSetupData),
          inventory(shot.inventory),
          maxDivisionReached(shot.maxDivisionReached),
          maxTrophyCount(shot.maxTrophyCount) {}
    std::shared_ptr<ShotReplayDataModel> shotReplayData;
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    std::shared_ptr<Inventory> inventory;
    int maxDivisionReached = 0, maxTrophyCount = 0;
    static void describe(Fields<SpectatorShotSimPacket>& f);
};
struct SpectatorUserActionPacket final : SpectatorShotPacket {
    SpectatorUserActionPacket() = default;
    SpectatorUserActionPacket(const ReplayShotData& shot, std::shared_ptr<ReplayUserAction> action)
        : SpectatorShotPacket(shot), userActions{std::move(action)} {}
    ReplayUserActions userActions;
    static void describe(Fields<SpectatorUserActionPacket>& f);
};

// A packet of the round that is watched here has come.
struct SpectatorStreamPacketEvent : EventBase {
    std::string streamId;
    std::shared_ptr<SpectatorStreamPacket> packet;
};
struct SpectatorStreamResetEvent : EventBase {  // nothing more comes of the stream
    std::string streamId;
};

}
