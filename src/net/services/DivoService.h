#pragma once
#include "core/services/ServiceLocator.h"
#include "models/SmallRecords.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

using DivoConfigs = Map<std::string, DivoConfig>;

struct DivoTopic {
    static constexpr std::string_view id = "divo";
};
struct DivoConfigUpdatedMessage : ApplicationMessage {
    DivoConfigs divoConfigs;
    static void describe(Fields<DivoConfigUpdatedMessage>& f) {
        f.inherit<ApplicationMessage>();
        f("divoConfigs", &DivoConfigUpdatedMessage::divoConfigs);
    }
};

// The switches that the server sets while the game runs. Each feature reads those that it knows, and has its own value
// for one that is missing.
struct DivoUpdatedEvent : EventHubEvent {
    explicit DivoUpdatedEvent(std::shared_ptr<const DivoConfigs> configs) : configs(std::move(configs)) {}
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

class DivoService final : public Object,
                          public DivoServiceApi,
                          public ServiceLocator::IDestroy,
                          public EventHubPublisher<DivoUpdatedEvent> {
public:
    DivoService();
    void publishDivoUpdatedEvent() override;
    DivoConfigs getFilteredConfigs() const override { return divoConfigs ? *divoConfigs : DivoConfigs(); }
    std::vector<DivoUpdatedEvent> generateInitialStateEvents(const DivoUpdatedEvent*) override;
    void destroy() override;

private:
    EventHubChannel<DivoUpdatedEvent>& divoUpdatedChannel;
    std::shared_ptr<const DivoConfigs> divoConfigs;  // none before the first push; each replaces the whole
};
}
