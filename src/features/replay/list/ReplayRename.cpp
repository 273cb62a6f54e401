/*
 * Lets the player type another name for a kept shot and sends it to the server. The summary and
 * the callback arrive as window data in beginLoad and are used again when the player confirms.
 */
#include "features/replay/list/ReplayRename.h"

#include "core/services/ServiceLocator.h"
#include "features/replay/ReplayServiceApi.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ReplayRename> replayRenameClass("ReplayRename");

void ReplayRename::describe(Fields<ReplayRename>& f) {
    f.inherit<UIScreen>();
    f("renameInputField", &ReplayRename::renameInputField);
    f.method("onConfirmRename", &ReplayRename::onConfirmRename);
}

void ReplayRename::beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) {
    // Data of another type leaves the shot null; the field is then not filled, and confirming
    // merely closes the window.
    if (const auto* given = data.as<LoadData>()) loadData = *given;
    if (loadData.shot) renameInputField->setText(loadData.shot->replayShotName);
    UIScreen::beginLoad(loadPromise, data, restoreState);
}

// The window does not wait for the server. The list shows the new name once the server has taken it.
void ReplayRename::onConfirmRename() {
    const std::string name = renameInputField->text();
    const auto shot = loadData.shot;
    // An empty or unchanged name sends no request.
    if (shot && !name.empty() && name != shot->replayShotName)
        getService<ReplayServiceApi>()
            .renameShotReplay(shot->replayId, name)
            .then(detached([shot, name, tell = loadData.onRenamed] {
                // Runs after the window was dismissed, so it holds its own copies of the shot,
                // name and callback and does not touch the window. A refused name leaves the
                // summary as it was.
                shot->replayShotName = name;
                if (tell) tell();
            }))
            .catchError(tellFailure);
    dismiss();
}

}
