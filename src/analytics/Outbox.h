#pragma once
#include <deque>

#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// Sends records to a service outside the game's own connection. They are sent in order and in numbered batches. A batch
// without an answer is sent again with the same number, so that it only counts once. Waiting batches survive when the
// process is killed.
class Outbox : public Object {
public:
    // `service` is the end of the collector's address. If there is a secret, each batch is signed with it.
    Outbox(std::string service, std::string key, std::string secret = {});
    ~Outbox() { keep(); }

    // Adds a record: something that a person did, or a fact about them.
    void tell(const char* what, const std::string& person, const std::string& name, Json value) {
        records.push_back(record(what, person, name, std::move(value)));
    }
    static Json record(const char* what, const std::string& person, const std::string& name, Json value);
    void keep();   // makes a batch of the new records, and saves it to disk
    void flush();  // sends all batches
    // For regular calls: saves the records since the last call, and sends them now and then.
    void tick(Duration sendEvery = std::chrono::seconds(10));

private:
    static std::string nameOf(std::int64_t number);
    void sendNext();
    void forget(std::int64_t number);

    const std::string service, key, secret;
    const Folder folder;               // a file for each batch; the latest one stays, emptied, to keep its number
    Json::List records;                // records since the last batch
    std::deque<std::int64_t> waiting;  // numbers of the batches to be sent
    std::int64_t latest = 0;
    bool isSending = false;
    Instant lastFlush{};
};

}
