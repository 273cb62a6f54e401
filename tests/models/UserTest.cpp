/*
 * Tests the user record from login to copy: reading a full login document, writing it back,
 * applying the smaller updates called sidebands, and copying. The document is built partly from
 * the type descriptions, so that each kind of grant and each part of the user is in it. Most
 * checks compare the written text before and after a step, which shows a change in any field that
 * is written.
 */
#include "models/User.h"

#include "core/CoreFixture.h"
#include "engine/describe/Fields.h"
#include "engine/log/Log.h"
#include "models/FeatureRecords.h"
#include "models/SidebandData.h"

using namespace Game;

namespace {

struct UserTest : CoreFixture {};

// A login with every part, and a grant of every kind.
std::string loginDocument() {
    std::string grants;
    // The kinds come from the family itself, so a new one is in the document without further work.
    // Their ids run from 100 upwards, and the sideband test relies on 100 being taken.
    auto& kinds = engine::detail::familyOf<RewardGrant>()->subtypes;
    for (std::size_t i = 0; i < kinds.size(); ++i)
        grants += (i ? "," : "") + std::string(R"({"grantId":)") + std::to_string(100 + i) +
                  R"(,"rewardItem":{"virtual":5},"type":")" + kinds[i].name + "\"}";
    std::string others;
    // Adds an empty object for each part held by a pointer, except those written out below. A part
    // that gets its own text there has to be named in this list, or its key would appear twice.
    for (auto& part : static_cast<const RecordType&>(typeOf<User>()).get().fields)
        if (part.type().kind == Type::Kind::Pointer &&
            std::string_view("globalProgress clientSettings inventory h2h store referrals guild rewards")
                    .find(part.name) == std::string_view::npos)
            others += "\"" + std::string(part.name) + "\":{},";
    return "{" + others +
           R"("id":"u1","username":"Robin","globalProgress":{"premium":7,"virtual":1000},"ftueStages":["start"],"clientSettings":{},)"
           R"("permissions":["NBA_ENABLED"],"numberOfPinsEarned":4,"inventory":{"clubs":{"driver-1":{"clubId":"driver-1","level":2}},)"
           R"("balls":{"ball-b":{"ballId":"ball-b","quantity":3},"ball-a":{"ballId":"ball-a","quantity":1}},"pins":{},)"
           R"("bags":[{"selectedClubIds":["driver-1"],"selectedBallId":"ball-b","selectedPinIds":[]}],"selectedBagIndex":0},)"
           R"("h2h":{"entries":{"1":{"tour":1,"trophies":12,"wins":3}}},"referrals":{"code":"ACE347"},)"
           R"("guild":{"activeGuild":"g1","messages":[{"id":"m1","guildId":"g2","kickingMemberId":"u3","type":"GuildUserKickMessage"}]},"messagingUserStates":{"offer":{"id":"offer","timesSeen":2}},)"
           R"("rewards":{"rewardsToClaim":[)" +
           grants + R"(]}})";
}

}

TEST_F(UserTest, ALoginReadsWholeAndIsWrittenWithoutLocalMembers) {
    User user = readJson<User>(loginDocument());
    // One grant for each kind in the family, so this number grows with every kind that is added.
    EXPECT_EQ(user.rewards->rewardsToClaim.size(), 20u);
    EXPECT_EQ(user.h2hUserData->getTotalTrophies(), 12);
    // The document has no entry for tour 7; the answer is an entry with that number and not a
    // failure.
    EXPECT_EQ(user.h2hUserData->getTourEntry(7).tour, 7);
    EXPECT_EQ(user.inventory->balls.begin()->first, "ball-b");  // the server's order
    EXPECT_EQ(user.referralUserData->code, "ACE347");
    EXPECT_TRUE(user.clientSettings->showShotArcs);
    // All three are set to true, so that they would show in the text if they were written.
    user.isNewUser = user.forcingFtueMatchId = user.clientSettings->toggleExitUI = true;
    std::string written = writeJson(user);
    // "virtualCoins" is the name in the code; in the document the same value is called "virtual",
    // as the next list expects.
    for (std::string_view local : {"isNewUser", "forcingFtueMatchId", "toggleExitUI", "config", "virtualCoins"})
        EXPECT_EQ(written.find(local), std::string::npos) << local;
    for (std::string_view wire :
         {"\"virtual\":1000", "\"unseenVIPChallenges\"", R"("referrals":{"code":"ACE347")", R"("kickingMemberId":"u3")",
          R"("messagingUserStates":{"offer":{"id":"offer","timesSeen":2}})"})
        EXPECT_NE(written.find(wire), std::string::npos) << wire;
    // Reading the written text and writing it again gives the same text, so nothing is lost or
    // reordered on the way.
    EXPECT_EQ(writeJson(readJson<User>(written)), written);

    // Code that reads a record of a feature includes it; the copy has its own.
    User copy = deepCopy(user);
    // The copy first has to equal the original. Then three records are emptied in the copy, and
    // the original has to stay as it was, which fails if the pointers were merely shared.
    EXPECT_EQ(writeJson(copy), written);
    *copy.guildUserData->messages.front() = {}, *copy.messagingUserStates["offer"] = {}, *copy.referralUserData = {};
    EXPECT_EQ(writeJson(user), written);
}

