#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Group.h"

namespace Game {

// Shows a club's logo. It needs no data about the club: a stock logo and a club's own one are both just pictures.
//     Image logo  size=112,112
//       + WebImage  defaultImage=...
//       + ClubPicController
class ClubPicController : public Component {
public:
    Ref<WebImage> clubPicImage;    // on its own element, unless another is named
    Ref<CanvasGroup> canvasGroup;  // may be missing, as the stars may
    Event<> onStateONE_STAR, onStateTWO_STARS, onStateTHREE_STARS, onStateFOUR_STARS, onStateFIVE_STARS;
    int numberOfStars = 1;

    // Resolves when the picture is there. Rejected when there is none; then the default one shows.
    Promise<> setImageUrl(const std::string& url);
    void setTexture(const Texture2D& texture);  // one that is loaded already; none: the default one
    void reset();
    void resetClubAvatar() { reset(); }
    void SetStarsState();

    void created() override;
    static void describe(Fields<ClubPicController>& f);
};

}
