// The towns are written as World.h explains for `PlayerStart`: building*level, then the cells where such
// buildings are.
#include "server/People.h"

#include <regex>
#include <string>
#include <vector>

namespace sample {

namespace {

constexpr char TildasTown[] =
    "1*6 39,39; 2*4 35,19; 3*4 27,19 51,19 51,61; 4*4 21,27 21,33 61,47 61,53; "
    "5*4 21,47 21,53 61,27 61,33; 6*4 41,29 29,35; 7*4 41,53 29,47; 8*4 29,29 53,29 53,35; "
    "9*4 29,53; 10*4 53,41 53,53; 11*3 19,39; 12*4 43,19; 15*4 35,29 47,29 35,53 47,53 53,47; "
    "16*4 27,61; 18*4 29,41; 21*4 35,61; 25*3 21,21; 51*4 50,34 34,50; 76*4 35,35; 77*3 59,21; "
    "78*4 43,61; 80*3 61,39; 101*1 13,25 71,57 37,13 49,71; 102*1 15,51 55,13; 103*1 69,29 27,69; "
    "20*4 26,26-56,26 58,26-58,56 28,58-58,58 26,28-26,58";
constexpr char PipsTown[] =
    "1*1 37,37; 2*1 45,47; 3*1 45,29; 4*1 31,33; 5*1 31,45; 6*2 31,39; 7*2 39,31; 8*1 39,47 33,27; "
    "15*1 47,39; 25*1 33,51; 101*1 19,49 67,51; 102*1 25,63; 103*1 61,49";
constexpr char CrumbsTown[] =
    "1*2 37,37; 2*2 37,29; 3*2 47,31 47,45; 4*2 13,39 65,39; 5*2 31,33 31,45; 6*3 31,39; "
    "7*3 47,39; 8*2 25,39 53,39 25,45; 12*2 37,47; 15*2 19,39 59,39; 16*2 23,31; 25*2 55,33; "
    "101*1 49,61 9,33; 102*1 69,31; 103*1 55,21";
// Two towns whose size is between Pip's and Mother Crumb's.
constexpr char BertiesTown[] =
    "1*1 37,37; 2*1 27,29; 3*1 45,29; 4*1 43,47; 5*1 31,45; 6*2 37,47; 7*1 47,37; 8*1 29,37 33,21; "
    "15*1 37,29; 25*1 23,43; 101*1 57,21 17,61; 102*1 59,51; 103*1 21,17";
constexpr char AggiesTown[] =
    "1*2 37,37; 2*2 47,45; 3*2 29,45; 4*2 33,31; 5*2 45,31; 6*2 39,31; 7*2 31,39; 8*1 47,39 27,33 43,55; "
    "12*1 19,37; 15*1 39,47 35,55; 25*1 53,33; 101*1 49,19 51,67; 102*1 63,25; 103*1 25,61";
constexpr char OttosTown[] =
    "1*3 37,41; 2*3 49,33; 3*3 35,59 43,53; 4*3 37,25 43,31; 5*3 31,29 31,53; 6*3 27,41; "
    "7*3 37,31; 8*3 37,53 49,41 49,47 21,35; 11*3 43,23; 12*3 55,41; 15*3 21,41 27,35 27,47; "
    "16*3 13,39; 21*3 35,17; 25*3 21,47; 51*3 35,35; 76*3 33,25; 77*3 25,29; 80*3 23,53; "
    "101*1 69,43 35,11; 102*1 9,11; 103*1 55,21; "
    "20*3 34,38-44,38 46,38-46,48 36,50-46,50 34,40-34,50";
constexpr char LoinsTown[] =
    "1*4 39,39; 2*3 21,31; 3*3 45,51 51,31 53,45; 4*3 63,39 29,33 29,45; 5*3 45,29 33,27 33,51; "
    "6*3 29,39 39,29; 7*3 39,51 51,39; 8*3 23,39 39,23 39,57 33,21 33,57; 11*3 61,45; 12*3 21,45; "
    "15*3 57,39 17,39 39,17 39,63; 16*3 45,21; 21*3 59,31; 25*3 45,59; 51*3 41,15; 76*3 13,39; "
    "77*3 15,33; 78*3 13,45; 80*3 31,13; 101*1 11,7 17,67; 102*1 19,55; 103*1 31,71; "
    "20*3 36,36-46,36 48,36-48,46 38,48-48,48 36,38-36,48";
constexpr char WilmasTown[] =
    "1*5 37,37; 2*4 25,17; 3*4 33,49 49,33 17,25; 4*4 47,53 53,47 31,43; 5*4 43,31 13,13 65,65; "
    "6*4 31,31 47,47; 7*4 25,25 53,53; 8*4 31,37 37,31 41,47 25,37 37,25 41,53; 11*4 43,23; "
    "12*4 51,59; 15*4 47,41 19,19 59,59 25,31 31,25; 16*4 59,51; 21*4 23,43; 25*4 53,41; "
    "51*4 39,47; 76*4 19,15; 77*4 13,19; 78*4 17,33; 80*4 33,17; 101*1 71,33 73,13; 102*1 47,73; "
    "103*1 23,55";
constexpr char NansTown[] =
    "1*5 25,29; 2*5 51,33; 3*5 37,35 57,59 37,47; 4*5 37,29 51,59 63,47; 5*5 15,35 31,19 31,41; "
    "6*5 51,47 51,53; 7*5 57,47 45,47; 8*5 51,41 57,53 45,53 63,53 37,23 45,59; 11*5 59,33; "
    "12*5 13,21; 15*5 57,41 45,41 15,29 25,19 25,41; 16*5 17,41; 21*5 37,55; 25*5 63,41; "
    "51*5 41,43; 76*5 21,21; 77*5 45,35; 78*5 17,13; 80*5 25,47; 101*1 13,65 59,11; 102*1 67,19; "
    "103*1 27,69; 20*5 22,26-32,26 34,26-34,36 24,38-34,38 22,28-22,38";
constexpr char PetronellasTown[] =
    "1*6 39,35; 2*5 61,49; 3*5 59,33 59,41 19,57 61,15; 4*5 49,21 55,21 31,55 37,55; "
    "5*5 43,55 49,55 55,55 59,27; 6*5 35,45 41,45; 7*5 47,45 49,31; "
    "8*5 49,37 25,21 25,27 25,33 19,21 19,27 19,33; 11*5 25,13; 12*5 61,57; "
    "15*5 25,39 25,45 25,51 31,21 37,21 43,21; 16*5 17,13; 21*5 17,45; 25*5 19,39; "
    "51*5 37,35 37,37; 76*5 35,31; 77*5 33,15; 78*5 39,13; 80*5 47,13; 101*1 71,35 39,69; "
    "102*1 51,73; 103*1 73,9; 20*5 32,28-54,28 56,28-56,50 34,52-56,52 32,30-32,52";
constexpr char PuddlesTown[] =
    "1*8 37,37; 2*7 53,21; 3*7 31,15 45,15 25,57 45,63; 4*7 45,57 57,33 57,45 63,39; "
    "5*7 17,33 17,45 23,27 23,51; 6*7 39,47 47,39; 7*7 33,47 45,47; "
    "8*7 47,33 23,39 39,23 39,57 57,39 33,63 51,57 63,45 25,21; 11*7 61,23; 12*7 57,51; "
    "15*7 17,39 23,33 23,45 33,23 39,17 45,23 33,57 39,63; 16*7 63,31; 21*7 15,51; 25*7 17,27; "
    "51*7 41,35 35,43; 76*7 33,39; 77*7 19,21; 78*7 23,13; 80*7 53,13; 101*1 61,69 43,73; "
    "102*1 63,9; 103*1 7,7; 20*7 30,30-52,30 54,30-54,52 32,54-54,54 30,32-30,54";

// A town with space for a Club House, an Egg Loft and an Heirloom Smithy.
constexpr char JunipersTown[] =
    "1*6 39,39; 2*3 35,19; 3*3 27,19 51,19; 4*3 21,27 21,33 61,47; 5*3 21,47 21,53 61,27; 6*3 41,29; "
    "7*3 41,53; 8*3 29,29 53,29 53,35; 9*3 29,53; 11*3 19,39; 12*3 43,19; 15*3 35,29 47,29; "
    "16*3 27,61; 25*3 21,21; 76*3 35,35; 101*1 13,25 71,57; 102*1 15,51 55,13; 103*1 69,29 27,69";

// Rowan's Great Lamp is far ahead of her other buildings. Its level allows a Carved Post and much else that
// she hasn't built.
constexpr char RowansTown[] =
    "1*16 39,39; 2*4 35,19; 3*4 27,19 51,19 51,61; 4*4 21,27 21,33 61,47 61,53; "
    "5*4 21,47 21,53 61,27 61,33; 6*4 41,29 29,35; 7*4 41,53 29,47; 8*4 29,29 53,29 53,35; 11*3 19,39; "
    "12*4 43,19; 15*4 35,29 47,29 35,53 47,53; 16*4 27,61; 21*4 35,61; 25*3 21,21; 77*3 59,21; "
    "101*1 13,25 71,57; 102*1 15,51; 103*1 69,29";

// The town of a new player, with space for the first gifts, and many brambles.
constexpr char EmptyHill[] =
    "1*1 39,39; 3*1 27,39; 4*1 53,35; 5*1 53,43; 6*1 39,27; 7*1 39,53; 25*1 53,27; "
    "101*1 13,25 71,57 37,13 49,71 21,55 65,27; 102*1 15,51 55,13 25,25; 103*1 69,29 27,69";

// Id, name and level; coins, dew, sparks and ribbons; the town.
constexpr PlayerStart starts[] = {
    {Tilda, "Tilda", 24, 180'000, 150'000, 2'500, 12'000, TildasTown},
    {Pim, "Cousin Pim", 20, 120'000, 90'000, 1'200, 6'000, NansTown},
    {Newcomer, "", 1, 3'000, 3'000, 10, 0, EmptyHill},
    {Learner, "Juniper", 9, 44'000, 44'000, 1'500, 2'000, JunipersTown},
    {Climber, "Rowan", 20, 120'000, 90'000, 2'500, 8'000, RowansTown},
    {FirstSimulated, "Pip Sorrel", 2, 10'000, 8'000, 0, 3, PipsTown},
    {FirstSimulated + 10, "Bertie Crock", 3, 13'000, 11'000, 0, 3, BertiesTown},
    {FirstSimulated + 9, "Aggie Broth", 4, 17'000, 14'000, 0, 4, AggiesTown},
    {FirstSimulated + 1, "Mother Crumb", 6, 24'000, 20'000, 0, 5, CrumbsTown},
    {FirstSimulated + 2, "Otto Lid", 10, 48'000, 40'000, 0, 10, OttosTown},
    {FirstSimulated + 3, "Sir Loin", 14, 72'000, 60'000, 0, 20, LoinsTown},
    {FirstSimulated + 4, "Wilma Moss", 17, 90'000, 80'000, 0, 30, WilmasTown},
    {FirstSimulated + 5, "Nan Teasel", 20, 120'000, 110'000, 0, 40, NansTown},
    {FirstSimulated + 6, "Hubert", 24, 180'000, 150'000, 0, 50, TildasTown},  // with a copy of Tilda's town
    {FirstSimulated + 7, "Petronella", 27, 260'000, 240'000, 0, 60, PetronellasTown},
    {FirstSimulated + 8, "Sir Puddle", 35, 900'000, 800'000, 0, 100, PuddlesTown},
};

static_assert(starts[PlayerStarts].userId == FirstSimulated);

}  // namespace

std::span<const PlayerStart> people() { return starts; }

// The towns of the villagers are mirrored copies of the hand-made ones.
std::span<const PlayerStart> villagers() {
    constexpr const char* names[World::Villagers] = {
        "Ada Wick",      "Bram Kettle",   "Cora Thimble",    "Dill Parsley",   "Edda Stitch",
        "Fitz Gravy",    "Gus Mothwing",  "Hazel Pipkin",    "Ivo Latch",      "June Biscuit",
        "Kip Damper",    "Lottie Spoon",  "Mo Candlewax",    "Nell Drizzle",   "Olaf Pudding",
        "Posy Crank",    "Quill Ambler",  "Ruth Teacosy",    "Sid Shutter",    "Tess Marrow",
        "Ulf Doorbell",  "Vera Cobble",   "Wim Turnip",      "Xenia Lamp",     "Yorick Bun",
        "Zelda Quilt",   "Alf Matchbox",  "Bea Gutter",      "Cyril Onion",    "Dot Windowsill",
        "Ernie Flask",   "Flo Hinge",     "Grit Pepperpot",  "Hank Soot",      "Ilse Button",
        "Jem Barrow",    "Kitty Lantern", "Lou Breadcrumb",  "Maud Chimney",   "Ned Galosh",
        "Opal Fudge",    "Perry Keyhole", "Queenie Mop",     "Rolf Drainpipe", "Sal Mustard",
        "Tobias Rug",    "Una Firkin",    "Vic Plum",        "Wanda Grate",    "Xaver Tin",
        "Yvette Sponge", "Zack Umber",    "Ann Weathercock", "Bob Wicket",     "Clem Doily",
        "Dora Sandbag",  "Eli Whisk",     "Fern Ladle",      "Gil Snuffer",    "Hope Cushion",
        "Ike Thatch",    "Jo Sprocket",   "Kurt Mitten",     "Liv Bonnet",     "Mabel Vent",
        "Nils Hatstand", "Orla Crumpet",  "Pat Bellows",     "Quinn Tassel",   "Rita Coaster",
        "Stan Spigot",   "Thea Nightcap", "Urs Scuttle",     "Vi Poker",       "Walt Bracket",
        "Xandra Peg",    "Yule Bootjack", "Zoe Marmalade",   "Abel Trivet",    "Bess Bobbin"};
    const auto simulated = people().subspan(PlayerStarts);
    static std::vector<std::string> plans;  // `PlayerStart::town` points to them
    static const std::vector<PlayerStart> all = [&] {
        for (const PlayerStart& start : simulated)
            plans.push_back(std::regex_replace(start.town, std::regex("(\\d+),(\\d+)"), "$2,$1"));
        std::vector<PlayerStart> made;
        for (size_t i = 0; i < std::size(names); ++i) {
            const size_t like = i % simulated.size();
            made.push_back(simulated[like]);
            made.back().town = plans[like].c_str();
            made.back().userId = FirstVillager + int64_t(i);
            made.back().name = names[i];
        }
        return made;
    }();
    return all;
}

}  // namespace sample
