/*
 * Passes a club's logo on to a WebImage and announces a number of stars through events. The
 * methods that change the picture do nothing when there is none, so callers need not check.
 */
#include "features/clubs/ClubPicController.h"

#include "core/Log.h"

namespace Game {

static const ComponentClass<ClubPicController> clubPicControllerClass("ClubPicController");

void ClubPicController::describe(Fields<ClubPicController>& f) {
    using P = ClubPicController;
    f.optional("clubPicImage", &P::clubPicImage), f.optional("canvasGroup", &P::canvasGroup);
    f.optional("numberOfStars", &P::numberOfStars);
    f.event("onStateONE_STAR", &P::onStateONE_STAR), f.event("onStateTWO_STARS", &P::onStateTWO_STARS);
    f.event("onStateTHREE_STARS", &P::onStateTHREE_STARS), f.event("onStateFOUR_STARS", &P::onStateFOUR_STARS);
    f.event("onStateFIVE_STARS", &P::onStateFIVE_STARS);
}

void ClubPicController::created() {
    // A picture named by the layout is kept; otherwise the search also finds one that is inactive.
    if (!clubPicImage) clubPicImage = node().findBelow<WebImage>(Inactive::Include);
}

Promise<> ClubPicController::setImageUrl(const std::string& url) {
    // Without a picture there is nothing to wait for, so the promise is already resolved.
    return clubPicImage ? clubPicImage->setImageUrl(url) : Promise<>::resolved();
}
void ClubPicController::setTexture(const Texture2D& texture) {
    if (!clubPicImage) return;
    if (texture)
        clubPicImage->setTexture(texture).ifPossible();
    else
        clubPicImage->setToDefaultImage();
}
void ClubPicController::reset() {
    if (clubPicImage) clubPicImage->setImageUrl("").ifPossible();
}

void ClubPicController::SetStarsState() {
    Event<>* const states[] = {&onStateONE_STAR, &onStateTWO_STARS, &onStateTHREE_STARS, &onStateFOUR_STARS,
                               &onStateFIVE_STARS};
    // Stars count from 1 and the array from 0: 3 fires onStateTHREE_STARS, while 0 or 6 is logged
    // and fires nothing.
    if (numberOfStars < 1 || numberOfStars > int(std::size(states)))
        return LOG_ERROR("Invalid number of stars requested in ClubPicController on " + name() + "!");
    (*states[numberOfStars - 1])();
}

}
