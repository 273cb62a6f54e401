/*
 * Reads the mastery challenges that ship with the content and checks them as plain data. The first
 * test compares the numbers of the tiers with one another, the second renders the descriptions in
 * three languages and looks for missing texts, values left out and missing numbers. Both start
 * from courses(), which parses the file anew at each call, and walk through tiers, whose order
 * from bronze to gold gives the comparisons their meaning.
 */
#include <gtest/gtest.h>

#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "features/equipment/CourseMasteryInfo.h"
#include "ui/localization/LocManager.h"

using namespace Game;

// What designers write in content/mastery is read here, as the server and the players' screens will.
namespace {

constexpr CourseMasteryTier tiers[] = {CourseMasteryTier::BRONZE, CourseMasteryTier::SILVER, CourseMasteryTier::GOLD};

Map<std::string, CourseMasteryInfo> courses() {
    return readJson<Map<std::string, CourseMasteryInfo>>(*Folder("content/mastery").read("challenges.json"));
}

}

TEST(MasteryContent, EachTierAsksForMoreThanTheOneBefore) {
    ASSERT_GE(courses().size(), 2u);
    for (auto& [id, course] : courses()) {
        EXPECT_EQ(course.course, id);
        std::set<std::string> ids;
        for (auto& challenge : course.challengeList) {
            SCOPED_TRACE(id + "/" + challenge.id);
            EXPECT_TRUE(ids.insert(challenge.id).second) << "two of one name";
            // A kind of parameter and its values come together or not at all.
            EXPECT_EQ(challenge.parameterType.has_value(), challenge.parameters.size() > 0);
            // Starting at zero makes bronze ask for at least 1. Requirements of 5, 10, 10 fail at
            // gold, for they must grow, while parameters of 10, 10, 12 pass, for they may stay
            // equal.
            int required = 0, parameter = 0;
            for (CourseMasteryTier tier : tiers) {
                // ASSERT leaves the test here, before the lines below dereference what get()
                // found.
                ASSERT_TRUE(challenge.requirements.contains(tier) && challenge.coursePoints.contains(tier));
                EXPECT_GT(*challenge.requirements.get(tier), required);
                EXPECT_GT(*challenge.coursePoints.get(tier), 0);
                required = *challenge.requirements.get(tier);
                if (!challenge.parameterType) continue;
                ASSERT_TRUE(challenge.parameters.contains(tier));
                EXPECT_GE(*challenge.parameters.get(tier), parameter);
                parameter = *challenge.parameters.get(tier);
            }
        }
        // front() needs at least one challenge.
        ASSERT_FALSE(course.challengeList.empty());
        const auto& first = course.challengeList.front();
        EXPECT_EQ(first.missionType, CourseMasteryMissionType::HOLES_PLAYED);
        EXPECT_LE(*first.requirements.get(CourseMasteryTier::BRONZE), course.holeCount)
            << "one round should be enough for the first claim";
    }
}

TEST(MasteryContent, EveryChallengeCanBeReadInEveryLanguage) {
    for (const char* language : {"en", "de", "ja"}) {
        World world;
        World::Scope scope(world);
        const auto texts = readJson<OrderedMap<std::string, std::string>>(
            *Folder("content/Data/Localization").read(language + std::string(LocManager::locFileExtension)));
        // Texts come straight from the language file just read, so a missing key is reported by
        // name. The empty string returned then lets the loop go on to the other texts.
        world.part<Translation>().translate = [&](std::string_view file, std::string_view key,
                                                  const Replacements& values) {
            const std::string* text = texts.get(LocManager::getKey(file, key));
            EXPECT_TRUE(text) << language << " lacks " << file << "." << key;
            return text ? LocManager::applyReplacements(*text, values) : std::string();
        };
        for (auto& [id, course] : courses())
            for (auto& challenge : course.challengeList)
                for (CourseMasteryTier tier : tiers) {
                    const std::string text = challenge.getLocalizedDescription(tier);
                    // A brace left in the text is a placeholder that no value has replaced.
                    EXPECT_EQ(text.find_first_of("{}"), text.npos) << text;
                    // The number is sought as the player would see it, formatted by thousands, not
                    // as bare digits.
                    EXPECT_NE(text.find(toText(*challenge.requirements.get(tier), NumberFormat::Thousands)), text.npos)
                        << text << " does not say how many";
                }
    }
}
