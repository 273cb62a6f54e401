/*
 * Declares the window for renaming a kept shot, together with the data that has to be passed when
 * it is opened.
 */
#pragma once
#include <functional>

#include "engine/interface/TextField.h"
#include "features/replay/record/ReplayCatalog.h"
#include "ui/views/UIScreen.h"
#include "ui/views/Window.h"

namespace Game {

// Gives a kept shot another name.
class ReplayRename final : public UIScreen {
public:
    struct LoadData {
        // Shared with whoever opens the window, so the new name written here shows up there too.
        std::shared_ptr<ReplayShotSummary> shot;
        // Called after the new name is in the summary; may be empty.
        std::function<void()> onRenamed;
    };
    void onConfirmRename();

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void didShow() override { UIScreen::didShow(), renameInputField->focus(); }
    static void describe(Fields<ReplayRename>& f);

private:
    LoadData loadData;
    Ref<TextField> renameInputField;
};
inline constexpr Window<ReplayRename::LoadData> replayRenameModal{"Blueprints/Screens/Replays/ReplaysRenameModal"};

}
