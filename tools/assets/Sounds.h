// Scores become sounds. What can be written:
//
//     <Sound name="coins" id="166" gap="1">                 gap: not twice within a moment
//         <Voice wave="bell" beat="0.08" volume="0.4">E6 B6 - C5+G5*2</Voice>
//     </Sound>
//     <Sound name="home" id="1" order="dance cat dance+5">  music: its tunes in turn, some by half tones
//     higher
//         <Tune name="dance" length="16.32">…</Tune> …      seconds to the next one; its last notes sound on
//     </Sound>
//
// Notes with their octave, + for chords, - for rests, *2 for twice as long. Waves: soft, bell, pluck, thud,
// puff. A voice may be played several `times`, or accompany: bar="1 3+5 8" with the chords C Am F#m plays
// their first, third and fifth notes and the octave in each bar, none below `from`.
#pragma once

#include <tinyxml2.h>

#include <string>

// Music goes on and comes as Ogg Vorbis, everything else as WAV.
bool isMusic(const tinyxml2::XMLElement& sound);
std::string playScore(const std::string& score);
