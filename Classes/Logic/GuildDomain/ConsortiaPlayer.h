// The guild as an owner of buildings and heroes, while the player is in its domain: what is on the map, and
// what he does there. Data that are also needed elsewhere are in `GuildDomain`.
#pragma once

#include "Classes/Logic/GuildDomain/GuildDefence.h"
#include "Classes/Logic/Player/PlayerBase.h"
#include "Classes/Net/GuildDomainRecords.h"
#include "Classes/Platform/base/Signal.h"

class ConsortiaScene;
struct T_BuildLvlInfo;

class ConsortiaPlayer final : public PlayerBase {
public:
    static ConsortiaPlayer* Instance();

    // --- Signals for the domain's screens
    static inline Signal<> opened, guildChanged, guildHeroChanged, sitesChanged;
    static inline Signal<int32_t> houseChanged;  // a building's work, level or position has changed
    // Another building is selected, or none any more, or the selected one has changed. True: the screen shows
    // its buttons with an animation.
    static inline Signal<bool> choiceChanged;
    static inline Signal<> ticked;  // once a second

    // --- Entering and leaving
    enum LoaderState : uint8_t { Idle = 0, Loads = 1, Runs = 2, InBackground = 3 };
    bool isOpen() const;  // the player is in the domain, and it is loaded
    // Enters the domain. `screen` opens when it is loaded.
    void GoToDomain(const MSG_RESP_CONSORTIAMYSELF& guild, const char* screen = nullptr);
    void ReturnHome();
    bool OnEnterBackground();
    bool OnEnterForeground();
    void ResetAll() override;
    void update(float seconds) override;

    // --- Changes from `GuildDomain`
    void SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild) override;
    void SetDomainBuildinfo(const std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP>& buildings) {
        m_records = buildings;
    }
    void SetGuildHeroInfo(const std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP>& heroes) {
        m_guildHeroes = heroes;
    }
    void RespOperateBuild(uint8_t operation, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record, bool last);
    void Server_RespUpgradeWall(const MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST& m);
    void RespSetGuildHeroBase(int32_t building, uint32_t hero, bool last);
    void UpdateGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& record);

    // --- Building
    void CreateBuilding(uint16_t baseId);  // begins to place a new building
    void PickUpGameObject(GameObject* object, bool wholeRow) override;
    void MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) override;
    bool CheckBuildMove(int32_t id) const override;
    void MoveNodeByBuilding(Building* building);
    // The level of the guild's hall that allows the first building of this kind; 0: none does.
    int GetLimitLvl(uint16_t baseId) const;
    int laboratoryLevel() const;  // 0 outside the domain
    // Whether the domain has a shop of at least this level.
    bool sells(int shopLevel) const;

    // --- Heroes of the guild
    void MyRequestSetGuildHeroBase(int32_t building, const Hero* hero);  // null: removes the hero
    bool hasGuildHero(uint16_t family) const;
    static bool IsCanPromotion(const Hero& hero);
    static bool IsCanDonateStar(const Hero& hero);
    static bool IsSkillExpFull(const Hero& hero);
    static bool IsExpFull(const Hero& hero);
    void RespGuildDonateList(const MSG_RESP_GUILD_DONATE_LIST& m) { m_choices = m; }
    std::span<const uint16_t> donationChoices() const {
        return Message::entries(m_choices.choices, m_choices.count);
    }

    GuildDefence defence;

private:
    ConsortiaPlayer() : PlayerBase(OwnerKind::Guild) {}
    ConsortiaScene* scene() const;  // null outside the domain

    // The steps of loading the domain, in this order.
    enum LoadSetup : uint8_t { Tables, Curtain, Houses, Screen, LoadEnds };
    void begin();
    bool load();
    void loadFrame(float);
    void _loadComplete();
    void addGuildHero(MSG_RESP_GUILD_HERO_INFO_TEMP record);
    void addHouse(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record);
    static void fill(Building& building, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record);
    void _respBuildCompleted(Building* building);
    void sendMoves(float);

    LoaderState m_state = Idle;
    int m_step = LoadEnds;
    int32_t m_counter = 0;  // counts the frames or tables within a step
    const char* m_opensFirst = nullptr;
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
