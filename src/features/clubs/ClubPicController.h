#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Group.h"

namespace Game {

// A club's logo, wherever one is shown. It knows nothing of clubs: a stock logo and one of their own are both a
// picture.
//     Image logo  size=112,112
//       + WebImage  defaultImage=...
//       + ClubPicController
class ClubPicController : public Component {
public:
    Ref<WebImage> clubPicImage;    // its own element's unless another is named
    Ref<CanvasGroup> canvasGroup;  // may be missing, as the stars may
    Event<> onStateONE_STAR, onStateTWO_STARS, onStateTHREE_STARS, onStateFOUR_STARS, onStateFIVE_STARS;
    int numberOfStars = 1;

    // Resolves when the picture is there; rejected, with the default one showing, when there is none.
    Promise<> setImageUrl(const std::string& url);
    void setTexture(const Texture2D& texture);  // one that the client has already; none for the default one
    void reset();
    void resetClubAvatar() { reset(); }
    void SetStarsState();

    void created() override;
    static void describe(Fields<ClubPicController>& f);
};

}
