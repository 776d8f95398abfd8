// Work that other threads hand to the one that draws. Everything of the engine and the game lives on that
// thread.
#pragma once

#include <functional>

namespace engine {

// May be called from any thread. Tasks run in order at the start of the next frame; those they add, one frame
// later.
void runOnMainThread(std::function<void()> task);

// The engine's side: the thread that draws claims the queue, and empties it once a frame.
void claimMainThread();
bool isMainThread();  // also true for everybody as long as no thread has claimed it
void runMainThreadTasks();

}  // namespace engine
