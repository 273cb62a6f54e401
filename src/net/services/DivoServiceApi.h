#pragma once
#include "core/events/EventHub.h"
#include "models/DivoConfig.h"

namespace Game {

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
