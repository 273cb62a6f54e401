/*
 * Lets the player pick one of several texts. TextDropdown keeps the texts and the chosen index; a
 * tap on its button makes a TextDropdownList from a blueprint, which fills its rows, places its
 * card and fades in. A tap on a row closes the list and sends the index back, where it is stored,
 * shown and passed on through onValueChanged.
 */
#include "ui/widgets/TextDropdown.h"

#include "engine/blueprint/States.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Group.h"
#include "ui/views/UIView.h"

namespace Game {

static const ComponentClass<TextDropdownList> textDropdownListClass("TextDropdownList");
static const ComponentClass<TextDropdown> textDropdownClass("TextDropdown");

// --- the list

void TextDropdownList::describe(Fields<TextDropdownList>& f) {
    f("card", &TextDropdownList::card);
    f("scroll", &TextDropdownList::scroll);
    f("rows", &TextDropdownList::rows);
    f("row", &TextDropdownList::row);
    f.method("close", &TextDropdownList::close);
}

void TextDropdownList::show(const std::vector<std::string>& texts, int chosen, const Element& opener) {
    constexpr float gap = 8, distance = 48;  // units to the opener, and to the edge of the screen
    constexpr float leastWidth = 480;
    Node* chosenRow = nullptr;
    for (int i = 0; i < int(texts.size()); ++i) {
        Node& made = row.instantiate(rows.get());
        made.findBelow<Label>()->setText(texts[std::size_t(i)]);
        made.getOrAdd<Button>().onClick.subscribe(this, [this, i] {
            close();
            onChosen(i);
        });
        if (i == chosen) setState(made, "selected"), chosenRow = &made;
    }
    // The new rows need a layout before their height can be measured below.
    card->layOutNow();
    const Rect from = opener.worldRect(), screen = Element::on(card->canvas()->node()).worldRect();
    const float below = from.min.y - gap - screen.min.y - distance, above = screen.max.y - distance - from.max.y - gap;
    // The height the card would need to show all rows: its frame, which is the card without the
    // scroll window, plus the rows. Rows of 600 in a card of 500 with a window of 440 need 660.
    const float whole = Element::on(*rows).height() + card->height() - scroll->window().height();
    // Below is preferred if the list fits there or has at least as much room as above. With 660
    // needed, 400 below and 700 above, it opens above; with 300 above, it opens below and is cut
    // to 400.
    const bool isBelow = whole <= below || below >= above;
    const Element& around = *card->parent();
    const float width = std::max(from.width(), leastWidth);
    const float left = std::clamp(from.min.x, screen.min.x + distance, screen.max.x - distance - width);
    const Vec3 corner = around.node().toLocal({left, isBelow ? from.min.y - gap : from.max.y + gap, 0});
    card->setAnchors(Vec2(0.5f), Vec2(0.5f));
    // The pivot lies on the edge facing the opener, so the card grows away from it.
    card->setPivot({0, isBelow ? 1.0f : 0.0f});
    card->setSizeDelta({width, std::min(whole, isBelow ? below : above)});
    card->setAnchoredPosition(Vec2(corner) - around.rect().center());
    // The card has its final size only now, and scrolling to the chosen row depends on it.
    card->layOutNow();
    if (chosenRow) scroll->bringIntoView(Element::on(*chosenRow), Seconds(0));
    auto& group = node().getOrAdd<CanvasGroup>();
    group.setAlpha(0);
    group.fadeTo(1, 0.18s);
}

void TextDropdownList::close() { node().destroy(); }

// --- what opens it

void TextDropdown::describe(Fields<TextDropdown>& f) {
    f("label", &TextDropdown::label);
    f.event("onValueChanged", &TextDropdown::onValueChanged);
    f.optional("tellsAgain", &TextDropdown::tellsAgain);
}

void TextDropdown::created() {
    node().getOrAdd<Button>().onClick.subscribe(this, [this] { open(); });
}
void TextDropdown::disabled() {
    // The list hangs under the view or canvas, not under this node, so it has to be closed
    // explicitly.
    if (opened) opened->close();
}

void TextDropdown::setOptions(std::vector<std::string> newTexts, int newChosen) {
    texts = std::move(newTexts);
    setValueSilently(newChosen);
}

void TextDropdown::setValueSilently(int index) {
    // Keeps the index within the texts: 7 of three texts becomes 2. Without texts it is 0, and the
    // label is emptied instead of reading a text.
    chosen = std::clamp(index, 0, std::max(int(texts.size()) - 1, 0));
    label->setText(texts.empty() ? "" : texts[std::size_t(chosen)]);
}

void TextDropdown::open() {
    // One list at a time, and none without texts.
    if (opened || texts.empty()) return;
    UIView* view = node().findAbove<UIView>();  // code that follows its touches also follows those of the list
    Element& own = Element::on(node());
    Node& over = view ? view->node() : own.canvas()->node();
    opened = Blueprint::load(world(), "Kit/TextDropdownList")->instantiate(&over).get<TextDropdownList>();
    opened->onChosen.subscribe(this, [this](int index) {
        // Choosing the same text again changes nothing, so it is reported only on request.
        if (index == chosen && !tellsAgain) return;
        setValueSilently(index);
        onValueChanged(index);
    });
    opened->show(texts, chosen, own);
}

}
