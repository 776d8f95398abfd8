// The player who has logged in. The functions of a feature are implemented in its folder, the others in this
// one.
#pragma once

#include <cstring>
#include <set>

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Player/BattleRequest.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/RoleInfo.h"

enum HeroPost : uint8_t;  // HeroPosts.h
struct MSG_RESP_BATTLEPLAYER;
struct MSG_RESP_FINISHBATTLE;
struct MSG_RESP_INITDAILYDATA;
struct MSG_RESP_UPDATE_HEROMANUAL;
struct MSG_RESP_UPGRADESOLDIER;

// The units and spells that the player can use in a battle. Filled before the battle, and cleared when he is
// home again.
struct BattleSet {
    struct Soldiers {
        int32_t count = 0;
        uint8_t level = 1;
    };
    std::map<uint16_t, Soldiers> soldiers;  // by kind
    std::map<uint16_t, int32_t> spells;     // levels of the spells, by spell id
    std::vector<uint32_t> heroes;           // object ids, in the order in which they are offered
    std::vector<uint32_t> placed;           // heroes whom he has already placed
};

// A price.
struct PayInfo {
    int kind = 1;  // an E_PayInfoType (PaidActions.h); 1: coins
    int amount = 0;
    int remainder = 0;  // what is left after paying; below 0: what is lacking; 0 for credits and items
    int credits = 0;    // price of the lacking coins or dew in credits
    int item = 0;       // the item that is needed; 0: none
};

// For the partner's edition: the account with which the player has logged in to the partner's app.
struct PartnerAccount {
    int kind = 0;  // which of the partner's apps: see `partnerApp` in RacingFriends.h
    std::string openId, accessToken, pf, pfKey, payToken;
};

class Player : public PlayerBase {
public:
    Player();

    // Clears the data of the last login, also those of the features (PlayerHub.h).
    void Init();
    void ResetAll() override;

    // --- Time
    void Update(float seconds);    // once a second while logged in
    void UpdateUI(float seconds);  // for screens with moving countdowns
    void Server_RespInitdailyData(const MSG_RESP_INITDAILYDATA& message);
    // Seconds since 1970 by two of the server's clocks. The second one is for the chat and web pages.
    void SetServerTime(uint32_t first, uint32_t second) { m_clock = first, m_clock2 = second; }
    uint32_t GetServerTime() const { return m_clock; }
    uint32_t GetServerTime2() const { return m_clock2; }

    // --- Values
    // Change how much money and crystal the player has and what is in his stores. `SetMoney` and `SetCrystal`
    // leave the stores as they are.
    void UpdateMoney(int32_t total);
    void UpdateCrystal(int32_t total);
    void ModifyMoney(int32_t change) override;
    void ModifyCrystal(int32_t change) override;
    // On the screen these are pledges, thanks, blue and red ink, receipts, and club points.
    void SetConsortiaWealth(int32_t wealth);
    int32_t GetConsortiaWealth() const { return m_guildWealth; }
    void SetMeritWealth(int32_t merit);
    int32_t GetMeritWealth() const { return m_merit; }
    void SetBlueEssence(uint32_t essence);
    uint32_t GetBlueEssence() const { return m_blueEssence; }
    void SetRedEssence(uint32_t essence);
    uint32_t GetRedEssence() const { return m_redEssence; }
    void SetConsumptiveScore(uint32_t score);
    uint32_t GetConsumptiveScore() const { return m_score; }
    void SetGuildIntegral(int32_t points);
    int32_t GetGuildIntegral() const { return m_guildPoints; }
    // The baskets of the shop that were bought: bit k stands for the basket with the id k + 1.
    void SetShopStauts(uint8_t status);
    uint8_t GetShopStauts() const { return m_shopStatus; }
    void SetTeamDungeonEnterNum(int32_t entries);  // how often the player can still enter team dungeons
    int32_t GetTeamDungeonEnterNum() const { return m_teamDungeonEntries; }
    // Notifies the screens and features that use this value.
    void UpdatePlayerData(E_UpdatePlayerType type) override;

