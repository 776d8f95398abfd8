// The spells that the player makes at home and uses in battles: the level of each kind, the one that is being
// refined, and those in stock.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/Message.h"

struct MSG_RESP_MAGIC;
struct MSG_RESP_MAGICINFO;

class Spells {
public:
    static constexpr int32_t NoSpell = -1;

    int GetMagicLevel(int spell) const;  // 1 for a kind that was never refined
    // Whether the server has sent a level for this kind of spell.
    bool IsMagicExist(int spell) const { return m_levels.contains(spell); }
    const std::map<int32_t, int32_t>& levels() const { return m_levels; }  // by kind
    // The spells in stock, in the order in which they were made.
    const std::vector<int32_t>& held() const { return m_held; }
    // Removes a spell from the stock. False if there is none of this kind.
    bool use(int spell);
    int32_t refining() const { return m_refining; }  // the kind that is being refined; `NoSpell`: none
    float refiningTime() const { return m_time; }    // seconds left

    // These only send requests. Stock and levels change with the server's answers.
    void BuyMagicProps(int spell) const;  // makes a spell of this kind
    void SoldMagicProps(int spell) const;
    void UpgradeMagic(int spell) const;  // begins to refine this kind of spell
    void SpeedUpgradeMagic() const;      // finishes the refining for sparks
    void RequestMagicInfo() const;       // requests all data again

    void _prosHouseUpdate(float seconds);  // called once a second
    void Server_RespMagicInfo(const MSG_RESP_MAGICINFO& message);
    void Server_RespUpgradeMagic(const MSG_RESP_MAGIC& message);
    void Server_RespUpgradeMagicCompleted();
    void Server_RespBuyMagicProps(const MSG_RESP_MAGIC& message);
    void Server_RespSoldMagicProps(const MSG_RESP_MAGIC& message);

private:
    std::map<int32_t, int32_t> m_levels;
    std::vector<int32_t> m_held;
    int32_t m_refining = NoSpell;
    float m_time = 0;  // seconds until the refining is finished
};

extern PerAccount<Spells> playerSpells;
