// Data files in the forms that the game reads.
#pragma once

#include <map>
#include <string>

using Files = std::map<std::string, std::string>;  // path to content

// Scrambles the tables under qz_data/, each with a key of its own, and adds the index of the keys.
void scrambleTables(Files& files);

// Moves everything under xml/ into one archive.
void packDescriptions(Files& files);

// What a walking figure's animations are, from XML to the game's binary form:
//     <Role folder="5001" shadow="60" x="0" y="56"> <Status id="10" frames="4" delay="200" speed="0"/> …
//     </Role>
// x and y move its pictures from their middle to its feet.
std::string packRole(const std::string& xml);
