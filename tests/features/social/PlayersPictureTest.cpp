/*
 * Here the player's picture is followed from a photo in the gallery to what others see. The first
 * test looks at frame and sign on one picture that is given to several users in turn. Those that
 * take a photo replace the gallery's choose function by one that answers at once with a file, open
 * the picker, move the photo by touches and then examine the pixels or the message. The last one
 * checks whose trophies a card shows.
 */
#include <fstream>

#include "Phone.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/PlayersFiles.h"
#include "engine/picture/Image.h"
#include "features/leaderboards/LeagueUserData.h"
#include "features/social/ImagePicker.h"
#include "features/social/PlayerAtAGlance.h"

using namespace Game;

TEST(PlayersPicture, HasAFrameAndItsSignWhereItIsAStars) {
    Phone phone;
    auto& player = *Blueprint::load(phone.world, "Components/MemberPicture")->instantiate().get<ProfilePicController>();
    // Two seconds let the images load. Only a picture that is active and not empty counts, and of
    // its address the part after the last slash is kept. The frame is named before the sign.
    const auto shown = [&] {
        phone.rest(2);
        std::string all;
        for (const auto& picture : {player.frameImage, player.iconImage})
            if (picture && picture->node().isActive() && !picture->image->isEmpty())
                all += picture->imageUrl.substr(picture->imageUrl.rfind('/') + 1) + " ";
        return all;
    };
    SocialUserInfo info{.userId = "x", .imageUrl = phone.user()->profilePicURL};
    player.setUserAndImage(info);
    EXPECT_EQ(shown(), "");
    // The same info is filled step by step, so each check shows what one more field adds: first
    // the frame, then the sign of a celebrity.
    info.frameId = "battleFeatured.1";
    player.setUserAndImage(info);
    EXPECT_EQ(shown(), "FRAME_VIP_GOLD.png ");
    info.celebrity = true;
    player.setUserAndImage(info);
    EXPECT_EQ(shown(), "FRAME_VIP_GOLD.png ICON_VIP_GOLD.png ");
    // The component is used again for somebody without frame or sign. Both must disappear, or the
    // next player would wear those of the last.
    player.setUserAndImage(SocialUserInfo{.userId = "y", .imageUrl = info.imageUrl});
    EXPECT_EQ(shown(), "");
    // A frame id that is not known changes nothing: the frame of the info itself is shown.
    player.setUserAndImageOverrideFrameAndIcon(info, "unheard of");
    EXPECT_EQ(shown(), "FRAME_VIP_GOLD.png ICON_VIP_GOLD.png ");
}

// The left half of the photo is red, the right one blue. The player moves the photo, and enlarges it.
TEST(PlayersPicture, IsThePartOfAPhotoThatThePlayerChose) {
    Phone phone;
    // This is changed on the server, so the phone has to start anew to know it.
    phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = 13;
    phone.startAnew();
    Image photo(800, 400);
    for (int y = 0; y < photo.height; ++y)
        for (int x = 0; x < photo.width; ++x) photo.at(x, y)[x < 400 ? 0 : 2] = photo.at(x, y)[3] = 255;
    const auto file = phone.shelf.part<DataFolder>().at("photo.png");
    writePng(file, photo);
    phone.world.part<PictureGallery>().choose = [file] { return PictureGallery::Choice::resolved(file); };
    phone.tap("settings");
    phone.tap("changePicture", 2);
    // Without a drag the border between the colours lies in the middle, so the left edge is red
    // and the right one blue. A drag of -900 brings the right end into view, all blue, and one of
    // 900 the left end, all red.
    for (const auto& [way, colors] : {std::pair{0.f, "rb"}, {-900.f, "bb"}, {900.f, "rr"}}) {
        World::Scope inHand(phone.world);
        const auto picked = phone.world.find<ImagePicker>()->pickUserImage();
        phone.rest(2);
        ASSERT_TRUE(phone.shows("settings", "change-image.section")) << phone.whatIsThere();
        if (way) phone.drag("view", {way, 0}), phone.rest(1);
        phone.tapText("common", "done");
        ASSERT_TRUE(picked.isResolved() && picked.value());
        const Image& taken = *picked.value();
        EXPECT_EQ(taken.width, ImagePicker::size);
        std::string seen;
        // One pixel near each side edge is enough to tell which part of the photo was taken.
        for (int x : {10, taken.width - 10}) seen += taken.at(x, 128)[0] > 128 ? 'r' : 'b';
        EXPECT_EQ(seen, colors) << way;
    }
}

