// A player's soul arms, and the heroes who carry them. A hero only has a pointer to his soul arm: it has to
// be cleared before the soul arm is removed here.
#pragma once

#include <cstdint>
#include <map>

#include "Classes/Net/SoulArmsRecords.h"

enum E_SoulArmsUpdate : uint8_t;
class Hero;
class PlayerBase;
struct MSG_RESP_SOULARMS_INFO;
struct MSG_UPDATE_SOULARMS_INFO;

class OwnedSoulArms {
public:
    explicit OwnedSoulArms(PlayerBase& owner);
    ~OwnedSoulArms();
    void clear();

    const SoulArmsInfoNode* GetSoulArm(uint16_t id) const;  // null if the owner doesn't have it
    const std::map<uint16_t, SoulArmsInfoNode>& all() const { return m_arms; }

    uint32_t points = 0;     // points with which soul arms are upgraded
    uint32_t devoured = 0;   // points that battles have brought today
    uint16_t candidate = 0;  // the skill that was drawn last, until the player accepts it
    uint16_t second = 0;     // sent beside `candidate`; the game doesn't use it

    // Gives a new or newly awakened hero the first soul arm that is made for his family.
    void CheckEquipSoulArms(Hero& hero) const;

    void Server_RespSoulArmsInfo(const MSG_RESP_SOULARMS_INFO& message);
    // Returns what has changed.
    E_SoulArmsUpdate Server_RespUpdateSoulArmsInfo(const MSG_UPDATE_SOULARMS_INFO& message);

private:
    template <class Record>
    void keepValues(const Record& message);
    void own(const SoulArmsInfoNode& arms);  // adds a soul arm, or replaces its record
    // Give a soul arm to all awakened heroes for whom it is made, and take it from all who carry it.
    void _bindSoulArmsToHero(const SoulArmsInfoNode& arms) const;
    void _unbindSoulArmsToHero(const SoulArmsInfoNode& arms) const;

    PlayerBase& m_owner;
    std::map<uint16_t, SoulArmsInfoNode> m_arms;  // by id
};
