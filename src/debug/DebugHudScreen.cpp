/*
 * Builds the testers' menu from the buttons registered in DebugButtons and runs them. While it
 * loads, it picks the buttons that are wanted at that moment, makes a tab and a card of rows per
 * heading, and shows one of the headings. A press hands the text of the shared field to the
 * button's action and writes the outcome of its promise into the row. The text and the chosen
 * heading are kept in the world and not in the screen, so they are there again at the next
 * opening.
 */
#include "debug/DebugHudScreen.h"

#include "engine/blueprint/States.h"
#include "engine/interface/Button.h"
#include "physics/shots/GolfGameSettings.h"
#include "play/modes/GameModeManager.h"
#include "ui/views/ViewExample.h"

namespace Game {

namespace {

const ComponentClass<DebugRow> debugRowClass("DebugRow");
const ComponentClass<DebugHudScreen> debugHudScreenClass("DebugHudScreen");
const ViewExample debugHudExample(debugHudScreen);

// What the menu remembers from the last time that it was open.
struct DebugHudMemory {
    std::string text, heading;
};

const std::string shotsHeading = "Shots";
using Switch = bool GolfGameSettings::DebugSettings::*;
// Each line becomes a row with a toggle in addSwitches. A pointer to member names a setting
// without an object, so one loop can read and write them all.
constexpr std::pair<const char*, Switch> shotSwitches[] = {
    {"No curl", &GolfGameSettings::DebugSettings::disableCurl},
    {"Always the power that was aimed", &GolfGameSettings::DebugSettings::disablePower},
    {"Always straight", &GolfGameSettings::DebugSettings::disableAccuracy},
    {"Keep the preview line", &GolfGameSettings::DebugSettings::leaveShotPreviewLine},
    {"Most curl and spin", &GolfGameSettings::DebugSettings::maxAttribs},
};

}

// --- the button that opens the menu

// A strip in the upper corner. The heads of all screens begin 40 units lower, so it covers none of them.
class DebugHudButton final : public Component {
public:
    void open() { DebugHudScreen::open(); }
    static void describe(Fields<DebugHudButton>& f) { f.method("open", &DebugHudButton::open); }
};
static const ComponentClass<DebugHudButton> debugHudButtonClass("DebugHudButton");

// --- rows

void DebugRow::describe(Fields<DebugRow>& f) { f("title", &DebugRow::title), f("answer", &DebugRow::answer); }
void DebugRow::say(const std::string& text, bool isError) {
    answer->setText(text);
    answer->setColor(isError ? Palette::hazard : Palette::moss);
    // An empty text switches the label's node off instead of leaving an empty label.
    answer->node().setActive(!text.empty());
}

// --- the screen

void DebugHudScreen::describe(Fields<DebugHudScreen>& f) {
    using S = DebugHudScreen;
    f.inherit<UIScreen>();
    f("textForButtons", &S::textForButtons), f("headings", &S::headings), f("cards", &S::cards);
    f("headingTab", &S::headingTab), f("rowsCard", &S::rowsCard);
    f("buttonRow", &S::buttonRow), f("switchRow", &S::switchRow);
}

void DebugHudScreen::open() {
    // A second press must not put another menu on the layer.
    if (!UIManager::viewOn(LayerType::Debug)) openWindow(debugHudScreen);
}

Promise<> DebugHudScreen::onBackButton() {
    dismiss();
    return Promise<>::resolved();
}

void DebugHudScreen::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    auto& memory = world().part<DebugHudMemory>();
    // Put in silently and before the subscription, so that restoring the text doesn't count as a
    // change.
    textForButtons->setTextSilently(memory.text);
    textForButtons->onValueChanged.subscribe(this, [&memory](const std::string& text) { memory.text = text; });
    std::vector<const DebugButtons::Entry*> wanted;
    std::set<std::string> names;
    const bool isInRound = GameModeManager::getCurrentGameMode() != nullptr;
    if (isInRound) names.insert(shotsHeading);
    // An entry without a condition is wanted at any time. The conditions are asked here, while the
    // menu loads, and an entry that is refused adds no heading.
    for (auto& entry : world().part<DebugButtons>().all())
        if (!entry.isWanted || entry.isWanted()) wanted.push_back(&entry), names.insert(entry.heading);
    // The set is sorted, and making the cards in its order sorts the tabs too, for example Places,
    // Round, Shots. Left to addSwitches and addButton, Shots would come first.
    for (auto& name : names) rowsOf(name);
    if (isInRound) addSwitches();
    for (auto* entry : wanted) addButton(*entry);
    // Has to wait until all rows are in, since the line is taken from the last one.
    for (auto& [name, heading] : all)  // lines only stand between rows
        if (!heading.rows->children().empty()) heading.rows->children().back()->child("hairline")->setActive(false);
    // The remembered heading may have no buttons now: if it was Round and only Places is left,
    // Places is chosen and remembered instead. Without names there is no first one to take, so the
    // old heading is passed on and stays remembered.
    choose(names.contains(memory.heading) || names.empty() ? memory.heading : *names.begin());
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// Closes the menu when a button opens a screen, because the tester wants to see that.
void DebugHudScreen::afterLoad() {
    UIScreen::afterLoad();
    // The Debug layer isn't among them, so a view that loads there doesn't close the menu.
    for (LayerType below : {LayerType::Screen, LayerType::Gameplay, LayerType::Popups})
        UIManager::instance()->getUILayer(below)->onViewBeginLoad.subscribe(this, [this](UIView*) { goElsewhere(); });
}
void DebugHudScreen::goElsewhere() {
    // Several views can begin to load one after the other. Once the menu is leaving, the later
    // ones change nothing.
    if (!isLeaving(*this)) dismiss();
}

// Makes the tab and the card of a heading at the first call and returns the same card afterwards.
// A new entry of the map has no rows yet, which is how a new heading is known.
Node& DebugHudScreen::rowsOf(const std::string& name) {
    Heading& heading = all[name];
    if (heading.rows) return *heading.rows;
    heading.tab = headingTab.instantiate(headings.get());
    heading.tab->findBelow<Label>(Inactive::Include)->setText(name);
    // The name is copied into the handler, because the parameter is a reference that may be gone
    // when the tab is clicked.
    heading.tab->get<Button>()->onClick.subscribe(this, [this, name] { choose(name); });
    return *(heading.rows = rowsCard.instantiate(cards.get()));
}

void DebugHudScreen::choose(const std::string& name) {
    world().part<DebugHudMemory>().heading = name;
    for (auto& [each, heading] : all) {
        setState(*heading.tab, each == name ? "selected" : "");
        heading.rows->setActive(each == name);
    }
}

void DebugHudScreen::addSwitches() {
    for (auto& [text, member] : shotSwitches) {
        Node& row = switchRow.instantiate(&rowsOf(shotsHeading));
        row.findBelow<Label>(Inactive::Include)->setText(text);
        auto& toggle = *row.findBelow<Toggle>(Inactive::Include);
        // Shows the present value before anyone listens, so that building the row writes nothing
        // back.
        toggle.setOnSilently(GolfGameSettings::instance()->debugSettings.*member);
        toggle.onValueChanged.subscribe(
            this, [member = member](bool isOn) { GolfGameSettings::instance()->debugSettings.*member = isOn; });
    }
}

void DebugHudScreen::addButton(const DebugButtons::Entry& entry) {
    Node& node = buttonRow.instantiate(&rowsOf(entry.heading));
    const Ref<DebugRow> row = node.get<DebugRow>();
    row->title->setText(entry.button.text);
    // The handler keeps its own copy of the button and needs nothing of the entry later.
    node.get<Button>()->onClick.subscribe(this, [this, row, button = entry.button] { press(row, button); });
}

void DebugHudScreen::press(const Ref<DebugRow>& row, const DebugButtonData& button) {
    auto& pressed = *row->node().get<Button>();
    pressed.setWorking(true);
    row->say("...");
    // An action may throw at once or reject later. Turning the throw into a rejected promise sends
    // both the same way, so the row shows the message and the button is freed in either case.
    Promise<std::string> answer = [&] {
        try {
            return button.action(textForButtons->text());
        } catch (...) {
            return Promise<std::string>::rejected(Failure::current());
        }
    }();
    // An action with nothing to tell resolves with an empty text, which would hide the answer, so
    // the row says Done instead.
    answer.then(row.get(), [row](const std::string& text) { row->say(text.empty() ? "Done" : text); })
        .catchError(row.get(),
                    [row](const Failure& failure) {
                        const std::string why = failure.message();
                        row->say(why.empty() ? "It did not work" : why, true);
                    })
        .finally(row.get(), [row] { row->node().get<Button>()->setWorking(false); });
}

}
