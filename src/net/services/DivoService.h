/*
 * Defines the topic and message for pushed settings and the service that keeps them. A push
 * replaces the shared map, and `updated` then hands the same map to listeners without copying it.
 */
#pragma once
#include "core/events/EventHub.h"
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

class DivoService final : public Object, public DivoServiceApi {
public:
    DivoService();
    void publishDivoUpdatedEvent() override { updated.publishState(); }
    // Returns a copy of the whole map, or an empty one before the first push.
    DivoConfigs getFilteredConfigs() const override { return divoConfigs ? *divoConfigs : DivoConfigs(); }

private:
    // Tells nothing until there is a map, so listeners never get a null `configs`.
    Published<DivoUpdatedEvent> updated{[this](auto& tell) {
        if (divoConfigs) tell({.configs = divoConfigs});
    }};
    std::shared_ptr<const DivoConfigs> divoConfigs;  // none before the first push; a push replaces all of it
};
}
