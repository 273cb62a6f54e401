/*
 * Passes touches on to a game state and ends the fly-by film when one comes. On entry the base
 * makes an InputDrag whose begin and end become onTouch and onPress as long as the state is not
 * complete, and shutDown destroys it again. The fly-by state then starts its film, and either the
 * film's end or a touch raises the done event. Its caption copies texts and delay from the state
 * on entry, so it must be entered before show() uses the delay. One number, `away`, places both
 * halves of the caption, and one sequence moves them.
 */
#include "play/states/TappedState.h"

#include "assets/WebImage.h"
#include "camera/sequences/AnimatorCameraSequence.h"
#include "engine/interface/Label.h"
#include "play/modes/GameModeManager.h"
#include "play/ui/BaseGameStateUI.h"
#include "play/ui/CourseLogo.h"
#include "presentation/audio/GameSoundManager.h"

namespace Game {

static const ComponentClass<IntroFlybyState> introFlybyStateClass("IntroFlybyState");

void TappedState::onEnterState() {
    GolfGameState::onEnterState();
    if (stateUI) stateUI->enterState(*this);
    inputDrag = node().add<InputDrag>();
    inputDrag->blockingUI = false;
    // What lies over the mode, such as a question, keeps its touches.
    inputDrag->conditionsDelegate = [this] {
        return !inputDrag->isOverUI() || (ownerNode() && inputDrag->isOverSceneNode(*ownerNode()));
    };
    inputDrag->onDragBeginEvent.subscribe(this, [this] {
        // onTouch may complete the state, and then the release of the same finger must not count
        // as a press as well. That is why both handlers ask isComplete() first.
        if (!isComplete()) onTouch();
    });
    inputDrag->onDragEndEvent.subscribe(this, [this] {
        if (!isComplete() && !inputDrag->wasTakenAway()) onPress();
    });
}

void TappedState::shutDown(Leaving how) {
    GolfGameState::shutDown(how);
    // Null if the state was never entered. The pointer is cleared afterwards, so a second call
    // finds nothing to destroy.
    if (inputDrag) inputDrag->destroy();
    inputDrag = nullptr;
}

void IntroFlybyState::load() {
    makeUI<BaseGameStateUI>("IntroFlyByStateUI");
    canTrackInput = !GameModeManager::isReplayGameMode();
}

// If the film is missing, it is over at once, so it is started last.
void IntroFlybyState::onEnterState() {
    TappedState::onEnterState();
    startCamera(cameraMgr->CreateSequence<AnimatorCameraSequence>("AnimatorCamera"), [this] {
        // Cleared before the event, so listeners do not find the finished film in the state.
        cameraSequence = nullptr;
        raiseDoneEvent();
    });
}

void IntroFlybyState::onTouch() {
    if (!canTrackInput) return;
    GameSoundManager::play(SoundClipTypes::Golf_UI_TapToSkip);
    cancelCamera();
    raiseDoneEvent();
}

// --- its caption

// Stands over the film of a hole. Logo and name come in from above and below, three seconds after the film has
// begun or when the state says so.
class IntroFlyByStateUI : public BaseGameStateUI {
public:
    using BaseGameStateUI::hide;
    using BaseGameStateUI::show;
    void show(const ViewPromise& showPromise, bool reverseAnimation) override;
    void hide(const ViewPromise& hidePromise, bool reverseAnimation) override;
    void created() override;
    static void describe(Fields<IntroFlyByStateUI>& f);

protected:
    void onEnterState() override;
    void onExitState() override {}

private:
    void place(float away);  // 0: in sight, 1: outside
    Sequence move(Seconds time, float from, float to);

    Ref<Element> logoContainer, detailsContainer;
    Ref<WebImage> image, courseLogoRect;
    Ref<Label> detailsField, detailsSubField;
    Sequence sequence;
    // Kept up to date by place(), so that hide() can start from wherever the caption stands.
    float away = 1;
    Seconds captionAfter = 3s;
};

namespace {
const ComponentClass<IntroFlyByStateUI> introFlyByStateUIClass("IntroFlyByStateUI");
constexpr Seconds moveTime = 0.3s, fadeTime = 0.15s;

void showPicture(WebImage& image, const std::string& url) {
    // A name without "://" is not an address and goes through the loader with download support.
    const bool isAddress = url.find("://") != std::string::npos;
    (isAddress ? image.setImageUrl(url) : image.setImageWithDownloadSupport(url, url, url))
        .then(&image, [&image] { image.node().setActive(true); })
        .ifPossible();  // without a picture the place stays empty
}
}

void IntroFlyByStateUI::describe(Fields<IntroFlyByStateUI>& f) {
    f.inherit<BaseGameStateUI>();
    f("logoContainer", &IntroFlyByStateUI::logoContainer);
    f("detailsContainer", &IntroFlyByStateUI::detailsContainer);
    f("image", &IntroFlyByStateUI::image);
    f("detailsField", &IntroFlyByStateUI::detailsField);
    f("detailsSubField", &IntroFlyByStateUI::detailsSubField);
    f("courseLogoRect", &IntroFlyByStateUI::courseLogoRect);
}

void IntroFlyByStateUI::created() {
    BaseGameStateUI::created();
    // In a preview the containers stay where the blueprint has them.
    if (!world().part<Blueprints>().isPreview) place(1);
}

// At 1 each container is moved by twice its own height. A logo 100 units high stands 200 away at
// 1, and 100 away at 0.5.
void IntroFlyByStateUI::place(float share) {
    away = share;
    logoContainer->setNudge({0, 2 * away * logoContainer->height()});
    detailsContainer->setNudge({0, -2 * away * detailsContainer->height()});
}

void IntroFlyByStateUI::onEnterState() {
    auto* state = dynamic_cast<IntroFlybyState*>(gameState.get());
    if (!state) return;
    if (!state->imageUrl.empty()) showPicture(*image, state->imageUrl);
    captionAfter = state->captionAfter;
    detailsField->setText(state->detailsTitle);
    detailsSubField->setText(state->detailsSubTitle);
    courseLogoRect->setImageUrl(courseLogoUrl())
        .then(this, [this] { courseLogoRect->node().setActive(true); })
        .ifPossible();  // without it the place stays empty
}

Sequence IntroFlyByStateUI::move(Seconds time, float from, float to) {
    return Sequence().onRealTime().at(
        time, tween(this, from, to, moveTime, [this](float now) { place(now); }).ease(Ease::outCubic));
}

void IntroFlyByStateUI::show(const ViewPromise& showPromise, bool) {
    beginShow();
    sequence.finish();
    // Must follow finish(), because a show that is brought to its end leaves the caption in sight.
    place(1);
    sequence = move(captionAfter, 1, 0);
    if (canvasGroup) canvasGroup->fadeTo(1, fadeTime);
    sequence.cue(this, captionAfter, [] { GameSoundManager::play(SoundClipTypes::Golf_UI_Tournament_CourseNameOn); });
    // With a delay of 3 s and a move of 0.3 s, the promise resolves 3.3 s after the call.
    sequence.onComplete(this, [this, showPromise] { showPromise.resolve(this); });
}

void IntroFlyByStateUI::hide(const ViewPromise& hidePromise, bool) {
    beginHide();
    // Also drops a caption that is still waiting, together with its sound. `away` is then still 1,
    // so the move from 1 to 1 shows nothing.
    sequence.kill();
    sequence = move(0s, away, 1);
    sequence.onComplete(this, [this, hidePromise] { hidePromise.resolve(this); });
}

}
