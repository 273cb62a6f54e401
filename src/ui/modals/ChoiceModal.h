#pragma once
#include "core/Failures.h"
#include "ui/views/UIScreen.h"

namespace Game {

// A modal whose opener waits for the player's choice. The promise is rejected when the modal closes without one.
template <class Choice>
class ChoiceModal : public UIScreen {
public:
    using ChoiceType = Choice;
    struct LoadData {
        Promise<Choice> onClosePromise;
    };

    void beginLoad(const ViewPromise& loadPromise, const ViewData& data, const ViewData& restoreState) override {
        if (const auto* question = data.as<LoadData>()) onClosePromise = question->onClosePromise;
        UIScreen::beginLoad(loadPromise, data, restoreState);
    }
    void destroyed() override {
        onClosePromise.rejectIfPending(NonFatalException("The player has not answered"));
        UIScreen::destroyed();
    }

protected:
    void answer(Choice choice) {
        dismiss();
        onClosePromise.resolveIfPending(choice);
    }

private:
    Promise<Choice> onClosePromise;
};

}
