/*
 * Plays the life of an account through the screens of simulated phones: securing it, finding it
 * elsewhere, renaming, leaving, deleting and losing it. Phones made with the same GameServer share
 * its players, so what one of them secures another can find. The tests tap buttons by name or by
 * translated text, then compare what the phone shows with what the server keeps. Held commands,
 * restarts, a missing network and a full disk put trouble between the steps. Each tap relies on
 * the screen that the step before has opened, so the order of the steps matters.
 */
#include <gtest/gtest.h>

#include "../Switches.h"
#include "../features/replay/Keeper.h"
#include "../play/Finger.h"
#include "KilledProcess.h"
#include "Phone.h"
#include "account/AccountManagementController.h"
#include "account/AuthServiceApi.h"
#include "account/server/AccountPage.h"
#include "account/service/PhoneNumbers.h"
#include "assets/AssetManager.h"
#include "core/services/ServiceLocator.h"
#include "core/time/TimeUtil.h"
#include "debug/server/DebugPage.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "features/social/ProfilePicController.h"
#include "net/services/BuildSettings.h"
#include "net/services/RuntimeConfigServiceApi.h"
#include "server/CommandAsked.h"
#include "server/GameServer.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {

// Works from the menu and from the settings alike: the field for the name shows that the settings
// are already open, where there may be no button that leads to them.
void manage(Phone& phone) {
    if (!phone.canTap("userNameInputField")) phone.tap("settings");
    phone.tapText("settings", "manage-account");
}

TEST(AccountByTouch, SecuredFoundOnAnotherDeviceAndKeptFromDeletion) {
    LogCapture log;
    // Declared before the phones, so it is destroyed after them.
    GameServer server;
    Phone old(server);
    const std::string number = "2079460000";
    manage(old);
    old.tapText("settings", "secured-button");
    old.type(number);
    old.press(Key::Enter);
    // A half that makes a wrong code whatever was sent: if that is 111111, the halves make 222222,
    // and otherwise 111111.
    const std::string half = old.code() == "111111" ? "222" : "111";
    old.type(half), old.press(Key::Enter);  // too early
    old.type(half), old.press(Key::Enter);
    old.tapText("common", "ok");  // that was not the code
    old.tap("noCodeReceivedBtn");
    old.tap("resendCodeBtn");
    old.tapText("common", "ok");
    // The code is asked for only after the resend, so this is the one that counts now.
    old.write("codeInputField", old.code());
    old.tap("submitBtn");
    old.tapText("common", "ok");
    EXPECT_TRUE(old.isSecured());
    // Written straight into the server's data, as a mark by which the other phone can show that it
    // has this account and not just its name. The menu writes it as "4,321".
    server.player(old.user()->id).change<User>().globalProgress->virtualCoins = 4321;

    Phone other(server);
    // The second phone begins with a guest of its own. Its id is kept because `user()` will be
    // another player after the sign-in.
    const std::string guest = other.user()->id;
    EXPECT_NE(guest, old.user()->id);
    manage(other);
    other.tapText("auth", "phone");
    other.tapText("auth", "leave-anyway");
    other.write("phoneNumberInputField", number);
    other.tap("submitBtn");
    other.startAnew();  // the code still counts, but where it went is not known any more
    manage(other);
    other.tapText("auth", "phone");
    other.tapText("auth", "leave-anyway");
    other.tap("noCodeReceivedBtn");
    EXPECT_FALSE(other.shows("auth", "verification.sent-to"));
    other.tap("resendCodeBtn");
    other.tapText("common", "ok");
    other.write("codeInputField", other.code());
    other.tap("submitBtn");
    other.press(Key::Back);  // closes the good news like OK, and the game starts anew by itself
    other.reachMenu();
    EXPECT_TRUE(other.findsText(old.user()->username));
    EXPECT_TRUE(other.findsText("4,321"));

    // Reads the server's data anew at each call, so it can be compared before and after a step.
    auto deletionTime = [&] { return server.player(other.user()->id).get<Account>().deletionTime; };
    // The first round asks for the deletion and then keeps the account, the second one means it.
    // Only the first has to open the settings, since keeping the account leaves the player there.
    for (bool isMeant : {false, true}) {
        if (!isMeant) other.tap("settings");
        other.tapText("auth", "delete-account.confirm.delete");
        other.tapText("auth", isMeant ? "delete-account.confirm.delete" : "delete-account.confirm.keep");
        EXPECT_EQ(deletionTime().has_value(), isMeant);
    }
    // The expected texts are made from the time that the server has stored, so they hold on
    // whatever day this runs. The value exists because the second round has just set it.
    const std::string date = shortDate(*deletionTime());
    EXPECT_TRUE(other.findsText(translate("auth", "delete-account.complete.body", {{"date", date}})));
    other.tapText("common", "ok");
    const std::string planned = translate("auth", "delete-account.date", {{"date", date}});
    EXPECT_TRUE(other.findsText(planned));
    other.startAnew();
    EXPECT_TRUE(other.shows("auth", "delete-account.complete.title")) << "a reminder";
    other.tapText("common", "ok");
    other.tap("settings");
    EXPECT_TRUE(other.findsText(planned));
    other.tapText("auth", "delete-account.complete.cancel-button");
    other.tapText("common", "ok");
    EXPECT_FALSE(deletionTime());
    EXPECT_TRUE(other.shows("auth", "delete-account.confirm.delete"));

    EXPECT_EQ(other.secrets().size(), 2u) << "the guest's and the found account's";
    // A secret must be neither in the log here nor in the lines that the phone has sent to the
    // server. On the disk it may lie in two files only; `filesWith` puts a space after each name,
    // after the last one as well.
    for (Phone* phone : {&old, &other})
        for (const std::string& secret : phone->secrets()) {
            EXPECT_FALSE(log.contains(secret));
            for (auto& line : server.player(phone->user()->id).get<ClientLog>(ClientLog::file).lines)
                EXPECT_EQ(line.message.find(secret), line.message.npos);
            EXPECT_EQ(phone->filesWith(secret), "credentials-copy/store.json credentials/store.json ");
        }
}

