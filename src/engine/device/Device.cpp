/*
 * Holds the plain device's answers that take more than a constant, and keeps reminders until they
 * are due. Device reaches its settings and its stored identifier through the current world, so
 * there must be one; Reminders keeps a reference to its own world and compares times with that
 * world's clock.
 */
#include "engine/device/Device.h"

#include "engine/files/Folder.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"
#include "engine/text/PlainText.h"
#include "engine/world/World.h"

namespace engine {

std::shared_ptr<Device> plainDevice() { return std::make_shared<Device>(); }

Device& Device::current() { return *World::current().settings().device; }

std::string Device::identifier() const {
    constexpr std::string_view file = "device-id";
    auto& folder = World::current().part<DataFolder>();
    // An empty file counts as none, so a new identifier is made and written over it.
    if (auto known = folder.read(file); known && !known->empty()) return *known;
    const SystemRandom random;
    std::string made;
    // The low 4 bits, 0 to 15, pick one hexadecimal digit; 32 digits make 128 random bits.
    for (int i = 0; i < 32; ++i) made += "0123456789abcdef"[random() & 15];
    folder.write(file, made, Folder::Flush::First);
    return made;
}

bool Device::openLink(const std::string& link) {
    const std::string scheme = inLowerCase(link.substr(0, link.find(':')));
    bool isKnown = scheme == "http" || scheme == "https" || scheme == "mailto" || scheme == storeScheme;
    // Unsigned, because bytes above 127 could be negative as plain chars and would then be refused
    // like control characters.
    bool isPlain = std::ranges::none_of(link, [](unsigned char c) { return c <= ' ' || c == 127; });
    // Equal sizes mean that there is no colon: a bare "https" is refused.
    if (!isKnown || !isPlain || scheme.size() == link.size()) {
        logWarning("a link that is not opened: " + link.substr(0, 200));
        return false;
    }
    open(link);
    return true;
}

Promise<bool> Device::share(const Shared& shared) {
    const std::string& copied = shared.text.empty() ? shared.picturePath : shared.text;
    if (!copied.empty()) setClipboard(copied);
    return Promise<bool>::resolved(!copied.empty());
}

Promise<int> Device::alert(const std::string& title, const std::string& text, std::vector<std::string>) {
    logWarning("alert: " + title + ": " + text);
    return Promise<int>::resolved(0);
}

void Reminders::add(Reminder reminder) {
    if (reminder.when > world.clock().utc()) waiting.push_back(std::move(reminder));
}

std::vector<Reminders::Reminder> Reminders::takeDue() {
    const Instant now = world.clock().utc();
    // What is still to come moves to the front, and both groups keep their order: at 10, the times
    // 12, 5, 15, 8 become 12, 15 and 5, 8, of which the last two are taken.
    const auto due = std::ranges::stable_partition(waiting, [now](auto& each) { return each.when > now; });
    std::vector<Reminder> taken(due.begin(), due.end());
    waiting.erase(due.begin(), due.end());
    if (!fromOutside) return taken;
    World::Scope scope(world);
    for (auto& line : fromOutside()) taken.push_back({.when = now, .type = "OUTSIDE", .text = std::move(line)});
    return taken;
}

}
