#pragma once
#include "models/Model.h"

namespace Game {

// An entry of the configuration that the server pushes. It may have variants for single channels.
struct DivoConfig {
    std::string key, stringVal;
    bool boolVal = false;
    float floatVal = 0;
    int intVal = 0;
    std::vector<std::string> channels;
    std::vector<DivoConfig> subConfigs;
    static void describe(Fields<DivoConfig>& f);
};

// The values of entries whose value is itself a JSON text.
struct RadioStationData {
    std::string radioChannel;
    float duckSfx = 0, duckLoopSfx = 0;  // volumes while the announcer is speaking
    static void describe(Fields<RadioStationData>& f);
};
struct RadioAnnouncerData {
    std::string name, imageUrl, flavorText;
    static void describe(Fields<RadioAnnouncerData>& f);
};

}
