#pragma once
#include <cmath>
#include <limits>
#include <set>

#include "models/Inventory.h"
#include "play/modes/ShotResults.h"
#include "play/ui/PreShotMessage.h"

// What the player did and saw in a shot, one step each. The names are those that stored replays and streams use. A
// reader leaves out actions that it does not know. Once recorded, an action never changes: records, streams and players
// share it.
namespace Game {

struct ReplayUserAction {
    virtual ~ReplayUserAction() = default;
    float time = 0;  // seconds on the clock of its shot

    // The same action in its present form, for those of older records; null for all that have it already.
    virtual std::shared_ptr<ReplayUserAction> upToDate() const { return nullptr; }

    static void describe(auto& f) { f("time", &ReplayUserAction::time); }
};
using ReplayUserActions = std::vector<std::shared_ptr<ReplayUserAction>>;

namespace UserActions {

inline const Vec3 nowhere(std::numeric_limits<float>::quiet_NaN());  // written as null, which readers skip
inline std::optional<Vec3> placeIn(const Vec3& place) {
    return std::isnan(place.x) && std::isnan(place.y) && std::isnan(place.z) ? std::nullopt : std::optional(place);
}

struct ShotStarted final : ReplayUserAction {};  // the clock begins, also a second time
struct ShotComplete final : ReplayUserAction {};
struct GoToSwing final : ReplayUserAction {};
struct GoToAim final : ReplayUserAction {};
struct GoToPutting final : ReplayUserAction {};
struct TakeShot final : ReplayUserAction {};
struct FlyByStart final : ReplayUserAction {};
struct FlyByComplete final : ReplayUserAction {};

struct PreAimMessage final : ReplayUserAction {
    PreShotMessage::MessageType messageType{};
    std::string message, headerMessage, headerHoleParLabel;
    float holdTime = 0;
    static void describe(Fields<PreAimMessage>& f);
};

// --- the ball under the finger: units of the canvas from where the ball lies; while aiming, pixels of the recorder's
// screen
struct DragBallStart2 final : ReplayUserAction {
    Vec3 position = nowhere;
    static void describe(Fields<DragBallStart2>& f);
};
struct DragBallUpdate3 final : ReplayUserAction {
    Vec3 position = nowhere;
    std::optional<Vec3> mouse2Aimer;  // only of older records: from the grip to the finger, feet
    static void describe(Fields<DragBallUpdate3>& f);
};
struct DragBallEnd final : ReplayUserAction {};

struct TargetPositionUpdate final : ReplayUserAction {
    Vec3 position{0}, fdcPosition{0};  // of the ring, and of the grip
    bool isBallDragEnd = false;
    static void describe(Fields<TargetPositionUpdate>& f);
};
struct TargetRadiusUpdate final : ReplayUserAction {
    float radius = 0;
    static void describe(Fields<TargetRadiusUpdate>& f);
};

struct NeedleAttributeUpdate final : ReplayUserAction {
    float needleSpeed = 0, overShootNeedleSpeedAdditive = 0, overPowerNeedleSpeedPercent = 0;
    static void describe(Fields<NeedleAttributeUpdate>& f);
};
struct NeedlePositionUpdate final : ReplayUserAction {
    float position = 0, currentMin = 0, currentMax = 0;
    bool isActive = false;
    static void describe(Fields<NeedlePositionUpdate>& f);
};

// --- the gear
struct SelectBall final : ReplayUserAction {
    std::string ballId;
    static void describe(Fields<SelectBall>& f);
};
struct SelectPin final : ReplayUserAction {
    std::optional<std::vector<std::string>> pinIds;  // empty texts for empty places
    static void describe(Fields<SelectPin>& f);
};
struct BallAdjustBegin final : ReplayUserAction {};
struct BallAdjustEnd final : ReplayUserAction {};
struct BallChangeBegin final : ReplayUserAction {};
struct PinChangeBegin final : ReplayUserAction {};
struct BallChangeSelect final : ReplayUserAction {
    std::string ballId;
    static void describe(Fields<BallChangeSelect>& f);
};
struct DecrementEvent final : ReplayUserAction {
    std::array<bool, 3> showingPins{};
    bool showBallDecrement = false;
    static void describe(Fields<DecrementEvent>& f);
};
struct BallSelectPreview final : ReplayUserAction {
    std::string ballId;
    static void describe(Fields<BallSelectPreview>& f);
};
struct BallPreview final : ReplayUserAction {
    std::string ballId;
    bool opening = false;
    static void describe(Fields<BallPreview>& f);
};
struct BallSortUpdate final : ReplayUserAction {
    bool ascending = false;
    int sortFilterIndex = 0;
    static void describe(Fields<BallSortUpdate>& f);
};
struct BallScrollUpdated final : ReplayUserAction {
    float scrollPos = 0;
    static void describe(Fields<BallScrollUpdated>& f);
};
struct ClubChangeScreenToggle final : ReplayUserAction {
    bool open = false;
    static void describe(Fields<ClubChangeScreenToggle>& f);
};
struct ClubScrollUpdated final : ReplayUserAction {
    float scrollPos = 0;
    static void describe(Fields<ClubScrollUpdated>& f);
};
struct ClubChangeToggleClubInfo final : ReplayUserAction {
    std::string clubId;
    bool open = false;
    static void describe(Fields<ClubChangeToggleClubInfo>& f);
};
struct ClubChangeInfoSelect final : ReplayUserAction {
    std::set<std::string> selectedClubIds;
    static void describe(Fields<ClubChangeInfoSelect>& f);
};
struct ClubChangeInfoUpgrade final : ReplayUserAction {
    std::shared_ptr<InventoryClub> updatedInventoryClub;
    static void describe(Fields<ClubChangeInfoUpgrade>& f);
};
struct PinChangeSelect final : ReplayUserAction {
    std::vector<std::string> pinIds;
    static void describe(Fields<PinChangeSelect>& f);
};
struct PinPreview final : ReplayUserAction {
    std::string pinId;
    bool opening = false;
    static void describe(Fields<PinPreview>& f);
};
struct PinSortUpdate final : ReplayUserAction {
    int sortFilterIndex = 0, tabIndex = 0;
    static void describe(Fields<PinSortUpdate>& f);
};
struct PinScrollUpdated final : ReplayUserAction {
    float scrollPos = 0;
    static void describe(Fields<PinScrollUpdated>& f);
};
struct PracticePinModalToggle final : ReplayUserAction {
    bool showing = false;
    static void describe(Fields<PracticePinModalToggle>& f);
};
struct PracticePinModeToggle final : ReplayUserAction {
    bool showing = false;
    int holeAttempt = 0;
    static void describe(Fields<PracticePinModeToggle>& f);
};
struct SideSpinUpdate final : ReplayUserAction {  // what the slider was moved to
    float amount = 0;
    static void describe(Fields<SideSpinUpdate>& f);
};
struct ForwardSpinUpdate final : ReplayUserAction {
    float amount = 0;
    static void describe(Fields<ForwardSpinUpdate>& f);
};

// --- the view
struct InputZoomUpdate final : ReplayUserAction {
    float delta = 0;
    static void describe(Fields<InputZoomUpdate>& f);
};
struct InputRotationUpdate final : ReplayUserAction {
    float delta = 0;
    static void describe(Fields<InputRotationUpdate>& f);
};
struct InputPanUpdate2 final : ReplayUserAction {
    Vec3 delta = nowhere;  // despite its name, the place of the camera
    static void describe(Fields<InputPanUpdate2>& f);
};

// --- what the flight's interface adds to the result
struct ApproachShotDataUpdate final : ReplayUserAction {
    int score = 0, topX = 0;
    static void describe(Fields<ApproachShotDataUpdate>& f);
};
struct GIRShotDataUpdate final : ReplayUserAction {
    int tieBreakerScore = 0;
    GreenInRegulationType gir{};
    static void describe(Fields<GIRShotDataUpdate>& f);
};

// --- only in older records
struct DragBallStart final : ReplayUserAction {
    std::optional<Vec3> position, mouse2Aimer;
    std::shared_ptr<ReplayUserAction> upToDate() const override;
    static void describe(Fields<DragBallStart>& f);
};
struct DragBallUpdate final : ReplayUserAction {
    std::optional<Vec3> position, mouse2Aimer;
    std::shared_ptr<ReplayUserAction> upToDate() const override;
    static void describe(Fields<DragBallUpdate>& f);
};
struct DragBallUpdate2 final : ReplayUserAction {
    Vec3 position = nowhere, mouse2Aimer = nowhere;
    std::shared_ptr<ReplayUserAction> upToDate() const override;
    static void describe(Fields<DragBallUpdate2>& f);
};
struct InputPanUpdate final : ReplayUserAction {
    std::optional<Vec3> delta;
    std::shared_ptr<ReplayUserAction> upToDate() const override;
    static void describe(Fields<InputPanUpdate>& f);
};

}

template <class T>
bool holds(const ReplayUserActions& actions) {
    return std::ranges::any_of(actions, [](auto& each) { return dynamic_cast<const T*>(each.get()) != nullptr; });
}

}
