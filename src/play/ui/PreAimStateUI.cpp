/*
 * Plays the message held in `preShotMessage`, with an optional header, as one chain of tweens in
 * real time. The struct has to be filled before the view is entered: show() reads it, picks the
 * label, and has countDown() or message() build the steps. When the chain completes, finished()
 * empties the struct and tells the state. `textField` is the label that the steps share, so it
 * changes back only in onExitState(), once the chain has been ended. hide() plays the vanishing
 * steps by themselves, as `leaving`, and lets the base class hide the view after that.
 */
#include "play/ui/PreAimStateUI.h"

#include "core/text/Translation.h"
#include "play/ui/BaseGameStateUI.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

namespace {
const ComponentClass<PreAimStateUI> preAimStateUIClass("PreAimStateUI");
constexpr Seconds messageStep = 0.3s;  // a message takes two of them to appear and one to go
constexpr float smallScale = 0.7f;     // from which it grows
constexpr float tieBreakerSize = 80, countDownSize = 128, timesUpSize = 64, timesUpLine = 84;  // units of the letters
constexpr float belowPanels = 208;  // units from a message's usual place: both players' panels stay when a time is up
}

void PreAimStateUI::describe(Fields<PreAimStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("preAimMessage", &PreAimStateUI::preAimMessage);
    f("tieBreakerMessage", &PreAimStateUI::tieBreakerMessage);
    f("preAimHeaderMessage", &PreAimStateUI::preAimHeaderMessage);
    f("preAimHoleParLabel", &PreAimStateUI::preAimHoleParLabel);
    f("preAimHeaderSceneNode", &PreAimStateUI::preAimHeaderSceneNode);
    f("headerTextRect", &PreAimStateUI::headerTextRect);
    f("courseLogoRect", &PreAimStateUI::courseLogoRect);
}

void PreAimStateUI::created() {
    BaseGameStateUI::created();
    if (world().part<Blueprints>().isPreview) return;
    textField = preAimMessage;
    textField.setScale(smallScale);
    MessagePlate(tieBreakerMessage).setAlpha(0);
    // Two of its own widths aside is also where showHeaderMessage() starts the slide.
    moveHeader(2);
}

void PreAimStateUI::updateLogo(const std::string& imageUrl) {
    if (imageUrl.empty()) return;
    courseLogoRect->setImageUrl(imageUrl)
        .then(this,
              [this] {
                  // The picture may arrive after the logo's widget has gone, so the reference is
                  // tested again here.
                  if (courseLogoRect) courseLogoRect->node().setActive(true);
              })
        .ifPossible();  // without a logo the place stays empty
}

bool PreAimStateUI::hasHeader() const {
    return !preShotMessage.headerMessage.empty() && !preShotMessage.headerHoleParLabel.empty();
}
void PreAimStateUI::moveHeader(float widths) {
    preAimHeaderSceneNode->setNudge({widths * preAimHeaderSceneNode->width(), 0});
}

void PreAimStateUI::onEnterState() {
    // A hide that is still under way would end in the base class's hide, and so take away the view
    // that has just been entered again.
    leaving.kill();
    // It has no width yet by which it could stand aside, and would be seen before it comes.
    if (auto* header = preAimHeaderSceneNode->node().get<CanvasGroup>()) header->setAlpha(0);
}

// The label of another widget must get its old look back, so the message's animation is ended first.
void PreAimStateUI::onExitState() {
    sequence.finish();
    if (textField.label != preAimMessage) {
        textField.setAlpha(1);
        textField.setActive(true);
        textField.setScale(1);
        textField = preAimMessage;
    }
    moveHeader(2);
}

void PreAimStateUI::prepareHeader() {
    // A header text alone switches the node on, but the header comes in only if hasHeader() finds
    // the par label filled too. Until then it stands aside, transparent if it has a CanvasGroup.
    preAimHeaderSceneNode->node().setActive(!preShotMessage.headerMessage.empty());
    preAimHeaderMessage->setText(preShotMessage.headerMessage);
    if (!preShotMessage.headerHoleParLabel.empty()) preAimHoleParLabel->setText(preShotMessage.headerHoleParLabel);
}

