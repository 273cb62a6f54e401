/*
 * Sends coins and gems that the player has won flying to their counter, and tells points in a
 * short notice. flyToWallet queues a flight for each currency on a component of the interface's
 * root node. That component tries the queue at every update until a counter is in plain view or
 * the time is up.
 */
#include "features/store/boxes/WalletFlight.h"

#include "core/text/NumberExtensions.h"
#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Picture.h"
#include "engine/interface/PointerInput.h"
#include "ui/views/UIManager.h"
#include "ui/widgets/GolfUIUtil.h"
#include "ui/widgets/OwnCurrency.h"

namespace Game {

namespace {

constexpr double longestWait = 15;  // seconds; after that the wallet just shows the new sum
constexpr Seconds untilTheFirstLands = 0.6s;
constexpr float noticeTime = 2.5f;  // seconds

// Lives on the node of the whole interface, because screens come and go.
class WalletFlight final : public Component {
public:
    // Amounts of zero or less start no flight. One added at second 100 of real time may wait until
    // second 115.
    void add(CurrencyType currency, std::int64_t amount) {
        if (amount > 0)
            waiting.push_back(
                {currency, world().time.real + longestWait, std::make_shared<FlyingGain>(currency, amount)});
    }
    void update() override {
        // The test also does the work: begin starts the flight and returns true, which takes it
        // off the list. A flight that is too late is dropped without being tried.
        std::erase_if(waiting,
                      [this](const Flight& flight) { return world().time.real > flight.latest || begin(flight); });
    }

private:
    struct Flight {
        CurrencyType currency;
        double latest;
        std::shared_ptr<FlyingGain> held;  // until the first one lands
    };

    // Returns false as long as the place that it would fly to cannot be seen.
    bool begin(const Flight& flight) {
        // Looks for a counter of the right currency that has an icon, lies on a screen and is
        // drawn on a canvas.
        for (OwnCurrency* pill : world().findAll<OwnCurrency>()) {
            const Picture* icon = pill->currency == flight.currency ? pill->node().findBelow<Picture>() : nullptr;
            UIView* screen = icon ? pill->node().findAbove<UIView>() : nullptr;
            const Element* place = screen ? Element::of(icon->node()) : nullptr;
            if (!place || !place->canvas()) continue;
            const Vec2 to = place->worldRect().center();
            // The topmost node at the middle of the icon must belong to the counter itself. If a
            // window covers it, the search goes on, and the flight waits if no other counter fits.
            const Node* top = world().part<PointerInput>().nodeAt(place->canvas()->toPixels(to));
            if (!top || !top->isInside(pill->node())) continue;
            GolfUIUtil::playAnimationAndDismiss({}, icon->sprite(), Blueprint::load(world(), "Components/FlyingIcon"),
                                                Vec3(Element::on(screen->node()).worldRect().center(), 0), Vec3(to, 0),
                                                8, 1, &screen->node());
            // The callback is empty on purpose: its copy of the pointer keeps the gain alive for
            // 0.6 seconds after the flight has left the list.
            callLater(UIManager::instance(), untilTheFirstLands, [held = flight.held] {}).onRealTime();
            return true;
        }
        return false;
    }

    std::vector<Flight> waiting;
};
const ComponentClass<WalletFlight> walletFlightClass("WalletFlight");

void tellPoints(const char* name, std::int64_t points) {
    if (points <= 0) return;
    const std::string text =
        translate("common", "name-and-value",
                  {{"name", translate("base", name)}, {"value", "+" + toText(points, NumberFormat::Thousands)}});
    UIManager::instance()->showNotification(
        std::make_shared<NotificationLoadData>(std::nullopt, text, 0.f, noticeTime));
}

}

bool isForWallet(const RewardedItem& won) {
    // Works on a copy: coins, gems, both kinds of points and the attributes are taken out, and
    // whatever is still counted needs a window. A reward with nothing in it therefore gives true
    // as well.
    RewardedItem rest = won;
    rest.virtualCoins = 0, rest.premium = 0, rest.clubSeasonPoints = 0, rest.rewardSeasonPoints = 0;
    rest.attributes.clear();
    return rest.getNumberOfRewards() == 0;
}

void flyToWallet(const RewardedItem& won) {
    auto& flights = UIManager::instance()->node().getOrAdd<WalletFlight>();
    flights.add(CurrencyType::Virtual, won.virtualCoins);
    flights.add(CurrencyType::Premium, won.premium);
    tellPoints("clubseasonpoints", won.clubSeasonPoints);
    tellPoints("rewardseasonpoints", won.rewardSeasonPoints);
}

}
