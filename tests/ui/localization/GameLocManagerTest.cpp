/*
 * Checks how texts are loaded, filled in, switched between languages and kept up to date. The
 * fixture registers a server stub whose answers wait until a test gives them, so each test decides
 * in which order switches, answers and pushed tables meet. start() adds the manager and runs its
 * startup routine, after which texts can be looked up without running a frame; stored shows what
 * the manager has written to its folder. The DeviceLanguage tests build worlds of their own
 * instead, because there the device has to report a chosen language.
 */
#include "ui/localization/GameLocManager.h"

#include "core/CoreFixture.h"
#include "core/services/ServiceLocator.h"
#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/device/Device.h"
#include "engine/files/Folder.h"
#include "engine/files/Preferences.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/TextField.h"
#include "engine/log/Log.h"
#include "engine/text/Font.h"
#include "ui/localization/LocalizationService.h"
#include "ui/repertoire/LocLabel.h"

using namespace Game;

namespace {

struct SlowServer : Object, LocalizationServiceApi {
    struct Asked {
        std::string language;
        std::int64_t state;
        Promise<std::shared_ptr<LocFileData>> answer;
    };
    std::vector<Asked> asked;
    Promise<std::shared_ptr<LocFileData>> startLocDataSubscription(const std::string& language,
                                                                   std::int64_t userLocState) override {
        // Each request gets a promise of its own, and the returned copy shares its state with the
        // stored one. A test can therefore answer request n through asked[n].answer, in whatever
        // order it likes.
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
    // Runs before start(), so the manager finds both when it starts. The server member already
    // exists here, since default member initialisers run before the constructor body.
    GameLocManagerTest() {
        manager<Game::EventHub>();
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
    // The damaged file has been overwritten too: reading it back gives as many texts as are in
    // use.
    EXPECT_EQ(readJson<LocFileData>(*stored.read("en.lang")).locData.size(), texts.localizationFile.locData.size());
}

TEST_F(GameLocManagerTest, TextsAreFilledInOneOrder) {
    auto& texts = start();
    auto updated = std::make_shared<LocFileData>();
    updated->hashCode = 7;
    updated->locData = {
        {"base.coins", "COINS"}, {"a.win", "Win {coins}, {name} of <em>{place}</em>"}, {"a.page", "<p>Hello</p>"}};
    texts.applyCurrentUpdatedLocData(updated);
    // The text base.coins wins over the caller's 5, {name} takes the caller's value, and {place},
    // for which there is no value, stays as it is.
    EXPECT_EQ(texts.translate("a", "win", {{"coins", "5"}, {"name", "Robin"}}), "Win COINS, Robin of <b>{place}</b>");
    EXPECT_EQ(Game::translate("a", "page"), "Hello\n");
    LogCapture log;
    EXPECT_EQ(texts.translate("common", "ok"), "common.ok");  // replaced, not merged
    EXPECT_EQ(texts.translate("common", "ok"), "common.ok");
    EXPECT_EQ(log.count("common.ok"), 1);
    // A text from the server may be a JSON object with one text per language. The current language
    // is taken if it is there, otherwise another one, here fr. An empty object, or a text that
    // merely begins with a brace, comes back unchanged.
    struct {
        const char *text, *shown;
    } fromServer[] = {{R"( {"en": "Hi", "fr": "Salut"})", "Hi"},
                      {R"({"fr": "Salut", "it": "Ciao"})", "Salut"},  // better than none
                      {"{}", "{}"},
                      {"{name} won", "{name} won"},
                      {"Hi", "Hi"}};
    for (auto& each : fromServer) EXPECT_EQ(texts.getStringFromJson(each.text), each.shown);
    texts.applyCurrentUpdatedLocData(std::make_shared<LocFileData>());  // without texts: nothing to show instead
    EXPECT_EQ(texts.currentLocState(), 7);
}

TEST_F(GameLocManagerTest, OneOfSomethingIsSingular) {
    auto& texts = start();
    // The 21 in German rules out a choice by the last digit: 1 is singular, 21 is not. Japanese
    // has the same form for both.
    struct {
        const char *language, *count, *unit, *points, *time;
    } cases[] = {{"en", "1", "day", "1 point", "1 day"},
                 {"en", "2", "days", "2 points", "2 days"},
                 {"de", "1", "Tag", "1 Punkt", "1 Tag"},
                 {"de", "21", "Tage", "21 Punkte", "21 Tage"},
                 {"ja", "1", "日", "1ポイント", "1日"}};
    for (auto& each : cases) {
        texts.setLanguage(each.language);
        // The count has a different name in each call, value here and score in the next, and still
        // chooses the form.
        EXPECT_EQ(translate("crestalCup", "days-left", {{"value", each.count}}), each.unit);
        EXPECT_EQ(translate("game", "message.points-scored", {{"score", each.count}}), each.points);
        EXPECT_EQ(TimeUtilFormatter::getDaysRemaining(std::stoi(each.count)), each.time);
    }
    texts.setLanguage("en");
    EXPECT_EQ(translate("crestalCup", "days-left"), "days") << "nobody has said how many";
}

TEST_F(GameLocManagerTest, OpenScreensFollowTheLanguage) {
    auto& texts = start();
    Node& canvas = Node::create("canvas");
    canvas.add<Canvas>();
    auto headingOf = [](const Node& modal) { return modal.findBelow<Label>(Inactive::Include)->text(); };
    auto open = [&]() -> Node& { return Blueprint::load(world, "Modals/SortAndFilterModal")->instantiate(&canvas); };
    Node& modal = open();
    auto& label = Node::create("label", &canvas).add<Label>();
    auto& field = Node::create("field", &canvas).add<TextField>();
    for (Component* beside : std::initializer_list<Component*>{&label, &field}) {
        auto& chosen = beside->node().add<Game::LocLabel>();
        chosen.file = "common", chosen.key = "close", chosen.allCaps = true;
        chosen.execute();
    }
    texts.setLanguage("de");
    EXPECT_EQ(headingOf(modal), texts.translate("sortfilter", "heading"));
    // Neither LocLabel is executed again after the switch. A Label gets its capitals through a tag
    // around the unchanged text, while a TextField gets changed letters, which makes SS out of ß.
    EXPECT_EQ(label.text(), "<uppercase>Schließen</uppercase>");
    EXPECT_EQ(field.text(), "SCHLIESSEN");
    texts.applyCurrentUpdatedLocData(table("Ja", 8));  // older than the screens: they open all the same
    // Otherwise open() could reuse a blueprint that was loaded under the earlier texts. The new
    // table has no sortfilter.heading, so the key itself is shown.
    world.part<Blueprints>().forget();
    EXPECT_EQ(headingOf(open()), "sortfilter.heading");
}

TEST_F(GameLocManagerTest, EachLanguageDrawsSharedCharactersItsOwnWay) {
    auto& texts = start();
    auto& fonts = world.part<Fonts>();
    struct {
        const char *language, *heading, *sentence;
    } cases[] = {{"zh", "cjk-simplified", "cjk-regular-simplified"},
                 {"zh-tw", "cjk-traditional", "cjk-regular-traditional"},
                 {"ja", "cjk-bold", "cjk-regular"},
                 {"zh", "cjk-simplified", "cjk-regular-simplified"},
                 {"fr", "cjk-bold", "cjk-regular"}};
    // Chinese comes again after Japanese to show that switching back restores its fonts. French
    // ends up with the same files as Japanese.
    for (auto& each : cases) {
        texts.setLanguage(each.language);
        for (auto [font, file] : {std::pair("title", each.heading), {"regular", each.sentence}})
            EXPECT_EQ(fonts.glyphFor(*fonts.find(font), U'\u76F4').file, fonts.find(file)->files().front().get())
                << font << " in " << each.language;
        EXPECT_EQ(fonts.glyphFor(*fonts.find("title"), U'A').size, 1);
    }
    // In the title font this character is scaled to 0.84, while the letter A kept its size of 1 in
    // each case above.
    EXPECT_FLOAT_EQ(fonts.glyphFor(*fonts.find("title"), U'\u76F4').size, 0.84f);
}

TEST_F(GameLocManagerTest, EmojiKeepTheirColoursInEachLanguage) {
    auto& texts = start();
    auto& fonts = world.part<Fonts>();
    for (const char* language : {"en", "ja", "zh"}) {
        texts.setLanguage(language).ifPossible();
        // The loop also visits the zero character that ends the literal, hence the test of sign.
        for (char32_t sign : U"\u2764\u2600\u26BD")
            if (sign)
                EXPECT_EQ(fonts.glyphFor(fonts.standard(), sign).file, fonts.find("emoji")->files().front().get())
                    << language;
    }
}

TEST(DeviceLanguage, ChoosesTheFirstTexts) {
    struct TestDevice : Device {
        std::string code;
        std::string language() const override { return code; }
    };
    // The region is dropped for German, Brazilian Portuguese goes by the code br, the script in
    // zh-Hant-HK selects traditional characters, and Finnish falls back to English.
    struct {
        const char *device, *texts;
        Game::SystemLanguage system;
    } cases[] = {{"de-AT", "de", Game::SystemLanguage::German},
                 {"pt-BR", "br", Game::SystemLanguage::Portuguese},
                 {"zh-Hant-HK", "zh-tw", Game::SystemLanguage::ChineseTraditional},
                 {"zh-CN", "zh", Game::SystemLanguage::ChineseSimplified},
                 {"fi", "en", Game::SystemLanguage::English}};
    for (auto& each : cases) {
        auto device = std::make_shared<TestDevice>();
        device->code = each.device;
        // The device has to be in place before the manager starts, so each case gets a new world.
        // The scope makes it the one that Node::create uses, as that call names no world.
        World world{{.device = device}};
        World::Scope scope(world);
        Node::create("events").add<Game::EventHub>();
        auto& texts = Node::create("texts").add<GameLocManager>();
        texts.startRoutine(texts.startupInitializer());
        EXPECT_EQ(texts.currentLanguage(), each.texts) << each.device;
        EXPECT_EQ(texts.currentSystemLanguage(), each.system) << each.device;
        EXPECT_TRUE(texts.hasTranslation("common", "ok")) << each.device;  // English ones until the server sends others
    }
}

TEST(DeviceLanguage, IsFollowedUntilThePlayerHasChosen) {
    struct TestDevice : Device {
        std::string code = "de";
        std::string language() const override { return code; }
    };
    auto device = std::make_shared<TestDevice>();
    World world{{.device = device}};
    World::Scope scope(world);
    Node::create("events").add<Game::EventHub>();
    auto start = [&]() -> GameLocManager& {
        auto& texts = Node::create("texts").add<GameLocManager>();
        texts.startRoutine(texts.startupInitializer());
        return texts;
    };
    EXPECT_EQ(start().currentLanguage(), "de");
    device->code = "ja";
    // This start has to follow the device from de to ja, so the first one must not have stored de
    // as if the player had chosen it. After setLanguage the stored en wins, although the device
    // still says ja.
    auto& second = start();
    EXPECT_EQ(second.currentLanguage(), "ja");
    second.setLanguage("en");
    EXPECT_EQ(start().currentLanguage(), "en");
}

TEST_F(GameLocManagerTest, ASwitchDuringADownloadEndsInTheChosenLanguage) {
    auto& texts = start();
    auto first = texts.setLanguage("de");
    auto second = texts.setLanguage("ja");
    ASSERT_EQ(server->asked.size(), 2u);
    // The German answer arrives after the switch to Japanese. It must neither be shown nor be
    // written to de.lang, whose number is still 0 further down.
    server->asked[0].answer.resolve(table("Jawohl", 1));
    EXPECT_EQ(texts.translate("common", "close"), "閉じる");
    // A pushed table is dropped until the newest request has been answered. After answer 3 the
    // next push, number 4, is taken.
    texts.takePushedLocData(table("Jawohl", 2));  // sent before the server knew
    EXPECT_EQ(texts.translate("common", "close"), "閉じる");
    server->asked[1].answer.resolve(table("はい", 3));
    texts.takePushedLocData(table("はーい", 4));
    EXPECT_EQ(texts.translate("common", "ok"), "はーい");
    // The switch that was overtaken settles as well, so whoever waits for it is not left hanging.
    // A failed download, as in the third switch, also resolves.
    EXPECT_TRUE(first.isResolved() && second.isResolved());
    EXPECT_EQ(readJson<LocFileData>(*stored.read("de.lang")).hashCode, 0);
    EXPECT_EQ(world.part<Preferences>().text("user.language"), "ja");
    auto third = texts.setLanguage("en");
    server->asked[2].answer.reject(std::runtime_error("no network"));
    EXPECT_TRUE(third.isResolved());

    // These are requests 3, 4 and 5. Answer 3 is in German, the language now chosen, and is still
    // ignored because request 5 has replaced it. Comparing languages alone would let it in, and
    // the Japanese push behind it as well.
    for (auto language : {"de", "ja", "de"}) texts.setLanguage(language);
    server->asked[3].answer.resolve(table("Jawohl", 5));
    texts.takePushedLocData(table("はい", 6));  // the server has come as far as the second switch
    EXPECT_EQ(texts.translate("common", "ok"), "OK");
    server->asked[5].answer.resolve(table("Jawohl", 5));
    EXPECT_EQ(texts.translate("common", "ok"), "Jawohl");
}

// The table of the language before may have the same number.
TEST_F(GameLocManagerTest, AnotherLanguageIsAskedForAnew) {
    auto& texts = start();
    texts.applyCurrentUpdatedLocData(table("Okay", 7));
    texts.setLanguage("fr");
    EXPECT_EQ(texts.translate("common", "ok"), "OK");
    // The 7 belongs to the English table. Sent along with fr, it could pass for a French table
    // that is already known, so the request carries 0. The answer is then applied although its
    // number equals the old one.
    EXPECT_EQ(server->asked.back().state, 0);
    server->asked.back().answer.resolve(table("D'accord", 7));
    EXPECT_EQ(texts.translate("common", "ok"), "D'accord");
}

TEST_F(GameLocManagerTest, EveryLanguageWritesNumbersInItsOwnWay) {
    auto& texts = start();
    struct {
        const char *code, *language, *number, *first, *third, *share;
    } cases[] = {{"en", "en", "1,234", "1st", "3rd", "5%"},
                 {"fr", "fr", "1\u202F234", "1er", "3e", "5\u202F%"},
                 {"de", "de", "1.234", "1.", "3.", "5\u202F%"},
                 {"es", "es", "1234", "1.º", "3.º", "5\u202F%"},
                 {"br", "br", "1.234", "1º", "3º", "5%"},
                 {"tr", "tr", "1.234", "1.", "3.", "%5"},
                 {"zh-tw", "zh-tw", "1,234", "第1名", "第3名", "5%"},
                 {"ja", "ja", "1,234", "1位", "3位", "5%"},
                 {"pt", "en", "1,234", "1st", "3rd", "5%"}};
    for (auto& each : cases) {
        texts.setLanguage(each.code);
        EXPECT_EQ(texts.currentLanguage(), each.language);
        EXPECT_EQ(texts.localizeNumber(1234), each.number) << each.code;
        EXPECT_FALSE(formatCurrenyAmount(43'636).ends_with("K")) << each.code;
        EXPECT_EQ(toOrdinal(1), each.first) << each.code;
        EXPECT_EQ(toOrdinal(3), each.third) << each.code;
        EXPECT_EQ(inPercent("5"), each.share) << each.code;
        // The sign goes before the whole share, even where the percent sign leads: Turkish gives
        // -%5.
        EXPECT_EQ(inPercent("-5"), "-" + std::string(each.share)) << each.code;
        EXPECT_TRUE(texts.hasTranslation("common", "ok")) << each.code;
    }
}
