/*
 * Builds the state with which a round starts and prepares the packets that carry the round to its
 * watchers. Packet types are registered under their common base, and a shot's first packet is cut
 * down from its full record. The packets about a single shot list their own fields and then
 * inherit those that tell which shot it is.
 */
#include "features/replay/record/ReplayGameData.h"

#include "engine/describe/Fields.h"
#include "features/replay/ReplayShotData.h"

namespace Game {

// Members are initialised in the order of their declaration in RoundStart. The ball must be read
// before `owned` is moved away, and the pins after `inventory` has received it. `owned` must not
// be null.
RoundStart::RoundStart(std::shared_ptr<Inventory> owned, int maxTrophyCount, DivisionType division, int stage)
    : startingBallId(owned->selectedBag().selectedBallId),
      inventory(std::move(owned)),
      startingPinIds(inventory->selectedBag().selectedPinIds),
      maxTrophyCount(maxTrophyCount),
      division(division),
      stage(stage) {}

template <class... T>
static void knownPackets() {
    (registerByUse<SpectatorStreamPacket, T>(), ...);
}
template void knownPackets<InitializeSpectatorGamePacket, InitializeSpectatorShotPacket, SpectatorGameActionPacket,
                           SpectatorPreShotSetupPacket, SpectatorShotSimPacket, SpectatorUserActionPacket>();

InitializeSpectatorShotPacket::InitializeSpectatorShotPacket(const ReplayShotData& shot) : ReplayShotData(shot) {
    shotSetupData = nullptr, shotReplayData = nullptr;
    userActions.clear();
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
