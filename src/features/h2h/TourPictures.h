/*
 * Turns a tour's name into its logo's path: "Big Bay" gives "Images/regions/tourLogo_Big_Bay".
 */
#pragma once
#include <algorithm>
#include <string>

#include "models/CourseConfig.h"

namespace Game {

inline std::string tourLogoOf(const H2HConfigItem& tour) {
    std::string name = tour.getName();
    std::ranges::replace(name, ' ', '_');
    return "Images/regions/tourLogo_" + name;
}

}
