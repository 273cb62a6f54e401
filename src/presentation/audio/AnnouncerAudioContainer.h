#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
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

    Tween valTween, containerTween;
    Sequence micTween;
    bool micActive = false, isPulsing = false;
};

}
