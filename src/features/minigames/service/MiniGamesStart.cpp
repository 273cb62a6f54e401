#include "account/UserServiceApi.h"
#include "app/FeatureStart.h"
    for (auto place : {MenuEntries::Place::Strip, MenuEntries::Place::Modes})
        menu.widgets.push_back({place, 3, "Components/MiniGamesToaster", areThere});
