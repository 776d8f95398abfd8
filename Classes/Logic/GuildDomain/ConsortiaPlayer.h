// The owner of the guild's hill while the player is there: its houses and guides as they stand on the map,
// and what he does with them. What is known of the hill from elsewhere belongs to GuildDomain.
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
    static constexpr uint16_t Hall = 221, Laboratory = 222, Flagpole = 225, Shop = 229;

    // --- What its screens listen to, while the hill is open
    static inline Signal<> opened, guildChanged, guildHeroChanged, sitesChanged;
    static inline Signal<int32_t> houseChanged;  // its work, its level or its place
    static inline Signal<bool> choiceChanged;    // of the house that is picked; true: another one
    static inline Signal<> ticked;               // once a second

    // --- In and out
    enum LoaderState : uint8_t { Idle = 0, Loads = 1, Runs = 2, InBackground = 3 };
    bool isOpen() const;  // the player is there, and everything stands
    // The screen opens there at once.
    void GoToDomain(const MSG_RESP_CONSORTIAMYSELF& guild, const char* screen = nullptr);
    void ReturnHome();
    bool OnEnterBackground();
    bool OnEnterForeground();
    void ResetAll() override;
    void update(float seconds) override;

    // --- What the model hands over
    void SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild) override;
    void SetDomainBuildinfo(const std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP>& buildings) {
        m_records = buildings;
    }
    void SetGuildHeroInfo(const std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP>& heroes) { m_guides = heroes; }
    void RespOperateBuild(uint8_t operation, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record, bool last);
    void Server_RespUpgradeWall(const MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST& m);
    void RespSetGuildHeroBase(int32_t building, uint32_t hero, bool last);
    void UpdateGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& record);

    // --- Building
    void CreateBuilding(uint16_t baseId);  // begins to place one
    void PickUpGameObject(GameObject* object, bool flag) override;
    void MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) override;
    bool CheckBuildMove(int32_t id) const override;
    void MoveNodeByBuilding(Building* building);
    // The level of the hall from which there may be one; 0 for never.
    int GetLimitLvl(uint16_t baseId) const;
    int laboratoryLevel() const;  // 0 away from the hill
    bool sells(int shopLevel) const;

    // --- Guides
    void MyRequestSetGuildHeroBase(int32_t building, const Hero* hero);  // null: nobody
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
    ConsortiaScene* scene() const;  // null while it isn't there

    // In the order in which the hill is built, one a frame.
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
    int32_t m_counter = 0;  // within the step
    const char* m_opensFirst = nullptr;
    std::vector<MSG_RESP_DOMAIN_BUILDINFO_TEMP> m_records;
    std::vector<MSG_RESP_GUILD_HERO_INFO_TEMP> m_guides;
    MSG_RESP_GUILD_DONATE_LIST m_choices{};
    struct BuildingMoveData {
        int32_t building;
        uint16_t x, y;
    };
    std::vector<BuildingMoveData> m_moves;  // since the last frame
};

ConsortiaPlayer* GetConsortiaPlayer();
void InstallConsortiaPlayer();
