// The other side of every battle whose enemies the server describes: the Fog Road, bosses, monsters on their
// way. It comes in a run of messages, see DungeonsRecords.h; the last one begins the battle. What differs by
// mode stands in DungeonBattles.cpp, BossBattles.cpp and MonsterBattles.cpp.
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

    // --- Who lives there. Repeated messages add up, unless they say something else.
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

    int teamMap = Maps::FogRoad;  // of battles that a team fights
    int stageMap = Maps::
        FogRoad;  // what the present stage of the Fog Road looks like: another ground, with the same cells

    // --- What two players fight together: CoopBattle lays it out here, and keeps the heroes.
    void clearTown();
    Building* showHouse(const EctypeBuilding& entry);  // null where nothing can stand
    void showBonuses(const MSG_RESP_ECTYPEBUILDINGPLUS& towers);
    void showGuard(Hero& hero, uint16_t building);

    // --- The battle begins
    void Server_RespDungenInfo(const MSG_RESP_ECTYPEINFO& message);
    void Server_RespCampDungeonInfo(const MSG_RESP_ECTYPEINFO& message);
    void Server_RespTeamDungeonInfo(const MSG_RESP_TEAMDUNGEONINFO& message);
    static inline Signal<const std::vector<Hero*>&> teamBegins;  // a team's battle, with the player's own

    // --- Bosses, each on a platform
    void Server_RespEnterConsortiaBoss(const MSG_RESP_ENTERCONSORTIABOSS& message);
    void Server_RespWorldBossLegionStart(const T_WB_Leader* leader);
    void Server_RespCampBossBattle(const MSG_RESP_CAMP_BOSS_BATTLE& message);
    // What is left of a boss when the battle starts; 0 for one who was never there. It outlives the battle,
    // whose end reports what he has lost.
    void SetBossHP(uint16_t boss, int32_t hp) { m_bossHP[boss] = hp; }
    int32_t GetBossHP(uint16_t boss) { return m_bossHP[boss]; }
    void SetBossMaxHP(int32_t hp) { m_bossMaxHP = hp; }
    int32_t GetBossMaxHP() const { return m_bossMaxHP; }
    void SetBossAttackHP(int32_t damage) { m_bossDamage = damage; }  // what the player has done to them
    int32_t GetBossAttackHP() const { return m_bossDamage; }
    // The battle leaves him as strong as he comes.
    static void presetHP(CBaseSoldier* boss, int32_t hp, int32_t maxHP);

    // --- Heroes against heroes. They come in waves, which the screen calls one after the other.
    void Server_RespSandTableBattle(const MSG_RESP_SAND_TABLE_BATTLE& message);
    void Server_RespSandTablePvp(const MSG_RESP_SAND_TABLE_PVP& message);
    void Server_RespSandTablePvpEX(const MSG_RESP_SAND_TABLE_PVP_EX& message);
    void Server_RespSandTableBoss(const MSG_RESP_SAND_TABLE_BOSS& message);
    void Server_RespSandTableBossEX(const MSG_RESP_SAND_TABLE_BOSS_EX& message);
    void Server_RespUnchartedBattle(const MSG_RESP_UNCHARTED_BATTLE& message);
    // Where the player stands there, for the battle that comes next. Their model says it.
    struct Uncharted {
        std::optional<UnchartedMonsters> monsters;
        std::array<int32_t, 9> team{};  // his heroes by their places; 0: nobody
        uint8_t boss = 0, group = 0;
        int floor = 1;
    } uncharted;
    // A round of best of three, from 1, with those who fight on either side of its ground.
    using Best3Side = std::function<std::vector<HeroSpec>(bool own, const SceneStage& stage)>;
    void ShowBest3Round(int round, const Best3Side& side);
    int GetWaitingEnterHeroCount(int wave) const;  // 1: there is another wave
    void DoSandTableHeroEnter(int wave);
    void DoSandTableBossEnter(int wave);
    void DoUnchartedHeroEnter(int wave);
    void DoBest3HeroEnter(int wave);
    std::vector<const Hero*> ownFighters() const { return {m_own.begin(), m_own.end()}; }
    std::vector<const Hero*> otherFighters() const { return {m_others.begin(), m_others.end()}; }

private:
    using Heroes = std::vector<Hero*>;

    DungePlayer() : Opponent(OwnerKind::Dungeon) {}
    void forgetFighters();
    // --- DungePlayer.cpp
    static void prepare(int map, int ground);  // what is seen, and what the battle knows of it
    void addBuildings(std::span<const EctypeBuilding> buildings, bool showsPorches = true);
    void countSpoils();
    void addHero(const HeroSpec& spec);
    void addPets(std::span<const EctypePet> pets);
    // In the place of one with the same id.
    void addPet(const HeroSpec::Pet& pet, uint32_t hero);
    Hero* petOf(uint32_t hero) const;
    void forgetPets();
    // The heroes take their places, and fight.
    void defend(const std::function<void(const Hero&, uint16_t building)>& push);
    void showWithoutPorch(Hero& hero, const Building& porch);
    using Opponent::defend;

    // --- DungeonBattles.cpp
    Hero* attacker(const MSG_RESP_TEAMDUNGEONINFO::Attacker& entry) const;

    // --- BossBattles.cpp
    struct Platform {
        uint16_t id;
        int x, y;
        uint8_t level, levelSent;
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

    std::map<int32_t, Hero*> m_pets;                // by their own ids
    std::map<uint32_t, EctypeSoulArms> m_soulArms;  // by hero
    std::map<uint32_t, RoomPlayerHeroAddAttr> m_skins;
    std::map<uint16_t, int32_t> m_bossHP;
    int32_t m_bossMaxHP = 0, m_bossDamage = 0;
    Heroes m_own, m_others, m_bosses, m_attendants;
};

// How a stage of the Fog Road is played.
E_Game_State stateOf(const T_DungenInfo& stage);
