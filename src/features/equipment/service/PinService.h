/*
 * Declares the service that asks the server for prop pin results and publishes concluded ones as
 * an event.
 */
#pragma once
#include "core/events/EventHub.h"
#include "features/equipment/PinServiceApi.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

class PinService final : public Object, public PinServiceApi {
public:
    PinService();
    Promise<std::vector<PropPinResult>> getPropPinResults(const std::string& matchId, int holeIndex,
                                                          int stageIndex) override;
    void showPropConclusion(std::vector<PropPinResult> completedProps) override;

private:
    /* Bound once in the constructor, so the connection service has to outlive this object. */
    ConnectionServiceApi& connection;
    Published<PropPinConclusionEvent> propsConcluded;
};

}
