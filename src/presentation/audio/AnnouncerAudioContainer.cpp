/*
 * Keeps an on-screen badge in step with the radio's announcer. Loading sets the resting look and
 * calls updateUI without a fade; after that, each ping and each change of the announcer's state
 * calls it again. updateUI reads the radio afresh, fades the whole badge in or out, and picks one
 * of three looks: muted, loading or heard. It may run as often as it likes, since the mic and the
 * rings remember what they were last told and start nothing twice. toggleMute changes only the
 * radio, and the badge follows at its next update.
 */
#include "assets/WebImage.h"
#include "core/events/Hear.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "net/PeriodicPing.h"
#include "presentation/audio/RadioManager.h"
#include "ui/views/UIView.h"

namespace Game {

// Shows who speaks on the radio, and how well the sound comes through. Hidden without an announcer.
class AnnouncerAudioContainer : public UIView {
public:
    Ref<CanvasGroup> container;
    Ref<Label> announcerNameField, flavorText;  // or none
    Ref<WebImage> announcerWebImage;            // or none
    Ref<Picture> mic, loaderIcon;
    Ref<Picture> disabledIcon;           // or none
    std::vector<Ref<Picture>> ellipses;  // that pulse outwards

    void toggleMute();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    void beginUnload(const ViewPromise& unloadPromise) override;
    static void describe(Fields<AnnouncerAudioContainer>& f);

private:
    static constexpr float ELLIPSE_ANIMATION_LENGTH = 1, MIC_MIN_SIZE = 0.75f;  // seconds; scale

    void updateUI(Seconds fade);
    void setMicIconState(bool active);
    void showEllipses();
    void disableVisualizer();
    void pulse(float time);

