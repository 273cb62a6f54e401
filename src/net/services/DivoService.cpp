/*
 * Holds the settings that the server last pushed and tells the game about them; the static helpers
 * pick the variants of an entry for given channels. The connection service must exist before this
 * one, as the constructor subscribes through its proxy.
 */
#include "net/services/DivoService.h"

#include "core/services/ServiceLocator.h"

namespace Game {

std::vector<DivoConfig> DivoUpdatedEvent::getDataListForChannels(const DivoConfig& config,
                                                                 const std::vector<std::string>& channels) {
    std::vector<DivoConfig> found;
    // Looks only at direct children. One shared channel is enough, and a child without channels
    // never matches.
    for (const DivoConfig& each : config.subConfigs)
        if (std::ranges::find_first_of(each.channels, channels) != each.channels.end()) found.push_back(each);
    return found;
}

std::optional<DivoConfig> DivoUpdatedEvent::getDataForChannels(const DivoConfig& config,
                                                               const std::vector<std::string>& channels) {
    auto found = getDataListForChannels(config, channels);
    return found.size() == 1 ? std::optional(found.front()) : std::nullopt;
}

DivoService::DivoService() {
    auto& topic = getService<ConnectionServiceApi>().serverProxy()->topic<DivoTopic>();
    topic.subscribe<DivoConfigUpdatedMessage>(this, [this](const DivoConfigUpdatedMessage& push) {
        // Builds a new map instead of changing the old one, which earlier events may still share.
        // It must be set before publishing, which reads it.
        divoConfigs = std::make_shared<const DivoConfigs>(push.divoConfigs);
        publishDivoUpdatedEvent();
    });
}
}
