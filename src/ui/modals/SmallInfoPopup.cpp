/*
 * Shows two ready texts and closes with the next touch. beginLoad takes the state from Waiting to
 * Shown, a touch seen by update takes it to Closing, and the update after that calls dismiss.
 */
#include "ui/modals/SmallInfoPopup.h"

#include "core/text/Translation.h"
#include "engine/input/Input.h"
#include "ui/views/ViewExample.h"

namespace Game {

const ComponentClass<SmallInfoPopup> smallInfoPopupClass("SmallInfoPopup");
const ViewExample smallInfoExample(smallInfoPopup, [] {
    return ViewData(SmallInfoPopup::LoadData{translate("tournaments", "vip.all-missions-completed-count"),
                                             translate("tournaments", "vip.all-missions-completed-count-desc")});
});

void SmallInfoPopup::describe(Fields<SmallInfoPopup>& f) {
    f.inherit<UIScreen>();
    f("title", &SmallInfoPopup::title);
    f("description", &SmallInfoPopup::description);
}

void SmallInfoPopup::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    const auto* texts = data.as<LoadData>();
    // Refused before the state changes, so a popup without texts stays in Waiting and does not
    // react to touches.
    if (!texts) return loadPromise.reject(std::invalid_argument("the small popup has nothing to say"));
    title->setText(texts->title);
    description->setText(texts->description);
    state = State::Shown;
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

void SmallInfoPopup::update() {
    if (state == State::Closing) return dismiss();
    Input& input = world().part<Input>();
    // Also asks for touches that began in this frame: a quick tap may already be over.
    bool isTouched =
        input.isAnyDown() || std::ranges::any_of(input.pointers(), [&](auto& each) { return input.wentDown(each); });
    // The touch is only noted here; dismiss follows at the top of the next update. In Waiting a
    // touch has no effect.
    if (state == State::Shown && isTouched) state = State::Closing;
}

}
