/*
 * Registers the packets of a watched round and names their fields for reading and writing. The two
 * opening packets list everything themselves, since they carry the start of a round or of a shot.
 * Later packets about a shot hold only what is new, and take the shot's index, hole and attempt
 * from SpectatorShotPacket, so that a receiver can find the record to which they belong.
 */
#include "features/replay/record/SpectatorPackets.h"

#include "engine/describe/Fields.h"
#include "features/replay/ReplayGameModeData.h"

namespace Game {

// Expands to one registerByUse call for each packet type, all under SpectatorStreamPacket.
template <class... T>
static void knownPackets() {
    (registerByUse<SpectatorStreamPacket, T>(), ...);
}
// The instantiation generates the registrations without a call. A packet type that is left out
// here is not registered by this list.
template void knownPackets<InitializeSpectatorGamePacket, InitializeSpectatorShotPacket, SpectatorGameActionPacket,
                           SpectatorPreShotSetupPacket, SpectatorShotSimPacket, SpectatorUserActionPacket>();

// Copies the whole record and then empties what later packets bring: the set-up, the flight and
// the player's steps. Only the copy lets go of its pointers; the shot that was passed in keeps its
// own.
InitializeSpectatorShotPacket::InitializeSpectatorShotPacket(const ReplayShotData& shot) : ReplayShotData(shot) {
    shotSetupData = nullptr, shotReplayData = nullptr;
    userActions.clear();
}

void InitializeSpectatorGamePacket::describe(Fields<InitializeSpectatorGamePacket>& f) {
    using P = InitializeSpectatorGamePacket;
    f("userId", &P::userId), f("serviceVersion", &P::serviceVersion), f("createdTime", &P::createdTime);
    f("matchId", &P::matchId), f("division", &P::division), f("stage", &P::stage);
    f("startingBallId", &P::startingBallId), f("inventory", &P::inventory), f("startingPinIds", &P::startingPinIds);
    f("maxTrophyCount", &P::maxTrophyCount), f("manifestId", &P::manifestId);
}

void InitializeSpectatorShotPacket::describe(Fields<InitializeSpectatorShotPacket>& f) {
    using R = ReplayShotData;
    f("userId", &R::userId), f("createdTime", &R::createdTime), f("gameModeData", &R::gameModeData);
    f("courseConfig", &R::courseConfig), f("deviceData", &R::deviceData), f("serviceVersion", &R::serviceVersion);
    // The set-up and the flight keep their names in the format even though a packet made from a
    // shot has both empty.
    f("shotIndex", &R::shotIndex), f("holeAttempt", &R::holeAttempt), f("shotSetupData", &R::shotSetupData);
    f("shotReplayData", &R::shotReplayData), f("inventory", &R::inventory), f("maxTrophyCount", &R::maxTrophyCount);
    f("maxDivisionReached", &R::maxDivisionReached), f("shotTakenTime", &R::shotTakenTime);
    // The outside name is "startingPinsId", while the member is startingPinIds and the packet of
    // the round writes "startingPinIds". The two texts are not interchangeable.
    f("startingBallId", &R::startingBallId), f("startingPinsId", &R::startingPinIds);
    f("eventHoleIndex", &R::eventHoleIndex), f("defaultShotName", &R::defaultShotName);
    f("hasBannerAds", &R::hasBannerAds);
}

void SpectatorGameActionPacket::describe(Fields<SpectatorGameActionPacket>& f) {
    f("gameActions", &SpectatorGameActionPacket::gameActions);
}
void SpectatorShotPacket::describe(Fields<SpectatorShotPacket>& f) {
    using P = SpectatorShotPacket;
    f("shotIndex", &P::shotIndex), f("holeIndex", &P::holeIndex), f("holeAttempt", &P::holeAttempt);
}
void SpectatorPreShotSetupPacket::describe(Fields<SpectatorPreShotSetupPacket>& f) {
    // The packet's own field comes first, then the three that tell its shot.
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
