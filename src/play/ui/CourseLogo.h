#pragma once
#include "core/ContentHost.h"
#include "physics/shots/GolfGameSettings.h"

namespace Game {

// Of the course being played.
inline std::string courseLogoUrl() {
    return imageHost() + "/courseLogo_" + GolfGameSettings::instance()->currentCourseAssetName + ".png";
}

}
