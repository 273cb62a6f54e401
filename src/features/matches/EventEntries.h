#pragma once
#include "models/GameDataVocabulary.h"

namespace Game {

// Finds a player's entries to events of one kind in the `Data` that their service keeps: the running ones by the
// event's id, and those that are over. Before the login there are none.
template <class Data>
class EventEntries {
public:
    using Entry = typename decltype(Data::completedEntries)::value_type;
    EventEntries(const Data* data, std::string Entry::*eventId) : data(data), eventId(eventId) {}

    std::optional<Entry> active(const std::string& id) const {
        const Entry* entry = data ? data->activeEntries.get(id) : nullptr;
        return entry ? std::optional(*entry) : std::nullopt;
    }
    std::optional<Entry> completed(const std::string& id) const {
        if (data)
            for (const Entry& entry : data->completedEntries)
                if (entry.*eventId == id) return entry;
        return std::nullopt;
    }
    std::optional<Entry> any(const std::string& id) const {
        const auto running = active(id);
        return running ? running : completed(id);
    }
    // True also when the player has bought the entry already.
    bool isFree(const CurrencyPrice& price) const {
        if (price.price == 0) return true;
        return price.currency == CurrencyType::RealMoney && data && data->hasRealMoneyToken(price.price);
    }

private:
    const Data* data;
    std::string Entry::*eventId;
};

}
