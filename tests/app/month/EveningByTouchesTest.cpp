/*
 * Lets Evenings play the days before, then takes over that account on a Phone and counts the taps
 * from the start of the app to the first aim. NextEvening copies the month player's device folder
 * and holds that player's link down while it lives, so Evenings can go on to a later day
 * afterwards. Its steps build on each other: reachHome, playMatch, giveUp and goRound each start
 * from the screen where the one before ended.
 */
#include <algorithm>
#include <sstream>

#include "../../PageTexts.h"
#include "../../Phone.h"
#include "../../Switches.h"
#include "Evenings.h"
#include "core/text/Translation.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "engine/log/Log.h"
#include "features/progression/GolfFTUEManager.h"
#include "play/Finger.h"
#include "ui/views/UIManager.h"

// The next evening of somebody who has played for days. The account is the month player's, the phone is a real one.
using namespace Game;

namespace {

// What lies on top is asked first, so a lesson hides a popup and a popup hides the screen. Callers
// hold a World::Scope of the phone's world.
const UIView* topView() {
    for (auto layer : {LayerType::FTUE, LayerType::Popups, LayerType::Screen})
        if (const UIView* view = UIManager::instance()->getUILayer(layer)->getCurrentView()) return view;
    return nullptr;
}
std::vector<std::string> textsOf(const UIView& view) {
    std::vector<std::string> texts;
    for (const Label* label : view.node().findAllBelow<Label>())
        if (!label->isEmpty()) texts.push_back(label->text());
    return texts;
}

class NextEvening {
public:
    // The link goes down before the folder is copied, and the phone starts on the copy, so what it
    // writes there does not reach the month player's own device. The argument of killAndStart is
    // the gap between the phone's clock and 22 hours after the server's present time.
    explicit NextEvening(Evenings& before) : before(before) {
        MonthPlayer& player = before.player;
        auto& settings = player.player().change<User>().clientSettings;
        if (!settings) settings = std::make_shared<GlobalSettings>();
        for (const char* lesson : {GolfFTUEManager::TAP_LOCKED_MYSTERY_BOX, GolfFTUEManager::UNLOCK_MYSTERY_BOX,
                                   GolfFTUEManager::TAP_UNLOCKED_MYSTERY_BOX, GolfFTUEManager::SPEEDUP_MYSTERY_BOX,
                                   GolfFTUEManager::OPEN_MYSERY_BOX})
            settings->tutorialStepData[lesson] = true;  // this player has opened bags without any screen
        player.link->weather().isDown = true;
        player.link->cutSockets();
        std::filesystem::copy(player.device, folder, std::filesystem::copy_options::recursive);
        phone.emplace(Phone::Options{.server = &player.server, .folder = folder, .player = Phone::Player::HasLearned});
        phone->killAndStart(player.server.now() + 22h - phone->world.clock().utc());
    }
    ~NextEvening() {
        // Members are destroyed in reverse order, so folder and shelf would go before phone.
        // Ending the phone here lets it finish while both still exist.
        phone.reset();
        before.player.link->weather().isDown = false;
    }