// Who doesn't wait for the server, and sends the code once more, reads only that it was right.
TEST(AccountByTouch, ACodeThatWasSentTwiceIsConfirmedOnce) {
    Phone phone;
    manage(phone);
    phone.tapText("settings", "secured-button");
    phone.write("phoneNumberInputField", "2079460000");
    phone.tap("submitBtn");
    phone.write("codeInputField", phone.code());
    // Both taps of the loop happen while the server holds this command, so the second one is sent
    // before the first has its answer. The release then lets them both arrive at an account that
    // needs only one.
    phone.server.faults.heldCommands = {"CompleteAccountVerificationCommand"};
    for (int i = 0; i < 2; ++i) {
        phone.tap("submitBtn", 3);
        phone.tap("goOnButton");
    }
    phone.server.faults.heldCommands.clear();
    phone.server.releaseCommands();
    phone.rest(2);
    EXPECT_TRUE(phone.shows("auth", "verification.success-verify")) << phone.whatIsThere();
    phone.tapText("common", "ok");
    EXPECT_TRUE(phone.isSecured());
    EXPECT_TRUE(phone.canTap("userNameInputField")) << phone.whatIsThere();
}

// Each press closes one layer: the first the list of countries, the second the window for the
// number, which uncovers the settings.
TEST(AccountByTouch, TheBackKeyLeadsFromTheCountriesToTheNumber) {
    Phone phone;
    manage(phone);
    phone.tapText("settings", "secured-button");
    phone.tap("country");
    EXPECT_FALSE(phone.canTap("phoneNumberInputField"));
    phone.press(Key::Back);
    EXPECT_TRUE(phone.canTap("phoneNumberInputField")) << phone.whatIsThere();
    phone.press(Key::Back);
    EXPECT_TRUE(phone.canTap("userNameInputField")) << phone.whatIsThere();
}

// Who goes on before the server has answered is reminded when they are back.
TEST(AccountByTouch, TheReminderOfADeletionWaitsForTheNextVisit) {
    Phone phone;
    // Ten days ahead, so the deletion is planned but not yet due when the game starts.
    phone.asServer([](ServerCall& call) { call.player.change<Account>().deletionTime = call.server.now() + 240h; });
    // The start has to go on without this answer. It is released only after the player has left
    // the menu, and the reminder must then wait until Back leads there again.
    phone.server.faults.heldCommands = {"GetAccountDeletionStatusCommand"};
    phone.startAnew();
    phone.tap("playButton");
    phone.server.faults.heldCommands.clear();
    phone.server.releaseCommands();
    phone.press(Key::Back);
    phone.rest(3);
    EXPECT_TRUE(phone.shows("auth", "delete-account.complete.title")) << phone.whatIsThere();
}

