// Somebody else's town, which the player visits or raids. It comes in the same messages as his own; raided,
// all who live there also defend it.
#pragma once

#include "Classes/Logic/Owner/Opponent.h"

struct MSG_RESP_CHOOSEPLAYERHEROINFO;
struct MSG_RESP_CHOOSEPROTECTORSINFO;
struct MSG_RESP_EXTENDHEROINFOEX;
struct MSG_RESP_HEROEXTENDINFO2;

class ChoosePlayer : public Opponent {
public:
    static ChoosePlayer* Instance();

    void ResetAll() override;
    bool forBattle = false;  // or just to look around
    enum Praise : uint8_t { NoPraise = 0, MayPraise = 1, HasPraised = 2, PraisedEnough = 3 };
    uint8_t praise = NoPraise;  // in the partner's edition: what the player may still say of the town

    // What a list of players knows of his guild: its flag flies over the town. Call it after VisitPlayer.
    void SetGuildFlag(const std::string& guild, uint8_t banner);
    // The player's own guild on its hill, as the last fight for it was described (GuildDefence.cpp).
    void CreateGuildDefendBattle();
    // The map that the town stands on. Everything else needs it.
    void SetSceneSkinId(int32_t map) override;
    // With all buildings known, also what there is to be had.
    void SetPlunderSacle(float scale) override;
    void UpdatePlayerData(E_UpdatePlayerType type) override;
    // Of the guardian of a folk, 1 to 3.
    uint16_t GetProtectorLvl(int folk) const;

    // The base that a whole room defends, out of its members' plans.
    void CreateTeamDefendBattle();

    void Server_RespBuildingInfo(const MSG_RESP_BUILDINGINFO& message) override;
    void Server_RespSoldierLevel(const MSG_RESP_SOLDIERLEVEL& message) override;
    void Server_RespSoldierInfo(const MSG_RESP_SOLDIERINFO& message) override;
    void Server_RespHeroInfo(const MSG_RESP_HEROINFOEX& message) override;
    // What more there is to say about them, once they are known.
    void Server_RespExtendHeroinfo(const MSG_RESP_EXTENDHEROINFOEX& message);
    void Server_RespExtendHeroinfo2(const MSG_RESP_HEROEXTENDINFO2& message);
    void Server_RespChoosePlayerHeroInfo(const MSG_RESP_CHOOSEPLAYERHEROINFO& message);
    void Server_RespChooseProtectorsInfo(const MSG_RESP_CHOOSEPROTECTORSINFO& message);
    void Server_RespBuildingBindHero(const MSG_RESP_BUILDINGBINDHERO& message) override;

private:
    ChoosePlayer() : Opponent(OwnerKind::Chosen) {}

    std::array<uint16_t, 3> m_protectors{};
};
