/*
 * Plays the messages around a watched shot as timed sequences on four labels. A message before the
 * shot swells, settles, holds and shrinks away; the result and distance after it fade in and out
 * together. Each kind has its own sequence, which is killed before a new one starts, and leaving
 * the state kills both and empties the labels.
 */
#include "play/ui/WatchModeUI.h"

#include "core/text/Translation.h"
#include "engine/blueprint/Blueprint.h"

namespace Game {

static const ComponentClass<WatchModeUI> watchModeUIClass("WatchModeUI");

void WatchModeUI::describe(Fields<WatchModeUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("watchModeMsg", &WatchModeUI::watchModeMsg);
    f("bottomText", &WatchModeUI::bottomText);
    f("shotResultMessage", &WatchModeUI::shotResultMessage);
    f("shotDistance", &WatchModeUI::shotDistance);
    f.optional("mainButton", &WatchModeUI::mainButton);
}

void WatchModeUI::created() {
    BaseGameStateUI::created();
    // In a preview the labels keep the texts they came with.
    if (!world().part<Blueprints>().isPreview) cleanUp();
}

Label* WatchModeUI::getMainButtonText() const {
    // The button may be hidden when a mode sets its text, so inactive nodes are searched too.
    return mainButton ? mainButton->node().findBelow<Label>(Inactive::Include) : nullptr;
}

void WatchModeUI::setWatchInfo(const SocialUserInfo& socialUserInfo) {
    MessagePlate(bottomText).setText(translate("game", "watch.watching-player", {{"name", socialUserInfo.name}}));
}

void WatchModeUI::showPreShotMessage(const PreShotMessage& shotMessage) {
    constexpr float small = 0.7f, large = 1.2f;
    preShotSequence.kill();
    const MessagePlate plate(watchModeMsg);
    plate.setText(shotMessage.message);
    plate.setAlpha(0);
    plate.setScale(small);
    Sequence steps;
    steps.then(plate.scaleTo(this, large, SHOW_HIDE_MESSAGE_LENGTH)).with(plate.fadeTo(this, 1, HIDE_DURATION));
    steps.then(plate.scaleTo(this, 1, SHOW_HIDE_MESSAGE_LENGTH));
    // The hold time counts the fade-out's length as part of it, and a short one cannot make the
    // wait negative. A hold of 2 seconds waits 1.8.
    steps.wait(std::max(Seconds(shotMessage.holdTime) - HIDE_DURATION, Seconds(0)));
    const Seconds leaves = steps.length();
    steps.then(plate.scaleTo(this, small, HIDE_DURATION));
    // The text stays opaque for the first half of the shrinking and fades in the second. With a
    // hold of 2 seconds, shrinking starts at 2.4, fading at 2.5, and both end at 2.6.
    steps.at(leaves + HIDE_DURATION / 2, plate.fadeTo(this, 0, HIDE_DURATION / 2));
    preShotSequence = steps.onRealTime();
}

Promise<> WatchModeUI::showPostShotMessage(const Promise<>& watchModePromise, const PostShotMessage& shotMessage) {
    postShotSequence.kill();
    MessagePlate(watchModeMsg).setAlpha(0);
    const MessagePlate result(shotResultMessage), distance(shotDistance);
    result.setText(shotMessage.resultMessage);
    distance.setText(shotMessage.distanceMessage);
    result.setAlpha(0);
    distance.setAlpha(0);
    // The message stays at least until it has fully faded in, and a little longer. A hold of 2
    // seconds starts the fade-out at 2.1; a hold of 0 starts it at 0.3, after a fade-in of 0.2.
    const Seconds leaves = std::max(Seconds(shotMessage.holdTime), HIDE_DURATION) + HIDE_DURATION / 2;
    Sequence steps;
    steps.then(result.fadeTo(this, 1, HIDE_DURATION)).with(distance.fadeTo(this, 1, HIDE_DURATION));
    steps.at(leaves, result.fadeTo(this, 0, HIDE_DURATION / 2));
    steps.at(leaves, distance.fadeTo(this, 0, HIDE_DURATION / 2));
    postShotSequence = steps.onRealTime();
    // The callback keeps its own copy of the promise, so the caller's reference need not outlive
    // this call.
    postShotSequence.onComplete(this, [watchModePromise] { watchModePromise.resolve(); });
    return watchModePromise;
}

void WatchModeUI::forceRemoveMessage() {
    if (!preShotSequence.isActive() || !postShotSequence.isActive()) return;
    preShotSequence.finish();
    postShotSequence.finish();
}

void WatchModeUI::cleanUp() {
    preShotSequence.kill();
    postShotSequence.kill();
    for (auto& label : {watchModeMsg, bottomText, shotResultMessage, shotDistance}) MessagePlate(label).setText("");
}

}