TEST(AccountByTouch, WhoseDeletionFailsIsTold) {
    Phone phone;
    // Fails this one command by its name and leaves the others alone. The exception on the server
    // has to end as a window on the phone, not as silence.
    phone.server.hear<CommandAsked>([](ServerCall&, const CommandAsked& asked) {
        if (asked.name == "GetAccountDeletionStatusCommand") throw std::runtime_error("a test");
    });
    phone.tap("settings");
    phone.tapText("auth", "delete-account.confirm.delete");
    EXPECT_TRUE(phone.shows("common", "we-sorry")) << phone.whatIsThere();
}

// Who wants to secure an account and finds that the number has one already may play with that one.
TEST(AccountByTouch, TheAccountThatADeviceBeganWithStaysWithinReach) {
    GameServer server;
    const std::string number = "2079460000";
    Phone old(server);
    manage(old);
    old.tapText("settings", "secured-button");
    old.write("phoneNumberInputField", number);
    old.tap("submitBtn");
    old.write("codeInputField", old.code());
    old.tap("submitBtn");
    old.tapText("common", "ok");

    Phone other(server);
    // Both ids are copied before the sign-in, as `other.user()` changes with the account. They
    // tell later which of the two is playing.
    const std::string first = other.user()->id, found = old.user()->id;
    manage(other);
    other.tapText("settings", "secured-button");
    other.write("phoneNumberInputField", number);
    other.tap("submitBtn");
    // The player came to secure the guest, but the number belongs to the old phone's account, so
    // the game offers that one instead.
    other.tapText("auth", "accountManagement.startValidation.button.recoverAccount");
    other.tapText("auth", "accountManagement.startValidation.confirmation.yes");
    other.write("codeInputField", other.code());
    other.tap("submitBtn");
    other.tapText("common", "ok");
    other.reachMenu();
    // The rest makes sense only with the found account, so the test ends here without it.
    ASSERT_EQ(other.user()->id, found);

    // A lucky shot without an answer yet doesn't count for the first account.
    other.play("MiniGamesCard");
    other.tap("playFlag");
    Finger finger(other.world, [&other] { other.frame(); });
    // Called again and again until the ball flies. The command is held as soon as a swing is
    // possible, thus before the shot can be sent; a button in the way is tapped, and when the
    // finger has nothing to play, time passes.
    const auto swing = [&] {
        if (finger.canSwing()) server.faults.heldCommands = {"TakeLuckyShotCommand"};
        if (other.canTap("playButton")) other.tap("playButton", 0);
        if (!finger.play()) finger.wait(1);
    };
    ASSERT_TRUE(finger.until(isFlying, 90, swing)) << other.whatIsThere();
    other.rest(12);
    other.tap("exitButton");
    other.tapText("common", "quit");
    other.rest(3);
    server.faults.heldCommands.clear();

    manage(other);
    other.tapText("auth", "first-account");
    other.reachMenu();
    EXPECT_EQ(other.user()->id, first);
    // Counted over the whole server: the shot is applied once, and the change of accounts has not
    // made a second one of it.
    EXPECT_EQ(server.timesApplied("TakeLuckyShotCommand"), 1);
    manage(other);
    // Back in the first account, there is no way to offer to it.
    EXPECT_FALSE(other.shows("auth", "first-account"));
}

// Who looks for another account is asked first, and has lost nothing by looking.
TEST(AccountByTouch, ALookAroundCostsNothing) {
    GameServer server;
    Phone phone(server);
    phone.tap("settings");
    phone.tapText("settings", "recover-account");
    EXPECT_TRUE(phone.shows("auth", "leave-anyway")) << "nothing secures the present account yet";
    phone.tapText("settings", "secured-button");
    phone.write("phoneNumberInputField", "2079460000");
    phone.tap("submitBtn");
    phone.write("codeInputField", phone.code());
    phone.tap("submitBtn");
    phone.tapText("common", "ok");
    // The first number is the present account's own, and no account on this server has the second.
    // Neither may bring the player to the step that waits for a code, and two presses of Back lead
    // out again.
    for (const char* number : {"2079460000", "2079469999"}) {
        phone.tapText("settings", "recover-account");
        phone.write("phoneNumberInputField", number);
        phone.tap("submitBtn");
        EXPECT_FALSE(phone.shows("auth", "verification.status.default")) << phone.whatIsThere();
        for (int back = 0; back < 2; ++back) phone.press(Key::Back), phone.rest(1);
        EXPECT_TRUE(phone.isSecured());
    }
}

