#pragma once
#include "core/events/EventBus.h"
#include "features/replay/ReplayServiceApi.h"
#include "features/replay/ReplayShotData.h"
#include "features/replay/record/ReplayGameActions.h"
#include "features/replay/record/ReplayUserActions.h"

// The packets in which a round comes to those who watch it. A round begins with the first packet here. Each shot begins
// with its own, before all others that name the shot. What packets hold never changes: it is written on other threads,
// and kept by the server.
namespace Game {

struct SpectatorStreamPacket {
    virtual ~SpectatorStreamPacket() = default;
    static void describe(Fields<SpectatorStreamPacket>&) {}
};
using SpectatorStreamPackets = std::vector<std::shared_ptr<SpectatorStreamPacket>>;

struct InitializeSpectatorGamePacket final : SpectatorStreamPacket {
    std::string userId;
    int serviceVersion = 0;  // of ReplayGameData
    std::optional<Instant> createdTime;
    std::string matchId;
    DivisionType division{};
    int stage = 0;
    std::string startingBallId;
    std::shared_ptr<Inventory> inventory;
    std::vector<std::string> startingPinIds;
    int maxTrophyCount = 0;
    static void describe(Fields<InitializeSpectatorGamePacket>& f);
};

struct InitializeSpectatorShotPacket final : SpectatorStreamPacket {
    InitializeSpectatorShotPacket() = default;
    explicit InitializeSpectatorShotPacket(const ReplayShotData& shot);  // without its set-up, flight and steps
    std::shared_ptr<ReplayShotData> record() const;                      // the shot's record, made from that

    std::string userId;
    std::optional<Instant> createdTime;
    std::shared_ptr<ReplayGameModeData> gameModeData;
    std::optional<ReplayCourseConfig> courseConfig;
    std::optional<ReplayDeviceData> deviceData;
    int serviceVersion = 0, shotIndex = 0, holeAttempt = 0;
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    std::shared_ptr<ShotReplayDataModel> shotReplayData;
    std::shared_ptr<Inventory> inventory;
    int maxTrophyCount = 0, maxDivisionReached = 0;
    float shotTakenTime = 0;
    std::string startingBallId;
    std::vector<std::string> startingPinsId;
    int eventHoleIndex = 0;
    std::string defaultShotName;
    bool hasBannerAds = false;
    static void describe(Fields<InitializeSpectatorShotPacket>& f);
};

struct SpectatorGameActionPacket final : SpectatorStreamPacket {
    ReplayGameActions gameActions;
    static void describe(Fields<SpectatorGameActionPacket>& f);
};

// About one shot of the round.
struct SpectatorShotPacket : SpectatorStreamPacket {
    int shotIndex = 0, holeIndex = 0, holeAttempt = 0;
    ShotOfRound shot() const { return {holeIndex, holeAttempt, shotIndex}; }
    static void describe(Fields<SpectatorShotPacket>& f);
};
struct SpectatorPreShotSetupPacket final : SpectatorShotPacket {  // before the player aims
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    static void describe(Fields<SpectatorPreShotSetupPacket>& f);
};
struct SpectatorShotSimPacket final : SpectatorShotPacket {  // the ball is on its way
    std::shared_ptr<ShotReplayDataModel> shotReplayData;
    std::shared_ptr<ShotSetupDataModel> shotSetupData;
    std::shared_ptr<Inventory> inventory;
    int maxDivisionReached = 0, maxTrophyCount = 0;
    static void describe(Fields<SpectatorShotSimPacket>& f);
};
struct SpectatorUserActionPacket final : SpectatorShotPacket {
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
