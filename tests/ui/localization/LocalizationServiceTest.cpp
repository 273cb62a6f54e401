#include "ui/localization/LocalizationService.h"

#include "account/UserServiceApi.h"
#include "net/LocalGame.h"
#include "ui/localization/GameLocManager.h"

using namespace Game;

// The real client and the real server: the texts of the content folder come with the login, later ones by themselves.
TEST(LocalizationService, NewerTextsComeWithTheLoginAndLater) {
    LocalGame game;
    auto& texts = *GameLocManager::instance();
    texts.startRoutine(texts.startupInitializer());
    EXPECT_EQ(texts.currentLocState(), 0);
    int tables = 0;
    texts.onLocalizationUpdated.subscribe(&texts, [&] { ++tables; });

    game.signInAs("Ada");
    game.run(1);
    for (int logins : {1, 2}) {
        getService<UserServiceApi>().finalizeLogin();
        game.run(1);
        EXPECT_EQ(game.server.timesApplied("StartLocDataSubscriptionCommand"), logins);
        EXPECT_NE(texts.currentLocState(), 0);
        EXPECT_EQ(texts.translate("common", "ok"), "OK");
        EXPECT_EQ(tables, 1);  // the second time there is nothing newer
    }

    LocDataUpdatedMessage push;
    push.updatedLocData = std::make_shared<LocFileData>();
    push.updatedLocData->locData["common.ok"] = "Sure";
    push.updatedLocData->hashCode = 5;
    game.player().push<LocalizationTopic>(push);
    game.run(1);
    EXPECT_EQ(texts.translate("common", "ok"), "Sure");
    EXPECT_EQ(readJson<LocFileData>(*game.world.part<DataFolder>().inside("Localization").read("en.lang")).hashCode, 5);
}
