// The owner of a map, with all that is on it: the player at home, another player who is visited or attacked,
// a dungeon, the guild's domain. Scenes read the base that they show from this class.
//
// The functions of a feature are implemented in its folder, those that show something on the map in
// Classes/Logic/scene/OwnersOnMap.cpp, and the others in this folder.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Data/GameStates.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/BuildingBindHeroExpLevel.h"
#include "Classes/Logic/Player/BuildingSkins.h"
#include "Classes/Logic/Player/OwnedSoulArms.h"
#include "Classes/Net/GuildRecord.h"
#include "Classes/Net/HeroesRecords.h"
#include "engine/base/Ref.h"
#include "engine/base/Utf8.h"

class GuildBanner;
class IScene;
class Soldier;
struct BuildingEntry;
struct MSG_RESP_BUILDINGINFO;
struct MSG_RESP_HEROINFOEX;
struct MSG_RESP_PETINFO;
struct MSG_RESP_PET_POSSESSION_HERO;
struct MSG_RESP_SOLDIERINFO;
struct MSG_RESP_SOLDIERLEVEL;
struct MSG_RESP_UPDATE_PETINFO;
struct MSG_RESP_UPGRADE_PETSKILLEXP;
struct T_NobilityInfo;

// Which value of a player changed.
enum E_UpdatePlayerType {
    MoneyChanged = 1,
    MaxMoneyChanged = 2,
    CrystalChanged = 3,
    MaxCrystalChanged = 4,
    CreditChanged = 5,
    BattlePowerChanged = 6,
    VipChanged = 7,  // also sent when buildings or builders have changed
    StorageMoneyChanged = 8,
    StorageCrystalChanged = 9,
    HonorChanged = 10,
    ShopStatusChanged = 13,
    MeritChanged = 14,
    BlueEssenceChanged = 15,
    RedEssenceChanged = 16,
    ScoreChanged = 17,
    GuildWealthChanged = 18,
    GuildPointsChanged = 19,
};

using BuildingList = std::map<int32_t, Building*>;  // by object id

class PlayerBase : public engine::Ref {
public:
    ~PlayerBase() override;

    OwnerKind GetOwnerKind() const { return m_kind; }

    // --- Identity
    void SetUserId(int64_t id);
    int64_t GetUserId() const { return m_userId; }
    // True once the role snapshot of a login has arrived.
    void SetLogined(bool logined) { m_logined = logined; }
    bool IsLogined() const { return m_logined; }
    void SetName(std::string_view name) { m_name = engine::cutText(name, MaxName); }
    const std::string& GetName() const { return m_name; }
    static constexpr size_t MaxName = 32;  // bytes

    // --- Resources. Setters don't apply the maxima, which are values of their own. Money and crystal are
    // never below 0, whatever a server sends. On the screen money is coins, crystal dew, credits are sparks,
    // hero clips keepsakes, and honour is ribbons.
    void SetCredit(int32_t credit);
    void ModifyCredit(int32_t change) { SetCredit(sum(m_credit, change)); }
    int32_t GetCredit() const { return m_credit; }
    void SetMoney(int32_t money);
    virtual void ModifyMoney(int32_t change) { SetMoney(sum(m_money, change)); }
    int32_t GetMoney() const { return m_money; }
    void SetMaxMoney(int32_t max);
    void ModifyMaxMoney(int32_t change) { SetMaxMoney(sum(m_maxMoney, change)); }
    int32_t GetMaxMoney() const { return m_maxMoney; }
    void SetCrystal(int32_t crystal);
    virtual void ModifyCrystal(int32_t change) { SetCrystal(sum(m_crystal, change)); }
    int32_t GetCrystal() const { return m_crystal; }
    void SetMaxCrystal(int32_t max);
    void ModifyMaxCrystal(int32_t change) { SetMaxCrystal(sum(m_maxCrystal, change)); }
    int32_t GetMaxCrystal() const { return m_maxCrystal; }
    void SetHeroClip(int32_t clips) { m_heroClip = clips; }
    void ModifyHeroClip(int32_t change) { SetHeroClip(sum(m_heroClip, change)); }
    int32_t GetHeroClip() const { return m_heroClip; }
    void SetHonorPoint(uint32_t honor);
    uint32_t GetHonorPoint() const { return m_honor; }
    // The coins and dew that a raid can take.
    void ModifyStorageMoney(int64_t change);
    int32_t GetStorageMoney() const { return m_storageMoney; }
    void ModifyStorageCrystal(int64_t change);
    int32_t GetStorageCrystal() const { return m_storageCrystal; }

