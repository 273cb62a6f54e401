#pragma once
#include <functional>

// Runs actions from any thread on the thread that runs the game.
namespace Tarnwick::LoomThreadDispatcher {

enum class When { NextFrame, AtOnceOnMainThread };

void Invoke(std::function<void()> action, When when = When::NextFrame);
// Returns once the action has run, and throws what the action threw. Never call it from work for which the main thread
// is waiting.
void InvokeAndWait(const std::function<void()>& action);

}