    // --- Prices in credits
    // The price of coins or dew. `resource`: a `Resource::Kind`; for other kinds the price is 0.
    static int ProduceExchange(int32_t amount, int resource);
    // The price for finishing at once what would take `seconds` more.
    static int TimeExchange(int32_t seconds);
    static int SoldierTimeExchange(int32_t seconds);  // price for finishing the training of soldiers
    static int BuildingTimeExchange(const Building& building);  // price for finishing the work on a building
    int GetFindBattleMoney() const;                             // price in coins for another opponent

    // --- Checks, which tell the player what he still needs
    bool CheckName();  // whether the player has a name; if not, he is asked for one
    bool CheckBattlePower(uint32_t needed);
    bool GoToPuzzle();  // enters the sand table, if the player may

    // --- The last role snapshot, a message with many values of the player. Features read fields that aren't
    // stored elsewhere.
    void Server_RespRoleInfo(const MSG_RESP_ROLEINFO& role);
    const MSG_RESP_ROLEINFO& GetRoleInfo() const { return m_role; }

    // Stores other messages, to be read later. If none has arrived, `GetReply` returns an empty one.
    template <KnowsNumber Record>
    void KeepReply(const Record& record) {
        m_replies.insert_or_assign(numberOf<Record>, Message(record));
    }
    template <MessageRecord Record>
    Record GetReply() const {
        if (const Message* reply = keptReply(numberOf<Record>)) return reply->as<Record>();
        Record none;
        std::memset(static_cast<void*>(&none), 0, sizeof none);
        return none;
    }

    // --- Battles. The kind of the request that waits for its answer, or 0. While it waits, the player can't
    // request another battle.
    uint8_t GetBattleRequest() const { return battleRequest.awaited(); }
    BattleRequest battleRequest;
    static constexpr int64_t Anybody = -1;  // the server chooses the opponent
    // `from` is an E_ChoosePlayerEntrance; 0: none. `revives`: his dead heroes are revived first.
    void AttackPlayer(int64_t user, int from = 0, bool revives = false);
    void VisitPlayer(int64_t user, int from);
    void Server_RespBattlePlayer(const MSG_RESP_BATTLEPLAYER& message);

    BattleSet battleSet;
    // Fills `battleSet`, with lent heroes alone if there are some.
    void _initBattleSoldiers(bool heroesOnly = false);
    bool CheckBattle();     // fills `battleSet`; false without any unit
    void ClearBattleObj();  // empties `battleSet`
    uint8_t GetBattleSoldierLevel(uint16_t soldier) const;
    void BattleLosing(int kind, int32_t what, int32_t where, int percent) override;
    std::vector<Hero*> GetBattleHeroes() const;
    void BattleLayHero(uint32_t hero);  // reports that the hero was sent into the battle
    void Beginbattle() const;           // reports that the attack begins
    void UsingMagic(uint16_t spell);    // called when the player has cast this spell
    void BattleByFPS(int frame);        // repeats the operations that were recorded before that frame

    // Heroes who have died lately. `Battles::begin` empties the list.
    std::vector<uint32_t> lostHeroes;
    // Soldiers who have died in the last battles, by barracks and kind. The player can order them again.
    TrainedSoldiers lostSoldiers;
    void ClearLostSoldier();
    // Dead units of the current battle, if its result decides whether they are lost.
    struct Fallen {
        std::vector<uint32_t> heroes;
        TrainedSoldiers soldiers;
    } undecided;

    void CheckFinishAttack();  // ends the attack if the player has nothing left to fight with
    // End the attack. They return whether the result was requested.
    bool FinishAttack();
    bool GiveUpAttack();  // only for matches of the best of three
    void Server_RespFinishBattle(const MSG_RESP_FINISHBATTLE& message);
    // Returns `starsOf` in the high byte, and `percentOf` in the low byte (SharedRules.h).
    static uint16_t GetWinFlag(uint8_t result);