// The same number, however people write it.
TEST(PhoneNumbers, AreTheSameWithAndWithoutTheZeroOfTheirCountry) {
    // Country, what was typed, and the whole number. A zero in front gives way to the country's
    // code, as in 0151 to +49151, but stays in Italy: 06 becomes +3906. Russia drops an 8 and
    // Hungary 06. A number that brings its own code, with + or 00, keeps it whatever country is
    // chosen. Letters stay, so "12x" is not turned into a shorter number.
    const std::tuple<const char*, const char*, const char*> numbers[] = {{"+49", "151 2345678", "+491512345678"},
                                                                         {"+49", "0151/234-5678", "+491512345678"},
                                                                         {"+49", "+49 (0)151 2345678", "+491512345678"},
                                                                         {"+1", "0049 151 2345678", "+491512345678"},
                                                                         {"+1", "(207) 946-0000", "+12079460000"},
                                                                         {"+1", "1 207 946 0000", "+12079460000"},
                                                                         {"+1", "0151 2345678", "+11512345678"},
                                                                         {"+39", "06 1234 5678", "+390612345678"},
                                                                         {"+7", "8 916 123-45-67", "+79161234567"},
                                                                         {"+36", "06 30 123 4567", "+36301234567"},
                                                                         {"+49", "12x", "+4912x"},
                                                                         {"", "", ""}};
    for (auto& [country, typed, whole] : numbers) EXPECT_EQ(wholePhoneNumber(typed, country), whole) << typed;
    // Wide digits and the wide plus become plain ones, while letters and the unbreakable hyphen
    // vanish. The full stop, the spaces and the brackets are still there afterwards.
    EXPECT_EQ(phoneSignsOf("Tel. ＋８１ (0)90‑1234"), ". +81 (0)901234") << "as a Japanese keyboard writes them";
}

// One device takes the number as another program had it, the other one as people say it in that country.
TEST(AccountByTouch, ANumberFindsItsAccountPastedAndTyped) {
    // In the first case the zero is dropped from the whole number, in the second it belongs to it.
    // Both ways of writing must come to the same `whole`, or the second phone would not find the
    // account.
    const struct {
        const char *pasted, *country, *typed, *whole;
    } cases[] = {{"+44 (0)20 7946-0000", "United Kingdom", "02079460000", "+442079460000"},
                 {"+39 06 6982 1234", "Vatican City", "0669821234", "+390669821234"}};
    GameServer server;
    for (auto& [pasted, country, typed, whole] : cases) {
        // New phones for each case, but the same server, so the account of the first case is still
        // there during the second.
        Phone old(server), other(server);
        manage(old);
        old.tapText("settings", "secured-button");
        old.tap("phoneNumberInputField");
        old.world.settings().device->setClipboard(pasted);
        old.press(Key::Paste);
        old.tap("submitBtn");
        EXPECT_EQ(old.onServer().get<PhoneCode>().number, whole);
        old.tap("noCodeReceivedBtn");
        // The player sees the number as they pasted it, although the server keeps it in its whole
        // form.
        EXPECT_EQ(old.textOf("phoneNumberSentTo"), pasted);
        old.write("codeInputField", old.code());
        old.tap("submitBtn");
        EXPECT_TRUE(old.isSecured()) << old.whatIsThere();

        manage(other);
        other.tapText("auth", "phone");
        other.tapText("auth", "leave-anyway");
        other.tap("country");
        // The list shows only some countries at once. It is dragged at most nine times and rests
        // after each, so that it lies still when the country is tapped.
        for (int drag = 0; drag < 9 && !other.canTap(country); ++drag)
            other.drag("countryList", {0, -200}), other.rest(2);
        other.tap(country);
        other.write("phoneNumberInputField", typed);
        other.tap("submitBtn");
        other.write("codeInputField", other.code());
        other.tap("submitBtn");
        other.tapText("common", "ok");
        other.reachMenu();
        EXPECT_EQ(other.user()->id, old.user()->id) << typed;
    }
}