    // valTween holds either the endless loop of the rings or the short fade that ends it.
    // containerTween holds only the fade-out of the whole badge, so while it is active the badge
    // is on its way out; the fade-in is not stored.
    Tween valTween, containerTween;
    Sequence micTween;
    // What the mic and the rings were last told, compared in setMicIconState, showEllipses and
    // disableVisualizer.
    bool micActive = false, isPulsing = false;
};

static const ComponentClass<AnnouncerAudioContainer> announcerAudioContainer("AnnouncerAudioContainer");

static constexpr Seconds containerFades = 0.3s;
static constexpr float ringsApart = 0.3f;  // seconds from one ring that pulses to the next

// Takes an empty reference too, because disabledIcon is optional.
static void setShown(const Ref<Picture>& picture, bool isShown) {
    if (picture) picture->node().setActive(isShown);
}

void AnnouncerAudioContainer::describe(Fields<AnnouncerAudioContainer>& f) {
    f.inherit<UIView>();
    f("container", &AnnouncerAudioContainer::container);
    f.optional("announcerNameField", &AnnouncerAudioContainer::announcerNameField);
    f.optional("flavorText", &AnnouncerAudioContainer::flavorText);
    f.optional("announcerWebImage", &AnnouncerAudioContainer::announcerWebImage);
    f("mic", &AnnouncerAudioContainer::mic);
    f.optional("disabledIcon", &AnnouncerAudioContainer::disabledIcon);
    f("loaderIcon", &AnnouncerAudioContainer::loaderIcon);
    f("ellipses", &AnnouncerAudioContainer::ellipses);
    f.method("toggleMute", &AnnouncerAudioContainer::toggleMute);
}

void AnnouncerAudioContainer::beginLoad(const ViewPromise& loadPromise, const ViewData& data,
                                        const ViewData& restoreState) {
    // At time 0 every ring has a share of 0, which makes it fully transparent and half its size.
    pulse(0);
    mic->node().setLocalScale({MIC_MIN_SIZE, MIC_MIN_SIZE, 1});
    setShown(loaderIcon, false);
    updateUI(Seconds(0));
    UIView::beginLoad(loadPromise, data, restoreState);
}

void AnnouncerAudioContainer::afterLoad() {
    UIView::afterLoad();
    // The ping serves as a clock: updateUI asks for the streaming status itself, so a change that
    // comes without an announcer event still shows at the next ping.
    hear<PeriodicPingEvent>(this, [this](const PeriodicPingEvent&) {
        if (node().isActive()) updateUI(containerFades);
    });
    if (auto* radio = RadioManager::instance())
        radio->onAnnouncerStateChange.subscribe(this, [this] { updateUI(containerFades); });
}

void AnnouncerAudioContainer::beginUnload(const ViewPromise& unloadPromise) {
    // The loop of the rings has no end of its own, and the end of a fade-out would still switch
    // the container off.
    valTween.kill();
    containerTween.kill();
    if (auto* radio = RadioManager::instance()) radio->onAnnouncerStateChange.unsubscribe(this);
    UIView::beginUnload(unloadPromise);
}

void AnnouncerAudioContainer::toggleMute() {
    if (auto* radio = RadioManager::instance()) radio->setAnnouncerState(!radio->isAnnouncerOn());
}

void AnnouncerAudioContainer::updateUI(Seconds fade) {
    const auto* radio = RadioManager::instance();
    Node& shown = container->node();
    if (!radio || !radio->isMicHot() || !radio->radioAnnouncerData) {
        // A fade-out that already runs is left alone; otherwise each ping would start it anew and
        // put off the moment when the container is switched off.
        if (shown.isActive() && !containerTween.isActive())
            containerTween = container->fadeTo(0, fade).onComplete([this] { container->node().setActive(false); });
        return;
    }
    // The container stays active until its fade-out ends, so the second test catches an announcer
    // who comes back during the fade. With the badge already up, this block is skipped and the
    // fade-in is not started again.
    if (!shown.isActive() || containerTween.isActive()) {
        const RadioAnnouncerData& announcer = *radio->radioAnnouncerData;
        if (announcerNameField) announcerNameField->setText(announcer.name);
        if (flavorText) flavorText->setText(announcer.flavorText);
        if (announcerWebImage) announcerWebImage->setImageUrl(announcer.imageUrl).ifPossible();
        // Must come before the container is shown, or the end of the old fade-out would switch it
        // off again.
        containerTween.kill();
        shown.setActive(true);
        container->fadeTo(1, fade);
    }
    // An announcer who is off gives only the disabled icon; one who is on with a status below
    // Orange gives only the loader; from Orange upwards the mic and the rings show.
    const bool isOn = radio->isAnnouncerOn(),
               isHeard = isOn && radio->player().GetStreamingStatus() >= StreamingStatus::Orange;
    setShown(disabledIcon, !isOn);
    setShown(loaderIcon, isOn && !isHeard);
    setShown(mic, isHeard);
    setMicIconState(isHeard);
    if (isHeard)
        showEllipses();
    else
        disableVisualizer();
}

void AnnouncerAudioContainer::setMicIconState(bool active) {
    // Stores the new state and leaves if it is the old one, so repeated updates don't restart the
    // movement.
    if (std::exchange(micActive, active) == active) return;
    auto scaleTo = [this](float from, float to, Seconds duration, Ease ease) {
        return tween(this, from, to, duration,
                     [this](float scale) {
                         mic->node().setLocalScale({scale, scale, 1});
                     })
            .ease(ease);
    };
    micTween.kill();
    // Starts from the present scale, so that a change in the middle of a movement doesn't make the
    // icon jump.
    const float now = mic->node().localScale().x;
    micTween = Sequence();
    // Overshoots to 1.2 and settles at 1, in 0.3 seconds together; the way back is one plain step.
    if (active)
        micTween.then(scaleTo(now, 1.2f, 0.2s, Ease::outCubic)).then(scaleTo(1.2f, 1, 0.1s, Ease::inCubic));
    else
        micTween.then(scaleTo(now, MIC_MIN_SIZE, 0.2s, Ease::outCubic));
}

// One ring after the other grows, comes into sight and fades.
void AnnouncerAudioContainer::pulse(float time) {
    constexpr float least = 0.5f, most = 1.1f;
    for (std::size_t i = 0; i < ellipses.size(); ++i) {
        // How far each ring is on its way, from 0 to 1. At time 0.8 the first ring is at 0.8, the
        // second at 0.5 and the third at 0.2; the clamp holds rings that wait or are done at the
        // ends.
        const float share = glm::clamp((time - ringsApart * float(i)) / ELLIPSE_ANIMATION_LENGTH, 0.0f, 1.0f);
        // Opacity rises from 0 to 1 at the half and falls back to 0, so a share of 0.8 gives 0.4.
        // Both ends are invisible, which hides the jump back to the small size when the loop
        // restarts.
        ellipses[i]->setColor({1, 1, 1, 1 - std::abs(2 * share - 1)});
        const float scale = glm::mix(least, most, share);
        ellipses[i]->node().setLocalScale({scale, scale, 1});
    }
}

void AnnouncerAudioContainer::showEllipses() {
    constexpr float pause = 1;
    if (std::exchange(isPulsing, true)) return;
    // The last ring starts ringsApart times one less than the number of rings. Three rings take 1
    // + 0.9 - 0.3 = 1.6 seconds, and the pause makes the loop 2.6.
    const float length = ELLIPSE_ANIMATION_LENGTH + ringsApart * float(ellipses.size()) - ringsApart + pause;
    valTween = tween(this, 0.0f, length, Seconds(length), [this](float time) { pulse(time); });
    // The value runs from 0 to length in as many seconds, and only a linear ease keeps it equal to
    // the seconds that pulse expects.
    valTween.ease(Ease::linear).loops(-1);
}

void AnnouncerAudioContainer::disableVisualizer() {
    if (!std::exchange(isPulsing, false)) return;
    valTween.kill();
    // Each ring fades from the opacity it has now, so none flashes up: one at 0.4 is at 0.2 when
    // the share is a half.
    std::vector<float> from;
    for (const auto& ring : ellipses) from.push_back(ring->alpha());
    valTween = tween(this, 1.0f, 0.0f, 0.2s, [this, from = std::move(from)](float share) {
        for (std::size_t i = 0; i < ellipses.size(); ++i) ellipses[i]->setAlpha(from[i] * share);
    });
}

}
