// Plays music and sound effects, given by full path. All calls may be repeated at will; a file that can't be
// played is only logged.
#pragma once

#include <string>

namespace engine::Audio {

// Replaces the track that plays, once that has faded out. Repeated music that plays already goes on.
void playMusic(const std::string& path, bool loop);
void stopMusic();  // at once
void pauseMusic();
void resumeMusic();

// Plays an effect beside those that play already. Returns a handle for `stopEffect`, from 1 up; -1 if nothing
// plays.
int playEffect(const std::string& path, bool loop);
void stopEffect(int handle);  // does nothing if the effect has ended
void stopEffects();
void pauseEffects();  // those that play now
void resumeEffects();

void end();  // also closes the device, which the next sound opens again

}  // namespace engine::Audio
