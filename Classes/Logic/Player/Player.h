// The signed-in account: the one object that every screen and every reply works with. The operations of a
// feature stand in its own folder; here is what they share.
#pragma once

#include <deque>
#include <set>

#include "Classes/Logic/Player/BattleRequest.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/RoleInfo.h"

// What the player can place in a battle. It is gathered before the battle, and empty again when he is home.
struct BattleSet {
    struct Soldiers {
        int32_t count = 0;
        uint8_t level = 1;
    };
    std::map<uint16_t, Soldiers> soldiers;  // by kind
    std::map<uint16_t, int32_t> spells;     // their levels
    std::vector<uint32_t> heroes;           // object ids, in the order in which they are offered
    std::vector<uint32_t> placed;           // of these
};

struct T_BuildLvlInfo;
struct MSG_RESP_UPDATE_HEROMANUAL;
struct MSG_RESP_BATTLEPLAYER;
struct MSG_RESP_FINISHBATTLE;
struct MSG_RESP_INITDAILYDATA;
struct MSG_RESP_UPGRADESOLDIER;

// What something costs. The kind is an E_PayInfoType.
struct PayInfo {
    int kind = 1;
    int amount = 0;
    int remainder = 0;  // of what the player has; below 0: too little
    int credits = 0;    // that cover what is missing
    int item = 0;       // of which the amount is needed
};

// Of the partner's edition: what his apps say about who signs in.
struct PartnerAccount {
    int kind = 0;
    std::string openId, accessToken, pf, pfKey, payToken;
};

class Player : public PlayerBase {
public:
    Player();

    // Before every login.
    void Init();
    void ResetAll() override;

    // --- Time
    void Update(float seconds);    // once a second while logged in
    void UpdateUI(float seconds);  // for screens with moving countdowns
    void Server_RespInitdailyData(const MSG_RESP_INITDAILYDATA& message);
    // Seconds since 1970 by two of the server's clocks.
    void SetServerTime(uint32_t first, uint32_t second) { m_clock = first, m_clock2 = second; }
    uint32_t GetServerTime() const { return m_clock; }
    uint32_t GetServerTime2() const { return m_clock2; }

    // --- Values. Money and crystal lie in the stores, which fill one after the other.
    void UpdateMoney(int32_t total);
    void UpdateCrystal(int32_t total);
    void ModifyMoney(int32_t change) override;
    void ModifyCrystal(int32_t change) override;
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
    void SetShopStauts(uint8_t status);
    uint8_t GetShopStauts() const { return m_shopStatus; }
    void SetTeamDungeonEnterNum(int32_t entries);
    int32_t GetTeamDungeonEnterNum() const { return m_teamDungeonEntries; }
    // Refreshes the open screens and tells everybody who listens.
    void UpdatePlayerData(E_UpdatePlayerType type) override;

    // --- Prices in credits
    static int ProduceExchange(int32_t amount, int resource);  // coins or dew
    static int TimeExchange(int32_t seconds);
    static int SoldierTimeExchange(int32_t seconds);
    static int BuildingTimeExchange(const Building& building);
    int GetFindBattleMoney() const;

    // --- Checks that open what is missing. False: not yet.
    bool CheckName();
    bool CheckBattlePower(uint32_t needed);
    bool GoToPuzzle();

    // --- The role snapshot, as it came last. Features read the fields that nobody else keeps.
    void Server_RespRoleInfo(const MSG_RESP_ROLEINFO& role);
    const MSG_RESP_ROLEINFO& GetRoleInfo() const { return m_role; }

    // Other replies that screens read again later; empty until one has come.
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

    // --- Battles. Nobody sets out while a request waits for its answer: its kind, or 0.
    uint8_t GetBattleRequest() const { return battleRequest.awaited(); }
    BattleRequest battleRequest;
    static constexpr int64_t Anybody = -1;  // whom the server picks
    void AttackPlayer(int64_t user, int from, bool flag);
    void VisitPlayer(int64_t user, int from);
    void Server_RespBattlePlayer(const MSG_RESP_BATTLEPLAYER& message);

    // Whom and what the player can place.
    BattleSet battleSet;
    void _initBattleSoldiers(bool heroesOnly = false);
    bool CheckBattle();  // gathers them; whether there is anybody
    void ClearBattleObj() { battleSet = {}; }
    uint8_t GetBattleSoldierLevel(uint16_t soldier) const;
    void BattleLosing(int kind, int32_t value, int32_t id, int extra) override;
    std::vector<Hero*> GetBattleHeroes() const;
    void BattleLayHero(uint32_t hero);
    void Beginbattle() const;
    void UsingMagic(uint16_t spell);
    void BattleByFPS(int frame);  // does once more what was recorded before that frame

