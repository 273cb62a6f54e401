/*
 * Adds three entries under "Course mastery" to the testers' buttons when the game starts. Each
 * entry parses the text a tester typed, sends a debug command over the connection and turns the
 * outcome into a line of text. Two of them share one template and differ only in the command they
 * send.
 */
#include "app/FeatureStart.h"
#include "core/services/ServiceLocator.h"
#include "debug/DebugButtons.h"
#include "features/equipment/service/CourseMasteryCommands.h"
#include "net/services/ConnectionServiceApi.h"

namespace Game {

using Said = Promise<std::string>;

// The text is a tier, or "SILVER claimed": with the second word, what the command completes is claimed as well.
template <class Command>
static Said completeMastery(const std::string& text) {
    TesterWords words(text);
    // The tier has to be read before the next word, as both are taken from the same words object.
    CourseMasteryDebugTarget target{.targetTier = words.oneOf(CourseMasteryTier::BRONZE)};
    // Whatever second word is there counts, not just "claimed": "SILVER claimed" sets the flag,
    // "SILVER" alone leaves it false.
    target.autoComplete = !words.word().empty();
    // The command's own result is dropped; "Done" says only that it succeeded.
    return getService<ConnectionServiceApi>().runCommand<Command>(target).then([] { return std::string("Done"); });
}

static Said showMasteryReward(const std::string& text) {
    TesterWords words(text);
    const auto tier = words.oneOf(CourseMasteryTier::BRONZE);
    return getService<ConnectionServiceApi>()
        .runCommand<GetCourseMasteryTierCompletionDebugCommand>({"", tier})
        .then([](const GetCourseMasteryTierCompletionDebugCommand::Result& result) {
            std::string all;
            // The separator goes before each pack but the first, so two packs a and b read "a, b",
            // and without packs the list stays empty.
            for (auto& pack : result.reward.pinPackIds) all += (all.empty() ? "" : ", ") + pack;
            return "Packs of pins: " + all + ". Course pins: " + std::to_string(result.reward.masteryPins);
        });
}

const Feature masteryForTesters("course mastery for testers", [](FeatureStart& game) {
    game.testers.add("Course mastery", {"Complete all challenges, such as SILVER, or SILVER claimed",
                                        completeMastery<CompleteCourseMasteryTierChallengesDebugCommand>});
    game.testers.add("Course mastery",
                     {"Have the mastery pin, such as GOLD", completeMastery<CompleteCourseMasteryPinTierDebugCommand>});
    game.testers.add("Course mastery", {"What a tier pays, such as GOLD", showMasteryReward});
});

}