    // --- Rank and other values
    // No screen shows popularity, head, gender, the times of muting and logout, or the number of dead
    // soldiers.
    void SetPopularity(uint32_t popularity) { m_popularity = popularity; }
    uint32_t GetPopularity() const { return m_popularity; }
    void SetExp(uint32_t exp) { m_exp = exp; }
    uint32_t GetExp() const { return m_exp; }
    void SetLevel(uint8_t level) { m_level = level; }
    uint8_t GetLevel() const { return m_level; }
    void SetHead(uint8_t head) { m_head = head; }
    uint8_t GetHead() const { return m_head; }
    void SetGender(uint8_t gender) { m_gender = gender; }
    uint8_t GetGender() const { return m_gender; }
    void SetMutetime(uint32_t time) { m_muteTime = time; }
    uint32_t GetMutetime() const { return m_muteTime; }
    void SetLogoutTime(uint32_t time) { m_logoutTime = time; }
    uint32_t GetLogoutTime() const { return m_logoutTime; }

    void SetBattlePower(uint32_t power);
    uint32_t GetBattlePower() const { return m_battlePower; }
    // The rank that the battle power reaches; null without a table of ranks.
    const T_NobilityInfo* GetNobilibyInfo() const;
    int GetNobilityLevel() const;  // 0 without a table of ranks
    void SetNobilityGainAward(uint8_t taken);
    // 0: today's gift of the rank can be taken, if there is one.
    uint8_t GetNobilityGainAward() const { return m_nobilityGainAward; }
    // How strong an enemy is: 5 is as strong as the main player, 20 is four times as strong or more.
    uint32_t GetRelativeStrength() const { return m_relativeStrength; }

    // The money that the player has paid, which decides his VIP level. No message sets it at present.
    void SetRMB(int32_t total);
    int32_t GetRMB() const { return m_rmb; }
    int GetVipLevel() const;

    // --- Time. Times are seconds, which `Player` counts down
    void SetProtectEndTime(uint32_t seconds);
    float GetProtectEndTime() const { return m_protectTime; }
    void SetEctypeNum(uint8_t attempts) { m_ectypeNum = attempts; }  // attempts in dungeons
    uint8_t GetEctypeNum() const { return m_ectypeNum; }
    void SetEctypeRefreshTime(float seconds) { m_ectypeRefreshTime = seconds; }
    float GetEctypeRefreshTime() const { return m_ectypeRefreshTime; }
    void SetHeroRecruitFreeTime(uint32_t seconds) { m_recruitFreeTime = float(seconds); }
    float GetHeroRecruitFreeTime() const { return m_recruitFreeTime; }
    bool IsHeroRecruitFree() const { return m_recruitFreeTime < 1; }
    void SetHeroRefreshTalentFreeTime(uint32_t seconds) { m_talentFreeTime = float(seconds); }
    float GetHeroRefreshTalentFreeTime() const { return m_talentFreeTime; }
    bool IsHeroRefreshTalentFree() const { return m_talentFreeTime <= 0; }
    void SetDeathSoldierCount(uint16_t count) { m_deadSoldiers = count; }
    uint16_t GetDeathSoldierCount() const { return m_deadSoldiers; }

