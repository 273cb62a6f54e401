#include "features/replay/record/SpectatorPackets.h"

#include "engine/describe/RegisterByUse.h"
#include "features/replay/ReplayShotData.h"

namespace Game {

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