TEST_F(UserTest, ASidebandChangesWhatItNamesAndNoMore) {
    User user = readJson<User>(loginDocument());
    // Keeps the pointer from before the update. The new amounts have to arrive in this same
    // object, as whoever holds it would otherwise go on seeing the old ones.
    auto wallet = user.globalProgress;
    auto added = applySideband(
        user,
        readJson<SidebandData>(
            R"({"globalProgress":{"premium":8,"virtual":50},"pinsEarned":0,"updatedFtueStages":["putt"],)"
            R"("rewardsAdded":[{"type":"DefaultRewardGrant","grantId":100},{"grantId":900,"type":"AdminRewardGrant","messageBody":"hi"}]})"));
    EXPECT_EQ(user.globalProgress, wallet);
    EXPECT_EQ(wallet->virtualCoins, 50);
    // 0 is a value that the sideband names, so it replaces the 4 from the login; it must not be
    // taken for an absent field.
    EXPECT_EQ(user.numberOfPinsEarned, 0);
    // The new stage is added to the one from the login and does not replace it.
    EXPECT_EQ(user.ftueStages.size(), 2u);
    // Grant 100 is there since the login, so only 900 is new: one added, and 21 instead of 20 in
    // all.
    EXPECT_EQ(added.size(), 1u);
    EXPECT_EQ(user.rewards->rewardsToClaim.size(), 21u);
    std::string before = writeJson(user);
    // An empty sideband names nothing, so no field may be set back to a default.
    applySideband(user, readJson<SidebandData>("{}"));
    EXPECT_EQ(writeJson(user), before);
}

TEST_F(UserTest, WhatTheClientDoesNotKnowDoesNotStopALogin) {
    LogCapture log;
    User user = readJson<User>(
        R"({"id":"u1","brandNew":{"a":[1]},"rewards":{"rewardsToClaim":[{"type":"MoonRewardGrant","grantId":1},{"type":"DefaultRewardGrant","grantId":2}]}})");
    // The grant of unknown type is dropped and the one after it stays. The log has to name the
    // dropped type, as nothing else would show the loss.
    EXPECT_EQ(user.rewards->rewardsToClaim.size(), 1u);
    EXPECT_TRUE(log.contains("MoonRewardGrant"));
}

TEST_F(UserTest, ACloneSharesNothing) {
    User user = readJson<User>(loginDocument());
    auto copy = user.inventory->clone();
    // Changes one value behind a pointer and one inside a list, so that a clone sharing either of
    // them would change the original too.
    copy->clubs.at("driver-1")->level = 9;
    copy->selectedBag().selectedBallId = "ball-a";
    EXPECT_EQ(user.inventory->clubs.at("driver-1")->level, 2);
    EXPECT_EQ(user.inventory->selectedBag().selectedBallId, "ball-b");
    // There is one bag, so index 5 is out of range. Setting it is possible; the access through
    // selectedBag is what throws.
    EXPECT_THROW((copy->selectedBagIndex = 5, copy->selectedBag()), std::out_of_range);
}