    // --- The modes of defence: Night on the Hedge (defensive battles) and Hero Battles
    // Whether the player has enough battle power, and attempts left.
    static bool CheckCanEnterDefenviseBattle();
    static bool CheckCanEnterHeroBattle();
    // A text with the level of a defence night and the night's number in that level; empty for an unknown
    // night.
    static std::string GetDefensiveBattleName(uint16_t battle);
    int32_t defensiveAttempts = 0, heroBattleAttempts = 0;  // attempts that are left

    // --- The login
    uint8_t userType = 0;   // 1: a guest
    std::string userName;   // the account's name; a guest's is the id of his device
    int heroesAsItems = 0;  // not 0: recruited heroes are put into the bag as items
    std::string loginText;  // a text from the login server
    PartnerAccount partner;
    uint8_t noticeVersion = 0;  // not 0: the player has to accept the user agreement; 1: it has changed

    // --- League
    uint8_t leagueWins = 0, leagueAttempts = 0;  // stages won, and searches for another opponent left
    int32_t leaguePoints = 0;
    // --- Racing
    int racingNum = 0;                      // races left today
    bool CheckRacingTime(bool show) const;  // `show`: tells the player how long he has to wait

    // --- Kept while the game state changes
    int pendingBattlePower = 0;  // a gain that can't be shown yet, or a loss
    int entrance = 0;            // where the last battle or visit began: E_ChoosePlayerEntrance; 0: elsewhere

    void SetSceneSkinId(int32_t skin) override;

    // --- Work on buildings. Most of these functions only send a request, and the building changes when the
    // server answers. `credits`: credits pay for missing resources.
    void CreateBuilding(int baseId);  // lets the player choose its position
    void RequestCreateBuilding(int baseId, uint16_t x, uint16_t y, bool credits);
    void RequestUpgradeBuilding(int32_t id, bool credits);
    void CancleBuilding(int32_t id);  // stops the work on a building
    void SpeedBuilding(int32_t id);   // finishes the work on a building for credits
    // Uses items to shorten or finish the work on a building.
    void SpeedBuildingItem(int32_t id, uint16_t item, uint16_t count);
    void ChangeBuilding(int32_t id, int baseId);                 // evolves a building to the kind `baseId`
    void DelBuilding(int32_t id, bool credits);                  // requests the removal of an obstacle
    void RequestUpgradeWall(const std::vector<int32_t>& walls);  // in requests of up to a hundred walls
    void RequestBuildingShoping(int article);                    // buys protection for some time
    void DestroyBuilding(int32_t id);  // removes a building at once, without a request
    // Whether the building is idle and has a higher level, or a kind to which it can evolve.
    bool CheckUpgradeBuilding(const Building& building) const;
    bool CheckChangeBuilding(const Building& building) const;
    // The level of the city centre from which buildings of this kind are allowed; 0: they are never allowed.
    int GetLimitLvl(uint16_t baseId) const { return GetBuildingNextLevelByID(baseId, 0); }
    void UpdateBuildingInfo(Building* building);  // refreshes what shows this building
    void MoveNodeByBuilding(Building* building);  // moves the camera to the building, and selects it

    // --- Builders and prices
    int GetBuildingQueueNum() const;      // builders who are at work
    int GetUpgradeBuildingCount() const;  // buildings that are worked on, without obstacles
    // The lowest price in credits to finish the work on a building; 0 also if there is none.
    int GetMinSpeedTimeExchange() const;
    PayInfo GetPayInfoBuilding(uint16_t baseId, int level) const;
    int GetAddQueueCredit() const;  // price of the next builder; 0: there are no more
    void RequestAddBuildingQueue();
    // Requests coins, dew or a basket of the shop for credits. `kind`: a `StoreFill` (TownMessages.h). For a
    // basket, `amount` is its id.
    void FillStorageCredit(int kind, int amount);

