#include "ui/widgets/LabelWidgets.h"

#include "core/text/NumberExtensions.h"
#include "engine/describe/Fields.h"
#include "engine/world/World.h"
#include "ui/theme/GameColors.h"

namespace Game {

const ComponentClass<LabelValueCell> labelValueCellClass("LabelValueCell");
const ComponentClass<PlacementChangeTextController> placementChangeTextControllerClass("PlacementChangeTextController");
const ComponentClass<TextCounter> textCounterClass("TextCounter");
const ComponentClass<TurningText> turningTextClass("TurningText");

void PlacementChangeTextController::setItemDefn(std::optional<int> score) {
    auto* label = node().get<Label>();
    if (!label) return;
    int change = score.value_or(0);
    label->setColor(change < 0 ? GameColors::negativePlacement : GameColors::positivePlacement);
    std::string places = std::to_string(std::abs(std::int64_t(change)));
    label->setText(change == 0  ? "--"
                   : change > 0 ? "<sprite name=\"arrowUp\" tint=1> " + places
                                : "<sprite name=\"arrowDown\" tint=1> " + places,
                   Marks::Read);
}

void TextCounter::describe(Fields<TextCounter>& f) {
    f.optional("field", &TextCounter::field);
    f.optional("prefix", &TextCounter::prefix);
    f.optional("suffix", &TextCounter::suffix);
}

void TextCounter::created() {
    if (!field) field = node().get<Label>();
}

TextCounter& TextCounter::setAmount(int amount, bool instant) {
    targetAmount = amount;
    if (instant) t = 1;
    return *this;
}

void TextCounter::update() {
    if (targetAmount == -1 || targetAmount == currentAmount) return;
    t += world().time.delta;
    int value = t >= 1 ? targetAmount : int(double(t) * targetAmount);
    if (std::exchange(currentAmount, value) != value && field)
        field->setText(prefix + toText(value, NumberFormat::Thousands) + suffix);
}

static constexpr Seconds staysFor{5.5}, fadeTime{0.18};

void TurningText::show(std::vector<std::string> newTexts) {
    if (newTexts == texts) return;
    texts = std::move(newTexts), next = 0;
    turns.kill();
    if (!texts.empty()) return write();
    node().get<Label>()->setText("");
}

void TurningText::write() {
    Label& label = *node().get<Label>();
    label.setAlpha(0);
    label.setText(texts[next++ % texts.size()], Marks::Read);
    label.fadeTo(1, fadeTime);
    if (texts.size() > 1) turns = callLater(this, staysFor, [this] { turn(); }).onRealTime();
}

void TurningText::turn() {
    node().get<Label>()->fadeTo(0, fadeTime);
    turns = callLater(this, fadeTime, [this] { write(); }).onRealTime();
}

}