    // Who has fallen since the last battle began; soldiers by barracks and kind.
    std::vector<uint32_t> lostHeroes;
    TrainedSoldiers lostSoldiers;
    void ClearLostSoldier() { lostSoldiers.clear(); }
    // The same of a battle whose result says whether they are lost.
    struct Fallen {
        std::vector<uint32_t> heroes;
        TrainedSoldiers soldiers;
    } undecided;

    void CheckFinishAttack();        // nobody left to deploy, nobody on the field: it is over
    bool FinishAttack(uint8_t why);  // 0: by itself
    void Server_RespFinishBattle(const MSG_RESP_FINISHBATTLE& message);
    // Stars in the high byte, percent in the low one.
    static uint16_t GetWinFlag(uint8_t result);

    // --- What the watched battles ask for first
    static bool CheckCanEnterDefenviseBattle();
    static bool CheckCanEnterHeroBattle();
    static std::string GetDefensiveBattleName(uint16_t battle);
    int32_t defensiveAttempts = 0, heroBattleAttempts = 0;

    // --- The login
    uint8_t userType = 0;   // 1: a guest
    std::string userName;   // what the account service knows the player by
    int heroesAsItems = 0;  // a choice of the hero screens
    std::string loginText;  // from the login server
    PartnerAccount partner;
    uint8_t noticeVersion = 0;  // not 0: a new user agreement waits for his yes; 1: it replaces an older one

    // --- League
    uint8_t leagueWins = 0, leagueAttempts = 0;  // today
    int32_t leaguePoints = 0;
    // --- Between the states
    int pendingBattlePower = 0;  // a gain that is celebrated when the player is back in the city
    int entrance = 0;            // the screen from which the last raid or visit began; E_ChoosePlayerEntrance
    int racingNum = 0;           // races left today
    bool CheckRacingTime(bool show) const;  // show: says so when it is too late

    void SetSceneSkinId(int32_t skin) override;

    // --- Work on buildings. Requests only: what they ask for happens when the server answers. The flag says
    // that the price was partly paid in credits.
    void CreateBuilding(int baseId);  // begins to place one
    void RequestCreateBuilding(int baseId, uint16_t x, uint16_t y, bool credits);
    void RequestUpgradeBuilding(int32_t id, bool credits);
    void CancleBuilding(int32_t id);
    void SpeedBuilding(int32_t id);  // finishes it for credits
    void SpeedBuildingItem(int32_t id, uint16_t item, uint16_t count);
    void ChangeBuilding(int32_t id, int baseId);  // into what it evolves to
    void DelBuilding(int32_t id, bool credits);
    void RequestUpgradeWall(const std::vector<int32_t>& walls);  // up to a hundred
    void RequestBuildingShoping(int article);                    // a time of protection
    void DestroyBuilding(int32_t id);
    bool CheckUpgradeBuilding(const Building& building) const;
    bool CheckChangeBuilding(const Building& building) const;
    // The level of the city centre at which there may be one; 0 for never.
    int GetLimitLvl(uint16_t baseId) const { return GetBuildingNextLevelByID(baseId, 0); }
    void UpdateBuildingInfo(Building* building);
    void MoveNodeByBuilding(Building* building);  // the camera goes there, and it is picked

    // --- Builders and prices
    int GetBuildingQueueNum() const;  // at work
    int GetUpgradeBuildingCount() const;
    int GetMinSpeedTimeExchange() const;  // credits that free a builder; 0 when nobody works
    PayInfo GetPayInfoBuilding(uint16_t baseId, int level) const;
    int GetAddQueueCredit() const;  // for the next builder; 0: there are no more
    void RequestAddBuildingQueue();
    void FillStorageCredit(int kind, int amount);

