#include "app/FeatureStart.h"

#include "Phone.h"
#include "engine/log/Log.h"
#include "engine/random/Random.h"

using namespace Game;

namespace {

// What features have brought, and what the player finds at home.
std::vector<std::string> game(Phone& phone) {
    std::vector<std::string> all = phone.choices();
    all.push_back(std::to_string(ServiceLocator::instance()->count()) + " services");
    const auto add = [&](auto& entries, auto name) {
        for (auto& entry : entries) all.push_back(entry.*name);
    };
    add(phone.world.part<BootSteps>().beforeTheMenu, &BootSteps::Step::name);
    const MenuEntries& menu = phone.world.part<MenuEntries>();
    add(menu.tabs, &MenuEntries::Tab::menu);
    add(menu.arrivals, &MenuEntries::Arrival::name);
    add(menu.results, &MenuEntries::Result::name);
    add(menu.widgets, &MenuEntries::Widget::blueprint);
    add(menu.banners, &MenuEntries::Banners::name);
    add(menu.notices, &MenuEntries::Notice::name);
    add(menu.reminders, &MenuEntries::Reminders::name);
    return all;
}

}

// A manager or service that begins first may need any other one, and hears what others say while they begin.
TEST(FeatureStart, AnyOrderGivesTheSameGame) {
    Phone phone;
    const auto usual = game(phone);
    Random random(4711);
    int timesArranged = 0;
    for (int round = 0; round < 6; ++round) {
        phone.world.part<Announced>().arrange = [&](std::vector<std::type_index>& order) {
            ++timesArranged;
            std::ranges::reverse(order);
            for (std::size_t i = order.size(); round && i > 1; --i)
                std::swap(order[i - 1], order[std::size_t(random.between(0, int(i)))]);
        };
        LogCapture log;
        phone.startAnew();
        EXPECT_EQ(game(phone), usual) << "round " << round;
        EXPECT_EQ(timesArranged, 2 * (round + 1));  // managers, services
        for (auto& [level, line] : log.lines) EXPECT_NE(level, LogLevel::Error) << line;
    }
}

// The order in which the linker has put them together makes no difference.
TEST(FeatureStart, FeaturesSpeakInTheOrderOfTheirNames) {
    const auto isSilent = [](FeatureStart&) {};
    const Feature last("zebras", isSilent), first("ants", isSilent);
    EXPECT_GT(Feature::all().size(), 10u);
    EXPECT_TRUE(std::ranges::is_sorted(Feature::all(), {}, &Feature::name));
}
