// Saves the player's choices in small files on the device: one file for each kind, with an entry for each
// player who has made such a choice. `UserLocalData` reads and writes the texts in them.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// What is saved. `contentOf` in UserLocalData.cpp says what each kind contains.
enum E_UserLocalDataType {
    LocalHomeLayout = 0,
    LocalTeamDefend = 1,
    LocalBestOfThree = 2,
    LocalRacing = 3,
    LocalSandTable = 4,
    LocalTeamDungeon = 5,
    LocalSweepHeroes = 6,
    LocalGuildBoss = 7,
    LocalWorldBoss = 8,
    LocalWorldBossOne = 9,
    LocalLeague = 10,
    LocalChampionship = 11,
    LocalSoulArmsLock = 12,
    LocalHeroPreference = 13,
    LocalUncharted = 14,
    LocalUnchartedBoss = 15,
    LocalCoop = 16,
    LocalFriendLove = 17,
    LocalFestival = 18,
    LocalCampDungeon = 19,
    LocalMarketingEvents = 20,
    LocalCampBoss = 21,
    LocalHeroBinding = 22,
    LocalKinds  // how many there are
};

// A player's entry: texts, and a number. Depending on the kind, `index` is the selected text, a spell, or the
// only value.
struct UserXmlStrData {
    int32_t index = 0;
    std::vector<std::string> texts;
    friend bool operator==(const UserXmlStrData&, const UserXmlStrData&) = default;
};
using UserEntries = std::map<int64_t, UserXmlStrData>;  // by the player's id

class LocalFileManager {
public:
    static LocalFileManager* Instance();

    // Reads the file of a kind. If it is missing or broken, there are no entries.
    void Load(E_UserLocalDataType kind);
    // Writes the entries of all players. False if the file can't be written.
    bool Save(E_UserLocalDataType kind) const;

    // Access the entries in memory, not the file. Null for players without an entry.
    const UserXmlStrData* GetUserXmlStrData(E_UserLocalDataType kind, int64_t user) const;
    void SetUserXmlStrData(E_UserLocalDataType kind, int64_t user, UserXmlStrData entry);

    // Write and read a file at any path, in the format of `LocalHomeLayout`.
    static bool SaveFile(const UserEntries& entries, const std::string& path);
    static UserEntries LoadFile(const std::string& path);

private:
    struct File {
        UserEntries entries;
        int32_t defaultIndex = -1;  // unused, but kept as it was in the file; -1: none
    };
    static File read(E_UserLocalDataType kind, const std::string& path);
    static bool write(E_UserLocalDataType kind, const File& file, const std::string& path);

    std::array<File, LocalKinds> m_files;
};