TEST(AccountByTouch, AnExpiredCodeLeadsToANewNumber) {
    GameServer server;
    Phone phone(server);
    // Stands for whoever needs a secured account before going on. It must be resolved at the end,
    // even though Back closes the last window.
    const Promise<> verified = FlowManager::instance()->verifyAccountAuthentication();
    phone.tapText("common", "verify");
    // The first round lets the code expire and goes back to the number. The second one only sends
    // the number again and leaves the window open for the code that is written after the loop.
    for (bool isExpired : {true, false}) {
        phone.write("phoneNumberInputField", "2079460000");
        phone.tap("submitBtn");
        if (!isExpired) continue;
        // Moves the end of the code in the phone's own data one second into the past, so nobody
        // has to wait for it.
        getService<AuthServiceApi>().getUserAccountVerificationStatus()->expireTime = TimeUtil::now() - 1s;
        phone.tap("noCodeReceivedBtn");
        phone.tap("enterNewNumberBtn");
        EXPECT_FALSE(phone.canTap("codeInputField"));
    }
    phone.write("codeInputField", phone.code());
    phone.tap("submitBtn");
    phone.press(Key::Back);  // closes the good news, and with it what led there
    EXPECT_TRUE(phone.isSecured());
    EXPECT_TRUE(verified.isResolved()) << "who asked for it goes on";
    EXPECT_FALSE(phone.canTap("codeInputField"));

    // The game asks before it takes the number away. The flag leaves everything as it is.
    manage(phone);
    phone.tapText("auth", "unlink-phone-title");
    phone.tap("flagButton");
    EXPECT_TRUE(phone.isSecured());
    EXPECT_TRUE(phone.canTap("userNameInputField"));
}

TEST(AccountByTouch, ANameIsRefusedOrTaken) {
    GameServer server;
    Phone phone(server);
    const std::string first = phone.user()->username;
    const std::string picture = phone.world.find<ProfilePicController>()->getProfilePicWebImage()->imageUrl;
    EXPECT_EQ(picture, phone.user()->profilePicURL);
    // The picture of a new player is expected in the cache already, without a visit to the
    // settings.
    EXPECT_TRUE(AssetManager::instance()->pictures().isStreamedAssetCached(picture)) << "the server has it";
    phone.tap("settings");
    auto writeName = [&](const std::string& name) {
        phone.write("userNameInputField", name);
        phone.press(Key::Enter);
    };
    // A refused name must leave no trace: once the complaint is closed, the field and the user
    // both have the first name again. That lets the calls below follow each other in any order.
    auto isRefused = [&](const std::string& name, const std::string& complaint) {
        writeName(name);
        EXPECT_TRUE(phone.shows("settings", complaint)) << name;
        phone.press(Key::Back);  // closes it, like OK
        EXPECT_EQ(phone.textOf("userNameInputField"), first);
        EXPECT_EQ(phone.user()->username, first);
    };
    isRefused("ab", "invalid-name.short");
    isRefused("Bernhardine von Hohenstein", "invalid-name.long");
    isRefused("Little Shit", "invalid-name.profane");
    // Changes the server's answer on its way into a reason that the game doesn't know. The same
    // name as before then gets the general complaint instead of the one about its words.
    phone.way.said = "INVALID_PROFANE", phone.way.heard = "INVALID_TODAY";
    isRefused("Little Shit", "invalid-name.other");
    // The x is taken back and the # is not accepted, so the field ends with the name it began
    // with.
    phone.write("userNameInputField", first + "x");
    phone.press(Key::Backspace);
    phone.type("#");  // a sign that no name has does not get into the field
    EXPECT_EQ(phone.textOf("userNameInputField"), first);
    // The # is dropped as it is written, and the rest counts as the name, on the phone and on the
    // server.
    writeName("Zoë #Lee");
    EXPECT_EQ(phone.user()->username, "Zoë Lee");
    EXPECT_EQ(server.player(phone.user()->id).get<User>().username, "Zoë Lee");
    phone.tap("backButton");
    EXPECT_TRUE(phone.findsText("Zoë Lee")) << "beside the player's picture";
}

