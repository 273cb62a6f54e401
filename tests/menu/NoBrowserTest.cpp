#include <sys/wait.h>

#include "../Phone.h"
#include "../SetVariable.h"
#include "../WaitFor.h"
#include "../server/OwnServer.h"
#include "engine/device/DesktopDevice.h"
#include "ui/views/FlowManager.h"

using namespace Game;

namespace {

struct Desktop final : DesktopDevice {
    std::string language() const override { return "en"; }
    Network network() const override { return Network::Wifi; }
};

// Where all programs of this desktop lie. There is at most one: it opens pages.
struct Programs {
    explicit Programs(const char* script) {
        if (!*script) return;
        folder.write("xdg-open", std::string("#!/bin/sh\n") + script);
        std::filesystem::permissions(folder.at("xdg-open"), std::filesystem::perms::owner_all);
    }
    World shelf;
    const Folder& folder = shelf.part<DataFolder>();
    const SetVariable path{"PATH", folder.at("")};
};

// What the player reads when the game has heard how the other program has ended.
std::string told(Phone& phone) {
    const auto hasNoChild = [] {
        siginfo_t ended;
        return waitid(P_ALL, 0, &ended, WEXITED | WNOHANG | WNOWAIT) != 0 && errno == ECHILD;
    };
    EXPECT_TRUE(waitFor(hasNoChild, [&] { phone.frame(); }));
    phone.rest();
    return phone.textOf("messageText");
}

}

TEST(NoBrowser, PlayersReadWhereThePageIs) {
    const std::string file = "gamedata/settings.json", before = R"("termsURL")";
    std::string settings = *Folder("content").read(file);
    settings.insert(settings.find(before), R"("supportMail": "help@golf.example", )");
    OwnServer server(OwnServer::Files{{file, settings}});
    Phone phone{{.server = &*server, .device = std::make_shared<Desktop>()}};
    const std::string news = "http://127.0.0.1/pages/news?language=en";
    for (const char* failing : {"", "exit 3"}) {
        SCOPED_TRACE(failing);
        const Programs programs(failing);
        FlowManager::instance()->loadHyperlink("news");
        phone.tapText("news", "way.all");
        EXPECT_TRUE(told(phone).ends_with(" " + news)) << phone.whatIsThere();
        phone.press(Key::Back);
        loadWindow(helpScreen);
        phone.tap("Support");
        phone.tapText("help", "write");
        EXPECT_TRUE(told(phone).ends_with(" help@golf.example")) << phone.whatIsThere();
        phone.press(Key::Back), phone.press(Key::Back);
    }
    // One hands the page to a browser, the other one is the browser. It must not hold the game's own files open, nor end
    // with what ends the game's session.
    const char* const browser =
        "[ -e /proc/$$/fd/9 ] && exit 3; read -r _ _ _ _ _ session _ < /proc/$$/stat; [ $session = $$ ] || exit 4; "
        "exec /bin/sleep 3";
    for (const char* working : {"exit 0", browser}) {
        SCOPED_TRACE(working);
        const Programs programs(working);
        dup2(2, 9);
        phone.tapText("news", "way.all");
        EXPECT_FALSE(told(phone).ends_with(news));
        close(9);
    }
}
