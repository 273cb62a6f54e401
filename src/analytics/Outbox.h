#pragma once
#include <deque>

#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "engine/object/Object.h"
#include "engine/time/Time.h"

namespace Game {

using namespace engine;

// What is told to a service beside the game's own connection. It leaves in order and in numbered batches: one of which
// nothing is heard goes again under its number, so that it counts once. What waits outlasts a killed process.
class Outbox : public Object {
public:
    // The service is the end of the collector's address. With a secret each batch is signed by it.
    Outbox(std::string service, std::string key, std::string secret = {});
    ~Outbox() { keep(); }

    // What happened to whom, or what is known of him.
    void tell(const char* what, const std::string& person, const std::string& name, Json value) {
        records.push_back(record(what, person, name, std::move(value)));
    }
    static Json record(const char* what, const std::string& person, const std::string& name, Json value);
    void keep();   // makes a batch of what was told, and puts it on the disk
    void flush();  // sends all batches
    // For whoever has nothing better to do: keeps what was told since the last call, and sends it now and then.
    void tick(Duration sendEvery = std::chrono::seconds(10));

private:
    static std::string nameOf(std::int64_t number);
    void sendNext();
    void forget(std::int64_t number);

    const std::string service, key, secret;
    const Folder folder;               // a file for each batch; that of the latest stays, empty, and keeps its number
    Json::List records;                // since the last batch
    std::deque<std::int64_t> waiting;  // batches
    std::int64_t latest = 0;
    bool isSending = false;
    Instant lastFlush{};
};

}
