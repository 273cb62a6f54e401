/*
 * Fills a scrolling list with thirty invented places per division and moves the player up through
 * the player's own division. Turning a page, playing a round and finding the player all go through
 * `show`, which builds the rows anew from `division` and `rank` and hands them to the list;
 * `SamplePlaceRow` then draws one place each. Because `show` replaces the contents of `rows`, a
 * place must be looked up after that call, never kept from before it.
 */
#include <array>

#include "core/text/NumberExtensions.h"
#include "engine/math/Palette.h"
#include "ui/lists/ScrollToUserInList.h"
#include "ui/scrolling/PageTurner.h"
#include "ui/widgets/LabelWidgets.h"
#include "ui/widgets/SpotlightController.h"
#include "ui/widgets/UIToolTipItem.h"
#include "ui/widgets/UIUtil.h"

// The sample page Samples/WidgetsStandings. It plays a season on this device only, to show the widgets that need data
// from a screen.
namespace Game {

namespace {

constexpr int placeCount = 30, divisions = 5, ownDivision = 2;  // divisions count from 0
constexpr int firstRank = 21, climb = 7;                        // `climb`: places gained with each round

// There are a few more names than places, and their number is no multiple of the step between two names. So each name
// stands only once in a division.
constexpr std::array names{"Olu A.",   "Ken",   "Mira",   "Jonas P.", "Aiko",    "Tomás", "Ines",   "Walt",
                           "Priya R.", "Sven",  "Lucía",  "Emre",     "Noor",    "Paul",  "Hana",   "Björn",
                           "Chloe",    "Diego", "Freya",  "Goran",    "Yuki S.", "Ida",   "Kwame",  "Lena",
                           "Mateo",    "Nils",  "Oksana", "Rosa",     "Tariq",   "Uma",   "Vincent"};
constexpr int nameStep = 7;

struct SamplePlace final : ListViewItemData, IScrollToUserItem {
    std::string name;
    int rank = 0, points = 0;
    bool isOwn = false, isShown = true;
    void setAllowDisplay(bool isAllowed) override {
        // The row on the screen, if there is one at the moment, has to be marked dirty or it would
        // go on showing the old state. Without a row the flag alone is enough, as it is read when
        // a row is filled.
        isShown = isAllowed;
        if (item()) item()->isDirty = true;
    }
    bool getAllowDisplay() const override { return isShown; }
};

class SampleStandings final : public Component {
public:
    std::string you, about;  // the player's name, and a text about a player; {0}: rounds
    Ref<ScrollView> standings;
    Ref<ScrollToUserInList> scrollToUserInList;
    Ref<TextCounter> points;
    Ref<PlacementChangeTextController> change;
    Ref<SelectPageSlot> pages;
    Ref<UIToolTipItem> toolTip;
    Ref<SpotlightController> light;
    Event<> onFound;

    void started() override {
        change->setItemDefn();
        points->setAmount(pointsOf(rank));
        turn(0);
    }
    // Adding `divisions` keeps the sum from going below zero when paging back: from division 0, a
    // `by` of -1 gives (0 - 1 + 5) % 5 = 4. This holds for steps down to -5.
    void turn(int by) { show((division + by + divisions) % divisions); }
    void play();
    void find();
    void tellAbout(const SamplePlace& place, Node& beside) const {
        // Gives 9 to 16 rounds, and the same number each time for the same place. Rank 22 in
        // division 2 gives 9 + (154 + 2) % 8 = 13.
        const int rounds = 9 + (place.rank * nameStep + division) % 8;
        toolTip->setData(UIUtil::fill(about, {std::to_string(rounds)}), &beside);
    }

    static void describe(Fields<SampleStandings>& f) {
        f("you", &SampleStandings::you), f("about", &SampleStandings::about);
        f("standings", &SampleStandings::standings);
        f("scrollToUserInList", &SampleStandings::scrollToUserInList);
        f("points", &SampleStandings::points);
        f("change", &SampleStandings::change);
        f("pages", &SampleStandings::pages);
        f("toolTip", &SampleStandings::toolTip);
        f("light", &SampleStandings::light);
        f.event("onFound", &SampleStandings::onFound);
        f.method("turn", &SampleStandings::turn);
        f.method("play", &SampleStandings::play);
        f.method("find", &SampleStandings::find);
    }

private:
    // Takes a rank that counts from 0, so the top place has 30 * 45 + 10 = 1360 points and the
    // last one, at 29, has 55.
    static int pointsOf(int rank) { return (placeCount - rank) * 45 + 10; }
    void show(int newDivision);
    // The return type also declares `SampleList` in the surrounding namespace. The body has to
    // wait until that class is complete, further down.
    class SampleList& list() const;

