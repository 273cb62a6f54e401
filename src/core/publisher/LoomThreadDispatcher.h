#pragma once
#include <functional>

// Brings actions of any thread to the one that steps the game.
namespace Tarnwick::LoomThreadDispatcher {

enum class When { NextFrame, AtOnceOnMainThread };

void Invoke(std::function<void()> action, When when = When::NextFrame);
// Returns once the action has run, and throws what it threw. Must not be called by work that the main thread waits for.
void InvokeAndWait(const std::function<void()>& action);

}
