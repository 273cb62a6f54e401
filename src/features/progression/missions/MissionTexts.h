#pragma once
#include "features/progression/AchievementUserData.h"

// The texts of missions, from the language file "achievements". The key of a task's sentence is its action.
namespace Game {

std::string getLocalizedName(const AchievementConfig& group);
std::string getLocalizedDescription(const AchievementConfig::Item& task);
Color getColor(const AchievementConfig& group);  // fully transparent for a group of an unknown kind

}
