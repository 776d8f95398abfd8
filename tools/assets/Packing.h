// Data files in the forms that the game reads.
#pragma once

#include <map>
#include <string>

using Files = std::map<std::string, std::string>;  // path to content

// Scrambles the tables under qz_data/, each with a key of its own, and adds the index of the keys.
void scrambleTables(Files& files);

// Moves everything under xml/ into an archive, which has two files.
void packDescriptions(Files& files);

// Descriptions of nodes in the binary form in which the game reads these kinds.
//     <Role folder="5001" shadow="60" x="0" y="56"> <Status id="10" frames="4" delay="200" speed="0"/> … </Role>
// is a walking figure; x and y move its pictures from their middle to its feet.
//     <Data width="2" height="2" road="1"> <Status id="0" frames="4" delay="200" kind="2" x="0" y="0"/> … </Data>
// has a kind of node for each status: 0 frames, 1 a picture, 2 both, 3 a figure, 4 a missile, 11 a beam.
//     <Preform picture="animation/…"> <Region x="0" y="0" w="32" h="32"/> … <Status id="0"> <Piece time="0.5"
//     piece="0" effect="22104" x="5" y="6" sx="1" sy="1" turn="30" order="0"/> … </Status> </Preform>
// puts pieces of a picture together; kind="0" does nothing but take its time.
std::string packed(const std::string& xml);
