// Scores become sounds. What can be written:
//
//     <Sound name="coins" id="166" gap="1">                 gap: not twice within a moment
//         <Voice wave="bell" beat="0.08" volume="0.4">E6 B6 - C5+G5*2</Voice>
//     </Sound>
//
// Notes with their octave, + for chords, - for rests, *2 for twice as long. Waves: soft, bell, pluck, thud,
// puff.
#pragma once

#include <tinyxml2.h>

#include <string>

// The bytes of a WAV file.
std::string playScore(const std::string& score);
