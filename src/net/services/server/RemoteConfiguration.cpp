/*
 * Reads the remote settings, drops entries that are unknown or have an unusable value, and answers
 * questions from the rest. For each entry, remoteConfiguration calls tryOut, which looks up the
 * name in the table of settings and runs the check beside it; a check accepts by returning and
 * refuses by throwing. Both isSwitchedOff and ageOfClient go through remoteConfiguration, so the
 * settings they parse have passed their checks.
 */
#include "net/services/server/RemoteConfiguration.h"

#include "engine/text/PlainText.h"
#include "server/WrittenContent.h"

namespace Game {

namespace {

constexpr const char *file = "events/remote.json", *leastVersion = "leastVersion",
                     *leastVersionServed = "leastVersionServed";

// Optional, so that isTime can tell a missing time from a given one.
struct TimeOfSetting {
    std::optional<Instant> start, end;
    static void describe(auto& f) { f("start", &TimeOfSetting::start), f("end", &TimeOfSetting::end); }
};

std::vector<int> versionIn(const std::string& text) {
    std::vector<int> numbers;
    // For "4.7" begin is 0, then 2, then 4, which is past the size of 3 and ends the loop. The <=
    // makes sure that an empty part behind a last dot is looked at too.
    for (std::size_t begin = 0, end; begin <= text.size(); begin = end + 1) {
        end = std::min(text.find('.', begin), text.size());
        const auto number = readNumber<int>(text.substr(begin, end - begin));
        if (!number) throw std::runtime_error("expected a version, such as \"4.7.5\"");
        numbers.push_back(*number);
    }
    return numbers;
}

// Each throws for a value that means nothing.
void isSwitch(const DivoConfig& setting) {
    // A value in another field means that the entry was written as the wrong kind. Both values of
    // boolVal are fine.
    if (!setting.stringVal.empty() || setting.floatVal != 0 || setting.intVal != 0)
        throw std::runtime_error("expected boolVal");
}
void isNumber(const DivoConfig& setting) {
    if (setting.floatVal <= 0) throw std::runtime_error("expected floatVal above 0");
}
// The result is not needed: reading throws if the text is not a JSON list of strings.
void isList(const DivoConfig& setting) { readJson<std::set<std::string>>(setting.stringVal); }
void isListOfChats(const DivoConfig& setting) {
    for (auto& name : readJson<std::set<std::string>>(setting.stringVal))
        if (name != SwitchedOff::battleChats && name != SwitchedOff::clubChats)
            throw std::runtime_error("there is no kind of chat " + name);
}
void isTime(const DivoConfig& setting) {
    const auto time = readJson<TimeOfSetting>(setting.stringVal);
    // A time that ends as it starts is refused too.
    if (!time.start || !time.end || *time.end <= *time.start)
        throw std::runtime_error("expected a start and an end behind it");
}
void isVersion(const DivoConfig& setting) { versionIn(setting.stringVal); }

using Check = void (*)(const DivoConfig&);
// A new setting needs a row here, or remoteConfiguration drops it from the file's entries.
constexpr std::pair<std::string_view, Check> settings[] = {
    {"allowBackQuit", isSwitch},          {"useOldPuttingLogic", isSwitch},   {"shotAckGracePeriodSeconds", isNumber},
    {SwitchedOff::chats, isListOfChats},  {"chatAlphaNumericOnly", isSwitch}, {"bannerAdsChannelsDisabledV2", isList},
    {"zeroTrophiesLostSchedule", isTime}, {leastVersion, isVersion},          {leastVersionServed, isVersion}};

void tryOut(const std::string& name, const DivoConfig& setting) {
    const auto* known = std::ranges::find(settings, name, &std::pair<std::string_view, Check>::first);
    if (known == std::end(settings)) throw std::runtime_error("there is no setting " + name);
    known->second(setting);
}

}

DivoConfigs remoteConfiguration(GameServer& server) {
    auto all = readContent<DivoConfigs>(server, file);
    // Entries are tried one by one, so a mistake costs only its own setting and the others still
    // apply.
    all.eraseIf(
        [&](auto& each) { return !isOfUse(server, file, {each.first}, [&] { tryOut(each.first, each.second); }); });
    return all;
}

bool isSwitchedOff(GameServer& server, const std::string& list, const std::string& name) {
    const auto all = remoteConfiguration(server);
    const DivoConfig* setting = all.get(list);
    // A setting that is missing or was dropped switches nothing off.
    return setting && readJson<std::set<std::string>>(setting->stringVal).contains(name);
}

ClientAge ageOfClient(GameServer& server, const HttpHeaders& client) {
    const std::string* version = client.find("client-version");
    if (!version) return ClientAge::Served;
    const auto all = remoteConfiguration(server);
    const auto isBelow = [&](const char* name) {
        const DivoConfig* least = all.get(name);
        try {
            // Vectors compare number by number: 4.7 is below 4.10, which a comparison of text
            // would get wrong. If all shared parts are equal, the shorter one is below, so
            // 4.7.5.296787 is not below 4.7.5.
            return least && versionIn(*version) < versionIn(least->stringVal);
        } catch (const std::runtime_error&) {
            // Only the client's text can fail here, since the limit has passed isVersion.
            return false;
        }
    };
    // The harder limit comes first. With limits of 4.5 served and 4.7 wanted, 4.2 is below both
    // and must get NoLongerServed, while 4.6 gets NeedsUpdate.
    return isBelow(leastVersionServed) ? ClientAge::NoLongerServed
           : isBelow(leastVersion)     ? ClientAge::NeedsUpdate
                                       : ClientAge::Served;
}

}
