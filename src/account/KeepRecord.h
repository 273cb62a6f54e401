#pragma once
#include "account/UserServiceApi.h"
#include "core/events/Hear.h"
#include "models/SidebandData.h"

namespace Game {

// For the service that owns a record of the player's document: whenever the server has sent a new one, it is put there,
// and then the service tells the others.
//     keepRecord(this, &User::stages, [this] { changed.publishState(); });
template <class Record>
void keepRecord(Object* service, Record PlayerRecords::*record, std::function<void()> tell) {
    hear<SidebandDataUpdatedEvent>(service, [record, tell = std::move(tell)](const SidebandDataUpdatedEvent& event) {
        const auto user = getService<UserServiceApi>().getUser();
        if (!user || !event.sidebandData || !((*event.sidebandData).*record)) return;
        (*user).*record = (*event.sidebandData).*record;
        tell();
    });
}

}
