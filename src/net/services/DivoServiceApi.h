#pragma once
#include "core/events/EventHub.h"
#include "models/SmallRecords.h"

namespace Game {

using DivoConfigs = Map<std::string, DivoConfig>;

// The switches that the server sets while the game runs. Each feature reads those that it knows, and has its own value
// for one that is missing.
struct DivoUpdatedEvent : EventHubEvent {
    std::shared_ptr<const DivoConfigs> configs;

    // The entries below `config` that apply to at least one of the channels.
    static std::vector<DivoConfig> getDataListForChannels(const DivoConfig& config,
                                                          const std::vector<std::string>& channels);
    // None unless it is the only one.
    static std::optional<DivoConfig> getDataForChannels(const DivoConfig& config,
                                                        const std::vector<std::string>& channels);
};

class DivoServiceApi {
public:
    virtual ~DivoServiceApi() = default;
    virtual void publishDivoUpdatedEvent() = 0;  // makes every feature look again
    virtual DivoConfigs getFilteredConfigs() const = 0;
};

}
