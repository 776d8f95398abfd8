// The choices that are saved on a device, and the format of their texts.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// How many layouts, line-ups or groups of heroes a player can save for each purpose.
constexpr size_t MostSaved = 3;

using HeroIds = std::vector<int32_t>;

struct BuildingPosInfo {
    HeroIds heroes;        // heroes in the building
    int32_t key = 0;       // the building's id at home; in plans for team defence a number from 1
    int32_t building = 0;  // its kind
    int32_t x = 0, y = 0;  // its cell
    friend bool operator==(const BuildingPosInfo&, const BuildingPosInfo&) = default;
};
using BuildingLayout = std::map<int32_t, BuildingPosInfo>;  // by key

struct LocalData_Lineup {
    std::array<int32_t, 9> heroes{};     // ids; 0: none
    std::array<uint8_t, 9> positions{};  // the cell of each hero: from 1 in best of three, else from 0
    friend bool operator==(const LocalData_Lineup&, const LocalData_Lineup&) = default;
};

struct LocalData_Racing {
    HeroIds first, second;  // heroes on the first and second tab
    // The line-up of the last race: the hero `battleHeroes[i]` was on the cell `battleCells[i]`.
    std::vector<int32_t> battleCells;
    std::vector<uint8_t> battleHeroes;  // the low bytes of the heroes' ids
    friend bool operator==(const LocalData_Racing&, const LocalData_Racing&) = default;
};

// A hero in the player's line-up for the championship.
struct ChampionshipFighter {
    int32_t cell = 0;
    int32_t kind = 0;                     // of hero
    int32_t talent = 0, inscription = 0;  // ids of his talent and his verse
    friend bool operator==(const ChampionshipFighter&, const ChampionshipFighter&) = default;
};
struct LocalData_HeroChampionship {
    int32_t version = 0;  // version of the championship for which the line-up was made
    std::vector<ChampionshipFighter> fighters;
    friend bool operator==(const LocalData_HeroChampionship&, const LocalData_HeroChampionship&) = default;
};

// The locked attributes of each soul arm: their indexes, by the id of the soul arm.
using LocalData_SoulArmsLock = std::map<int32_t, std::vector<int32_t>>;
// The friends to whom the player has sent a heart today, and those from whom he has collected one.
enum HeartsDone { SentTo = 0, CollectedFrom = 1 };
using LocalData_Users = std::array<std::vector<int64_t>, 2>;  // by `HeartsDone`

// `write` returns the text that is saved for a record. `read` replaces the record by the contents of a text,
// without the parts that are damaged.
namespace LocalText {

std::string write(const BuildingLayout& layout);
std::string write(const LocalData_Lineup& lineup);
std::string write(const LocalData_Racing& racing);
std::string write(const HeroIds& heroes);
std::string write(const std::vector<HeroIds>& groups);
std::string write(const LocalData_HeroChampionship& team);
std::string write(const LocalData_SoulArmsLock& locks);
std::string write(const LocalData_Users& users);

void read(const std::string& text, BuildingLayout& layout);
void read(const std::string& text, LocalData_Lineup& lineup);
void read(const std::string& text, LocalData_Racing& racing);
void read(const std::string& text, HeroIds& heroes);
// Always `MostSaved` groups.
void read(const std::string& text, std::vector<HeroIds>& groups);
void read(const std::string& text, LocalData_HeroChampionship& team);
void read(const std::string& text, LocalData_SoulArmsLock& locks);
void read(const std::string& text, LocalData_Users& users);

}  // namespace LocalText
