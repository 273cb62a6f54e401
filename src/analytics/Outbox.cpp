#include "analytics/Outbox.h"

#include "core/Failures.h"
#include "core/Log.h"
#include "engine/device/Device.h"
#include "engine/net/Network.h"
#include "engine/world/World.h"
#include "net/services/BuildSettings.h"

namespace Game {

static constexpr std::size_t mostBatches =
    500;  // batches, of which there is one a second at most; then the oldest goes
static constexpr Duration longestAnswer = 10s;

Outbox::Outbox(std::string service, std::string key)
    : service(std::move(service)),
      key(std::move(key)),
      folder(World::current().part<DataFolder>().inside("collect/" + this->service)) {
    for (const std::string& file : folder.files()) {
        latest = std::atoll(file.c_str());
        if (folder.sizeOf(file) > 0) waiting.push_back(latest);
    }
}

std::string Outbox::nameOf(std::int64_t number) {
    const std::string digits = std::to_string(number);
    return std::string(12 - std::min<std::size_t>(12, digits.size()), '0') + digits;
}

void Outbox::forget(std::int64_t number) {
    if (number == latest)
        folder.write(nameOf(number), "");
    else
        folder.remove(nameOf(number));
}

void Outbox::keep() try {
    if (records.empty()) return;
    const bool isLatestSent = waiting.empty() || waiting.back() != latest;
    folder.write(nameOf(latest + 1), writeJson(Json(records)));
    records.clear();
    if (isLatestSent) folder.remove(nameOf(latest));
    waiting.push_back(++latest);
    if (waiting.size() <= mostBatches) return;
    const auto oldest = waiting.begin() + (isSending ? 1 : 0);
    folder.remove(nameOf(*oldest));
    waiting.erase(oldest);
} catch (const FileError& error) {  // the disk is full: nobody shall notice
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
    World& world = World::current();
    HttpRequest request{.method = HttpMethod::POST,
                        .url = world.part<BuildSettings>().fallbackGameServerUrl + "/collect/" + service,
                        .body = folder.read(nameOf(number)).value_or("[]"),
                        .timeout = longestAnswer};
    request.headers.add("Collect-Key", key);
    request.headers.add("Collect-Device", Device::current().identifier());
    request.headers.add("Collect-Batch", std::to_string(number));
    isSending = true;
    world.part<Network>()
        .send(std::move(request))
        .then(this,
              [this, number](const HttpResponse& answer) {
                  isSending = false;
                  const bool isRefused = answer.status / 100 == 4;  // it would be again
                  if (isRefused) LOG_ERROR("The collector refuses a batch: " + std::to_string(answer.status));
                  if (answer.status != 200 && !isRefused) return;  // the next flush tries again
                  std::erase(waiting, number);
                  forget(number);
                  sendNext();
              })
        .catchError(this, [this](const Failure& failure) {
            isSending = false;
            reportFailure(failure);
        });
}

}
