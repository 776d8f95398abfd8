// Another player's town, which the player visits or raids. It arrives in the same messages as his own town.
// In a raid, its heroes and soldiers also defend it. Some modes of defence use this class for the town that
// is attacked.
#pragma once

#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Owner/Opponent.h"

struct MSG_RESP_CHOOSEPLAYERHEROINFO;
struct MSG_RESP_CHOOSEPROTECTORSINFO;
struct MSG_RESP_EXTENDHEROINFOEX;
struct MSG_RESP_HEROEXTENDINFO2;

class ChoosePlayer : public Opponent {
public:
    static ChoosePlayer* Instance();

    void ResetAll() override;
    bool forBattle = false;  // false: only a visit
    enum Praise : uint8_t { NoPraise = 0, MayPraise = 1, HasPraised = 2, PraisedEnough = 3 };
    uint8_t praise = NoPraise;  // only in the partner's edition: whether the player may praise the town

    // Sets the flag of the owner's guild. `ResetAll` removes it.
    void SetGuildFlag(const std::string& guild, uint8_t banner);
    // Creates the guild's domain for the defence that the server has described (GuildDefence.cpp).
    void CreateGuildDefendBattle();
    // Creates the town that a team defends, from the plans of its members (TeamDefendBattle.cpp).
    void CreateTeamDefendBattle();
    // Also prepares the map under the town. Has to be called before the buildings arrive.
    void SetSceneSkinId(int32_t skin) override;
    // Called when all buildings have arrived: also counts what can be robbed.
    void SetPlunderSacle(float scale) override;
    void UpdatePlayerData(E_UpdatePlayerType type) override;
    // The level of the guardian of a race (1 to 3); 0 for other numbers.
    uint16_t GetProtectorLvl(int race) const;

    void Server_RespBuildingInfo(const MSG_RESP_BUILDINGINFO& message) override;
    void Server_RespSoldierLevel(const MSG_RESP_SOLDIERLEVEL& message) override;
    void Server_RespSoldierInfo(const MSG_RESP_SOLDIERINFO& message) override;
    void Server_RespHeroInfo(const MSG_RESP_HEROINFOEX& message) override;
    // Further values of the heroes, who have to arrive first.
    void Server_RespExtendHeroinfo(const MSG_RESP_EXTENDHEROINFOEX& message);
    void Server_RespExtendHeroinfo2(const MSG_RESP_HEROEXTENDINFO2& message);
    void Server_RespChoosePlayerHeroInfo(const MSG_RESP_CHOOSEPLAYERHEROINFO& message);
    void Server_RespChooseProtectorsInfo(const MSG_RESP_CHOOSEPROTECTORSINFO& message);
    void Server_RespBuildingBindHero(const MSG_RESP_BUILDINGBINDHERO& message) override;

private:
    ChoosePlayer() : Opponent(OwnerKind::Chosen) {}

    std::array<uint16_t, RaceCount> m_protectors{};  // levels of the guardians
};
