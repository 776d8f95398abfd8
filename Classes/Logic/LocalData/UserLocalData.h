// The choices of the current player on this device: layouts, line-ups, lists of heroes, and what he has
// already seen. Each kind is read when it is first needed after a login. Changes are only made in memory,
// until `FlushData` writes them.
#pragma once

#include "Classes/Logic/LocalData/LocalFileManager.h"
#include "Classes/Logic/LocalData/LocalRecords.h"

class UserLocalData {
public:
    static UserLocalData* Instance();

    // Reads the data of a kind if necessary. False if the player has none yet.
    bool LoadUserLocalData(E_UserLocalDataType kind);
    // Writes the data of a kind if they have changed.
    void FlushData(E_UserLocalDataType kind);
    // Clears the data in memory, so that the next player doesn't get them.
    void ClearData();
    // Call it after changing data through a reference or pointer from here, or `FlushData` won't write them.
    void SetChanged(E_UserLocalDataType kind);

    // --- Which of the `MostSaved` entries is selected, from 0: for layouts, team dungeon and camp dungeon
    int32_t GetIndex(E_UserLocalDataType kind);
    void SetIndex(E_UserLocalDataType kind, int32_t index);

    // --- Layouts of home, team defend and world boss
    size_t GetLayoutNum(E_UserLocalDataType kind);
    // Without heroes whom the player no longer has. Null if the layout doesn't exist.
    BuildingLayout* GetLayout(E_UserLocalDataType kind, int index);
    // Replaces a layout, or adds one after the last if `index` has none yet. False if `index` isn't below
    // `MostSaved`.
    bool UpdateLayout(E_UserLocalDataType kind, int index, const BuildingLayout& layout);

    // --- Line-ups of best of three, sand table, team dungeon and uncharted lands
    size_t GetLineupNum(E_UserLocalDataType kind);
    // Null if the line-up doesn't exist.
    const LocalData_Lineup* GetLocalLineup(E_UserLocalDataType kind, int index);
    // Replaces all line-ups. Returns false if their number isn't `MostSaved`.
    bool UpdateLocalLineup(E_UserLocalDataType kind, const std::vector<LocalData_Lineup>& lineups);

    // --- Lists of heroes: sweep, bosses, league, preference, co-op, binding
    HeroIds& heroes(E_UserLocalDataType kind);  // may name heroes whom the player no longer has
    // Removes heroes whom the player no longer has from the list, and returns it.
    HeroIds& _checkHeroIds(E_UserLocalDataType kind);
    // The first `most` heroes of the list who can fight. `OneOfAFamily`: only one of each family.
    enum Families { AnyFamily, OneOfAFamily };
    HeroIds fighters(E_UserLocalDataType kind, size_t most, Families families = AnyFamily);
    // Groups of heroes, for the uncharted boss and the camp dungeon, without heroes whom the player no longer
    // has.
    std::vector<HeroIds>& heroGroups(E_UserLocalDataType kind);

    // Removes a hero from all layouts, line-ups and lists, and writes them. Call it when the player loses him,
    // since another hero may get his id.
    void ForgetHero(int32_t hero);

    LocalData_Racing& GetRacingHeroInfo();
    const LocalData_HeroChampionship& GetHeroChampionship();
    void UpdateHeroChampionship(const LocalData_HeroChampionship& team);
    const LocalData_SoulArmsLock& GetSoulArmsLock();
    void UpdateSoulArmsLock(const LocalData_SoulArmsLock& locks);
    LocalData_Users& friendLove();

    // --- Numbers: the co-op spell, the festival whose guide was seen, the marketing events that were
    // reported (a bit for each)
    int32_t GetNumber(E_UserLocalDataType kind) { return GetIndex(kind); }
    void SetNumber(E_UserLocalDataType kind, int32_t value);
    void SetFestivalVersion(int32_t version) { SetNumber(LocalFestival, version); }
    void SetAFEventRecord(int32_t events) { SetNumber(LocalMarketingEvents, events); }

    // Replaces the data of a kind by an entry from another source, such as a backup. To write them, call
    // `SetChanged`.
    void SetUserLocalData(E_UserLocalDataType kind, const UserXmlStrData& entry);

private:
    UserLocalData() { ClearData(); }
    void decode(E_UserLocalDataType kind, const UserXmlStrData& entry);
    UserXmlStrData encode(E_UserLocalDataType kind) const;

    std::array<bool, LocalKinds> m_loaded{}, m_changed{};
    // Data by kind; each kind uses only some of these arrays.
    std::array<int32_t, LocalKinds> m_numbers{};  // for `GetIndex` and `GetNumber`
    std::array<std::vector<BuildingLayout>, LocalKinds> m_layouts;
    std::array<std::vector<LocalData_Lineup>, LocalKinds> m_lineups;
    std::array<HeroIds, LocalKinds> m_heroes;
    std::array<std::vector<HeroIds>, LocalKinds> m_groups;
    LocalData_Racing m_racing;
    LocalData_HeroChampionship m_championship;
    LocalData_SoulArmsLock m_locks;
    LocalData_Users m_friends;
};
