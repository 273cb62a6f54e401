/*
 * Drives the settings screen on a simulated phone the way a player would, then checks what the
 * screen, the picture and the server's user record say. The helpers find a control by name,
 * scrolling if needed, and read a switch. Most tests change something, and several then kill the
 * app and start it again, so that a choice which lived only in memory would show. Others change
 * what the server sends or hold back its answers, to see what the screen does meanwhile.
 */
#include "../HolesOnly.h"
#include "../server/OwnContent.h"
#include "Phone.h"
#include "core/text/Translation.h"
#include "engine/interface/Picture.h"
#include "engine/picture/Scenery.h"
#include "models/User.h"
#include "presentation/rendering/GolfRenderQualityManager.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/widgets/ToggleControllers.h"

using namespace Game;

namespace {

// Scrolls until it can be tapped, as a player does who looks for it.
void findAndTap(Phone& phone, const std::string& name) {
    // Gives up after 20 drags, so a name that never comes into view cannot keep the test running
    // forever.
    for (int i = 0; i < 20 && !phone.canTap(name); ++i) phone.drag("ScreenFrame", {0, -500});
    phone.rest(3);  // a finger on a list that moves only stops it
    phone.tap(name);
}

bool isOn(Phone& phone, const std::string& name) {
    // The name sits on the parent of the toggle's node, so it is compared there. A missing switch
    // is recorded as a failure and read as off, and the test goes on.
    for (auto* toggle : phone.world.findAll<OnOffToggleController>())
        if (toggle->node().parent()->name() == name) return toggle->isOn();
    ADD_FAILURE() << "no switch " << name;
    return false;
}

}

TEST(Settings, EverySwitchSurvivesANewStart) {
    const std::vector<std::string> switches{"music",       "soundEffects", "shotArcs", "friendsOnlinePush",
                                            "friendsPush", "removePins",   "analytics"};
    Phone phone;
    phone.tap("settings");
    ASSERT_TRUE(phone.shows(settingsScreen)) << phone.whatIsThere();
    // The state before the tap is kept for each switch, and both later checks compare with it. The
    // test therefore needs no knowledge of which switches start on and which start off.
    std::map<std::string, bool> before;
    for (auto& each : switches) {
        before[each] = isOn(phone, each);
        findAndTap(phone, each);
        EXPECT_NE(isOn(phone, each), before[each]) << each;
    }
    // Leaves time for the change to reach the server, whose record is read next.
    phone.rest(2);
    // One tap has to end in true, so this also relies on the switch being off for a new player.
    EXPECT_TRUE(phone.onServer().get<User>().clientSettings->removePinsAfterHole);
    EXPECT_FALSE(phone.canTap("announcer"));
    phone.killAndStart();
    phone.tap("settings");
    for (auto& each : switches) EXPECT_NE(isOn(phone, each), before[each]) << each;
}

TEST(Settings, WhoeverWantsToDecidesHowFineThePictureIs) {
    using Choice = GolfRenderQualityManager::Choice;
    Phone phone;
    // This reference is used only until killAndStart; after that the part is looked up in the
    // world again.
    auto& scenery = phone.world.part<Scenery>();
    // Taken before any choice is made, so it is what the automatic setting gives here. The last
    // line of the test expects exactly this value back.
    const float usual = scenery.resolution;
    phone.tap("settings");
    findAndTap(phone, "As sharp as possible");
    EXPECT_EQ(scenery.resolution, 1);
    EXPECT_EQ(scenery.edges, PictureEdges::smooth);
    phone.killAndStart();
    EXPECT_EQ(phone.world.part<Scenery>().resolution, 1) << "as chosen";
    phone.tap("settings");
    findAndTap(phone, "Saves power");
    EXPECT_EQ(phone.world.part<Scenery>().quality, PictureQuality::low);
    findAndTap(phone, "Automatic");
    EXPECT_EQ(GolfRenderQualityManager::instance()->choice(), Choice::automatic);
    EXPECT_EQ(phone.world.part<Scenery>().resolution, usual);
}

TEST(Settings, AnotherLanguageIsThereAtOnceAndStays) {
    Phone phone;
    EXPECT_TRUE(phone.shows("menu", "play"));
    const std::string play = "Spielen", title = "Einstellungen";
    phone.tap("settings");
    findAndTap(phone, "Deutsch");
    EXPECT_TRUE(phone.findsText(title)) << "the settings";
    // Home was built before the language changed and is not opened again, so its texts have to
    // change in place.
    EXPECT_TRUE(phone.findsText(play)) << "home, behind them";
    phone.killAndStart();
    EXPECT_TRUE(phone.findsText(play));
}

