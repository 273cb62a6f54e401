#pragma once
#include "assets/WebImage.h"
#include "models/CourseConfig.h"

namespace Game {

// The sign of a tour, round, in the tour's two colours: Components/TourSign.
class TourSign final : public Component {
public:
    void show(const std::shared_ptr<const H2HConfigItem>& tour);  // none hides it

    static void describe(Fields<TourSign>& f);

private:
    Ref<WebImage> logo;
};

}
