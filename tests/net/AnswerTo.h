#pragma once
#include "LocalGame.h"

// Lets time pass until the promise is settled, and gives its value; nothing after a failure, which the test then has.
template <class T>
T answerTo(LocalGame& game, const engine::Promise<T>& asked) {
    game.runUntil([&] { return !asked.isPending(); });
    EXPECT_TRUE(asked.isResolved()) << game.report();
    return asked.isResolved() ? asked.value() : T();
}
