#pragma once
#include "core/events/EventHub.h"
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
    static void describe(auto& f) {
        using D = DivoConfig;
        f("key", &D::key), f("boolVal", &D::boolVal), f("stringVal", &D::stringVal), f("floatVal", &D::floatVal),
            f("intVal", &D::intVal), f("channels", &D::channels), f("subConfigs", &D::subConfigs);
    }
};

// The values of entries whose value is itself a JSON text.
struct RadioStationData {
    std::string radioChannel;
    float duckSfx = 0, duckLoopSfx = 0;  // volumes while the announcer is speaking
    static void describe(auto& f) {
        f("radioChannel", &RadioStationData::radioChannel), f("duckSfx", &RadioStationData::duckSfx),
            f("duckLoopSfx", &RadioStationData::duckLoopSfx);
    }
};
struct RadioAnnouncerData {
    std::string name, imageUrl, flavorText;
    static void describe(auto& f) {
        f("name", &RadioAnnouncerData::name), f("imageUrl", &RadioAnnouncerData::imageUrl),
            f("flavorText", &RadioAnnouncerData::flavorText);
    }
};

using DivoConfigs = Map<std::string, DivoConfig>;

// Fired when the server changes the settings that it controls while the game runs. Each feature reads the settings that
// it knows, and uses its own value if one is missing.
struct DivoUpdatedEvent : EventHubEvent {
    std::shared_ptr<const DivoConfigs> configs;

    // Returns the entries below `config` that apply to at least one of the channels.
    static std::vector<DivoConfig> getDataListForChannels(const DivoConfig& config,
                                                          const std::vector<std::string>& channels);
    // Returns the entry that applies, or none if there is not exactly one.
    static std::optional<DivoConfig> getDataForChannels(const DivoConfig& config,
                                                        const std::vector<std::string>& channels);
};

class DivoServiceApi {
public:
    virtual ~DivoServiceApi() = default;
    virtual void publishDivoUpdatedEvent() = 0;  // makes every feature read the settings again
    virtual DivoConfigs getFilteredConfigs() const = 0;
};

}