// Names that the server has sent, and figures that were there before.
TEST(Settings, AnotherLanguageIsInBattlesAndInTheWallet) {
    Phone phone;
    // The amount is changed on the server, so the phone has to start anew to load it. It has five
    // digits to show the separator: 12,345 in English and 12.345 in German.
    phone.onServer().change<User>().globalProgress->virtualCoins = 12'345;
    phone.startAnew();
    EXPECT_TRUE(phone.findsText("12,345"));
    phone.play("BattleWidget");
    const std::string english = phone.textOf("eventTitle");
    EXPECT_NE(english, "");
    phone.tap("backButton"), phone.tap("backButton");
    phone.tap("settings");
    findAndTap(phone, "Deutsch");
    phone.press(Key::Back);
    EXPECT_TRUE(phone.findsText("12.345")) << phone.whatIsThere();
    phone.play("BattleWidget");
    const std::string german = phone.textOf("eventTitle");
    EXPECT_NE(german, "");
    // The title is compared with the English one and not with a fixed text, so the test holds
    // whichever battle is offered.
    EXPECT_NE(german, english);
}

// Whoever tries several sees which one it is now; and home speaks no other language than the settings.
TEST(Settings, OnlyTheLastLanguageHasATick) {
    Phone phone({.player = Phone::Player::HasLearned});
    // Joins the titles of all ticked rows, each followed by a space. Two ticks would give two
    // names and fail the comparison with a single one. The check for "languages" leaves out
    // selection rows of other lists.
    const auto ticked = [&phone] {
        std::string names;
        for (auto* row : phone.world.findAll<GeneralSelectionToggleController>())
            for (auto* picture : row->node().findAllBelow<Picture>())
                if (picture->node().name() == "tick" && row->node().parent()->name() == "languages")
                    names += row->title() + " ";
        return names;
    };
    const std::string school = phone.textOf("nextFeatureText");
    EXPECT_NE(school, "");
    phone.tap("settings");
    // German comes twice, so a language that was left and chosen again is tried too, and English
    // at the end has to bring the first text back.
    for (const std::string language : {"Deutsch", "Français", "Deutsch", "English"}) {
        findAndTap(phone, language);
        EXPECT_EQ(ticked(), language + " ");
        // Checks both directions at once: home shows its first text when English is chosen and a
        // different one otherwise.
        EXPECT_EQ(phone.textOf("nextFeatureText") == school, language == "English") << language;
    }
}

// Where the law gives a choice, it is asked for. A player who says no by mistake can still keep it.
TEST(Settings, AdvertisingIsAChoiceOnlyWhereTheLawGivesOne) {
    {
        Phone phone;
        phone.tap("settings");
        EXPECT_FALSE(phone.canTap("targetedAdvertising"));
    }
    World shelf;
    const Folder& disk = shelf.part<DataFolder>();
    const std::string file = "gamedata/settings.json", begin = "\"settings\": {";
    std::string settings = *Folder("content").read(file);
    // Puts the law in as the first key of the settings. If the opening were not found, find would
    // give npos and replace would throw std::out_of_range, so the test cannot go on with an
    // unchanged document.
    settings.replace(settings.find(begin), begin.size(), begin + "\"advertisingLaw\": \"CCPA\",");
    GameServer server({.content = contentWith(disk, {{file, settings}}),
                       .made = holesOnly(disk),
                       .bundles = disk.at("bundles").string()});
    // Declared after the server and the shelf, so it is destroyed before them.
    Phone phone(server);
    phone.tap("settings");
    EXPECT_TRUE(isOn(phone, "targetedAdvertising")) << "the player has not decided";
    // The order matters: "keep" leaves the switch on, so that the next tap asks again and "revoke"
    // can turn it off.
    for (const char* answer : {"keep", "revoke"}) {
        findAndTap(phone, "targetedAdvertising");
        phone.tapText("common", answer);
        const bool isKept = answer == std::string("keep");
        EXPECT_EQ(isOn(phone, "targetedAdvertising"), isKept);
        // An answer that was never stored counts as consent, in line with the switch that starts
        // on.
        EXPECT_EQ(phone.onServer().get<User>().targetedAdsConsentState->allow.value_or(true), isKept);
    }
    // Yes, no, and yes again, before the server has answered.
    phone.link->weather().isHanging = true;
    // The switch is off after the loop above. Change 0 turns it on, change 1 turns it off and has
    // to answer the question, change 2 turns it on again.
    for (int change = 0; change < 3; ++change) {
        findAndTap(phone, "targetedAdvertising");
        if (change == 1) phone.tapText("common", "revoke");
        phone.rest(3);
    }
    phone.link->weather() = {};
    phone.rest(5);
    EXPECT_TRUE(isOn(phone, "targetedAdvertising"));
    // Here the stored answer itself has to be true; no answer at all would not be enough, unlike
    // above.
    EXPECT_EQ(phone.onServer().get<User>().targetedAdsConsentState->allow, true);
}

// The server is out of reach: what is known shows, and nothing waits for the rest.
TEST(Settings, TheyOpenWithoutAnAnswer) {
    Phone phone;
    // Set only after the phone has started, so what the start loads is already there and just the
    // later requests hang.
    phone.link->weather().isHanging = true;
    phone.tap("settings");
    EXPECT_TRUE(phone.shows(settingsScreen)) << phone.whatIsThere();
}
