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
    static void describe(Fields<ReplayHeader>& f);

private:
    void showEvent(const ReplayGameModeData& event);

    Ref<Graphic> ground, edge;
    Ref<WebImage> tourLogo, tournamentLogo, courseLogo;
    Ref<ProfilePicController> player;
    Ref<Element> trophies;
    Ref<Label> trophyCount, eventLabel, courseLabel, dateLabel;
};

}
