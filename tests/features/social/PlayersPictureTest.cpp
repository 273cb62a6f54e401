#include "Phone.h"
#include "engine/blueprint/Blueprint.h"
#include "features/social/UserPicAndTrophy.h"

using namespace Game;

TEST(PlayersPicture, HasAFrameAndItsSignWhereItIsAStars) {
    Phone phone;
    auto& player = *Blueprint::load(phone.world, "Components/MemberPicture")->instantiate().get<ProfilePicController>();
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
    info.frameId = "battleFeatured.1";
    player.setUserAndImage(info);
    EXPECT_EQ(shown(), "FRAME_VIP_GOLD.png ");
    info.celebrity = true;
    player.setUserAndImage(info);
    EXPECT_EQ(shown(), "FRAME_VIP_GOLD.png ICON_VIP_GOLD.png ");
    player.setUserAndImage(SocialUserInfo{.userId = "y", .imageUrl = info.imageUrl});
    EXPECT_EQ(shown(), "");
    player.setUserAndImageOverrideFrameAndIcon(info, "unheard of");
    EXPECT_EQ(shown(), "FRAME_VIP_GOLD.png ICON_VIP_GOLD.png ");
}

TEST(PlayersCard, KeepsTheTrophiesOfCelebritiesToThemselves) {
    Phone phone;
    auto& card = *Blueprint::load(phone.world, "Samples/UserPicAndTrophy")->instantiate().get<UserPicAndTrophy>();
    auto* trophies = card.node().findBelow<Label>();
    const SocialUserInfo somebody{.userId = "x"}, star{.userId = "y", .celebrity = true},
        myself{.userId = phone.user()->id, .celebrity = true};
    for (auto& [info, shown] : {std::pair{somebody, "1,204"}, {star, ""}, {myself, "1,204"}}) {
        card.setTrophyCount(1204, info);
        EXPECT_EQ(trophies->text(), shown) << info.userId;
    }
    auto* ball = card.node().child("pictures/ballContainer");
    for (const char* id : {"basic", ""}) {
        card.setBall(id);
        EXPECT_EQ(ball->isActive(), *id != 0);
    }
}
