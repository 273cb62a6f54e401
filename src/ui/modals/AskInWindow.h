#pragma once
#include "core/Failures.h"
#include "ui/views/UIManager.h"
#include "ui/views/UIScreen.h"

namespace Game {

// Opens a window that asks the player something, and gives back the promise by which its record gets the answer.
//     askInWindow(restartModal, std::move(question), &RestartLoadData::resultPromise).then(this, ...)
// If the window does not open, the player is told, and the question counts as called off.
template <class Data, class Answer>
Promise<Answer> askInWindow(const Window<Data>& window, Data question, Promise<Answer> Data::*answer) {
    const Promise<Answer> given = question.*answer;
    loadWindow(window, std::move(question)).catchError(detached([given](const Failure& failure) {
        detail::tellNotOpened(failure);
        given.rejectIfPending(NonFatalException("The question could not be asked"));
    }));
    return given;
}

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
