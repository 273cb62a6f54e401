#include "Phone.h"
#include "engine/blueprint/Blueprint.h"
#include "features/social/profile/UserPicAndTrophy.h"

using namespace Game;

TEST(PlayersPicture, HasTheFrameThatWasWonOrIsGiven) {
    Phone phone;
    Node& place = Node::create("player");
    auto picture = [&] {
        return Ref(Blueprint::load(phone.world, "Kit/Avatar")->instantiate(&place).findBelow<WebImage>());
    };
    auto& player = place.add<ProfilePicController>();
    player.profilePicImage = picture(), player.frameImage = picture(), player.iconImage = picture();
    auto shown = [&] {
        const bool hasIcon = player.iconImage->node().isActive();
        return player.frameImage->imageUrl.substr(player.frameImage->imageUrl.rfind('/') + 1) +
               (hasIcon ? " icon" : "");
    };
    SocialUserInfo info{.userId = "x", .imageUrl = phone.user()->profilePicURL, .frameId = "brass"};
    player.setUserAndImage(info);
    EXPECT_EQ(shown(), "FRAME_brass.png");
    info.celebrity = true;
    player.setUserAndImage(info);
    EXPECT_EQ(shown(), "FRAME_brass.png icon");
    info.celebrity = false;
    player.setUserAndImageOverrideFrameAndIcon(info, "sky");
    EXPECT_EQ(shown(), "FRAME_sky.png icon");
    player.setUserAndImageOverrideFrameAndIcon(info, "unheard of");
    EXPECT_EQ(shown(), "FRAME_VIP_GOLD.png icon");
    info.frameId.clear();
    player.setUserAndImage(info);
    EXPECT_FALSE(player.iconImage->node().isActive());
}

TEST(PlayersCard, KeepsTheTrophiesOfCelebritiesToThemselves) {
    Phone phone;
    auto& card = *Blueprint::load(phone.world, "Components/UserPicAndTrophy")->instantiate().get<UserPicAndTrophy>();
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