    // This `rank` counts from 0 and is an index into `rows`, while `SamplePlace::rank` counts from
    // 1 for display. The player therefore starts at index 21, shown as 22.
    int division = ownDivision, rank = firstRank;
    std::vector<std::shared_ptr<SamplePlace>> rows;
};

class SamplePlaceRow final : public ListViewItem<SamplePlace> {
public:
    Ref<Label> rank, title, figure;
    Ref<Graphic> ground;
    // Needs a `SampleStandings` somewhere above this row, since the result of the search is used
    // without a check.
    void tell() { node().findAbove<SampleStandings>()->tellAbout(*data(), figure->node()); }
    static void describe(Fields<SamplePlaceRow>& f) {
        f("rank", &SamplePlaceRow::rank);
        f("title", &SamplePlaceRow::title);
        f("figure", &SamplePlaceRow::figure);
        f("ground", &SamplePlaceRow::ground);
        f.method("tell", &SamplePlaceRow::tell);
    }

private:
    void UpdateImmediateData() override {
        rank->setText(std::to_string(data()->rank));
        title->setText(data()->name);
        figure->setText(toText(data()->points, NumberFormat::Thousands));
        ground->setColor(data()->isOwn ? Palette::dew : Palette::cream);
        ground->node().setActive(data()->isShown);
    }
    void UpdateDirtyData() override { UpdateImmediateData(), OnUpdateComplete(); }
};
class SampleList final : public ListViewController<SamplePlace, SamplePlaceRow> {};

const ComponentClass<SampleStandings> sampleStandingsClass("SampleStandings");
const ComponentClass<SamplePlaceRow> samplePlaceRowClass("SamplePlaceRow");
const ComponentClass<SampleList> sampleListClass("SampleList");

SampleList& SampleStandings::list() const { return *standings->node().get<SampleList>(); }

void SampleStandings::show(int newDivision) {
    division = newDivision;
    pages->setData(division, divisions);
    rows.clear();
    for (int i = 0; i < placeCount; ++i) {
        auto& place = *rows.emplace_back(std::make_shared<SamplePlace>());
        place.isOwn = division == ownDivision && i == rank;
        // The step of 7 walks through the 31 names and `division` shifts the start. In division 2
        // the first places get names 2, 9 and 16, and index 5 wraps around: 37 % 31 = 6.
        place.name = place.isOwn ? you : names[std::size_t(i * nameStep + division) % names.size()];
        place.rank = i + 1;
        place.points = pointsOf(i);
    }
    list().setData(rows, true);
}

// Plays a round. From the top, a new season begins further down.
void SampleStandings::play() {
    // The new rank is worked out from the old one before the exchange, which returns the old one.
    // Successive rounds give 21, 14, 7, 0 and then 21 again; `std::max` would stop a climb at the
    // top if the numbers were changed. The difference shown is 7 for a climb and -21 for a new
    // season.
    const int before = std::exchange(rank, rank == 0 ? firstRank : std::max(rank - climb, 0));
    points->setAmount(pointsOf(rank));
    change->setItemDefn(before - rank);
    show(ownDivision);
    const std::shared_ptr<SamplePlace>& own = rows[std::size_t(rank)];
    Node& copy = list().templates[0].blueprint.instantiate(&node());
    // The row in motion gets its own clone of the place. If it shared the object, hiding `own`
    // below would hide the moving row too.
    copy.get<SamplePlaceRow>()->Setup(std::make_shared<SamplePlace>(*own));
    copy.setActive(false);
    own->isShown = false;  // hidden until it has arrived
    scrollToUserInList->setPreviousRankItem(rows[std::size_t(before)], &copy, &node());
    scrollToUserInList->init(*standings, own);
}

void SampleStandings::find() {
    if (division != ownDivision) show(ownDivision);
    // The items are updated before `position` is read, because `show` may just have set new rows.
    // Half the window's height is then taken off to bring the place to the middle.
    list().UpdateItems();
    const SamplePlace& own = *rows[std::size_t(rank)];
    list()
        .verticalScrollTo(own.position - standings->window().height() / 2, Scrolling::Smoothly, 0.24f)
        .then(this, [this] {
            // By the time the scrolling ends the player may have turned the page or played on, so
            // the place is looked up again instead of being captured. With another division
            // showing, or no item for the place, neither the spotlight nor `onFound` follows.
            const auto* row = division == ownDivision ? rows[std::size_t(rank)]->item() : nullptr;
            if (!row) return;
            light->spotlightOnRect(Element::of(row->node()));
            onFound();
        });
}

}

}
