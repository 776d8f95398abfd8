// The enemy in dungeons and in several other modes, whose code is in DungeonBattles.cpp, BossBattles.cpp and
// MonsterBattles.cpp. For the messages that describe a dungeon, see DungeonsRecords.h.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Classes/Battle/HeroRecords.h"
#include "Classes/Battle/kernel/Units.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Owner/Opponent.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"

class SceneStage;
struct T_DungenInfo;
struct T_WB_Leader;

class DungePlayer final : public Opponent {
public:
    static DungePlayer* Instance();

    void ResetAll() override;
    void UpdatePlayerData(E_UpdatePlayerType type) override;

    // --- The enemy's buildings and units. Some messages replace the units of earlier ones, others add to them
    void Server_RespDungenBuilding(const MSG_RESP_ECTYPEBUILDING& message);
    void Server_RespCampDungeonBuilding(const MSG_RESP_ECTYPEBUILDING& message);
    void Server_RespTeamDungeonBuilding(const MSG_RESP_TEAMDUNGEONBUILDING& message);
    void Server_RespDungenSoldier(const MSG_RESP_ECTYPESOLDIER& message);
    void Server_RespDungenHero(const MSG_RESP_ECTYPEHERO& message);
    void Server_RespCampDungeonHero(const MSG_RESP_CAMPDUNGEONHERO& message);
    void Server_RespTeamDungeonHero(const MSG_RESP_TEAMDUNGEONHERO& message);
    void Server_RespDungenPet(const MSG_RESP_ECTYPEPET& message);
    void Server_RespCampDungeonPet(const MSG_RESP_CAMPDUNGEONPET& message);
    void Server_RespTeamDungeonPlayerPet(const MSG_RESP_TEAMDUNGEONPET& message);
    void Server_RespEctypeSoulArms(const MSG_RESP_ECTYPESOULARMS& message);
    void Server_RespTeamDungeonSoulArms(const MSG_RESP_TEAMDUNGEONSOULARMS& message);
    void Server_RespTeamDungeonHeroAddAttr(const MSG_RESP_TEAMDUNGEONHEROADDATTR& message);
    void Server_RespDungenBuildingPlus(const MSG_RESP_ECTYPEBUILDINGPLUS& message);

    int teamMap = Maps::FogRoad;   // the map of a team dungeon
    int stageMap = Maps::FogRoad;  // the map that is drawn; the battle uses the Fog Road's cells

    // --- For `CoopBattle`, which shows its battlefield here, and owns the heroes
    void clearTown();
    // Returns null for an unknown kind, or an id that another building has.
    Building* showHouse(const EctypeBuilding& entry);
    void showBonuses(const MSG_RESP_ECTYPEBUILDINGPLUS& towers);
    void showGuard(Hero& hero, uint16_t building);

    // --- The start of a battle
    void Server_RespDungenInfo(const MSG_RESP_ECTYPEINFO& message);
    void Server_RespCampDungeonInfo(const MSG_RESP_ECTYPEINFO& message);
    void Server_RespTeamDungeonInfo(const MSG_RESP_TEAMDUNGEONINFO& message);
    // Sent when a team dungeon begins, with the player's own heroes.
    static inline Signal<const std::vector<Hero*>&> teamBegins;

    // --- Bosses, each on a platform
    void Server_RespEnterConsortiaBoss(const MSG_RESP_ENTERCONSORTIABOSS& message);
    void Server_RespWorldBossLegionStart(const T_WB_Leader* leader);
    void Server_RespCampBossBattle(const MSG_RESP_CAMP_BOSS_BATTLE& message);
    // The HP with which a boss begins. They are kept after the battle, for the report of the damage.
    void SetBossHP(uint16_t boss, int32_t hp) { m_bossHP[boss] = hp; }
    int32_t GetBossHP(uint16_t boss) { return m_bossHP[boss]; }
    void SetBossMaxHP(int32_t hp) { m_bossMaxHP = hp; }
    int32_t GetBossMaxHP() const { return m_bossMaxHP; }
    void SetBossAttackHP(int32_t damage) { m_bossDamage = damage; }  // to the guild's or the camp's boss
    int32_t GetBossAttackHP() const { return m_bossDamage; }
    // Sets the HP with which a boss begins; the battle doesn't change them by his level.
    static void presetHP(CBaseSoldier* boss, int32_t hp, int32_t maxHP);