    // --- Buildings
    virtual const BuildingList& GetBuildingList() const { return m_buildings; }
    Building* GetBuilding(int32_t id) const;
    // The first building of a kind, by object id.
    Building* GetBuilding(HouseKind kind) const;
    Building* GetCityCenter() const { return GetBuilding(HouseKind::GreatLamp); }
    Building* GetConsortiaBuilding() const;  // the building with the guild's flag
    int GetConsoritiaBuildingLevel() const {
        const Building* house = GetConsortiaBuilding();
        return house ? house->GetLvl() : 0;
    }
    Building* GetHeroAltar() const { return GetBuilding(HouseKind::CallingBell); }
    Building* GetRacingBuilding() const { return GetBuilding(HouseKind::ContestGreen); }
    Building* GetTrainingBuilding() const { return GetBuilding(HouseKind::DrillSchool); }
    Building* GetBuildingByBaseId(uint16_t baseId) const;        // the first of this kind; null: none
    Building* GetBuildingByBaseIdMaxLvl(uint16_t baseId) const;  // of this kind, with the highest level
    // The first building that `level` requires, but that is missing or too low; null: none.
    const BuildingDepend* CheckBuildingDepend(const T_BuildLvlInfo& level) const;
    bool IsBuilt(uint16_t baseId) const {
        const Building* building = GetBuildingByBaseId(baseId);
        return building && building->GetLvl() > 0;
    }
    size_t GetBuildingCount() const { return m_buildings.size(); }
    std::vector<Building*> GetSoldierBuildings() const;  // all barracks
    // How many buildings of a kind the owner has. An evolved tower counts as the kind from which it has
    // evolved.
    int GetBuildingNumByID(uint16_t baseId) const { return GetBuildingNumByIdLvl(baseId, 0); }
    // As `GetBuildingNumByID`, but counts only buildings of at least this level.
    int GetBuildingNumByIdLvl(uint16_t baseId, uint8_t level) const;
    // How many buildings of a kind are allowed now.
    int GetBuildingMaxNumByID(uint16_t baseId) const;
    // How many buildings of a kind can be allowed at most.
    int GetBuildingLimitNumByID(uint16_t baseId) const;
    // The level of the city centre, or of the guild's hall, from which more than `count` buildings of a kind
    // are allowed; 0: there is no such level.
    int GetBuildingNextLevelByID(uint16_t baseId, int count) const;
    // What a raid can take from a building.
    int32_t GetBuildingStorage(int32_t id) const;
    // Builders, which are called queues here: all that the player has, and those that his VIP level gives.
    void SetBuildingQueueMax(uint8_t queues) { m_buildingQueueMax = queues; }
    uint8_t GetBuildingQueueMax() const { return m_buildingQueueMax; }
    uint8_t GetBuildingVipQueueNum() const;
    uint8_t GetBuildingCreditQueueNum() const;  // all except the first two and those from the VIP level
    // Share of the resources in buildings that a raid can take.
    virtual void SetPlunderSacle(float scale) { m_plunderScale = scale; }
    float GetPlunderSacle() const { return m_plunderScale; }
    // False for an id that already exists, and for a building without a row in the tables.
    virtual bool _addBuilding(Building* building, bool addToScene);
    // Makes a building from an entry of the server's list. Null for an unknown kind, and for an id that
    // already exists.
    Building* addBuilding(const BuildingEntry& entry, bool addToScene);
    void _removeBuilding(int32_t id);
    // Shows a building on the owner's map, with the heroes who are bound to it.
    void showBuilding(Building* building);
    // Deletes all buildings.
    virtual void _initBuilding();
    // Adds what a building's level gives its owner, such as storage for money or crystal; with `apply` false
    // it removes it. Call it before and after a change of level.
    virtual void ApplyBuildingAttri(int32_t id, bool apply);
    // Collects what a building has produced; after a tap only if there is enough. False if nothing was
    // collected.
    virtual bool GainresBuilding(Building* /*building*/, bool /*tapped*/) { return false; }
    // The bonuses that a tower gets from its heroes, one for each quality.
    std::vector<BuildingBindHeroExpLevel>& GetBuildingBindHeroLevelInfo(int32_t id);
    // The levels of a tower's bonuses, by the quality of its heroes; 0: no bonus.
    std::array<uint8_t, 3> GetBuildingBindHerosValue(const Building& building) const;
    // Handle messages about a town. `Owners::of` finds its owner.
    virtual void Server_RespBuildingInfo(const MSG_RESP_BUILDINGINFO&) {}
    virtual void Server_RespSoldierInfo(const MSG_RESP_SOLDIERINFO&) {}
    virtual void Server_RespSoldierLevel(const MSG_RESP_SOLDIERLEVEL&) {}
    virtual void Server_RespHeroInfo(const MSG_RESP_HEROINFOEX&) {}
    virtual void Server_RespBuildingBindHero(const MSG_RESP_BUILDINGBINDHERO& message);
    // The heroes in a tower, three at most.
    const MSG_BUILDINGBINDHERO& GeBuildingBindHero(int32_t building);
    // Updates a tower after one of its heroes has changed.
    void _reFlashBuildingBindHeros(Building* tower);
    virtual void _reFlashBuildingBindHerosNode(Building* building);  // shows the marks of a tower's heroes
    BuildingSkins buildingSkins;
    // Whether a building can be moved. Wild growth can't.
    virtual bool CheckBuildMove(int32_t id) const;
    // Selects an object on the map; null: nothing. `wholeRow`: the whole line of walls to which it belongs.
    virtual void PickUpGameObject(GameObject* object, bool wholeRow = false);
    GameObject* GetPickedObject() const { return m_picked; }
    Building* pickedBuilding() const;  // null if no building is selected
    bool IsPickedRow() const { return m_pickedRow; }
    // Called when the player has moved an object to this cell.
    virtual void MoveEndGameObject(GameObject* /*object*/, uint16_t /*x*/, uint16_t /*y*/) {}

