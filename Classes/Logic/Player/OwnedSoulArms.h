// The soul arms of an owner, and the heroes who carry them. A hero only points at his: whoever takes one away
// from here takes it off him first.
#pragma once

#include <cstdint>
#include <map>

#include "Classes/Net/SoulArmsRecords.h"

class Hero;
class PlayerBase;
struct MSG_RESP_SOULARMS_INFO;
struct MSG_UPDATE_SOULARMS_INFO;

class OwnedSoulArms {
public:
    explicit OwnedSoulArms(PlayerBase& owner);
    ~OwnedSoulArms();
    void clear();

    const SoulArmsInfoNode* GetSoulArm(uint16_t id) const;
    const std::map<uint16_t, SoulArmsInfoNode>& all() const { return m_arms; }

    uint32_t points = 0;     // that raise them
    uint16_t candidate = 0;  // the skill that was drawn last and isn't taken yet
    uint16_t second = 0;
    uint32_t devoured = 0;  // that battles have brought today

    // Somebody new or newly awakened gets the first one that is made for his family.
    void CheckEquipSoulArms(Hero& hero) const;

    void Server_RespSoulArmsInfo(const MSG_RESP_SOULARMS_INFO& message);
    // The kind of the change, an E_SoulArmsUpdate.
    int Server_RespUpdateSoulArmsInfo(const MSG_UPDATE_SOULARMS_INFO& message);

private:
    void own(const SoulArmsInfoNode& arms);
    void _bindSoulArmsToHero(const SoulArmsInfoNode& arms) const;
    void _unbindSoulArmsToHero(const SoulArmsInfoNode& arms) const;

    PlayerBase& m_owner;
    std::map<uint16_t, SoulArmsInfoNode> m_arms;
};
