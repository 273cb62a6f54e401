#include "features/replay/record/SpectatorPackets.h"

#include "engine/describe/RegisterByUse.h"
#include "features/replay/ReplayGameModeData.h"

namespace Game {

template <class... T>
static void knownPackets() {
    (registerByUse<SpectatorStreamPacket, T>(), ...);
}
template void knownPackets<InitializeSpectatorGamePacket, InitializeSpectatorShotPacket, SpectatorGameActionPacket,
                           SpectatorPreShotSetupPacket, SpectatorShotSimPacket, SpectatorUserActionPacket>();

InitializeSpectatorShotPacket::InitializeSpectatorShotPacket(const ReplayShotData& shot)
    : userId(shot.userId),
      createdTime(shot.createdTime),
      gameModeData(shot.gameModeData),
      courseConfig(shot.courseConfig),
      deviceData(shot.deviceData),
      serviceVersion(shot.serviceVersion),
      shotIndex(shot.shotIndex),
      holeAttempt(shot.holeAttempt),
      inventory(shot.inventory),
      maxTrophyCount(shot.maxTrophyCount),
      maxDivisionReached(shot.maxDivisionReached),
      shotTakenTime(shot.shotTakenTime),
      startingBallId(shot.startingBallId),
      startingPinsId(shot.startingPinIds),
      eventHoleIndex(shot.eventHoleIndex),
      defaultShotName(shot.defaultShotName),
      hasBannerAds(shot.hasBannerAds) {}

std::shared_ptr<ReplayShotData> InitializeSpectatorShotPacket::record() const {
    auto shot = std::make_shared<ReplayShotData>();
    shot->userId = userId, shot->createdTime = createdTime, shot->gameModeData = gameModeData;
    shot->courseConfig = courseConfig, shot->deviceData = deviceData, shot->serviceVersion = serviceVersion;
    shot->shotIndex = shotIndex, shot->holeAttempt = holeAttempt, shot->eventHoleIndex = eventHoleIndex;
    shot->inventory = inventory, shot->maxTrophyCount = maxTrophyCount, shot->maxDivisionReached = maxDivisionReached;
    shot->shotTakenTime = shotTakenTime, shot->startingBallId = startingBallId, shot->startingPinIds = startingPinsId;
    shot->defaultShotName = defaultShotName, shot->hasBannerAds = hasBannerAds;
    return shot;
}

void InitializeSpectatorGamePacket::describe(Fields<InitializeSpectatorGamePacket>& f) {
    using P = InitializeSpectatorGamePacket;
    f("userId", &P::userId), f("serviceVersion", &P::serviceVersion), f("createdTime", &P::createdTime);
    f("matchId", &P::matchId), f("division", &P::division), f("stage", &P::stage);
    f("startingBallId", &P::startingBallId), f("inventory", &P::inventory), f("startingPinIds", &P::startingPinIds);
    f("maxTrophyCount", &P::maxTrophyCount);
}

void InitializeSpectatorShotPacket::describe(Fields<InitializeSpectatorShotPacket>& f) {
    using P = InitializeSpectatorShotPacket;
    f("userId", &P::userId), f("createdTime", &P::createdTime), f("gameModeData", &P::gameModeData);
    f("courseConfig", &P::courseConfig), f("deviceData", &P::deviceData), f("serviceVersion", &P::serviceVersion);
    f("shotIndex", &P::shotIndex), f("holeAttempt", &P::holeAttempt), f("shotSetupData", &P::shotSetupData);
    f("shotReplayData", &P::shotReplayData), f("inventory", &P::inventory), f("maxTrophyCount", &P::maxTrophyCount);
    f("maxDivisionReached", &P::maxDivisionReached), f("shotTakenTime", &P::shotTakenTime);
    f("startingBallId", &P::startingBallId), f("startingPinsId", &P::startingPinsId);
    f("eventHoleIndex", &P::eventHoleIndex), f("defaultShotName", &P::defaultShotName);
    f("hasBannerAds", &P::hasBannerAds);
}

void SpectatorGameActionPacket::describe(Fields<SpectatorGameActionPacket>& f) {
    f("gameActions", &SpectatorGameActionPacket::gameActions);
}
void SpectatorShotPacket::describe(Fields<SpectatorShotPacket>& f) {
    using P = SpectatorShotPacket;
    f("shotIndex", &P::shotIndex), f("holeIndex", &P::holeIndex), f("holeAttempt", &P::holeAttempt);
}
void SpectatorPreShotSetupPacket::describe(Fields<SpectatorPreShotSetupPacket>& f) {
    f("shotSetupData", &SpectatorPreShotSetupPacket::shotSetupData), f.inherit<SpectatorShotPacket>();
}
void SpectatorShotSimPacket::describe(Fields<SpectatorShotSimPacket>& f) {
    using P = SpectatorShotSimPacket;
    f("shotReplayData", &P::shotReplayData), f("shotSetupData", &P::shotSetupData), f("inventory", &P::inventory);
    f("maxDivisionReached", &P::maxDivisionReached), f("maxTrophyCount", &P::maxTrophyCount);
    f.inherit<SpectatorShotPacket>();
}
void SpectatorUserActionPacket::describe(Fields<SpectatorUserActionPacket>& f) {
    f("userActions", &SpectatorUserActionPacket::userActions), f.inherit<SpectatorShotPacket>();
}

}