    // Gets home through all windows that come by themselves; returns their number.
    int reachHome() {
        // A window counts as the same one when all its labels read alike, whatever its path.
        std::set<std::vector<std::string>> read;
        int windows = 0;
        // The rest comes before each check, so the next window has time to appear. Ten windows end
        // the loop even if home is not reached.
        for (phone->rest(4); !phone->canTap("playButton") && windows < 10; phone->rest(4)) {
            World::Scope inHand(phone->world);
            const UIView* window = topView();
            EXPECT_TRUE(read.insert(textsOf(*window)).second) << window->path << " comes twice";
            // The order decides: a window that has both closeButton and next is left by
            // closeButton.
            const char* const ways[] = {"closeButton", "continueButton", "PrimaryButton", "next", "goOn"};
            const auto way = std::ranges::find_if(ways, [this](auto* each) { return phone->canTap(each); });
            if (way == std::end(ways)) {
                ADD_FAILURE() << window->path << " can't be left:" << phone->whatIsThere();
                break;
            }
            seen += " " + window->path;
            phone->tap(*way), ++windows;
        }
        return windows;
    }
    void playMatch() {
        World::Scope inHand(phone->world);
        for (const char* way : {"playButton", "headToHeadButton"}) phone->tap(way), ++taps;
        phone->runUntil([&] { return phone->canTap("playFlag") || phone->canTap("coinPrice"); }, 10);
        phone->tap(phone->canTap("playFlag") ? "playFlag" : "coinPrice"), ++taps;  // the latter beside a ticket
        Finger finger(phone->world, [this] { phone->frame(); });
        // Whoever has won course pins chooses whether to use one. That is no step on the way.
        const auto isAsked = [&] { return phone->canTap("useMasteryPinToggle"); };
        phone->runUntil([&] { return finger.canAim() || isAsked(); }, 60);
        // Not added to taps, unlike the three taps above.
        if (isAsked()) phone->tap("PrimaryButton");
        ASSERT_TRUE(phone->runUntil([&] { return finger.canAim(); }, 60)) << phone->whatIsThere();
    }
    void giveUp() {
        phone->press(Key::Back);
        phone->tap("plainButton", 4);
        goHome();
    }
    void goHome() {
        // Back is pressed only while playButton can't be tapped, so a call at home does nothing.
        for (int i = 0; i < 10 && !phone->canTap("playButton"); ++i) phone->press(Key::Back), phone->rest(2);
        ASSERT_TRUE(phone->canTap("playButton")) << phone->whatIsThere();
    }
    // Each page that home leads to, with all its tabs, twice.
    void goRound() {
        const char* missions = phone->canTap("missionsCard") ? "missionsCard" : "qSchoolCard";  // what stands there
        for (const char* place : {missions, "LeaderboardsButton", "friends", "store", "bag", "clubs"}) {
            // Shared by both turns of one place and all its tabs, and new for the next place.
            PageTexts before;
            for (int turn = 0; turn < 2; ++turn) {
                phone->tap(place, 2);
                look(place, before);
                for (const std::string& tab : tabs()) {
                    phone->tap(tab, 2);
                    if (phone->canTap("positiveButton")) phone->tap("positiveButton", 2);  // the rules of a first chat
                    look(place + (": " + tab), before);
                }
                goHome();
            }
        }
    }

    std::optional<Phone> phone;
    int taps = 0;
    std::string seen;  // the windows on the way

private:
    std::vector<std::string> tabs() {
        World::Scope inHand(phone->world);
        std::vector<std::string> names;
        const UIView* view = topView();
        const auto* row = view ? view->node().findBelow<ToggleGroup>() : nullptr;
        if (!row) return names;
        // A tab is known by the text of its label, which is also what tap() gets. Toggles without
        // a label, or whose text can't be tapped now, are left out.
        for (const Toggle* toggle : row->toggles())
            if (const Label* label = toggle->node().findBelow<Label>(); label && phone->canTap(label->text()))
                names.push_back(label->text());
        // The first tab comes once more at the end: A, B, C are tapped as A, B, C, A, so the way
        // back to the first is looked at too.
        if (!names.empty()) names.push_back(names.front());
        return names;
    }
    void look(const std::string& where, PageTexts& before) {
        World::Scope inHand(phone->world);
        EXPECT_GT(before.look(where, *topView()), 2) << where;
    }

    Evenings& before;
    // Must stand before folder, whose initializer asks it for the path.
    World shelf;
    const std::filesystem::path folder = shelf.part<DataFolder>().at("");
};

}

// EVENINGS="3 28 100" looks at the evenings after these days, and lists the windows that come by themselves. To get
// there takes a second for each day. After day 28 comes a Monday: a league is over.
TEST(EveningByTouches, LeadsToTheFirstAimInFiveTaps) {
    const char* wanted = switches::evenings.text();
    std::istringstream days(wanted ? wanted : "3 28");
    Evenings before(allFingers[1], 3);
    // The days have to rise, because one account serves them all: after 28, a 3 would play nothing
    // more and look at the evening after day 28 again.
    for (std::size_t day; days >> day;) {
        SCOPED_TRACE(day);
        engine::LogCapture quiet;
        while (before.days.size() < day && !HasFailure()) before.play();
        NextEvening evening(before);
        // Each window on the way costs one tap. playMatch() adds three, so two windows make 2 + 3
        // = 5, the most allowed below.
        evening.taps = evening.reachHome();
        if (wanted) std::printf("after day %zu: %d windows%s\n", day, evening.taps, evening.seen.c_str());
        EXPECT_LE(evening.taps, 3) << evening.seen;
        evening.playMatch();
        // An ASSERT in playMatch() leaves only that method, so the test has to stop here itself,
        // or giveUp() would start without a match.
        if (HasFatalFailure()) return;
        EXPECT_LE(evening.taps, 5) << evening.seen;
        evening.giveUp();
        evening.goRound();
    }
}
