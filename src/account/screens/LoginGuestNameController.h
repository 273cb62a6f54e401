#pragma once
#include "engine/interface/TextField.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Asks a guest what he wants to be called. Opened with a promise, which says whether he told: rejected when he did not.
class LoginGuestNameController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;

    // --- for its buttons
    void submit();
    void cancel();
    void recoverAccountClicked();
    void onChangeImageButton();

    void created() override;
    static void describe(Fields<LoginGuestNameController>& f);

private:
    Ref<TextField> inputField;
    std::optional<Promise<>> setNamePromise;
};

}
