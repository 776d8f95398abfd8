// Music and sound effects by full path. Every call is cheap and may be repeated at will; an unknown file is a
// log line.
#pragma once

#include <string>

namespace engine::Audio {

void playMusic(const std::string& path, bool loop);  // replaces the track that plays
void stopMusic();
void pauseMusic();
void resumeMusic();

// Effects overlap. A handle from 1 up for stopEffect, -1 when nothing plays.
int playEffect(const std::string& path, bool loop);
void stopEffect(int handle);
void stopEffects();

void end();

}  // namespace engine::Audio