    // --- Heroes and soldiers
    const std::map<uint32_t, Hero*>& GetHeroList() const { return m_heroes; }
    Hero* GetHeroById(uint32_t id) const;
    int GetHeroNumByBaseID(uint16_t kind) const;
    bool IsHaveHeroByBaseID(uint16_t kind) const { return GetHeroNumByBaseID(kind) > 0; }
    bool IsHaveEnoughtHeroNumByBaseID(uint16_t kind, int count) const {
        return GetHeroNumByBaseID(kind) >= count;
    }
    // Adds a hero, and deletes another one with the same id.
    void AddHero(Hero* hero);
    // The hero who is posted on a porch or in a carved post; null if there is none, and for other buildings.
    Hero* heroOn(const Building& building) const {
        return building.bindsHero() ? GetHeroById(uint32_t(int32_t(building.GetStored()))) : nullptr;
    }
    // Posts a hero on a porch or in a carved post, in place of the hero there. Null only removes that hero.
    void _bindHeroBase(Building* building, Hero* hero);
    // Removes a hero; -1: all heroes.
    virtual void RemoveHeroByID(int64_t id);
    // Stores the level of a skin. Heroes get bonuses from the levels of all skins of their family.
    void _setHeroSkinLvl(uint16_t skin, uint8_t level);
    // Updates the bonuses that the heroes of a family get from skins; -1: the heroes of all families.
    void _reflashHeroSkinLvlByHero(int mark = -1);
    // The levels of a family's skins, as the server has sent them.
    const std::vector<HeroSkinLvlInfo>& GetHeroSkinLvlInfo(int mark) const;
    // Returns 1 for a kind that was never upgraded.
    uint8_t GetSoldierLevel(uint16_t soldier) const;
    bool IsSoldierNeedTraining() const;  // whether a kind can still be upgraded
    // Trained soldiers by barracks and kind.
    using TrainedSoldiers = std::map<int32_t, std::map<uint16_t, int32_t>>;
    const TrainedSoldiers& GetTrainedSoldiers() const { return m_trained; }
    // The figures around a barracks.
    const std::vector<Soldier*>& GetSoldiersList(int32_t barracks);

    // --- Pets, by the id of their kind: there is one of each
    const std::map<uint16_t, Hero*>& GetPetList() const { return m_pets; }
    Hero* GetPetDateById(uint16_t id) const;
    Hero* GetPetDateByMarkId(int mark) const;  // `mark`: the pet's family, whose kinds evolve from each other
    Hero* GetPetDateByHeroId(uint32_t hero) const;  // the pet that follows this hero
    // Returns the record of a pet, also if it has evolved from or to this kind.
    const MSG_RESP_PETINFO_TEMP* GetPetInfoById(uint16_t id) const;
    Hero* GetPossessionHeroByPetId(uint16_t pet) const;  // the hero whom this pet follows
    void Server_RespPetInfo(const MSG_RESP_PETINFO& message);
    void Server_RespUpdatePetInfo(const MSG_RESP_UPDATE_PETINFO& message);
    void Server_RespPetPossessionHero(const MSG_RESP_PET_POSSESSION_HERO& message);
    void Server_RespUpgradePetSkillExp(const MSG_RESP_UPGRADE_PETSKILLEXP& message);
    static int64_t petOwner(const MSG_RESP_PETINFO& message);  // the owner of the listed pets
    // Adds a pet, or updates it.
    void updatePet(MSG_RESP_PETINFO_TEMP record);

    OwnedSoulArms soulArms{*this};