TEST(AccountByTouch, WhoeverAskedGoesOnHoweverTheQuestionWasClosed) {
    GameServer server;
    Phone phone(server);
    // The promise travels as the data of the view, which is how the screen can settle it for
    // whoever asked.
    auto ask = [&phone](const char* path, const ViewData& question) {
        UIManager::instance()->loadViewIntoLayer(path, LayerType::Popups, question);
        phone.rest();
    };
    for (const std::string way : {"by a name", "by the button", "by the key"}) {
        const Promise<> named;
        named.ifPossible();
        ask("Blueprints/Samples/LoginGuestNameScreen", named);
        if (way == "by a name") {
            phone.write("inputField", "Ada Lee");
            phone.tapText("common", "done");
            EXPECT_TRUE(named.isResolved());
            EXPECT_EQ(phone.user()->username, "Ada Lee");
        }
        // After the name this presses Back as well, when the promise is already settled. For the
        // other two ways this step is the only one that can settle it.
        way == "by the button" ? phone.tap("backButton") : phone.press(Key::Back);
        // Resolved or not makes no difference here; whoever asked would wait forever only if it
        // were still pending.
        EXPECT_FALSE(named.isPending()) << way;
    }
    const Promise<> closed = AccountManagementController::openFacebookModal();
    phone.rest();
    phone.press(Key::Back);
    EXPECT_TRUE(closed.isResolved());
}

TEST(AccountByTouch, WhoSignedOutComesBackByTheLoginScreen) {
    GameServer server;
    Phone phone(server);
    // Copies, to compare with after the player has left. Playing as a guest again must bring back
    // this guest, not make a new one.
    const std::string id = phone.user()->id, name = phone.user()->username;
    manage(phone);
    phone.tapText("auth", "switch-accounts-v3");
    phone.tapText("auth", "play-as-guest");
    phone.reachMenu();
    EXPECT_EQ(phone.user()->id, id);
    EXPECT_EQ(phone.user()->username, name);
}

// The game and the server end at a change that one of them makes to the disk. KILLED_STARTS=all takes each of them.
TEST(AccountByTouch, AfterAKilledStartThereIsStillOneAccount) {
    // Holds the folders of both server and device, outside of the runs, so that what a killed run
    // has written is still there for the next one.
    World storage;
    const Folder folder = storage.part<DataFolder>();
    const int step = switches::killedStarts ? 1 : 10;
    // Ends when a run gets through before its change comes, for then the status is the number of
    // players. With steps of 10 the changes are 1, 11, 21 and so on.
    for (int change = 1, status = killed; status == killed; change += step) {
        // Both begin from nothing each time, or the accounts of the run before would be counted
        // too.
        for (const char* part : {"server", "device"}) folder.remove(part);
        auto play = [&folder] {
            GameServer server({.folder = folder.inside("server")});
            Phone phone({.server = &server, .folder = folder.at("device")});
            return int(server.playerIds().size());
        };
        status = runUntilChange(change, play);
        ASSERT_TRUE(status == 1 || status == killed) << change;
        // Plays once more on what the killed run left behind, this time to the end. Two players
        // would mean that the device had forgotten the guest that the server already knew.
        EXPECT_EQ(play(), 1) << "killed at change " << change;
    }
}

// A device whose network can come and go while the phone runs. The tests share it with the phone
// through a pointer and change the flag from outside.
struct Airplane final : Device {
    bool hasLanded = false;
    Network network() const override { return hasLanded ? Network::Mobile : Network::None; }
};

TEST(AccountByTouch, WithoutANetworkThePlayerIsToldUntilThereIsOne) {
    GameServer server;
    server.serve("/config/" + BuildSettings().packageId, [](const HttpRequest&) {
        return HttpResponse{.status = 200, .body = writeJson(RuntimeConfig{.gameServerURL = "http://far.away"})};
    });
    auto plane = std::make_shared<Airplane>();
    Phone phone({.server = &server, .device = plane});
    phone.rest(5);
    // In the first round OK is tapped still without a network, so the window has to come again. In
    // the second one the network is there before the tap, and the game goes on.
    for (bool hasLanded : {false, true}) {
        EXPECT_TRUE(phone.shows("system", "network-connection-required"));
        EXPECT_TRUE(server.playerIds().empty());
        plane->hasLanded = hasLanded;
        phone.tapText("common", "ok");
    }
    phone.reachMenu();
    EXPECT_EQ(server.playerIds().size(), 1u);
}

