#pragma once
#include "core/Failures.h"
#include "ui/views/UIManager.h"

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

}
