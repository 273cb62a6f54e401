#include "../../RandomUser.h"
#include "engine/device/PictureGallery.h"
#include "engine/picture/Image.h"
#include "features/clubs/server/Clubs.h"
#include "features/store/server/Rewards.h"
#include "models/User.h"
#include "server/GameServer.h"

using namespace Game;

namespace {

void giveGems(Phone& phone) {
    phone.asServer([](ServerCall& call) {
        Reward gems;
        gems.things.premium = 100;
        giveReward(call, gems);
    });
}

const StoredClub* clubOf(Phone& phone) {
    static std::optional<Clubs> clubs;
    clubs.emplace(phone.server);
    const auto his = phone.user()->guildUserData;
    return his ? clubs->find(his->activeGuild) : nullptr;
}

}

// One founds a club with a picture of her own, the other finds it by name, asks, is let in, and writes.
TEST(ClubsByTouches, OneFoundsAndTheOtherFindsAClub) {
    Phone ada, bob({.with = &ada});
    giveGems(ada);
    const auto picture = std::filesystem::temp_directory_path() / "golf-club-picture.png";
    writePng(picture, Image(300, 200));
    ada.world.part<PictureGallery>().choose = [picture] { return PictureGallery::Choice::resolved(picture); };

    ada.tap("clubs");
    ada.tapText("guilds", "create-club");
    ada.tap("nameField");
    ada.write("nameInputField", "Quiet Nine");
    ada.tap("positiveButton");
    ada.tap("positiveButton");  // the name is free
    EXPECT_EQ(ada.textOf("nameField"), "Quiet Nine") << ada.whatIsThere();
    ada.tap("logoButton");
    ada.tapText("guilds", "club-logo-own");
    ada.tap("flagButton");  // what a picture may show
    ada.tapText("common", "save");
    ada.tap("createBtn");
    ada.tap("positiveButton");  // somebody will look at the picture
    EXPECT_TRUE(ada.shows("guilds", "congrats-founded")) << ada.whatIsThere();
    ada.tapText("guilds", "get-started");
    ASSERT_TRUE(clubOf(ada)) << ada.whatIsThere();
    EXPECT_EQ(clubOf(ada)->name, "Quiet Nine");
    EXPECT_EQ(ada.textOf("clubName"), "Quiet Nine");

    bob.tap("clubs");
    bob.tapText("guilds", "join-club");
    bob.tapText("guilds", "custom-search");
    bob.write("searchNameField", "quiet");
    bob.tapText("guilds", "custom-search");
    bob.tap("Quiet Nine");
    bob.tap("clubProfileMainBtn");
    EXPECT_TRUE(bob.shows("guilds", "congrats-joined")) << bob.whatIsThere();
    bob.tapText("guilds", "get-started");
    bob.tapText("guilds", "tab-chat");
    bob.tap("positiveButton");  // the terms
    bob.write("inputField", "Hello there");
    bob.press(Key::Enter);
    bob.rest();
    ada.tapText("guilds", "tab-chat");
    ada.tap("positiveButton");
    EXPECT_TRUE(ada.findsText("Hello there")) << ada.whatIsThere();
    ada.tapText("guilds", "tab-members");
    EXPECT_TRUE(ada.findsText(bob.user()->username)) << ada.whatIsThere();
}

// Somebody touches whatever the clubs have, with a poor link and now and then in a club by the server's word alone.
TEST(RandomUse, OfClubs) {
    eachRandomUser([](RandomUser& he) {
        Phone phone;
        giveGems(phone);
        he.liveIn(phone, "clubs");
    });
}