// The tie-breaker, the countdown and the expired time bring their own look, and the first two also
// replace the text in the struct. The other types keep the text that the mode or state wrote,
// which may be empty.
std::string PreAimStateUI::prepareText() {
    const bool isTieBreaker = preShotMessage.messageType == PreShotMessage::MessageType::closestToPin;
    MessagePlate(tieBreakerMessage).setActive(isTieBreaker);
    if (isTieBreaker) {
        preShotMessage.message = translate("game", "message.closest-to-pin");
        MessagePlate(tieBreakerMessage).fadeTo(this, 1, 0.1s).onRealTime();
        preAimMessage->setTextSize(tieBreakerSize);
    } else if (preShotMessage.messageType == PreShotMessage::MessageType::readySetGo) {
        // countDown() writes its two words itself. This text matters here because show() would
        // take an empty one for no message and finish at once.
        preShotMessage.message = translate("game", "message.ready-set-go");
        preAimMessage->setTextSize(countDownSize);
    } else if (preShotMessage.messageType == PreShotMessage::MessageType::timesUp) {
        preAimMessage->setting.lineHeight = timesUpLine;
        preAimMessage->setTextSize(timesUpSize);
        Element::on(MessagePlate(preAimMessage).node()).setNudge({0, -belowPanels});
    }
    return preShotMessage.message;
}

// The state may be left as soon as it hears that the message is done, so that call comes last.
void PreAimStateUI::show(const ViewPromise& showPromise, bool reverseAnimation) {
    // The view's own plate goes first, because the message may appear in the label of another
    // widget. If it does not, `textField` switches the plate on again below.
    MessagePlate(preAimMessage).setActive(false);
    prepareHeader();
    textField = preShotMessage.externalMessageField ? preShotMessage.externalMessageField : preAimMessage;
    GameplayLayer::setVisible(true);
    const std::string text = prepareText();
    textField.setActive(!text.empty());
    BaseGameStateUI::show(showPromise, reverseAnimation);
    // Without a text there is no chain, so a header is not played either, and the state hears at
    // once that the message is done.
    if (text.empty()) return finished();
    textField.setAlpha(0);
    sequence = preShotMessage.messageType == PreShotMessage::MessageType::readySetGo ? countDown() : message(text);
    sequence.onRealTime().onComplete(this, [this] { finished(); });
}

void PreAimStateUI::finished() {
    // The struct is emptied before the state is told, since the state may react by writing the
    // next message, which a later reset would wipe out. `textField` still holds the label, so an
    // outside one can be restored on exit.
    preShotMessage.reset();
    if (auto* state = dynamic_cast<IStateUIDone*>(gameState.get())) state->uiDone();
}

Sequence PreAimStateUI::countDown() {
    // Half of the hold time goes to each word, less the 0.6 s that it takes to appear. With 3 s
    // that leaves 1.5 - 0.6 = 0.9 s of standing still; the 0.3 s of vanishing come on top. From
    // 1.2 s downwards nothing is left, and the waits below are held at zero.
    const Seconds hold = Seconds(preShotMessage.holdTime * 0.5) - 2 * messageStep;
    textField.label->setText(translate("common", "ready"));
    Sequence steps;
    if (hasHeader()) steps.then(showHeaderMessage());
    steps.then(showMessage()).wait(std::max(hold, Seconds(0))).then(hideMessage());
    // The length so far is the moment when the first word has gone, so the sound starts together
    // with the second. The text is changed in a step of its own, while the label is transparent.
    steps.cue(this, steps.length(), [] { GameSoundManager::play(SoundClipTypes::GP_Go); });
    steps.then(callLater(this, 0s, [this] { textField.label->setText(translate("common", "go-imperative")); }));
    steps.then(showMessage()).wait(std::max(hold, Seconds(0)));
    if (hasHeader()) steps.then(hideHeaderMessage());
    return steps.then(hideMessage());
}

