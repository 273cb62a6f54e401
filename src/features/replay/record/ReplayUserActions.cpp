#include "features/replay/record/ReplayUserActions.h"

#include "engine/describe/RegisterByUse.h"

namespace Game::UserActions {

// Registers the actions by their class names, which records use.
template <class... T>
static void known() {
    (registerByUse<ReplayUserAction, T>(), ...);
}
template void
known<ShotStarted, ShotComplete, GoToSwing, GoToAim, GoToPutting, TakeShot, FlyByStart, FlyByComplete, PreAimMessage,
      DragBallStart2, DragBallUpdate3, DragBallEnd, TargetPositionUpdate, TargetRadiusUpdate, NeedleAttributeUpdate,
      NeedlePositionUpdate, SelectBall, SelectPin, BallAdjustBegin, BallAdjustEnd, BallChangeBegin, PinChangeBegin,
      BallChangeSelect, DecrementEvent, BallSelectPreview, BallPreview, BallSortUpdate, BallScrollUpdated,
      ClubChangeScreenToggle, ClubScrollUpdated, ClubChangeToggleClubInfo, ClubChangeInfoSelect, ClubChangeInfoUpgrade,
      PinChangeSelect, PinPreview, PinSortUpdate, PinScrollUpdated, PracticePinModalToggle, PracticePinModeToggle,
      SideSpinUpdate, ForwardSpinUpdate, InputZoomUpdate, InputRotationUpdate, InputPanUpdate2, DragBallStart,
      DragBallUpdate, DragBallUpdate2, InputPanUpdate, ApproachShotDataUpdate, GIRShotDataUpdate>();

void PreAimMessage::describe(Fields<PreAimMessage>& f) {
    ReplayUserAction::describe(f);
    f("messageType", &PreAimMessage::messageType), f("message", &PreAimMessage::message);
    f("holdTime", &PreAimMessage::holdTime), f("headerMessage", &PreAimMessage::headerMessage);
    f("headerHoleParLabel", &PreAimMessage::headerHoleParLabel);
}
void DragBallStart2::describe(Fields<DragBallStart2>& f) {
    ReplayUserAction::describe(f);
    f("position", &DragBallStart2::position);
}
void DragBallUpdate3::describe(Fields<DragBallUpdate3>& f) {
    ReplayUserAction::describe(f);
    f("position", &DragBallUpdate3::position);
}
void TargetPositionUpdate::describe(Fields<TargetPositionUpdate>& f) {
    ReplayUserAction::describe(f);
    f("pos", &TargetPositionUpdate::position), f("fdc", &TargetPositionUpdate::fdcPosition);
    f("end", &TargetPositionUpdate::isBallDragEnd);
}
void TargetRadiusUpdate::describe(Fields<TargetRadiusUpdate>& f) {
    ReplayUserAction::describe(f);
    f("rad", &TargetRadiusUpdate::radius);
}
void NeedleAttributeUpdate::describe(Fields<NeedleAttributeUpdate>& f) {
    ReplayUserAction::describe(f);
    f("ns", &NeedleAttributeUpdate::needleSpeed), f("os", &NeedleAttributeUpdate::overShootNeedleSpeedAdditive);
    f("op", &NeedleAttributeUpdate::overPowerNeedleSpeedPercent);
}
void NeedlePositionUpdate::describe(Fields<NeedlePositionUpdate>& f) {
    ReplayUserAction::describe(f);
    f("p", &NeedlePositionUpdate::position), f("m", &NeedlePositionUpdate::currentMin);
    f("M", &NeedlePositionUpdate::currentMax), f("a", &NeedlePositionUpdate::isActive);
}
void SelectBall::describe(Fields<SelectBall>& f) {
    ReplayUserAction::describe(f);
    f("ballId", &SelectBall::ballId);
}
void SelectPin::describe(Fields<SelectPin>& f) {
    ReplayUserAction::describe(f);
    f("pinIds", &SelectPin::pinIds);
}
void BallChangeSelect::describe(Fields<BallChangeSelect>& f) {
    ReplayUserAction::describe(f);
    f("ballId", &BallChangeSelect::ballId);
}
void DecrementEvent::describe(Fields<DecrementEvent>& f) {
    ReplayUserAction::describe(f);
    f("showingPins", &DecrementEvent::showingPins), f("showBallDecrement", &DecrementEvent::showBallDecrement);
}
void BallSelectPreview::describe(Fields<BallSelectPreview>& f) {
    ReplayUserAction::describe(f);
    f("ballId", &BallSelectPreview::ballId);
}
void BallPreview::describe(Fields<BallPreview>& f) {
    ReplayUserAction::describe(f);
    f("ballId", &BallPreview::ballId), f("opening", &BallPreview::opening);
}
void BallSortUpdate::describe(Fields<BallSortUpdate>& f) {
    ReplayUserAction::describe(f);
    f("ascending", &BallSortUpdate::ascending), f("sortFilterIndex", &BallSortUpdate::sortFilterIndex);
}
void BallScrollUpdated::describe(Fields<BallScrollUpdated>& f) {
    ReplayUserAction::describe(f);
    f("scrollPos", &BallScrollUpdated::scrollPos);
}
void ClubChangeScreenToggle::describe(Fields<ClubChangeScreenToggle>& f) {
    ReplayUserAction::describe(f);
    f("open", &ClubChangeScreenToggle::open);
}
void ClubScrollUpdated::describe(Fields<ClubScrollUpdated>& f) {
    ReplayUserAction::describe(f);
    f("scrollPos", &ClubScrollUpdated::scrollPos);
}
void ClubChangeToggleClubInfo::describe(Fields<ClubChangeToggleClubInfo>& f) {
    ReplayUserAction::describe(f);
    f("clubId", &ClubChangeToggleClubInfo::clubId), f("open", &ClubChangeToggleClubInfo::open);
}
void ClubChangeInfoSelect::describe(Fields<ClubChangeInfoSelect>& f) {
    ReplayUserAction::describe(f);
    f("selectedClubIds", &ClubChangeInfoSelect::selectedClubIds);
}
void ClubChangeInfoUpgrade::describe(Fields<ClubChangeInfoUpgrade>& f) {
    ReplayUserAction::describe(f);
    f("updatedInventoryClub", &ClubChangeInfoUpgrade::updatedInventoryClub);
}
void PinChangeSelect::describe(Fields<PinChangeSelect>& f) {
    ReplayUserAction::describe(f);
    f("pinIds", &PinChangeSelect::pinIds);
}
void PinPreview::describe(Fields<PinPreview>& f) {
    ReplayUserAction::describe(f);
    f("pinId", &PinPreview::pinId), f("opening", &PinPreview::opening);
}
void PinSortUpdate::describe(Fields<PinSortUpdate>& f) {
    ReplayUserAction::describe(f);
    f("sortFilterIndex", &PinSortUpdate::sortFilterIndex), f("tabIndex", &PinSortUpdate::tabIndex);
}
void PinScrollUpdated::describe(Fields<PinScrollUpdated>& f) {
    ReplayUserAction::describe(f);
    f("scrollPos", &PinScrollUpdated::scrollPos);
}
void PracticePinModalToggle::describe(Fields<PracticePinModalToggle>& f) {
    ReplayUserAction::describe(f);
    f("showing", &PracticePinModalToggle::showing);
}
void PracticePinModeToggle::describe(Fields<PracticePinModeToggle>& f) {
    ReplayUserAction::describe(f);
    f("showing", &PracticePinModeToggle::showing), f("holeAttempt", &PracticePinModeToggle::holeAttempt);
}
void SideSpinUpdate::describe(Fields<SideSpinUpdate>& f) {
    ReplayUserAction::describe(f);
    f("amount", &SideSpinUpdate::amount);
}
void ForwardSpinUpdate::describe(Fields<ForwardSpinUpdate>& f) {
    ReplayUserAction::describe(f);
    f("amount", &ForwardSpinUpdate::amount);
}
void InputZoomUpdate::describe(Fields<InputZoomUpdate>& f) {
    ReplayUserAction::describe(f);
    f("delta", &InputZoomUpdate::delta);
}
void InputRotationUpdate::describe(Fields<InputRotationUpdate>& f) {
    ReplayUserAction::describe(f);
    f("delta", &InputRotationUpdate::delta);
}
void InputPanUpdate2::describe(Fields<InputPanUpdate2>& f) {
    ReplayUserAction::describe(f);
    f("delta", &InputPanUpdate2::delta);
}
void ApproachShotDataUpdate::describe(Fields<ApproachShotDataUpdate>& f) {
    ReplayUserAction::describe(f);
    f("score", &ApproachShotDataUpdate::score), f("topX", &ApproachShotDataUpdate::topX);
}
void GIRShotDataUpdate::describe(Fields<GIRShotDataUpdate>& f) {
    ReplayUserAction::describe(f);
    f("tieBreakerScore", &GIRShotDataUpdate::tieBreakerScore), f("gir", &GIRShotDataUpdate::gir);
}

// --- older forms

void DragBallStart::describe(Fields<DragBallStart>& f) {
    ReplayUserAction::describe(f);
    f("position", &DragBallStart::position), f("mouse2Aimer", &DragBallStart::mouse2Aimer);
}
void DragBallUpdate::describe(Fields<DragBallUpdate>& f) {
    ReplayUserAction::describe(f);
    f("position", &DragBallUpdate::position), f("mouse2Aimer", &DragBallUpdate::mouse2Aimer);
}
void DragBallUpdate2::describe(Fields<DragBallUpdate2>& f) {
    ReplayUserAction::describe(f);
    f("position", &DragBallUpdate2::position), f("mouse2Aimer", &DragBallUpdate2::mouse2Aimer);
}
void InputPanUpdate::describe(Fields<InputPanUpdate>& f) {
    ReplayUserAction::describe(f);
    f("delta", &InputPanUpdate::delta);
}

static std::shared_ptr<ReplayUserAction> drag(float time, const std::optional<Vec3>& position,
                                              const std::optional<Vec3>& mouse2Aimer) {
    auto made = std::make_shared<DragBallUpdate3>();
    made->time = time;
    made->position = position.value_or(nowhere), made->mouse2Aimer = mouse2Aimer;
    return made;
}

std::shared_ptr<ReplayUserAction> DragBallStart::upToDate() const {
    auto made = std::make_shared<DragBallStart2>();
    made->time = time, made->position = position.value_or(nowhere);
    return made;
}
std::shared_ptr<ReplayUserAction> DragBallUpdate::upToDate() const { return drag(time, position, mouse2Aimer); }
std::shared_ptr<ReplayUserAction> DragBallUpdate2::upToDate() const {
    return drag(time, placeIn(position), placeIn(mouse2Aimer));
}
std::shared_ptr<ReplayUserAction> InputPanUpdate::upToDate() const {
    auto made = std::make_shared<InputPanUpdate2>();
    made->time = time, made->delta = delta.value_or(nowhere);
    return made;
}

}
