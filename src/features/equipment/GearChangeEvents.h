#pragma once
#include "models/Inventory.h"
#include "models/ReplayAction.h"

namespace Game {

// What the player does in the window before a shot, and in the bag, to play with another ball or other pins. Replays
// record it, and play it again through BallChangeApi and PinChangeApi.

// --- the ball
struct BallChangeBeginEvent final : UserAction<BallChangeBeginEvent, "BallChangeBegin"> {};  // the page opens
struct BallSelectedEvent final : UserAction<BallSelectedEvent, "BallChangeSelect"> {         // it is played now
    explicit BallSelectedEvent(std::string ballId = {}) : ballId(std::move(ballId)) {}
    std::string ballId;
    static void describe(auto& f) { UserAction::describe(f), f("ballId", &BallSelectedEvent::ballId); }
};
struct SelectBallPreviewEvent final
    : UserAction<SelectBallPreviewEvent, "BallSelectPreview"> {  // picked, not played yet
    explicit SelectBallPreviewEvent(std::string ballId = {}) : ballId(std::move(ballId)) {}
    std::string ballId;
    static void describe(auto& f) { UserAction::describe(f), f("ballId", &SelectBallPreviewEvent::ballId); }
};
struct PreviewBallEvent final : UserAction<PreviewBallEvent, "BallPreview"> {  // the window about a ball
    explicit PreviewBallEvent(std::string ballId = {}, bool opening = false)
        : ballId(std::move(ballId)), opening(opening) {}
    std::string ballId;
    bool opening;
    static void describe(auto& f) {
        UserAction::describe(f), f("ballId", &PreviewBallEvent::ballId), f("opening", &PreviewBallEvent::opening);
    }
};
struct UpdateBallSort final : UserAction<UpdateBallSort, "BallSortUpdate"> {
    explicit UpdateBallSort(bool ascending = false, int sortFilterIndex = 0)
        : ascending(ascending), sortFilterIndex(sortFilterIndex) {}
    bool ascending;
    int sortFilterIndex;
    static void describe(auto& f) {
        UserAction::describe(f), f("ascending", &UpdateBallSort::ascending);
        f("sortFilterIndex", &UpdateBallSort::sortFilterIndex);
    }
};
struct BallScrollUpdatedEvent final : UserAction<BallScrollUpdatedEvent, "BallScrollUpdated", Pace::Ongoing> {
    explicit BallScrollUpdatedEvent(float pageScroll = 0) : pageScroll(pageScroll) {}
    float pageScroll;  // 0 is the first page, 1 the last
    static void describe(auto& f) { UserAction::describe(f), f("scrollPos", &BallScrollUpdatedEvent::pageScroll); }
};

// --- the pins
struct PinChangeBeginEvent final : UserAction<PinChangeBeginEvent, "PinChangeBegin"> {};
struct PinSelectedEvent final : UserAction<PinSelectedEvent, "PinChangeSelect"> {
    explicit PinSelectedEvent(std::vector<std::string> pinIds = {}) : pinIds(std::move(pinIds)) {}
    std::vector<std::string> pinIds;  // by place, empty for an empty one
    static void describe(auto& f) { UserAction::describe(f), f("pinIds", &PinSelectedEvent::pinIds); }
};
struct PinPreviewEvent final : UserAction<PinPreviewEvent, "PinPreview"> {  // the window about a pin
    explicit PinPreviewEvent(std::string pinId = {}, bool opening = false)
        : pinId(std::move(pinId)), opening(opening) {}
    std::string pinId;
    bool opening;
    static void describe(auto& f) {
        UserAction::describe(f), f("pinId", &PinPreviewEvent::pinId), f("opening", &PinPreviewEvent::opening);
    }
};
struct PinSortUpdateEvent final : UserAction<PinSortUpdateEvent, "PinSortUpdate"> {
    explicit PinSortUpdateEvent(int sortFilterIndex = 0, int tabIndex = 0)
        : sortFilterIndex(sortFilterIndex), tabIndex(tabIndex) {}
    int sortFilterIndex, tabIndex;
    static void describe(auto& f) {
        UserAction::describe(f), f("sortFilterIndex", &PinSortUpdateEvent::sortFilterIndex);
        f("tabIndex", &PinSortUpdateEvent::tabIndex);
    }
};
struct PinScrollUpdatedEvent final : UserAction<PinScrollUpdatedEvent, "PinScrollUpdated", Pace::Ongoing> {
    explicit PinScrollUpdatedEvent(float scrollPos = 0) : scrollPos(scrollPos) {}
    float scrollPos;
    static void describe(auto& f) { UserAction::describe(f), f("scrollPos", &PinScrollUpdatedEvent::scrollPos); }
};

// --- practice within a tournament
struct PracticeToggleModeEvent final : UserAction<PracticeToggleModeEvent, "PracticePinModeToggle"> {
    explicit PracticeToggleModeEvent(bool showing = false, int holeAttempt = 0)
        : showing(showing), holeAttempt(holeAttempt) {}
    bool showing;  // it is on now
    int holeAttempt;
    static void describe(auto& f) {
        UserAction::describe(f), f("showing", &PracticeToggleModeEvent::showing);
        f("holeAttempt", &PracticeToggleModeEvent::holeAttempt);
    }
};
// The window about the pin that it costs.
struct PracticePinToggleModelEvent final : UserAction<PracticePinToggleModelEvent, "PracticePinModalToggle"> {
    explicit PracticePinToggleModelEvent(bool showing = false) : showing(showing) {}
    bool showing;
    static void describe(auto& f) { UserAction::describe(f), f("showing", &PracticePinToggleModelEvent::showing); }
};

// --- the clubs of the bag: a replay plays these through BagInventoryApi
struct ClubScreenToggleEvent final : UserAction<ClubScreenToggleEvent, "ClubChangeScreenToggle"> {
    explicit ClubScreenToggleEvent(bool open = false) : open(open) {}
    bool open;  // the bag, during a round
    static void describe(auto& f) { UserAction::describe(f), f("open", &ClubScreenToggleEvent::open); }
};
struct ClubScrollUpdatedEvent final : UserAction<ClubScrollUpdatedEvent, "ClubScrollUpdated", Pace::Ongoing> {
    explicit ClubScrollUpdatedEvent(float pageScroll = 0) : pageScroll(pageScroll) {}
    float pageScroll;  // 1 is the top
    static void describe(auto& f) { UserAction::describe(f), f("scrollPos", &ClubScrollUpdatedEvent::pageScroll); }
};
struct ClubInfoToggleEvent final : UserAction<ClubInfoToggleEvent, "ClubChangeToggleClubInfo"> {
    explicit ClubInfoToggleEvent(std::string clubId = {}, bool open = false) : clubId(std::move(clubId)), open(open) {}
    std::string clubId;  // empty when the window closes
    bool open;
    static void describe(auto& f) {
        UserAction::describe(f), f("clubId", &ClubInfoToggleEvent::clubId), f("open", &ClubInfoToggleEvent::open);
    }
};
struct ClubInfoSelectEvent final : UserAction<ClubInfoSelectEvent, "ClubChangeInfoSelect"> {
    explicit ClubInfoSelectEvent(std::set<std::string> selectedClubIds = {})
        : selectedClubIds(std::move(selectedClubIds)) {}
    std::set<std::string> selectedClubIds;  // all clubs in play
    static void describe(auto& f) {
        UserAction::describe(f), f("selectedClubIds", &ClubInfoSelectEvent::selectedClubIds);
    }
};
struct ClubInfoUpgradeEvent final : UserAction<ClubInfoUpgradeEvent, "ClubChangeInfoUpgrade"> {
    ClubInfoUpgradeEvent() = default;
    explicit ClubInfoUpgradeEvent(const InventoryClub& club)
        : updatedInventoryClub(std::make_shared<InventoryClub>(club)) {}
    std::shared_ptr<InventoryClub> updatedInventoryClub;  // as it is now: the player's own goes on changing
    static void describe(auto& f) {
        UserAction::describe(f), f("updatedInventoryClub", &ClubInfoUpgradeEvent::updatedInventoryClub);
    }
};

}