    // --- Battles of heroes only. They enter in waves, which the screen starts one after the other
    void Server_RespSandTableBattle(const MSG_RESP_SAND_TABLE_BATTLE& message);
    void Server_RespSandTablePvp(const MSG_RESP_SAND_TABLE_PVP& message);
    void Server_RespSandTablePvpEX(const MSG_RESP_SAND_TABLE_PVP_EX& message);
    void Server_RespSandTableBoss(const MSG_RESP_SAND_TABLE_BOSS& message);
    void Server_RespSandTableBossEX(const MSG_RESP_SAND_TABLE_BOSS_EX& message);
    void Server_RespUnchartedBattle(const MSG_RESP_UNCHARTED_BATTLE& message);
    // The player's state in the uncharted lands, set before each battle there.
    struct Uncharted {
        std::optional<UnchartedMonsters> monsters;
        std::array<int32_t, 9> team{};  // ids of his heroes by position; 0: empty
        uint8_t boss = 0, group = 0;
        int floor = 1;
    } uncharted;
    // Starts a round of best of three, counted from 1. `side` returns the heroes of each side.
    using Best3Side = std::function<std::vector<HeroSpec>(bool own, const SceneStage& stage)>;
    void ShowBest3Round(int round, const Best3Side& side);
    // Returns 1 if the battle has this wave, else 0. The first wave is 0.
    int GetWaitingEnterHeroCount(int wave) const;
    void DoSandTableHeroEnter(int wave);
    void DoSandTableBossEnter(int wave);
    void DoUnchartedHeroEnter(int wave);
    void DoBest3HeroEnter(int wave);
    std::vector<const Hero*> ownFighters() const { return {m_own.begin(), m_own.end()}; }
    std::vector<const Hero*> otherFighters() const { return {m_others.begin(), m_others.end()}; }

private:
    using Heroes = std::vector<Hero*>;

    static constexpr int64_t NoOwner = -1;  // in place of a user id, for most enemies

    DungePlayer() : Opponent(OwnerKind::Dungeon) {}
    void forgetFighters();
    // --- DungePlayer.cpp
    static void prepare(int map, int ground);  // the map that is shown, and the map for the battle's rules
    void addBuildings(std::span<const EctypeBuilding> buildings, bool showsPorches = true);
    void countLoot();
    void addHero(const HeroSpec& spec);
    void addPets(std::span<const EctypePet> pets);
    // Replaces a pet with the same id.
    void addPet(const HeroSpec::Pet& pet, uint32_t hero);
    Hero* petOf(uint32_t hero) const;
    void forgetPets();
    // Places the heroes in their buildings, and adds them to the battle.
    void defend(const std::function<void(const Hero&, uint16_t building)>& push);
    void showWithoutPorch(Hero& hero, const Building& porch);

    // --- DungeonBattles.cpp
    Hero* attacker(const MSG_RESP_TEAMDUNGEONINFO::Attacker& entry) const;

    // --- BossBattles.cpp
    struct Platform {
        uint16_t id;
        int x, y;
        uint8_t level;      // of the building, from 1
        uint8_t levelSent;  // the level that the battle gets: from 0, as in messages
    };
    void prepareBosses(int map);
    bool build(const Platform& platform);
    CBaseSoldier* showBoss(Hero& boss, const Platform& platform);
    void unchartedBoss();

    // --- MonsterBattles.cpp
    void clearField(E_Game_State battle);
    void unchartedMonsters();
    static void enter(const Heroes& side, E_Game_Camp_State camp, int64_t owner,
                      const std::function<void(Hero&)>& push);
    static void guard(const Heroes& side, E_Game_Camp_State camp, int64_t owner);

    std::map<int32_t, Hero*> m_pets;                // by pet id
    std::map<uint32_t, EctypeSoulArms> m_soulArms;  // by hero
    std::map<uint32_t, RoomPlayerHeroAddAttr> m_skins;
    std::map<uint16_t, int32_t> m_bossHP;
    int32_t m_bossMaxHP = 0, m_bossDamage = 0;
    Heroes m_own, m_others, m_bosses, m_attendants;
};

// The game state for battles in a stage of the Fog Road.
E_Game_State stateOf(const T_DungenInfo& stage);
