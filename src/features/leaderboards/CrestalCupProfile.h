#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "models/UserSummary.h"

namespace Game {

class CrestalCupStandingItemController;

// A player's latest cup as the profile shows it: Components/CrestalCupProfile. Each line leads to that part of the
// player's trophies, except during a game.
class CrestalCupProfile final : public Component {
public:
    void setData(const UserSummary& userSummary, const std::string& name, bool isLocalUser);
    static void describe(Fields<CrestalCupProfile>& f);

private:
    void openOverall() { openTrophies(CrestalCupType::OVERALL); }
    void openRoyale() { openTrophies(CrestalCupType::BATTLE); }
    void openTournament() { openTrophies(CrestalCupType::TOURNAMENT); }
    void openTrophies(CrestalCupType part);

    std::string userId;
    Ref<Node> crestalCupActiveCup, crestalCupInactiveCup;
    Ref<Label> crestalCupInactiveLabel;
    Ref<WebImage> crestalCupBadgeImage;
    Ref<CrestalCupStandingItemController> crestalCupStats, crestalCupRoyaleStats, crestalCupTournamentStats;
    Ref<Button> crestalCupStatsButton, crestalCupRoyaleStatsButton, crestalCupTournamentStatsButton;
};

}
