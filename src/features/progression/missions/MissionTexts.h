#pragma once
#include "features/progression/AchievementUserData.h"

// The words of missions, by the language file "achievements": a task's sentence is called like its action.
namespace Game {

std::string getLocalizedName(const AchievementConfig& group);
std::string getLocalizedDescription(const AchievementConfig::Item& task);
Color getColor(const AchievementConfig& group);  // fully transparent for a group of an unknown kind

}