    // --- Buildings and soldiers
    void Server_RespBuildingInfo(const MSG_RESP_BUILDINGINFO& message) override;
    bool LoadBuilding(int32_t& position);
    void UpdateBarrackSpace();
    // 2 while an event doubles what buildings produce.
    float productionFactor = 1;
    bool GainresBuilding(Building* building, bool tapped) override;
    void MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) override;
    void PickUpGameObject(GameObject* object, bool flag) override;
    void Server_RespSoldierInfo(const MSG_RESP_SOLDIERINFO& message) override;
    bool _load_Soldier(int32_t& position);
    // Their figures come and go with them. False for a kind that isn't there to be taken from.
    bool AddTrainedSoldiers(int32_t barracks, uint16_t soldier, int change);
    // The kind whose level is being raised; -1 for none.
    struct SoldierUpgrade {
        int32_t soldier = -1;
        float seconds = 0;
    } soldierUpgrade;
    void Server_RespSoldierLevel(const MSG_RESP_SOLDIERLEVEL& message) override;
    void Server_RespUpgradeSoldier(const MSG_RESP_UPGRADESOLDIER& message);
    void Server_RespUpgradeSoldierComplete(const MSG_RESP_UPGRADESOLDIER& message);

    // --- Heroes
    // Those of the base who aren't on the map yet.
    void ShowStationedHeroes();
    // Requests; null clears the place.
    void SetHeroBase(const Building& site, const Hero* hero);
    void SetHeroTotemBase(const Building& totem, const Hero* hero, uint8_t slot);
    void _heroUpdate(float seconds);
    void Server_RespHeroInfo(const MSG_RESP_HEROINFOEX& message) override;
    // Adds the hero, or brings him up to date.
    Hero* SetHeroListData(const MSG_RESP_HEROINFO_TEMPEX& record);
    // He leaves, and with him his place in every line-up.
    void RemoveHeroByID(int64_t id) override;
    // Those that the player prefers, in his order.
    std::vector<Hero*> GetPreferenceHeroes() const;
    void AddPreferenceHero(uint32_t id);
    bool RemovePreferenceHero(uint32_t id);
    // Whether he may stand at a porch or in a post. Another one of his family there is in the way, unless it
    // is he who makes room: the replaced mark.
    enum HeroPlaceKind { PorchPlace = 0, PostPlace = 1 };
    bool IsCanFightHero(const Hero* hero, HeroPlaceKind kind, int replacedMark) const;
    bool IsHeroAwake() const;
    bool IsHeroCanPeakLevel() const;
    bool IsHeroCampOpen() const;
    int GetHeroDeathNum() const;  // on porches, not yet well again
    // After any change of levels or stars: the altar shows when somebody can be promoted.
    void _reFlashCanPromotion();
    // Falling takes time to recover from. In guild battles it counts only once the battle is over.
    void _doDeadHero(uint32_t id);
    void _recordBattleLostHero(uint32_t id) { undecided.heroes.push_back(id); }
    void DeadBattleRecordLostHero(const std::vector<uint32_t>& fallen);
    // What heroes have learned in the defensive battle that runs, by their ids; and the towers that grow with
    // them, once the player is back.
    std::map<uint32_t, int32_t> defensiveHeroExp;
    std::set<int32_t> towersToRefresh;
    void ReflashHeroTower();
    void _heroRecruitTimeUpdate(float seconds);
    void _heroRefreshTalentTimeUpdate(float seconds);
    void _updateHeroSkin(float seconds);
    // Skins that the player owns; of one family.
    std::map<int32_t, MSG_RESP_HEROSKIN_TEMP> heroSkins;
    std::vector<MSG_RESP_HEROSKIN_TEMP> GetHeroSkinDataAll(int mark) const;
    // Of the guardian of a race, 1 to 3; 0 while he sleeps.
    uint16_t GetProtectorLvl(int race) const {
        return race >= 1 && size_t(race) <= m_protectors.size() ? m_protectors[size_t(race) - 1]
                                                                : uint16_t(0);
    }
    void SetProtectorLvl(int race, int level);
    void _reflashHeroProtectorLvl(Hero* hero) const;
    // Places: the altar gives some, others are bought, and those who have paid get a few more.
    int GetHeroGridCount() const;
    int GetEmptyHeroGridNum() const;
    int GetUnlockedHeroGridNum() const { return m_boughtHeroPlaces; }
    void SetUnlockedHeroGridNum(int places) { m_boughtHeroPlaces = places; }
    void ApplyBuildingAttri(int32_t id, bool apply) override;
    // Chips of the manual, which are exchanged for heroes.
    int GetHeroManualChip(int hero) const;
    void SetHeroManualChip(uint16_t hero, uint16_t count);
    void Server_RespUpdateHeroManual(const MSG_RESP_UPDATE_HEROMANUAL& m);

    // How many of a pet there are: itself, and the cards towards its next level.
    int GetPetNumber(int pet) const;
    // Relics in use, by their place.
    void SetHallow(size_t count, const uint8_t* hallows);
    const std::array<uint8_t, 25>& GetHallow() const { return m_hallows; }

    // --- Purchases. The store says that one is paid; the next tick gives the player what it brings.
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
    void spread(HouseKind stores, int64_t change);

    uint32_t m_clock = 0, m_clock2 = 0;
    int32_t m_guildWealth = 0, m_merit = 0, m_guildPoints = 0, m_teamDungeonEntries = 0;
    uint32_t m_blueEssence = 0, m_redEssence = 0, m_score = 0;
    uint8_t m_shopStatus = 0;
    int m_verifiedPurchase = 0;
    MSG_RESP_ROLEINFO m_role{};
    std::map<uint16_t, Message> m_replies;
    int m_maxHeroes = 0, m_boughtHeroPlaces = 0;
    bool m_canPromote = false;
    std::map<uint16_t, uint16_t> m_heroChips;
    std::array<uint8_t, 25> m_hallows{};
    std::array<uint16_t, 3> m_protectors{};
};

Player* GetMainPlayer();
inline Player& player() { return *GetMainPlayer(); }  // the same, for those who ask him often