// If the game silently began with a new guest, it would look as if everything were gone.
TEST(AccountByTouch, WhoseCredentialsAreLostIsToldAndChoosesHowToComeIn) {
    LogCapture log;
    auto plane = std::make_shared<Airplane>();
    plane->hasLanded = true;
    GameServer server;
    Phone phone({.server = &server, .device = plane});
    const std::string before = phone.user()->id;
    // The secret lies in both folders, so both have to go before it is lost.
    for (const char* copy : {"credentials", "credentials-copy"}) Folder(phone.options.folder).remove(copy);
    plane->hasLanded = false;  // the start waits for us
    phone.killAndStart();
    phone.rest(5);
    plane->hasLanded = true;
    EXPECT_TRUE(phone.shows("auth", "login.account-lost")) << phone.whatIsThere();
    EXPECT_EQ(server.playerIds().size(), 1u) << "nobody new has come in";
    phone.tapText("common", "ok");
    phone.tapText("auth", "play-as-guest");
    phone.reachMenu();
    EXPECT_NE(phone.user()->id, before);
    // Another start shows that the new guest's credentials were stored: the message about the loss
    // doesn't come back.
    phone.startAnew();
    EXPECT_FALSE(phone.shows("auth", "login.account-lost"));
}

TEST(AccountByTouch, WhoBeganOnAFullDiskComesBackAsTheSamePlayer) {
    LogCapture log;
    GameServer server;
    auto plane = std::make_shared<Airplane>();
    // Optional, so that the full disk can end in the middle of the test and not only with its
    // scope.
    std::optional<FullDisk> disk(std::in_place);
    // The phone starts without a network, which holds it at the first window. The player can then
    // go on step by step and meets the full disk only after the tap on OK.
    Phone phone({.server = &server, .device = plane});
    phone.rest(5);
    plane->hasLanded = true;
    phone.tapText("common", "ok");
    EXPECT_TRUE(phone.runUntil([&] { return phone.shows("system", "fatal-dlc-message"); })) << phone.whatIsThere();
    disk.reset();  // the player deletes something
    phone.tapText("common", "ok");
    phone.reachMenu();
    const std::string id = phone.user()->id;
    phone.rest(10);
    // A killed game can't store anything on its way out. The same id afterwards shows that the
    // credentials reached the disk once there was room, after a start that had failed before.
    phone.killAndStart();
    EXPECT_EQ(phone.user()->id, id);
    EXPECT_EQ(server.playerIds().size(), 1u);
}

// Touches whatever there is and writes anything, sometimes the code that was sent. ACCOUNT_USE="17 1" plays number 17
// again.
TEST(AccountByTouch, WhateverIsTouchedTheMenuCanBeReached) {
    unsigned first = 0, count = 3;
    switches::accountUse.read(first, count);
    for (unsigned seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE(seed);
        GameServer server;
        Phone phone(server);
        // Decides every choice below, so the same seed repeats the same touches as long as the
        // game offers the same things.
        Random random(seed);
        std::string story;
        for (int step = 0; step < 60; ++step) {
            std::vector<std::string> names = phone.choices();
            if (names.empty()) {
                phone.rest(2);
                continue;
            }
            const std::string name = names[std::size_t(random.between(0, int(names.size())))];
            story += name + ", ";
            if (!name.ends_with("Field")) {
                phone.tap(name);
            } else {
                // Gathered anew for each field, as the code may have changed since the last one.
                // The upper bound of `between` is not reached, so 4 gives the indices 0 to 3, as
                // it does for the names above.
                const std::string texts[] = {"2079460000", "Ada", "1", phone.code()};
                phone.write(name, texts[random.between(0, 4)]);
            }
            if (random.between(0, 8) == 0) phone.press(Key::Back);
        }
        for (int i = 0; i < 12 && !phone.canTap("playButton"); ++i) {
            phone.press(Key::Back);
            // The menu is looked for again before each of these taps, because the tap before may
            // have led there already, and one more would lead away from it.
            for (const char* name : {"flagButton", "button", "next"})  // of a message, the login screen and a bag
                if (!phone.canTap("playButton") && phone.canTap(name)) phone.tap(name);
            phone.rest(2);
        }
        EXPECT_TRUE(phone.canTap("playButton")) << phone.whatIsThere() << " after " << story;
    }
}

}
