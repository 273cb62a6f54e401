#pragma once
#include "features/equipment/pins/PinSelectController.h"
#include "play/ui/PanelApis.h"
#include "ui/scrolling/PageTurner.h"

namespace Game {

struct SelectedGamePlayPinEvent;

// The page of pins in the window before a shot: PinSelectController above pages of cards. It shows the pins that the
// running mode plays with.
class PinChangeController : public UIView, public PinChangeApi {
public:
    static constexpr int MAX_PINS_PER_PAGE = 7;

    void showController() override { show(false); }
    void show(bool reverseAnimation) override;
    using UIView::show;
    void updateUI();

    void handleScrollRectPos(float position) override;
    void handleSort(int sortFilterIndex, int tabSelected) override;
    void handlePinPreview(const std::string& pinId, bool opening) override;

    void created() override;
    void afterLoad() override;
    static void describe(Fields<PinChangeController>& f);

private:
    void handleSelectedGamePlayPinEvent(const SelectedGamePlayPinEvent& event);

    Ref<PinSelectController> pinSelectController;
    Ref<InventoryList> pinChangeList;
    Ref<PageTurner> pages;
    bool shown = false;
    std::vector<std::string> listedPinIds;
    // There only while the pins are settled.
    std::optional<std::vector<std::string>> lockedPinIds;
    ViewPromise pinInfoModalView;  // opened by a replay
};

}
