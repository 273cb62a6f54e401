#pragma once
#include "engine/interface/Label.h"
#include "features/replay/ReplayShotData.h"
#include "features/social/ProfilePicController.h"

namespace Game {

// Tells where a kept shot was played, and by whom: in the colours of its tour and with its sign, or with the picture of
// its tournament.
class ReplayHeader : public Component {
public:
    void show(const ReplayShotData& shot);
    static void describe(auto& f) {
        using H = ReplayHeader;
        f("ground", &H::ground), f("edge", &H::edge), f("tourLogo", &H::tourLogo);
        f("tournamentLogo", &H::tournamentLogo), f("courseLogo", &H::courseLogo), f("player", &H::player);
        f("trophies", &H::trophies), f("trophyCount", &H::trophyCount);
        f("eventLabel", &H::eventLabel), f("courseLabel", &H::courseLabel), f("dateLabel", &H::dateLabel);
    }

private:
    void showEvent(const ReplayGameModeData& event);

    Ref<Graphic> ground, edge;
    Ref<WebImage> tourLogo, tournamentLogo, courseLogo;
    Ref<ProfilePicController> player;
    Ref<Element> trophies;
    Ref<Label> trophyCount, eventLabel, courseLabel, dateLabel;
};

}
