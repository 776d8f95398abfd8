// The guild as an owner of buildings and heroes, while the player is in its domain: what is on the map, and
// what he does there. Data that are also needed elsewhere are in `GuildDomain`.
#pragma once

#include <span>
#include <vector>

#include "Classes/Logic/GuildDomain/GuildDefence.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/NetCenter/GuildDomainRecords.h"
#include "Classes/Platform/base/Signal.h"

class ConsortiaScene;
struct T_BuildLvlInfo;

class ConsortiaPlayer final : public PlayerBase {
public:
    static ConsortiaPlayer* Instance();

    // --- Signals for the domain's screens
    static inline Signal<> opened;               // the domain is loaded
    static inline Signal<> guildChanged;         // the guild's record has changed, such as its wealth
    static inline Signal<> guildHeroChanged;     // a guild hero is new, or has changed
    static inline Signal<> sitesChanged;         // a porch has got another hero, or none
    static inline Signal<int32_t> houseChanged;  // a building's work, level or position has changed
    // Another building is selected, or none any more, or the selected one has changed. `Animated`: its
    // buttons jump up.
    static constexpr bool Animated = true, AtOnce = false;
    static inline Signal<bool> choiceChanged;
    static inline Signal<> ticked;  // once a second

    // --- Entering and leaving
    bool isOpen() const;  // whether the player is in the domain, and it is loaded
    // Enters the domain. `screen` opens when it is loaded.
    void GoToDomain(const MSG_RESP_CONSORTIAMYSELF& guild, const char* screen = nullptr);
    void ReturnHome();
    bool OnEnterBackground();  // called when another mode begins; false: the domain wasn't open
    // Called when the player returns from that mode; false: there is nothing to restore.
    bool OnEnterForeground();
    void ResetAll() override;
    void update(float seconds) override;  // called once a second

    // --- Changes from `GuildDomain`. After the `last` of several changes, the screens are updated
    void SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild) override;
    // These two store what loading the domain then adds to the map.
    void SetDomainBuildinfo(const std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP>& buildings) {
        m_records = buildings;
    }
    void SetGuildHeroInfo(const std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP>& heroes) {
        m_guildHeroes = heroes;
    }
    // Changes a building on the map, or adds it. `operation`: a `DomainOperation`.
    void RespOperateBuild(uint8_t operation, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record, bool last);
    void Server_RespUpgradeWall(
        const MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST& m);  // for several walls at once
    // Posts the hero on a porch. An unknown `hero` leaves it empty.
    void RespSetGuildHeroBase(int32_t building, uint32_t hero, bool last);
    void UpdateGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& record);  // changes the hero, or adds him

    // --- Building
    // Creates a building as the record describes it, also for battles. Null for an unknown kind.
    static Building* makeBuilding(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record);
    void CreateBuilding(uint16_t baseId);  // lets the player place a new building
    void PickUpGameObject(GameObject* object, bool wholeRow = false) override;
    void MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) override;
    bool CheckBuildMove(int32_t id) const override;
    void MoveNodeByBuilding(Building* building);  // moves the camera to a building, and selects it
    // The level of the guild's hall that allows the first building of this kind; 0: none does.
    int GetLimitLvl(uint16_t baseId) const;
    int laboratoryLevel() const;      // of the Tinker Room; 0 outside the domain
    bool sells(int shopLevel) const;  // whether the domain has a shop of at least this level

    // --- Heroes of the guild
    // Requests to post a hero on a porch, unless he is on a porch already. Null: the hero who is posted there
    // leaves it.
    void MyRequestSetGuildHeroBase(int32_t building, const Hero* hero);
    bool hasGuildHero(uint16_t family) const;      // `family`: a `T_HeroInfo::Mark`
    static bool IsCanPromotion(const Hero& hero);  // the hero has the level and the points for his next star
    // Whether the hero has the level for his next star, but too few points.
    static bool IsCanDonateStar(const Hero& hero);
    static bool IsSkillExpFull(const Hero& hero);
    static bool IsExpFull(const Hero& hero);  // he has the highest level, and there is no further star
    void RespGuildDonateList(const MSG_RESP_GUILD_DONATE_LIST& m) { m_choices = m; }
    // What members can donate today: rows of `GuildDonateSingleConfig`.
    std::span<const uint16_t> donationChoices() const {
        return Message::entries(m_choices.choices, m_choices.count);
    }

    GuildDefence defence;

private:
    ConsortiaPlayer() : PlayerBase(OwnerKind::Guild) {}
    ConsortiaScene* scene() const;  // null outside the domain

    // The steps of loading the domain, in this order. `Curtain` waits until the loading screen covers the
    // map.
    enum LoadSetup : uint8_t { Tables, Curtain, Houses, Screen, LoadEnds };
    void beginLoading();
    bool continueStep();  // true: the step is finished
    bool load();          // continues to load; true: everything is loaded
    void loadFrame(float);
    void _loadComplete();
    void addGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& record);
    void addHouse(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record);
    static void fill(Building& building, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record);
    void _respBuildCompleted(Building* building);  // shows what has changed
    void sendMoves(float);

    // `InBackground`: another mode covers the domain, such as a battle. Its buildings and heroes are deleted
    // until the player returns.
    enum LoaderState : uint8_t { Idle = 0, Loads = 1, Runs = 2, InBackground = 3 };
    LoaderState m_state = Idle;
    int m_step = LoadEnds;                 // a `LoadSetup`
    int32_t m_counter = 0;                 // counts the frames or tables within a step
    const char* m_screenToOpen = nullptr;  // once the domain is loaded; null: none
    // The records from which loading makes buildings and heroes.
    std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP> m_records;
    std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP> m_guildHeroes;
    MSG_RESP_GUILD_DONATE_LIST m_choices{};
    struct BuildingMoveData {
        int32_t building;
        uint16_t x, y;
    };
    std::vector<BuildingMoveData> m_moves;  // buildings that were moved since the last frame
};

ConsortiaPlayer* GetConsortiaPlayer();
void InstallConsortiaPlayer();
