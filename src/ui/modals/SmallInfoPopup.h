#pragma once
#include "engine/interface/Label.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// A popup with a title and a sentence that closes with the next touch anywhere.
//     openWindow(smallInfoPopup, {title, description});
class SmallInfoPopup : public UIScreen {
public:
    // Both in the player's language.
    struct LoadData {
        std::string title, description;
    };

    // Rejected when it is opened without its data.
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void update() override;
    static void describe(Fields<SmallInfoPopup>& f);

private:
    enum class State { Waiting, Shown, Closing };
    Ref<Label> title, description;
    State state = State::Waiting;
};
inline constexpr Window<SmallInfoPopup::LoadData> smallInfoPopup{"Blueprints/Modals/SmallInfoPopup"};

}