    // --- Losses in a battle. Barracks -1: not known.
    virtual void BattleLosingSoldier(uint16_t soldier, int barracks);
    virtual void BattleLosingHero(uint16_t hero);
    virtual void BattleLosingBuilding(uint16_t building, int32_t hp, uint8_t percent);
    // Reports a loss to the server. `kind` is an E_BattleLoss. `what`: the kind or id of the unit or spell,
    // but for a building its HP. `where`: a soldier's barracks, a hero's post or the building; -1: nowhere.
    // `percent`: how much of the town is destroyed; -1: not counted.
    virtual void BattleLosing(int kind, int32_t what, int32_t where, int percent);

    // --- The rest
    virtual void SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild);
    const MSG_RESP_CONSORTIAMYSELF& GetConsortiaMySelf() const { return m_guild; }
    // Updates the flag on the guild house, if that is on the map.
    void UpdateConsortiaBuilding();
    // The scene skin: the home map with its look and music.
    static constexpr int32_t NoSceneSkin = -1;
    virtual void SetSceneSkinId(int32_t skin) { m_sceneSkinId = skin; }
    int32_t GetSceneSkinId() const { return m_sceneSkinId; }

    // Refreshes what shows this value.
    virtual void UpdatePlayerData(E_UpdatePlayerType) {}
    // Clears buildings, units and many values. Others stay, such as the owner's id, honour and level.
    virtual void ResetAll();

protected:
    explicit PlayerBase(OwnerKind kind);

    // Delete all heroes, soldiers and pets.
    virtual void _initHero();
    virtual void _initSoldier();
    void _initPet();
    // Add and remove the figures around a barracks.
    void _addSoldierNode(const Building* barracks, uint16_t soldier, int count);
    void _removeSoldierNode(int32_t barracks, uint16_t soldier, int count);
    IScene* baseScene() const;  // may be null

    static constexpr int ProtectionEnds = 0;  // a kind of notification on the device
    // Counts seconds down to 0. True if they have run out in this step.
    static bool countDown(float& remaining, float dt);

    std::map<int32_t, uint8_t> m_soldierLevels;  // by kind
    TrainedSoldiers m_trained;
    float m_protectTime = 0, m_ectypeRefreshTime = 0, m_recruitFreeTime = 0, m_talentFreeTime = 0;

private:
    // Adds without overflow, since servers may send any value.
    static int32_t sum(int32_t a, int64_t b);
    // Show and remove the figure of the pet that follows a hero on a porch.
    void _addHeroPetNode(Hero* hero);
    void _removeHeroPetNode(Hero* hero);
    void _bindHeroPet(uint32_t hero, Hero* pet);  // lets the pet follow this hero

    OwnerKind m_kind;
    int64_t m_userId = -1;
    bool m_logined = false;
    std::string m_name;

    int32_t m_credit = 0, m_money = 0, m_maxMoney = 0, m_crystal = 0, m_maxCrystal = 0, m_heroClip = 0;
    int32_t m_storageMoney = 0, m_storageCrystal = 0;
    uint32_t m_honor = 0, m_popularity = 0, m_exp = 0, m_muteTime = 0, m_logoutTime = 0, m_battlePower = 0;
    uint8_t m_level = 0, m_head = 0, m_gender = 0, m_nobilityGainAward = 0;
    uint32_t m_relativeStrength = 0;
    int32_t m_rmb = 0;

    uint8_t m_ectypeNum = 0;
    uint16_t m_deadSoldiers = 0;

    BuildingList m_buildings;
    std::map<int32_t, std::vector<BuildingBindHeroExpLevel>> m_boundHeroLevels;  // by tower
    std::map<int32_t, MSG_BUILDINGBINDHERO> m_boundHeroes;                       // by tower
    uint8_t m_buildingQueueMax = 0;
    float m_plunderScale = 1;
    GameObject* m_picked = nullptr;
    bool m_pickedRow = false;  // whether a whole line of walls is selected

    std::map<int32_t, std::vector<Soldier*>> m_soldiers;           // by barracks
    std::map<uint32_t, Hero*> m_heroes;                            // by object id
    std::map<int32_t, std::vector<HeroSkinLvlInfo>> m_skinLevels;  // by family
    std::map<uint16_t, Hero*> m_pets;                              // by kind
    std::map<uint16_t, MSG_RESP_PETINFO_TEMP> m_petRecords;        // by kind
    MSG_RESP_CONSORTIAMYSELF m_guild{};
    std::shared_ptr<GuildBanner> m_guildBanner;  // null until the map shows it
    int32_t m_sceneSkinId = NoSceneSkin;
};

// Another name of the class, which has no separate interface.
using IPlayer = PlayerBase;
