#pragma once
#include "engine/async/Promise.h"
#include "features/tournaments/Challenge.h"
#include "ui/views/Window.h"

namespace Game {

struct TournamentInfoVipLoadData {
    ChallengePointer challenge;
};
inline constexpr Window<TournamentInfoVipLoadData> challengeLeadersModal{
    "Blueprints/Modals/Tournaments/ChallengeLeadersModal"};
inline constexpr Window<TournamentInfoVipLoadData> tournamentInfoVipScreen{
    "Blueprints/Screens/Tournaments/TournamentInfoScreen_VIP", LayerType::Screen};

// Opens the screen of a challenge from anywhere in the menus: from a list, a banner or a link. Windows over the menus
// close. Rejected when the screen cannot be shown.
engine::Promise<> openChallenge(ChallengePointer challenge);

}
