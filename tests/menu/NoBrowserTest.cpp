#include <thread>

#include "../Phone.h"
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
        setenv("PATH", folder.at("").c_str(), 1);
        if (!*script) return;
        folder.write("xdg-open", std::string("#!/bin/sh\n") + script);
        std::filesystem::permissions(folder.at("xdg-open"), std::filesystem::perms::owner_all);
    }
    Programs& operator=(Programs&&) = delete;
    ~Programs() { setenv("PATH", before.c_str(), 1); }
    const std::string before = std::getenv("PATH");
    World shelf;
    const Folder& folder = shelf.part<DataFolder>();
};

bool reads(Phone& phone, const std::string& address) {
    return phone.runUntil([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the other program has a clock of its own
        return phone.textOf("messageText").ends_with(" " + address);
    });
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
        EXPECT_TRUE(reads(phone, news)) << phone.whatIsThere();
        phone.press(Key::Back);
        loadWindow(helpScreen);
        phone.tap("Support");
        phone.tapText("help", "write");
        EXPECT_TRUE(reads(phone, "help@golf.example")) << phone.whatIsThere();
        phone.press(Key::Back), phone.press(Key::Back);
    }
    // One hands the page to a browser, the other one is the browser. It must not hold the game's own files open.
    for (const char* working : {"exit 0", "[ -e /proc/$$/fd/9 ] && exit 3; exec /bin/sleep 3"}) {
        SCOPED_TRACE(working);
        const Programs programs(working);
        dup2(2, 9);
        phone.tapText("news", "way.all");
        EXPECT_FALSE(reads(phone, news));
        close(9);
    }
}
