#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Face.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "features/leaderboards/CrestalCupServiceApi.h"

namespace Game {

// The way from home to the cup: how long it runs and where the player stands. Locked in the first division.
class CrestalCupToasterController final : public Component {
public:
    void goToCrestalCup();

    void created() override;
    static void describe(Fields<CrestalCupToasterController>& f);

private:
    void updateUI();
    void updateTimer();
    void loadToasterImages();
    void setupPlacementLabel(std::optional<int> placement);  // none hides it, 0 marks a cup not seen yet

    std::optional<CrestalCupEntry> activeCupEntry;
    std::optional<Instant> activeCupExpireTime;  // also of the one that is over, until the next
    bool isAccessible = false;
    std::string shownPicture;

    Ref<Label> timer, placementLabel;
    Ref<Node> placementSceneNode, cautionSceneNode, lockIcon;
    Ref<CanvasGroup> lockCanvasGrp;
    Ref<Face> placementColor;
    Ref<WebImage> backgroundImage;
};

}
