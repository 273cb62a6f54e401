#pragma once
#include "core/services/ServiceLocator.h"
#include "net/services/ConnectionServiceApi.h"
#include "net/services/DivoServiceApi.h"

namespace Game {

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
