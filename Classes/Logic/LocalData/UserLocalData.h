// What the signed-in player chose on this device: layouts, line-ups, lists of heroes, and what was seen
// already. Each kind is read once a login, when it is first asked for; a change is written by FlushData.
#pragma once

#include "Classes/Logic/LocalData/LocalFileManager.h"
#include "Classes/Logic/LocalData/LocalRecords.h"

class UserLocalData {
public:
    static UserLocalData* Instance();

    // False when the player has nothing of this kind yet.
    bool LoadUserLocalData(E_UserLocalDataType kind);
    // Only what was changed.
    void FlushData(E_UserLocalDataType kind);
    // Before another player signs in.
    void ClearData();
    // For records that are changed in place.
    void SetChanged(E_UserLocalDataType kind);

    // --- The one in use, of home, team defend, team dungeon, world boss and camp: 0 to 2.
    int32_t GetIndex(E_UserLocalDataType kind);
    void SetIndex(E_UserLocalDataType kind, int32_t index);

    // --- Layouts of home, team defend and world boss
    size_t GetLayoutNum(E_UserLocalDataType kind);
    // Without heroes that are gone. Null when there are fewer.
    BuildingLayout* GetLayout(E_UserLocalDataType kind, int index);
    // Replaces one of three, or adds it.
    bool UpdateLayout(E_UserLocalDataType kind, int index, const BuildingLayout& layout);

    // --- Three line-ups each of best of three, sand table, team dungeon and uncharted lands
    size_t GetLineupNum(E_UserLocalDataType kind);
    const LocalData_Lineup* GetLocalLineup(E_UserLocalDataType kind, int index);
    bool UpdateLocalLineup(E_UserLocalDataType kind, const std::vector<LocalData_Lineup>& lineups);

    // --- Lists of heroes: sweep, bosses, league, preference, co-op, binding
    HeroIds& heroes(E_UserLocalDataType kind);
    // The same, after those have left it whom the player no longer has.
    HeroIds& _checkHeroIds(E_UserLocalDataType kind);
    // Of these the first who can fight, in their order.
    enum Families { AnyFamily, OneOfAFamily };
    HeroIds fighters(E_UserLocalDataType kind, size_t most, Families families = AnyFamily);
    // Groups of them: uncharted boss and camp dungeon. Without heroes that are gone.
    std::vector<HeroIds>& heroGroups(E_UserLocalDataType kind);

    // He is gone for good: another one may get his id.
    void ForgetHero(int32_t hero);

    LocalData_Racing& GetRacingHeroInfo();
    const LocalData_HeroChampionship& GetHeroChampionship();
    void UpdateHeroChampionship(const LocalData_HeroChampionship& team);
    const LocalData_SoulArmsLock& GetSoulArmsLock();
    void UpdateSoulArmsLock(const LocalData_SoulArmsLock& locks);
    LocalData_Users& friendLove();

    // --- Numbers: the co-op spell, the festival whose guide was seen, the marketing events that were
    // reported
    int32_t GetNumber(E_UserLocalDataType kind) { return GetIndex(kind); }
    void SetNumber(E_UserLocalDataType kind, int32_t value);
    void SetFestivalVersion(int32_t version) { SetNumber(LocalFestival, version); }
    void SetAFEventRecord(int32_t events) { SetNumber(LocalMarketingEvents, events); }

    // An entry from elsewhere, such as a backup.
    void SetUserLocalData(E_UserLocalDataType kind, const UserXmlStrData& entry);

private:
    UserLocalData() { ClearData(); }
    void decode(E_UserLocalDataType kind, const UserXmlStrData& entry);
    UserXmlStrData encode(E_UserLocalDataType kind) const;

    std::array<bool, LocalKinds> m_loaded{}, m_changed{};
    // By kind; each uses the ones that fit it.
    std::array<int32_t, LocalKinds> m_index{};
    std::array<std::vector<BuildingLayout>, LocalKinds> m_layouts;
    std::array<std::vector<LocalData_Lineup>, LocalKinds> m_lineups;
    std::array<HeroIds, LocalKinds> m_heroes;
    std::array<std::vector<HeroIds>, LocalKinds> m_groups;
    LocalData_Racing m_racing;
    LocalData_HeroChampionship m_championship;
    LocalData_SoulArmsLock m_locks;
    LocalData_Users m_friends;
};
