/*
 * Shows a tour's sign by colouring the Face that its own node must carry and setting the logo;
 * without a tour, the node is switched off and the rest stays untouched.
 */
#include "features/h2h/search/TourSign.h"

#include "engine/interface/Face.h"
#include "features/h2h/TourPictures.h"

namespace Game {

static const ComponentClass<TourSign> tourSignClass("TourSign");

void TourSign::describe(Fields<TourSign>& f) { f("logo", &TourSign::logo); }

void TourSign::show(const std::shared_ptr<const H2HConfigItem>& tour) {
    node().setActive(tour != nullptr);
    if (!tour) return;
    Face& ground = *node().get<Face>();
    ground.setColor(tour->getColor1());
    ground.setOutline(ground.outline, tour->getColor2());
    (void)logo->setResourceImageDefaultOnFail(tourLogoOf(*tour));
}

}
