/*
 * Checks the fields of telemetry events, writes them as JSON and hands them to Brontel. Queue
 * calls the virtual Fill, where an event may add facts of its own before its fields are checked,
 * and serializes only in the continuation that Fill calls. Unset or overlong fields lead to
 * warnings but do not hold an event back.
 */
#include "analytics/BrontelEvents.h"

#include <unistd.h>

#include <thread>

#include "analytics/Brontel.h"
#include "analytics/Collector.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "net/services/BuildSettings.h"

namespace Tarnwick::BrontelEvents {

using Game::Brontel;

FieldBase::FieldBase(TelemetryEvent& event, int bit, std::string name, std::string member, Need need,
                     std::size_t longest)
    : event(event), bit(bit), name(std::move(name)), member(std::move(member)), need(need), longest(longest) {
    // The event's own part is built before the fields of a derived event, so the list exists here.
    // Its order is the order of declaration.
    event.fields.push_back(this);
}

bool FieldBase::isSet() const { return event.wasSet >> bit & 1; }

// An empty string changes nothing: an unset field stays unset and an earlier value remains. It is
// logged only for a required field.
void FieldBase::set(Value newValue) {
    if (const auto* text = std::get_if<std::string>(&newValue); text && text->empty()) {
        if (need == Need::Required)
            Brontel::Logger::Error("Field '" + name +
                                   "' is required, it cannot be set as empty string. Empty string values are omitted "
                                   "from transmission");
        return;
    }
    if (isSet()) Brontel::Logger::Warning("Field '" + name + "' was already set, overwriting");
    // The shift needs 64 bits, as an int would not do for bits from 31 on.
    event.wasSet |= std::uint64_t(1) << bit;
    value = std::move(newValue);
}

std::string FieldBase::json() const {
    return std::visit([this](auto& held) { return "\"" + member + "\":" + engine::writeJson(engine::Json(held)); },
                      value);
}

void FieldBase::check() const {
    if (!isSet() && need == Need::Required) Brontel::Logger::Warning("Field '" + name + "' is required but wasn't set");
    const auto* text = std::get_if<std::string>(&value);
    // The size is in bytes. With a limit of 50, 50 bytes pass and 51 give a warning. An unset
    // field holds an empty string and so never counts as too big.
    if (text && longest > 0 && text->size() > longest)
        Brontel::Logger::Warning("Field '" + name + "' is too big, maximum size is " + std::to_string(longest));
}

std::string TelemetryEvent::Serialize() const {
    std::string all;
    for (const FieldBase* field : fields)
        if (field->isSet()) all += (all.empty() ? "" : ",") + field->json();
    return all;
}

void TelemetryEvent::Fill(std::function<void()> then) {
    for (const FieldBase* field : fields) field->check();
    then();
}

// The continuation holds the shared pointer, so the event lives until it has been serialized, even
// if Fill calls it later. An event without fields becomes "{}".
void TelemetryEvent::Queue(const std::shared_ptr<TelemetryEvent>& event) {
    event->Fill(
        [event] { engine::World::current().part<Brontel>().Queue(event->type, "{" + event->Serialize() + "}"); });
}

// True means that the draw picked the event, not that Brontel accepted it.
bool TelemetryEvent::MaybeQueue(const std::shared_ptr<TelemetryEvent>& event, unsigned queuePercentage) {
    if (!Brontel::ShouldQueue(queuePercentage)) return false;
    Queue(event);
    return true;
}

// Leaves out what the game cannot know: whether the device shows notifications, and whether it has been tampered with.
void ClientInit::Fill(std::function<void()> then) {
    using namespace Game;
    const Device& device = Device::current();
    const Device::Screen screen = device.screen();
    // Keeps what the caller has set, and so also avoids the warning about overwriting.
    auto known = [](auto& field, auto value) {
        if (!field.isSet()) field = std::move(value);
    };
    known(AdvertisingTrackingEnabled, false);  // this system has no ad tracking
    known(BundleId, engine::World::current().part<CollectorKeys>().storeId);
    known(ClientGameVersion, BuildVersion::connectionText());
    known(ClientModuleVersion, std::string("1"));
    // Tells the pointer size of this build, so a 32-bit build reports "32" on a 64-bit device too.
    known(DeviceArchitecture, std::string(sizeof(void*) == 8 ? "64" : "32"));
    known(DeviceDisplayHeight, double(screen.height));
    known(DeviceDisplayWidth, double(screen.width));
    known(DeviceId, device.identifier());
    known(DeviceLanguage, device.language());
    known(DeviceName, device.model());
    known(DeviceNrCores, std::int32_t(std::thread::hardware_concurrency()));
    // Widened before multiplying, since 1048576 pages of 4096 bytes are 4294967296 bytes, too many
    // for a 32-bit long.
    known(DeviceRam, std::int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE));
    known(DeviceType, device.operatingSystem());
    known(OsVersion, device.operatingSystem());
    known(Timezone, BrontelAnalyticsProvider::getTimeZone());
    known(VendorId, device.identifier());
    // Comes last, so that the check sees the values filled in above.
    TelemetryEvent::Fill(std::move(then));
}

}
