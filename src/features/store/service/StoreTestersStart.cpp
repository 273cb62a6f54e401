/*
 * Adds three buttons for testers, each of which sends a command over the connection and turns the
 * answer into a line of text. winBag and emptySlots use the same command and share slotsOf, while
 * addBonus words its own answer.
 */
#include "app/FeatureStart.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "debug/DebugButtons.h"
#include "features/store/service/MysteryBoxCommands.h"
#include "features/store/service/StoreCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

using Said = Promise<std::string>;

// Bags are joined by commas, as in: In the slots: gold 3, gold 1. A result without user data reads
// the same as one without bags.
static std::string slotsOf(const AddMysteryBoxCommand::Result& result) {
    std::string all;
    if (result.updatedMysteryBoxUserData)
        for (auto& bag : result.updatedMysteryBoxUserData->entries)
            all += (all.empty() ? "" : ", ") + std::string(enumText(bag->bagType)) + " " + std::to_string(bag->tier);
    return all.empty() ? "All slots are empty" : "In the slots: " + all;
}

static Said winBag(const std::string& text) {
    TesterWords words(text);
    // The type is read before the tier, in the order that the button's hint gives, so these two
    // steps must not change places.
    AddMysteryBoxCommand::Params wanted{.bagType = words.oneOf(BagType::gold)};
    wanted.tier = words.number(1);
    return getService<ConnectionServiceApi>().runCommand<AddMysteryBoxCommand>(wanted).then(slotsOf);
}
static Said emptySlots(const std::string&) {
    return getService<ConnectionServiceApi>().runCommand<AddMysteryBoxCommand>({.reset = true}).then(slotsOf);
}

static Said addBonus(const std::string& text) {
    TesterWords words(text);
    constexpr int longest = 24 * 365;
    // The first word is read before the second, as declarators run from left to right. The hours
    // are kept between 0 and 8760: 20 9000 gives 20 per cent for 8760 hours, and negative hours
    // become 0, so the end is the present moment.
    const int percent = words.number(20), hours = std::clamp(words.number(24), 0, longest);
    return getService<ConnectionServiceApi>()
        .runCommand<GrantPassivePCBonusDebugCommand>({percent, TimeUtil::now() + std::chrono::hours(hours)})
        .then([](const GrantPassivePCBonusDebugCommand::Result& result) {
            // An exception in the answer becomes a failure of the promise, so the tester is not
            // told that the bonus was granted.
            if (result.exception) throw std::runtime_error(result.exception->message);
            return std::string("The next gems that are bought bring more");
        });
}

const Feature storeForTesters("store for testers", [](FeatureStart& game) {
    game.testers.add("Bags", {"Win one: type and tour, such as gold 3", winBag});
    game.testers.add("Bags", {"Empty all slots", emptySlots});
    game.testers.add("Store", {"More gems: per cent and hours, such as 20 24", addBonus});
});

}
