#pragma once
#include <deque>

#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "engine/object/Object.h"

namespace Game {

using namespace engine;

// What is told to a collector beside the game's own connection. It leaves in order and in numbered batches: one of
// which nothing is heard goes again under its number, so that it counts once. What waits outlasts a killed process.
class Outbox : public Object {
public:
    // The service is the end of the collector's address.
    Outbox(std::string service, std::string key);

    void add(Json record) { records.push_back(std::move(record)); }
    void keep();   // makes a batch of what was added, and puts it on the disk
    void flush();  // sends all batches

private:
    static std::string nameOf(std::int64_t number);
    void sendNext();
    void forget(std::int64_t number);

    const std::string service, key;
    const Folder folder;               // a file for each batch; that of the latest stays, empty, and keeps its number
    Json::List records;                // since the last batch
    std::deque<std::int64_t> waiting;  // batches
    std::int64_t latest = 0;
    bool isSending = false;
};

}
