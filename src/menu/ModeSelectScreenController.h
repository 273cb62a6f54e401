#pragma once
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "menu/HolesToPlay.h"
#include "ui/views/InputLockManager.h"
#include "ui/views/MenuScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Shows all ways to play: a match, the modes that features add (MenuEntries), and last a hole for practice.
class ModeSelectScreenController : public MenuScreen {
public:
    void onHeadToHeadPress();
    void onPractice();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void afterLoad() override;
    static void describe(Fields<ModeSelectScreenController>& f);

private:
    void localizeText();
    Ref<Node> modes;
    Ref<Label> practiceLabel;
    Ref<Button> practiceButton;
    std::optional<HoleToPlay> next;
    InputLock loading;
};

inline constexpr Window<> testSinglePlayerGameMode{"Blueprints/Screens/Gameplay/TestSinglePlayerGameMode",
                                                   LayerType::Gameplay};

}