    // --- Buildings and soldiers
    void Server_RespBuildingInfo(const MSG_RESP_BUILDINGINFO& message) override;
    // Steps of the loading screen: they add the next buildings or soldiers to the map, and set `position` to
    // how many are there now. Return true when all are there.
    bool LoadBuilding(int32_t& position);
    bool _load_Soldier(int32_t& position);
    void UpdateBarrackSpace();  // refreshes the marks over all buildings
    // 2 for an event that doubles what buildings produce.
    float productionFactor = 1;
    bool GainresBuilding(Building* building, bool tapped) override;
    void MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) override;
    void PickUpGameObject(GameObject* object, bool wholeRow = false) override;
    void Server_RespSoldierInfo(const MSG_RESP_SOLDIERINFO& message) override;
    // Adds or removes soldiers with their figures. False if the barracks has none of this kind to remove.
    bool AddTrainedSoldiers(int32_t barracks, uint16_t soldier, int change);
    // The kind of soldiers that is being upgraded; -1: none.
    struct SoldierUpgrade {
        int32_t soldier = -1;
        float seconds = 0;
    } soldierUpgrade;
    void Server_RespSoldierLevel(const MSG_RESP_SOLDIERLEVEL& message) override;
    void Server_RespUpgradeSoldier(const MSG_RESP_UPGRADESOLDIER& message);
    void Server_RespUpgradeSoldierComplete(const MSG_RESP_UPGRADESOLDIER& message);

    // --- Heroes
    // Adds the figures of heroes on porches who aren't on the map yet.
    void ShowStationedHeroes();
    // Request a hero's post on a porch or in a carved post. Null removes the hero there.
    void SetHeroBase(const Building& site, const Hero* hero);
    void SetHeroTotemBase(const Building& totem, const Hero* hero, uint8_t slot);
    void _heroUpdate(float seconds);  // lets dead heroes recover
    void Server_RespHeroInfo(const MSG_RESP_HEROINFOEX& message) override;
    // Adds a hero, or updates him.
    Hero* SetHeroListData(const MSG_RESP_HEROINFO_TEMPEX& record);
    void RemoveHeroByID(int64_t id) override;
    // The heroes whom the player prefers, in his order, without those who never fight.
    std::vector<Hero*> GetPreferenceHeroes() const;
    void AddPreferenceHero(uint32_t id);
    bool RemovePreferenceHero(uint32_t id);  // false if the hero wasn't a preferred one
    // Whether a hero may be posted on a porch or in a carved post; see `canStand`.
    bool IsCanFightHero(const Hero* hero, HeroPost post, int replacedMark) const;
    bool IsHeroAwake() const;         // whether a hero is awakened
    bool IsHeroCanPeakLevel() const;  // whether a hero can have peak levels
    bool IsHeroCampOpen() const;      // whether the battle power is enough for the Folk Moot
    int GetHeroDeathNum() const;      // heroes on porches who are still recovering
    // Call it after a hero's level or stars have changed. The altar shows whether a hero can be promoted.
    void _reFlashCanPromotion();
    // Dead heroes need time to recover. In guild battles their deaths are only recorded, and count once the
    // battle is over.
    void _doDeadHero(uint32_t id);
    void _recordBattleLostHero(uint32_t id) { undecided.heroes.push_back(id); }
    // Called when a battle's result decides that the deaths of these heroes count.
    void DeadBattleRecordLostHero(const std::vector<uint32_t>& fallen);
    // The experience that heroes have gained in the current defensive battle, by hero id.
    std::map<uint32_t, int32_t> defensiveHeroExp;
    // Ids of the towers that this experience strengthens. `ReflashHeroTower` updates them when the player is
    // back.
    std::set<int32_t> towersToRefresh;
    void ReflashHeroTower();
    // Count down the time until the player can draw a hero or a talent for free, and that of lent skins.
    void _heroRecruitTimeUpdate(float seconds);
    void _heroRefreshTalentTimeUpdate(float seconds);
    void _updateHeroSkin(float seconds);
    // The player's hero skins, also lent ones, by skin id.
    std::map<int32_t, MSG_RESP_HEROSKIN_TEMP> heroSkins;
    // Returns the player's hero skins for one family of heroes.
    std::vector<MSG_RESP_HEROSKIN_TEMP> GetHeroSkinDataAll(int mark) const;
    // The level of the guardian of a race (1 to 3); 0: he hasn't been woken up.
    uint16_t GetProtectorLvl(int race) const {
        return isRace(race) ? m_protectors[size_t(race) - 1] : uint16_t(0);
    }
    void SetProtectorLvl(int race, int level);
    void _reflashHeroProtectorLvl(Hero* hero) const;  // sets the level of his race's guardian
    // How many heroes the player can have. The altar and VIP levels add places.
    int GetHeroGridCount() const;
    int GetEmptyHeroGridNum() const;
    // Places for heroes that the player has bought.
    int GetUnlockedHeroGridNum() const { return m_boughtHeroPlaces; }
    void SetUnlockedHeroGridNum(int places) { m_boughtHeroPlaces = places; }
    void ApplyBuildingAttri(int32_t id, bool apply) override;
    // The player's chips of a hero; see HeroManual.h.
    int GetHeroManualChip(int hero) const;
    void SetHeroManualChip(uint16_t hero, uint16_t count);
    void Server_RespUpdateHeroManual(const MSG_RESP_UPDATE_HEROMANUAL& m);

    // How many cards the player has for a pet's next level. At level 1 the pet itself counts, too.
    int GetPetNumber(int pet) const;
    // The relics that the player owns, as ids of `HallowEquipment`. The other places are 0.
    using Hallows = std::array<uint8_t, 25>;
    void SetHallow(size_t count, const uint8_t* hallows);
    const Hallows& GetHallow() const { return m_hallows; }

    // --- Purchases. The first function stores the product whose payment the store has confirmed, and the
    // second one marks its gift as bought.
    void OnVerifyPurchaseBack(int product) { m_verifiedPurchase = product; }
    void DoVerifyPurchaseBack();