Sequence PreAimStateUI::message(const std::string& text) {
    using enum PreShotMessage::MessageType;
    textField.label->setText(text);
    if (preShotMessage.messageType != luckyShotStart)
        GameSoundManager::play(preShotMessage.messageType == timesUp ? SoundClipTypes::GP_TimerExpired
                                                                     : SoundClipTypes::GP_ShotText);
    Sequence steps;
    if (hasHeader()) steps.then(showHeaderMessage());
    steps.then(showMessage());
    // The chain ends here all the same, so finished() is called as soon as the text has appeared,
    // while the text itself remains for hide() to remove.
    if (preShotMessage.holdTime <= 0) return steps;  // stays until the state is left
    steps.wait(Seconds(preShotMessage.holdTime));
    if (hasHeader()) steps.then(hideHeaderMessage());
    return steps.then(hideMessage());
}

Sequence PreAimStateUI::showMessage() {
    // The fade is over after 0.2 s and the growth after 0.3 s; the wait brings the whole to 0.6 s,
    // which countDown() reckons with.
    return Sequence()
        .then(textField.fadeTo(this, 1, 0.2s))
        .with(textField.scaleTo(this, 1, messageStep))
        .wait(messageStep);
}

Sequence PreAimStateUI::hideMessage() {
    // The fade starts 0.1 s after the shrinking, so that both end together at 0.3 s.
    return Sequence()
        .then(textField.scaleTo(this, smallScale, messageStep))
        .at(0.1s, textField.fadeTo(this, 0, 0.2s))
        .with(MessagePlate(tieBreakerMessage).fadeTo(this, 0, 0.2s));
}

static Tween scale(Object* owner, Node& node, float to, Seconds duration) {
    return tween(
               owner, [&node] { return node.localScale().x; }, to, duration,
               [&node](float now) { node.setLocalScale(Vec3(now)); })
        .ease(Ease::outCubic);
}

// Without a CanvasGroup nothing is seen to change, but the tween still takes its time, so the
// steps after it keep their places in the sequence.
static Tween fade(Object* owner, const Element& element, float to, Seconds duration) {
    const Ref<CanvasGroup> group(element.node().get<CanvasGroup>());
    return tween(
        owner, [group] { return group ? group->alpha() : 0; }, to, duration,
        [group](float now) {
            if (group) group->setAlpha(now);
        });
}

// After two seconds the header comes from the right, and its text and the logo grow on it.
Sequence PreAimStateUI::showHeaderMessage() {
    Node &text = headerTextRect->node(), &logo = courseLogoRect->node();
    Sequence steps;
    // Tweens of no length shrink the text and logo to nothing while the header is still
    // transparent. Otherwise they would slide in at full size.
    steps.at(1s, scale(this, text, 0, 0s)).at(1.1s, scale(this, logo, 0, 0s));
    steps.cue(this, 2s, [] { GameSoundManager::play(SoundClipTypes::Golf_UI_Tournament_CourseNameOn); });
    steps.at(2s, fade(this, *preAimHeaderSceneNode, 1, 0.1s));
    steps.at(2s, tween(this, 2.0f, 0.0f, 0.4s, [this](float widths) { moveHeader(widths); }).ease(Ease::outCubic));
    steps.at(2.3s, scale(this, text, 1, 0.5s)).at(2.4s, scale(this, logo, 1, 0.6s));
    // The logo is the last to finish, at 2.4 + 0.6 = 3 s. With this pause the message itself
    // follows 3.2 s after the start.
    return steps.wait(0.2s);
}

// The header fades where it stands; onExitState() moves it aside again for the next time.
Sequence PreAimStateUI::hideHeaderMessage() {
    Sequence steps;
    steps.then(scale(this, courseLogoRect->node(), 0, 0.2s)).with(scale(this, headerTextRect->node(), 0, 0.2s));
    steps.then(fade(this, *preAimHeaderSceneNode, 0, 0.1s));
    return steps;
}

void PreAimStateUI::hide(const ViewPromise& hidePromise, bool reverseAnimation) {
    leaving = hideMessage();
    leaving.onRealTime().onComplete(
        this, [this, hidePromise, reverseAnimation] { BaseGameStateUI::hide(hidePromise, reverseAnimation); });
}

}
