/*
 * Shows a number that climbs to its target as time passes, and writes the label only when the
 * whole number changes.
 */
#include "ui/widgets/TextCounter.h"

#include "core/text/NumberExtensions.h"
#include "engine/world/World.h"

namespace Game {

namespace {
const ComponentClass<TextCounter> textCounterClass("TextCounter");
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
    // A target of -1 means that no amount has been set.
    if (targetAmount == -1 || targetAmount == currentAmount) return;
    t += world().time.delta;
    // A target of 200 shows 50 after 0.25 seconds; from one second on the target is taken exactly.
    int value = t >= 1 ? targetAmount : int(double(t) * targetAmount);
    if (std::exchange(currentAmount, value) != value && field)
        field->setText(prefix + toText(value, NumberFormat::Thousands) + suffix);
}

}
