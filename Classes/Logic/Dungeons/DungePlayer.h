// The enemy in dungeons and in several other modes, whose code is in DungeonBattles.cpp, BossBattles.cpp and
// MonsterBattles.cpp. For the messages that describe a dungeon, see DungeonsRecords.h.
#pragma once

#include <functional>
#include <optional>
#include <span>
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

    // --- The enemy's buildings and units. Some messages replace earlier units, others add to them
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

    // The map that is drawn, for a team dungeon and for a stage of the Fog Road. Set it before the buildings
    // arrive. The battle always uses the cells of `Maps::FogRoad`.
    int teamMap = Maps::FogRoad, stageMap = Maps::FogRoad;

    // --- For `CoopBattle`, which shows its battlefield here, and owns the heroes
    void clearTown();
    // Returns null for an unknown kind, or an id that another building has.
    Building* showHouse(const EctypeBuilding& entry);
    void showBonuses(const MSG_RESP_ECTYPEBUILDINGPLUS& towers);
    void showGuard(Hero& hero, uint16_t building);  // places the hero in the building with this id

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
    // The HP with which each boss begins, by his hero id or `SandTableBoss`. They are kept after the battle,
    // for the report of the damage.
    static constexpr uint16_t SandTableBoss = 0;
    void SetBossHP(uint16_t boss, int32_t hp) { m_bossHP[boss] = hp; }
    int32_t GetBossHP(uint16_t boss) { return m_bossHP[boss]; }
    // The most HP of a single boss. For the camp's boss, the HP with which he begins.
    void SetBossMaxHP(int32_t hp) { m_bossMaxHP = hp; }
    int32_t GetBossMaxHP() const { return m_bossMaxHP; }
    // The damage that the player has done to the guild's or the camp's boss.
    void SetBossAttackHP(int32_t damage) { m_bossDamage = damage; }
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
        uint8_t boss = 0, group = 0;    // for a boss: ids of his `T_UNC_BOSS` and `T_UNC_GROUP`
        int floor = 1;
    } uncharted;
    // Starts a round of best of three, counted from 1. `side` returns the heroes of each side: of the
    // player's if `own` is true.
    using Best3Side = std::function<std::vector<HeroSpec>(bool own, const SceneStage& stage)>;
    void ShowBest3Round(int round, const Best3Side& side);
    // Returns 1 if the battle has this wave, else 0. The first wave is 0.
    int GetWaitingEnterHeroCount(int wave) const;
    // Add a wave's heroes to the battle, with their guardian if they have one. Unknown waves are ignored.
    void DoSandTableHeroEnter(int wave);
    void DoSandTableBossEnter(int wave);
    void DoUnchartedHeroEnter(int wave);
    void DoBest3HeroEnter(int wave);
    // The heroes of both sides, also those who haven't entered yet. Valid until `ResetAll`.
    std::vector<const Hero*> ownFighters() const { return {m_own.begin(), m_own.end()}; }
    std::vector<const Hero*> otherFighters() const { return {m_others.begin(), m_others.end()}; }

private:
    using Heroes = std::vector<Hero*>;

    static constexpr int64_t NoOwner = -1;  // in place of a user id, for most enemies

    DungePlayer() : Opponent(OwnerKind::Dungeon) {}

    // --- DungePlayer.cpp
    void forgetFighters();
    // Prepares the map that is drawn, and the one whose cells the battle uses.
    static void prepare(int map, int ground);
    // Creates a building that isn't in the town yet. Null for an unknown kind.
    static Building* newBuilding(const EctypeBuilding& entry);
    // Adds a new building to the town. If that isn't possible, deletes it and returns false.
    bool keep(Building* building, bool isShown);
    enum Porches { PorchesShown, PorchesHidden };
    void addBuildings(std::span<const EctypeBuilding> buildings, Porches porches = PorchesShown);
    void countLoot();
    void addHero(const HeroSpec& spec);
    void addPets(std::span<const EctypePet> pets);
    // Replaces a pet with the same id. `owner`: his hero's id, or `NoHeroYet`.
    static constexpr uint32_t NoHeroYet = ~0u;
    void addPet(const HeroSpec::Pet& pet, uint32_t owner);
    Hero* petOf(uint32_t hero) const;
    void forgetPets();
    // Places the heroes in their buildings, and adds them to the battle with `push`, except those in Carved
    // Posts, whose rules are the same in all dungeons.
    void postHeroes(const std::function<void(const Hero&, uint16_t building)>& push);
    // Shows a hero at a cell of the battle's map, which the player may not have entered yet.
    static void showAt(Hero& hero, int column, int row);
    static int randomFacing();

    // --- DungeonBattles.cpp
    void addAttackers(std::span<const MSG_RESP_TEAMDUNGEONINFO::Attacker> attackers);
    // Creates a hero with his gear and pet, which have arrived before. Null for an unknown kind.
    Hero* attacker(const MSG_RESP_TEAMDUNGEONINFO::Attacker& entry) const;

    // --- BossBattles.cpp
    struct Platform {
        uint16_t id;
        int x, y;
        uint8_t level;      // of the building, from 1
        uint8_t levelSent;  // the level that the battle gets: from 0, as in messages
    };
    void prepareBosses(int map);
    // False if the platform can't be built: then its boss is left out.
    bool build(const Platform& platform);
    // Adds the boss to the battle, and shows him.
    CBaseSoldier* addBoss(Hero& boss, const Platform& platform);
    void unchartedBoss();

    // --- MonsterBattles.cpp
    void clearField(E_Game_State battle);  // prepares an empty map for a battle in this game state
    void unchartedMonsters();
    // Adds heroes to the battle with `push`, and then their guardian.
    static void enter(const Heroes& side, E_Game_Camp_State camp, int64_t owner,
                      const std::function<void(Hero&)>& push);
    // Adds the guardian that these heroes have together, if any.
    static void guard(const Heroes& side, E_Game_Camp_State camp, int64_t owner);

    std::map<int32_t, Hero*> m_pets;                // by pet id
    std::map<uint32_t, EctypeSoulArms> m_soulArms;  // by hero id, as are `m_skins` and `m_bossHP`
    std::map<uint32_t, RoomPlayerHeroAddAttr> m_skins;
    std::map<uint16_t, int32_t> m_bossHP;
    int32_t m_bossMaxHP = 0, m_bossDamage = 0;
    // For battles of heroes only. `m_others` are the enemies. Against a boss of the sand table, `m_others`
    // are the heroes of a friend who helps the player, and `m_bosses` and `m_attendants` are the enemies.
    Heroes m_own, m_others, m_bosses, m_attendants;
};

// The game state for battles in a stage of the Fog Road.
E_Game_State stateOf(const T_DungenInfo& stage);
