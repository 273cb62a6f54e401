/*
 * Fills the slides of the messages of the day with text, button, remaining time and either a
 * picture or a web page. The base setData stores the message, so the derived versions call it
 * first and then read motdData. The web slide may also borrow the game's music setting: setData
 * remembers it, the switch changes it, and close puts it back.
 */
#include "features/news/motd/MOTDSlides.h"

#include "core/AnalyticsServiceApi.h"
#include "core/events/Hear.h"
#include "core/text/Translation.h"
#include "core/time/TimeUtil.h"
#include "engine/interface/ScrollView.h"
#include "features/news/motd/ShownMessages.h"
#include "net/PeriodicPing.h"
#include "presentation/audio/SoundManager.h"

namespace Game {

static const ComponentClass<MOTDImageSlideController> motdImageSlideClass("MOTDImageSlideController");
static const ComponentClass<MOTDWebViewSlideController> motdWebViewSlideClass("MOTDWebViewSlideController");

void MOTDSlide::describe(Fields<MOTDSlide>& f) {
    f("titleText", &MOTDSlide::titleText), f("slideText", &MOTDSlide::slideText);
    f("timerText", &MOTDSlide::timerText), f("timer", &MOTDSlide::timer);
    f("button", &MOTDSlide::button), f("buttonText", &MOTDSlide::buttonText);
    f.method("press", &MOTDSlide::press);
}

static void showText(Label& label, const std::string& text) {
    label.node().setActive(!text.empty());
    label.setText(text);
}

void MOTDSlide::setData(std::shared_ptr<MOTDMessageItem> motd) {
    motdData = std::move(motd);
    showText(*titleText, motdData->localizedHeader());
    showText(*slideText, motdData->localizedBody());
    // The body has to lie beneath a ScrollView in the blueprint, as the result is used unchecked.
    // With no text that whole view is hidden, not just the label.
    slideText->node().findAbove<ScrollView>()->node().setActive(!slideText->isEmpty());
    button->node().setActive(!motdData->link.empty() && !isSoldOut(motdData->link, "no_button"));
    buttonText->setText(motdData->modalButtonText.empty() ? translate("common", "button-continue")
                                                          : motdData->localizedModalButtonText());
    // updateTimer reads purgeTime without a check, so it may run only when this holds.
    const bool endsSoon = motdData->purgeTime && motdData->showPurgeTime;
    timer->setActive(endsSoon);
    if (!endsSoon) return;
    // Called once by hand, so that the label is right before the first ping arrives.
    updateTimer();
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) { updateTimer(); });
}

void MOTDSlide::updateTimer() {
    const std::string left = TimeUtilFormatter::timeRemainingFormat(*motdData->purgeTime - TimeUtil::now());
    timerText->setText(translate("common", "timeRemaining-formatted", {{"timeRemaining", left}}));
}

void MOTDImageSlideController::describe(Fields<MOTDImageSlideController>& f) {
    f.inherit<MOTDSlide>();
    f("webImage", &MOTDImageSlideController::webImage), f("picture", &MOTDImageSlideController::picture);
}

void MOTDImageSlideController::setData(std::shared_ptr<MOTDMessageItem> motd) {
    // The parameter is moved from here, so motdData must be used below.
    MOTDSlide::setData(std::move(motd));
    picture->setActive(!motdData->imageURL.empty());
    if (!motdData->imageURL.empty()) webImage->setImageUrl(motdData->imageURL).ifPossible();
}

void MOTDWebViewSlideController::describe(Fields<MOTDWebViewSlideController>& f) {
    f.inherit<MOTDSlide>();
    f("webView", &MOTDWebViewSlideController::webView);
    f("musicSettings", &MOTDWebViewSlideController::musicSettings);
    f("musicToggle", &MOTDWebViewSlideController::musicToggle);
}

void MOTDWebViewSlideController::setData(std::shared_ptr<MOTDMessageItem> motd) {
    MOTDSlide::setData(std::move(motd));
    const auto* sounds = SoundManager::instance();
    const bool hasSwitch = motdData->disableSound && sounds;
    musicSettings->setActive(hasSwitch);
    if (hasSwitch) {
        // Read before the switch gets its callback, so it is the state from before the player's
        // changes.
        wasMusicOn = sounds->isMusicOn();
        musicToggle->setState(*wasMusicOn);
        musicToggle->create([this](bool isOn) { onMusicToggled(isOn); });
    }
    webView->load(motdData->webViewURL);
}

// A page that could not be fetched is asked for again.
void MOTDWebViewSlideController::becameCurrent() {
    if (webView->hasFailed()) webView->load(motdData->webViewURL);
}

void MOTDWebViewSlideController::onMusicToggled(bool isOn) {
    // Changes the music of the whole game, not just of this slide, and so close has to undo it.
    SoundManager::instance()->setMusicState(isOn);
    AnalyticsUtils::post("change-settings", {{"SETTING", "music"}, {"ACTION", isOn ? "music_on" : "music_off"}});
}

void MOTDWebViewSlideController::close() {
    auto* sounds = SoundManager::instance();
    // Emptying the value makes a second call do nothing. If dismiss has restored the music and the
    // player then changes it elsewhere, the later call from destroyed leaves that choice alone.
    const auto before = std::exchange(wasMusicOn, {});
    if (before && sounds && sounds->isMusicOn() != *before) sounds->setMusicState(*before);
}

void MOTDWebViewSlideController::destroyed() {
    // Restores the music also when the slide is destroyed without the window having been
    // dismissed.
    close();
    MOTDSlide::destroyed();
}

}
