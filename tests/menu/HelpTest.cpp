/*
 * Walks from the settings to the help screen and checks which ways out it offers, with and without
 * a support address in the game's settings. A fake device takes the place of the real one and
 * keeps the last link it was told to open, so the tests can read the mail that would have been
 * written.
 */
#include "Phone.h"
#include "core/services/ServiceLocator.h"
#include "engine/device/Device.h"
#include "menu/HelpScreenController.h"
#include "models/GameDataServiceApi.h"
#include "models/User.h"
#include "ui/views/FlowManager.h"
#include "ui/views/UIManager.h"

using namespace Game;

namespace {
struct Browser final : Device {
    std::string opened;
    void open(const std::string& link) override { opened = link; }
};
}

TEST(Help, LeadsToAPersonWhoKnowsWhoWrites) {
    const auto device = std::make_shared<Browser>();
    Phone phone({.device = device});
    // The address is put straight into the cached settings, before the help screen is opened.
    auto& settings = const_cast<GlobalGameData&>(*getService<GameDataServiceApi>().getCachedGlobalGameData()).settings;
    settings["supportMail"] = "ada@example.org";
    phone.tap("settings");
    // At most 20 drags, so a missing entry ends in a failed tap and not in an endless loop.
    for (int i = 0; i < 20 && !phone.canTap("Help"); ++i) phone.drag("ScreenFrame", {0, -500});
    phone.rest(3);  // the list comes to rest
    phone.tap("Help");
    EXPECT_TRUE(phone.shows(helpScreen)) << phone.whatIsThere();
    EXPECT_TRUE(phone.shows("help", "Help1"));
    EXPECT_FALSE(phone.shows(settingsScreen)) << "it has made way";
    phone.tap("Support");
    EXPECT_TRUE(phone.textOf("supportInfoField").starts_with("USER ID: " + phone.user()->id + "\n"));
    phone.tap("Write to us");
    EXPECT_TRUE(device->opened.starts_with("mailto:")) << device->opened;
    EXPECT_TRUE(device->opened.ends_with("userId:%20" + phone.user()->id));

    getService<RuvuServiceApi>().sendAccountDeletionRequest("ada lee+golf@example.org");
    EXPECT_EQ(device->opened.find(' '), std::string::npos);
    EXPECT_NE(device->opened.find("ada%20lee+golf@example.org"), std::string::npos) << "all but blanks stays as it is";
}

TEST(Help, ShowsNoWayThatLeadsNowhere) {
    Phone phone;
    // No supportMail is set here, so neither way may be offered.
    loadWindow(helpScreen);
    EXPECT_TRUE(phone.shows(helpScreen));
    EXPECT_FALSE(phone.shows("help", "Help14"));
    phone.tap("Support");
    EXPECT_FALSE(phone.shows("help", "write") || phone.shows("help", "site")) << phone.whatIsThere();
}
