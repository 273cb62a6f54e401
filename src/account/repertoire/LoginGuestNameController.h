#pragma once
#include "engine/interface/TextField.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Asks a guest for a name. It is opened with a promise, which is rejected if the guest gives none.
class LoginGuestNameController : public UIScreen {
public:
    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override;
    void closed() override;

    // --- called by its buttons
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
