#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Label.h"
#include "physics/finders/GolferBase.h"

namespace Game {

// Shows which club is in hand. All its labels are optional in the blueprint.
class ClubIndicator : public Component {
public:
    Ref<Label> clubTypeLabel, clubLevelLabel, clubNameLabel;
    Ref<WebImage> clubImage;

    void setClubInfo(const std::shared_ptr<Club>& club);
    bool hasClubInfo() const { return clubInfo != nullptr; }

    static void describe(Fields<ClubIndicator>& f);

private:
    std::shared_ptr<Club> clubInfo;
};

}
