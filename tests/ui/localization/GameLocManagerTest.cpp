#include "ui/localization/GameLocManager.h"

#include "core/CoreFixture.h"
#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "ui/localization/LocalizationService.h"

using namespace Game;
using Qorvane::LocFileData;

namespace {

struct SlowServer : Object, LocalizationServiceApi {
    struct Asked { std::string language; std::int64_t state; Promise<std::shared_ptr<LocFileData>> answer; };
    std::vector<Asked> asked;
    Promise<std::shared_ptr<LocFileData>> startLocDataSubscription(const std::string& language, std::int64_t userLocState) override {
        asked.push_back({language, userLocState, {}});
        return asked.back().answer;
    }
};

std::shared_ptr<LocFileData> table(std::string ok, std::int64_t hashCode) {
    auto made = std::make_shared<LocFileData>();
    made->locData["common.ok"] = std::move(ok);
    made->hashCode = hashCode;
    return made;
}

struct GameLocManagerTest : CoreFixture {
    GameLocManagerTest() {
        manager<Qorvane::EventHub>();
        manager<ServiceLocator>().registerService<LocalizationServiceApi>(server);
    }
    GameLocManager& start() {
        auto& texts = managers.add<GameLocManager>();
        texts.startRoutine(texts.startupInitializer());
        return texts;
    }
    std::shared_ptr<SlowServer> server = std::make_shared<SlowServer>();
    Folder stored = world.part<DataFolder>().inside("Localization");
};

}

TEST_F(GameLocManagerTest, ADamagedFileNeverKeepsTheGameFromStarting) {
    stored.write("en.lang", R"({"locData": {"common.ok": "O)");
    auto& texts = start();
    EXPECT_EQ(texts.translate("common", "ok"), "OK");
    EXPECT_EQ(texts.currentLocState(), 0);
    EXPECT_EQ(readJson<LocFileData>(*stored.read("en.lang")).locData.size(), texts.localizationFile.locData.size());
}

TEST_F(GameLocManagerTest, TextsAreFilledInOneOrder) {
    auto& texts = start();
    auto updated = std::make_shared<LocFileData>();
    updated->hashCode = 7;
    updated->locData = {{"base.coins", "COINS"}, {"a.win", "Win {coins}, {name} of <em>{place}</em>"}, {"a.page", "<p>Hello</p>"}};
    texts.applyCurrentUpdatedLocData(updated);
    EXPECT_EQ(texts.translate("a", "win", {{"coins", "5"}, {"name", "Robin"}}), "Win COINS, Robin of <b>{place}</b>");
    EXPECT_EQ(Qorvane::translate("a", "page"), "Hello\n");
    LogCapture log;
    EXPECT_EQ(texts.translate("common", "ok"), "common.ok");  // replaced, not merged
    EXPECT_EQ(texts.translate("common", "ok"), "common.ok");
    EXPECT_EQ(log.count("common.ok"), 1);
    EXPECT_EQ(texts.getStringFromJson(R"({"en": "Hi", "fr": "Salut"})"), "Hi");
}

TEST_F(GameLocManagerTest, ASwitchDuringADownloadEndsInTheChosenLanguage) {
    auto& texts = start();
    auto first = texts.setLanguage("de");
    auto second = texts.setLanguage("ja");
    ASSERT_EQ(server->asked.size(), 2u);
    server->asked[0].answer.resolve(table("Jawohl", 1));
    EXPECT_EQ(texts.translate("common", "close"), "閉じる");
    texts.takePushedLocData(table("Jawohl", 2));  // sent before the server knew
    EXPECT_EQ(texts.translate("common", "close"), "閉じる");
    server->asked[1].answer.resolve(table("はい", 3));
    texts.takePushedLocData(table("はーい", 4));
    EXPECT_EQ(texts.translate("common", "ok"), "はーい");
    EXPECT_TRUE(first.isResolved() && second.isResolved());
    EXPECT_EQ(readJson<LocFileData>(*stored.read("de.lang")).hashCode, 0);
    EXPECT_EQ(world.part<Preferences>().text("user.language"), "ja");
    auto third = texts.setLanguage("en");
    server->asked[2].answer.reject(std::runtime_error("no network"));
    EXPECT_TRUE(third.isResolved());
}

TEST_F(GameLocManagerTest, EveryLanguageHasTextsAndNumbers) {
    auto& texts = start();
    struct { const char *code, *language, *number; } cases[] = {{"en", "en", "1,234,567"}, {"de", "de", "1.234.567"}, {"br", "br", "1.234.567"}, {"pt", "en", "1,234,567"}};
    for (auto& each : cases) {
        texts.setLanguage(each.code);
        EXPECT_EQ(texts.currentLanguage(), each.language);
        EXPECT_EQ(texts.localizeNumber(1234567), each.number) << each.code;
        EXPECT_TRUE(texts.hasTranslation("common", "ok")) << each.code;
    }
}
