// Makes sounds from scores such as these:
//
//     <Sound name="coins" id="166" gap="1">                 gap: not twice within a moment
//         <Voice wave="bell" beat="0.08" volume="0.4">E6 B6 - C5+G5*2</Voice>
//     </Sound>
//     <Sound name="home" id="1" order="dance cat dance+5">  music: the tunes in this order; dance+5 is
//                                                           dance, five semitones higher
//         <Tune name="dance" length="16.32">…</Tune> …      seconds to the next tune; its last notes fade
//     </Sound>
//
// Notes with their octave, + for chords, - for rests, *2 for twice as long. Waves: soft, bell, pluck, thud,
// puff. A voice may be played several `times`, or accompany: bar="1 3+5 8" with the chords C Am F#m plays
// their first, third and fifth notes and the octave in each bar, none below `from`.
#pragma once

#include <tinyxml2.h>

#include <string>

// Music is repeated without end. It is shipped as Ogg Vorbis, other sounds as WAV.
bool isMusic(const tinyxml2::XMLElement& sound);
std::string playScore(const std::string& score);
