#include "Classes/Logic/LocalData/LocalRecords.h"

#include "Classes/Platform/base/Helpers.h"

namespace {

using Pieces = std::vector<std::string>;

Pieces split(const std::string& text, const char* separator) {
    Pieces pieces;
    SplitStdString(text, separator, pieces);
    return pieces;
}

int32_t number(const std::string& text) { return int32_t(std::strtoll(text.c_str(), nullptr, 10)); }

template <class Numbers>
std::string joined(const Numbers& numbers, char separator) {
    std::string text;
    for (auto n : numbers) text += (text.empty() ? "" : std::string(1, separator)) + std::to_string(n);
    return text;
}

HeroIds numbersIn(const std::string& text, const char* separator) {
    HeroIds numbers;
    for (const std::string& piece : split(text, separator))
        if (!piece.empty()) numbers.push_back(number(piece));
    return numbers;
}

}  // namespace

namespace LocalText {

// --- Layouts: "key,building,x,y,hero|hero;"

std::string write(const BuildingLayout& layout) {
    std::string text;
    for (const auto& [key, b] : layout) {
        text += joined(std::array{key, b.building, b.x, b.y}, ',');
        if (!b.heroes.empty()) text += ',' + joined(b.heroes, '|');
        text += ';';
    }
    return text;
}

void read(const std::string& text, BuildingLayout& layout) {
    layout.clear();
    for (const std::string& piece : split(text, ";")) {
        const Pieces fields = split(piece, ",");
        if (fields.size() < 4) continue;
        BuildingPosInfo b{.key = number(fields[0]),
                          .building = number(fields[1]),
                          .x = number(fields[2]),
                          .y = number(fields[3])};
        if (fields.size() == 5)  // unlike in `numbersIn`, an empty piece counts as hero 0
            for (const std::string& hero : split(fields[4], "|")) b.heroes.push_back(number(hero));
        layout[b.key] = b;
    }
}

// --- Line-ups: "position,hero;" nine times, without the last separator

std::string write(const LocalData_Lineup& lineup) {
    std::string text;
    for (size_t i = 0; i < lineup.heroes.size(); ++i)
        text += (i ? ";" : "") + std::to_string(lineup.positions[i]) + ',' + std::to_string(lineup.heroes[i]);
    return text;
}

void read(const std::string& text, LocalData_Lineup& lineup) {
    lineup = {};
    const Pieces slots = split(text, ";");
    if (slots.size() != lineup.heroes.size()) return;
    for (size_t i = 0; i < slots.size(); ++i) {
        const Pieces fields = split(slots[i], ",");
        if (fields.size() != 2) return;
        lineup.positions[i] = uint8_t(number(fields[0]));
        lineup.heroes[i] = uint16_t(number(fields[1]));  // the ids of heroes have 16 bits
    }
}

// --- Racing: "hero,hero;hero,hero;cell#hero,cell#hero"

std::string write(const LocalData_Racing& racing) {
    std::string text = joined(racing.first, ',') + ';' + joined(racing.second, ',') + ';';
    if (racing.battleCells.size() != racing.battleHeroes.size()) return text;
    for (size_t i = 0; i < racing.battleCells.size(); ++i)
        text += (i ? "," : "") + std::to_string(racing.battleCells[i]) + '#' +
                std::to_string(racing.battleHeroes[i]);
    return text;
}

void read(const std::string& text, LocalData_Racing& racing) {
    racing = {};
    const Pieces parts = split(text, ";");
    if (parts.size() < 2) return;
    racing.first = numbersIn(parts[0], ",");
    racing.second = numbersIn(parts[1], ",");
    if (parts.size() < 3) return;
    for (const std::string& piece : split(parts[2], ",")) {
        const Pieces fields = split(piece, "#");
        if (fields.size() != 2 || fields[0].empty() || fields[1].empty()) continue;
        racing.battleCells.push_back(number(fields[0]));
        racing.battleHeroes.push_back(uint8_t(number(fields[1])));
    }
}

// --- Heroes: "hero,hero", groups are separated by ";"

std::string write(const HeroIds& heroes) { return joined(heroes, ','); }
void read(const std::string& text, HeroIds& heroes) { heroes = numbersIn(text, ","); }

std::string write(const std::vector<HeroIds>& groups) {
    std::string text;
    for (size_t i = 0; i < groups.size(); ++i) text += (i ? ";" : "") + write(groups[i]);
    return text;
}

void read(const std::string& text, std::vector<HeroIds>& groups) {
    groups.clear();
    for (const std::string& piece : split(text, ";")) groups.push_back(numbersIn(piece, ","));
    groups.resize(MostSaved);
}

// --- Championship: "version;hero,cell,talent,inscription;hero,…"

std::string write(const LocalData_HeroChampionship& team) {
    std::string text = std::to_string(team.version);
    for (const ChampionshipFighter& f : team.fighters)
        text += ';' + joined(std::array{f.kind, f.cell, f.talent, f.inscription}, ',');
    return text;
}

void read(const std::string& text, LocalData_HeroChampionship& team) {
    team = {};
    const Pieces pieces = split(text, ";");
    team.version = number(pieces[0]);
    for (size_t i = 1; i < pieces.size(); ++i) {
        const Pieces fields = split(pieces[i], ",");
        if (fields.size() != 4) continue;
        team.fighters.push_back({.cell = number(fields[1]),
                                 .kind = number(fields[0]),
                                 .talent = number(fields[2]),
                                 .inscription = number(fields[3])});
    }
}

// --- Soul arms: "id,attribute,attribute;id,attribute"

std::string write(const LocalData_SoulArmsLock& locks) {
    std::string text;
    for (const auto& [arm, attributes] : locks) {
        if (attributes.empty()) continue;
        text += std::to_string(arm) + ',' + joined(attributes, ',');
        // If the last soul arm has no locks, the text ends with ';', which `read` ignores.
        const bool isLast = arm == locks.rbegin()->first;
        if (!isLast) text += ';';
    }
    return text;
}

void read(const std::string& text, LocalData_SoulArmsLock& locks) {
    constexpr size_t mostFields = 7;  // the id and six attributes
    locks.clear();
    for (const std::string& piece : split(text, ";")) {
        const Pieces fields = split(piece, ",");
        if (fields.size() < 2 || fields.size() > mostFields) continue;
        auto& attributes = locks[number(fields[0])];
        for (size_t i = 1; i < fields.size(); ++i) attributes.push_back(number(fields[i]));
    }
}

// --- Friends: "user,user;user,user", in the order of `HeartsDone`

std::string write(const LocalData_Users& users) {
    return joined(users[SentTo], ',') + ';' + joined(users[CollectedFrom], ',');
}

void read(const std::string& text, LocalData_Users& users) {
    users = {};
    const Pieces lists = split(text, ";");
    if (lists.size() < users.size()) return;
    for (size_t i = 0; i < users.size(); ++i)
        for (const std::string& piece : split(lists[i], ","))
            if (int64_t id = std::strtoll(piece.c_str(), nullptr, 10); id > 0) users[i].push_back(id);
}

}  // namespace LocalText
