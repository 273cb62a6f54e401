#include <iostream>

#include "../../Phone.h"
#include "Evenings.h"
#include "engine/log/Log.h"
#include "ui/views/UIManager.h"

// An evening as somebody sees it who has played for days: his account is the month player's, his phone a real one.
using namespace Game;

namespace {

struct Evening {
    explicit Evening(int day, int matches = 3) : before(allFingers[1], matches) {
        engine::LogCapture quiet;
        for (int i = 0; i < day && !testing::Test::HasFailure(); ++i) before.play();
        before.player.link->weather().isDown = true;
        before.player.link->cutSockets();
        folder = before.player.device.string() + "-phone";
        std::filesystem::copy(before.player.device, folder, std::filesystem::copy_options::recursive);
        phone.emplace(Phone::Options{
            .server = &before.player.server, .folder = folder, .player = Phone::Player::HasLearned});
        phone->killAndStart(22h);
    }
    ~Evening() {
        phone.reset();
        std::filesystem::remove_all(folder);
    }
    Evenings before;
    std::filesystem::path folder;
    std::optional<Phone> phone;
};

}

TEST(EveningByTouches, Explore) {
    const char* wanted = std::getenv("EVENING");
    if (!wanted) GTEST_SKIP();
    Evening evening(std::atoi(wanted));
    Phone& phone = *evening.phone;
    std::string story;
    {
        World::Scope inHand(phone.world);
        for (auto type : {LayerType::Screen, LayerType::Popups, LayerType::FTUE, LayerType::Notification}) {
            UILayer& layer = *UIManager::instance()->getUILayer(type);
            if (const UIView* view = layer.getCurrentView()) std::cout << "sees " << view->path << std::endl;
            layer.onViewShow.subscribe(&layer, [](UIView* view) { std::cout << "sees " << view->path << std::endl; });
        }
    }
    std::cout << phone.user()->username << " " << phone.user()->globalProgress->virtualCoins << "\n";
    for (int i = 0; i < 40; ++i) {
        phone.rest(3);
        std::cout << "there is " << phone.whatIsThere() << std::endl;
        const char* const ways[] = {"next", "goOn", "flagButton", "continueButton", "closeButton", "backButton", "tapBag", "priceButton"};
        const auto next = std::ranges::find_if(ways, [&](const char* name) { return phone.canTap(name); });
        if (next == std::end(ways)) break;
        std::cout << "taps " << *next << std::endl;
        phone.tap(*next);
    }
}
