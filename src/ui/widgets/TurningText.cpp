/*
 * Lets a list of texts take turns on the label of its node. `write` fades a text in and books
 * `turn`, which fades it out and books `write` again, so `turns` holds the one call that keeps
 * this going.
 */
#include "ui/widgets/TurningText.h"

namespace Game {

static const ComponentClass<TurningText> turningTextClass("TurningText");

static constexpr Seconds staysFor{5.5}, fadeTime{0.18};

void TurningText::show(std::vector<std::string> newTexts) {
    if (newTexts == texts) return;
    texts = std::move(newTexts), next = 0;
    // A pending `write` must not outlive its texts: with an empty list, its remainder would divide
    // by zero.
    turns.kill();
    if (!texts.empty()) return write();
    node().get<Label>()->setText("");
}

void TurningText::write() {
    Label& label = *node().get<Label>();
    label.setAlpha(0);
    // `next` just counts on, and the remainder picks the text: with 3 texts, 3 % 3 = 0 brings the
    // first one again.
    label.setText(texts[next++ % texts.size()], Marks::Read);
    label.fadeTo(1, fadeTime);
    if (texts.size() > 1) turns = callLater(this, staysFor, [this] { turn(); }).onRealTime();
}

void TurningText::turn() {
    node().get<Label>()->fadeTo(0, fadeTime);
    turns = callLater(this, fadeTime, [this] { write(); }).onRealTime();
}

}
