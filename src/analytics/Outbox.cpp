/*
 * Collects records in memory, writes them to disk as numbered batches, and sends these one at a
 * time, the oldest first. `keep` makes a batch, `flush` also starts sending, and each finished
 * batch starts the next one. A batch leaves the disk once the collector has accepted or refused
 * it.
 */
#include "analytics/Outbox.h"

#include "analytics/Collector.h"
#include "core/Failures.h"
#include "core/Log.h"
#include "core/time/TimeUtil.h"
#include "engine/net/Network.h"
#include "engine/text/Digest.h"
#include "engine/world/World.h"

namespace Game {

static constexpr std::size_t mostBatches = 500;  // at most one a second is made; beyond this the oldest goes

Outbox::Outbox(std::string service, std::string key, std::string secret)
    : service(std::move(service)),
      key(std::move(key)),
      secret(std::move(secret)),
      folder(World::current().part<DataFolder>().inside("collect/" + this->service)) {
    for (const std::string& file : folder.files()) {
        // An empty file holds no batch, only the number: if 000000000012 is empty, nothing waits
        // and the next batch is 13.
        latest = std::atoll(file.c_str());
        if (folder.sizeOf(file) > 0) waiting.push_back(latest);
    }
}

std::string Outbox::nameOf(std::int64_t number) {
    const std::string digits = std::to_string(number);
    // The zeros make the order by name the order by number. `min` keeps the subtraction from going
    // below zero for longer numbers.
    return std::string(12 - std::min<std::size_t>(12, digits.size()), '0') + digits;
}

Json Outbox::record(const char* what, const std::string& person, const std::string& name, Json value) {
    return Json::object({{"what", what},
                         {"id", person},
                         {"time", toSeconds(TimeUtil::now().time_since_epoch())},
                         {"name", name},
                         {"value", std::move(value)}});
}

void Outbox::tick(Duration sendEvery) {
    const Instant now = TimeUtil::now();
    if (now - lastFlush < sendEvery) return keep();
    lastFlush = now;
    flush();
}

void Outbox::forget(std::int64_t number) {
    // Without this file, a restart with nothing waiting would count from 1 again and reuse
    // numbers.
    if (number == latest)
        folder.write(nameOf(number), "");
    else
        folder.remove(nameOf(number));
}

void Outbox::keep() try {
    if (records.empty()) return;
    // Has to be found out before `latest` moves on. If batch 5 is sent, its empty file goes once 6
    // is written; in this order, a kill in between still leaves a file with the number.
    const bool isLatestSent = waiting.empty() || waiting.back() != latest;
    folder.write(nameOf(latest + 1), writeJson(Json(records)));
    records.clear();
    if (isLatestSent) folder.remove(nameOf(latest));
    waiting.push_back(++latest);
    if (waiting.size() <= mostBatches) return;
    // The first batch may be on its way and its answer will still need it, so then the second one
    // goes.
    const auto oldest = waiting.begin() + (isSending ? 1 : 0);
    folder.remove(nameOf(*oldest));
    waiting.erase(oldest);
} catch (const FileError& error) {  // the disk is full: the player must not notice
    LOG_ERROR("Outbox: " + std::string(error.what()));
    records.clear();
}

void Outbox::flush() {
    keep();
    sendNext();
}

void Outbox::sendNext() {
    if (isSending || waiting.empty()) return;
    const std::int64_t number = waiting.front();
    // A lost file is sent as an empty list, so that its number does not block the queue.
    HttpRequest request = collectorRequest(service, key, folder.read(nameOf(number)).value_or("[]"));
    request.headers.add("Collect-Batch", std::to_string(number));
    if (!secret.empty()) request.headers.add("Collect-Signature", hmacSha256(secret, request.body));
    isSending = true;
    World::current()
        .part<Network>()
        .send(std::move(request))
        .then(this,
              [this, number](const HttpResponse& answer) {
                  isSending = false;
                  const bool isRefused = answer.status / 100 == 4;  // it would be refused again
                  if (isRefused) LOG_ERROR("The collector refuses a batch: " + std::to_string(answer.status));
                  // A 503 leaves the batch at the front, so nothing overtakes it.
                  if (answer.status != 200 && !isRefused) return;  // the next flush tries again
                  std::erase(waiting, number);
                  forget(number);
                  sendNext();
              })
        .catchError(this, [this](const Failure& failure) {
            // Otherwise `sendNext` would return at once from now on.
            isSending = false;
            reportFailure(failure);
        });
}

}
