/*
 * Fades a box of advice in and out, and keeps in the preferences which gestures the player has
 * learned. The box's node is active from the start of show until the fade of hide has ended.
 */
#include "play/ui/TutorialBox.h"

#include "engine/describe/Enumeration.h"
#include "engine/files/Preferences.h"
#include "engine/world/World.h"
#include "ui/theme/UISounds.h"

namespace Game {

static const ComponentClass<TutorialBox> tutorialBoxClass("TutorialBox");

void TutorialBox::describe(Fields<TutorialBox>& f) {
    f("body", &TutorialBox::body);
    f.optional("hint", &TutorialBox::hint);
    f.optional("onEnterSFXClip", &TutorialBox::onEnterSFXClip);
}

void TutorialBox::created() { frameCanvas = node().getOrAdd<CanvasGroup>(); }

void TutorialBox::setBodyText(const std::string& text) { body->setText(text); }
void TutorialBox::setHintText(const std::string& text) {
    if (hint) hint->setText(text);
}

Promise<> TutorialBox::show() {
    // A running hide has to end first: its completion switches the node off, which would undo the
    // next line if it came later.
    fade.finish();
    node().setActive(true);
    UISounds::playSfx(onEnterSFXClip);
    Promise<> shown;
    fade = frameCanvas->fadeTo(1, showTime).onComplete([shown] { shown.resolve(); });
    return shown;
}

Promise<> TutorialBox::hide() {
    Promise<> hidden;
    fade = frameCanvas->fadeTo(0, hideTime).onComplete([this, hidden] {
        node().setActive(false);
        hidden.resolve();
    });
    return hidden;
}

static Preferences& kept() { return World::current().part<Preferences>(); }
// The key is built from the enumerator's text, so a change of that text makes the device forget
// the gesture.
static std::string keyOf(Gesture gesture) { return std::string(enumText(gesture)) + "Learned"; }

bool isLearned(Gesture gesture) { return kept().has(keyOf(gesture)); }

void learn(Gesture gesture) {
    if (isLearned(gesture)) return;
    kept().set(keyOf(gesture), std::int64_t(1));
    kept().save();
}

}