protected:
    void _initHero() override;
    void _initSoldier() override;

private:
    const Message* keptReply(uint16_t id) const;
    bool _checkBattleEnd(bool withSpells) const;
    std::map<uint16_t, int32_t> gainHeroExp(const MSG_RESP_FINISHBATTLE& result);
    float _getUpgradeBuildingPayRatio() const;
    void _buildingMoveEnd(Building* building, uint16_t x, uint16_t y);
    // Spreads a change of money or crystal over the stores of one kind.
    void spread(HouseKind stores, int64_t change);

    uint32_t m_clock = 0, m_clock2 = 0;
    int32_t m_guildWealth = 0, m_merit = 0, m_guildPoints = 0, m_teamDungeonEntries = 0;
    uint32_t m_blueEssence = 0, m_redEssence = 0, m_score = 0;
    uint8_t m_shopStatus = 0;
    int m_verifiedPurchase = 0;  // product of the purchase that was verified; 0: none
    MSG_RESP_ROLEINFO m_role{};
    std::map<uint16_t, Message> m_replies;        // the last messages, by message id
    int m_maxHeroes = 0, m_boughtHeroPlaces = 0;  // places for heroes: given by the altar, and bought
    bool m_canPromote = false;                    // whether the altar shows that a hero can be promoted
    std::map<uint16_t, uint16_t> m_heroChips;     // chips of heroes, by kind of hero
    Hallows m_hallows{};
    std::array<uint16_t, RaceCount> m_protectors{};  // levels of the guardians
};

Player* GetMainPlayer();
inline Player& player() { return *GetMainPlayer(); }  // short for `*GetMainPlayer()`