// The camera has stored it lying on its side. The sky belongs above the grass, which has little blue.
TEST(PlayersPicture, StandsUprightWhenThePhoneWasHeldSo) {
    Phone phone;
    phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = 13;
    phone.startAnew();
    phone.tap("settings");
    phone.tap("changePicture", 2);
    World::Scope inHand(phone.world);
    // Each format stores in its own way how the phone was held, so each is tried with a photo of
    // its own.
    for (const char* kind : {".jpg", ".heic", ".webp"}) {
        phone.world.part<PictureGallery>().choose = [kind] {
            return PictureGallery::Choice::resolved(std::string("tests/pictures/HeldUpright") + kind);
        };
        const auto picked = phone.world.find<ImagePicker>()->pickUserImage();
        phone.rest(2);
        phone.drag("view", {0, 900}), phone.rest(1);  // to its upper end
        phone.tapText("common", "done");
        ASSERT_TRUE(picked.isResolved() && picked.value()) << kind;
        const auto isBlue = [&](int x, int y) { return picked.value()->at(x, y)[2] > 180; };
        // Sky is expected near the top and none near the bottom, in three columns. Had the picture
        // stayed on its side, with the sky at the left, column 20 would be blue at the bottom too
        // and fail.
        for (int x : {20, 128, 236}) EXPECT_TRUE(isBlue(x, 40) && !isBlue(x, 236)) << kind << x;
    }
}

TEST(PlayersPicture, ThatCannotBeTakenSaysWhy) {
    Phone phone;
    phone.onServer().change<User>().leagueUserData->maxDivisionIdReached = 13;
    phone.startAnew();
    phone.tap("settings");
    phone.tap("changePicture", 2);
    const auto& files = phone.shelf.part<DataFolder>();
    // After the message is closed the promise must be resolved, with an empty value. Whoever waits
    // for the picture then goes on without one instead of waiting forever.
    const auto hears = [&](const char* text) {
        World::Scope inHand(phone.world);
        const auto picked = phone.world.find<ImagePicker>()->pickUserImage();
        phone.rest(2);
        EXPECT_TRUE(phone.shows("settings", text)) << text << phone.whatIsThere();
        phone.tap("flagButton");
        EXPECT_TRUE(picked.isResolved() && !picked.value());
    };
    // This device has no window for files: that says nothing about the player's pictures.
    for (int i = 0; i < 3; ++i) hears("change-image.error-no-window");
    // Each file is broken in some way, and the message depends on its content.
    for (const auto& [kind, text] : {std::pair{".jpg", "change-image.error-change-first"},
                                     {".heic", "change-image.error-change-first"},
                                     {".webp", "change-image.error-kind"}}) {
        std::ifstream whole(std::string("tests/pictures/HeldUpright") + kind, std::ios::binary);
        // Only the first 5000 bytes are read, so the picture begins properly and then breaks off.
        std::string half(5000, 0);
        whole.read(half.data(), std::streamsize(half.size()));
        // The file is stored without an ending, so its name does not give away the kind. One side
        // is made a std::string so that the letters are compared and not two pointers.
        files.write("half", kind == std::string(".jpg") ? "no picture" : half);
        phone.world.part<PictureGallery>().choose = [&] { return PictureGallery::Choice::resolved(files.at("half")); };
        hears(text);
    }
}

// A celebrity's trophies are left blank for others, but players see their own count even if they
// are celebrities themselves.
TEST(PlayersCard, KeepsTheTrophiesOfCelebritiesToThemselves) {
    Phone phone;
    auto& card = *Blueprint::load(phone.world, "Samples/UserPicAndTrophy")->instantiate().get<UserPicAndTrophy>();
    auto* trophies = card.node().findBelow<Label>();
    const SocialUserInfo somebody{.userId = "x"}, star{.userId = "y", .celebrity = true},
        myself{.userId = phone.user()->id, .celebrity = true};
    for (auto& [info, shown] : {std::pair{somebody, "1,204"}, {star, ""}, {myself, "1,204"}}) {
        // The number is written with a separator: 1204 becomes "1,204". One card serves all three
        // in turn, so the blank in the middle also shows that the old text is cleared.
        card.setTrophyCount(1204, info);
        EXPECT_EQ(trophies->text(), shown) << info.userId;
    }
    auto* ball = card.node().child("pictures/ballContainer");
    for (const char* id : {"basic", ""}) {
        card.setBall(id);
        EXPECT_EQ(ball->isActive(), *id != 0);
    }
}
