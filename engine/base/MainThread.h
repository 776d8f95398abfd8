// Lets other threads run tasks on the main thread, which runs the game and draws it.
#pragma once

#include <functional>

namespace engine {

// May be called from any thread. Tasks run in order at the start of the next frame, or when the game leaves the
// screen before it. Tasks that they add run one frame later.
void runOnMainThread(std::function<void()> task);

// For the engine: the thread that draws calls `claimMainThread` for each surface, and `runMainThreadTasks` in
// each frame.
void claimMainThread();
bool isMainThread();
void runMainThreadTasks();

}  // namespace engine
