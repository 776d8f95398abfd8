// The server's own simulation of a player's battle. It runs while he fights, from the operations that his
// game sends: units that land, and spells. Only what happens in the simulation counts.
#pragma once

#include "Classes/Battle/OperationBatch.h"
#include "server/TownField.h"

namespace sample {

class ServerBattle final : public BattleOwner {
public:
    // Allows battles that run faster than on a phone, since games without a window set their own clocks. An
    // option of the servers sets it: a game could lie about it.
    static inline bool headlessGames = false;

    // Attacks with the player's own army: on another player's town, or on a dungeon.
    ServerBattle(Account& raider, Account& enemy, E_Game_State mode);
    ServerBattle(Account& raider, const DungeonTown& town, E_Game_State mode);
    // Against bosses: with heroes and `spells`, but no soldiers.
    ServerBattle(Account& raider, const Lair& lair, E_Game_State mode, std::span<const uint8_t> spells);
    // A battle that a team only watches: the attack on a town, or the defence of its common base.
    ServerBattle(Account& raider, const DungeonTown& town, std::span<const TeamHero> team);
    ServerBattle(Account& raider, std::span<const TeamDefender> team, int map,
                 std::vector<DefenceWave> waves);
    // The defence of a player's own town, which he only watches.
    ServerBattle(Account& owner, const OwnTown& town, E_Game_State mode);

    // Sets the attackers that come next: `attackers` adds them when the game reports their arrival.
    using Attackers = std::function<void(GameInstanceManager&)>;
    void await(Attackers attackers);

    // Plays the frames and operations that the game has sent. Ignores the batch if no game can have shown so
    // many frames yet.
    void runBatch(const MSG_REQUEST_CLIENT_OPERATION& batch);
    // Whether an attacker is on the map, or was there in the last 30 seconds.
    bool isUnderAttack() const;
    // Whether all checksums of the game were the same as here.
    bool checksumsMatch() const { return m_checksumsMatch; }
    // How often a boss with several lives has died.
    int falls() const { return m_field.battle.GetRevivalBossNum(); }
    int64_t damageTo(uint16_t boss) const;  // damage to all lives of the boss together
    int64_t damageToLegion() const { return m_field.battle.IsEnd() ? m_legionLost : m_field.legionDamage(); }
    // Milliseconds since this round's first attackers arrived, while the battle runs; 0 after its end.
    int sinceArrival() const {
        return m_field.battle.IsEnd() ? 0 : m_field.battle.GetBattleTimeMS() - m_lastArrival;
    }

private:
    ServerBattle(Account& raider, std::vector<uint8_t> heroes);
    // Begins an attack with the player's own army. `loot`: the share that can be robbed, of `AllLoot`.
    void begin(E_Game_State mode, int32_t defenderPower, uint16_t loot);
    void addSpell(uint8_t spell, uint8_t level);  // adds one that isn't taken from the player's own spells
    int mostFrames() const;
    void act(const ClientOperation& done);
    void landSoldier(uint16_t soldier, battle::Point at);
    void landHero(uint16_t hero, battle::Point at);
    bool mayLand(battle::Point at) const;
    int soldiersLeft(uint16_t soldier);
    bool mayJoin(uint8_t hero) const;
    void cast(uint16_t skill, battle::Point at);

    bool addDueWave(uint16_t frame) override { return m_field.addDueWave(m_waves, frame); }
    void SendFPS() override;
    void BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t yard) override;
    void BattleLosingHero(E_Game_Camp_State camp, uint16_t id) override;
    void BattleLosingBuilding(E_Game_Camp_State camp, uint16_t id, int32_t hp, uint8_t percent) override;
    void FinishAttack() override { m_legionLost = m_field.legionDamage(); }
    void MonsterSoldierDead(uint16_t id) override;
    void MonsterHeroDead(uint16_t id) override;

    static constexpr int ASecond = battle::FramesASecond, Longest = 300 * ASecond;  // frames
    // Stands for a spell that isn't the player's own.
    static constexpr int32_t LentSpell = 0;

    Account& m_raider;
    TownField m_field;
    // The soldiers of a kind. Their `level` is that at the start of the battle, even if they are upgraded
    // during it.
    struct Troop {
        int trained = 0;
        uint8_t level = 1;
        int landed = 0;
    };
    std::map<uint16_t, Troop> m_soldiers;
    // Heroes and spells that the player hasn't used yet.
    std::vector<uint8_t> m_heroes;
    std::multimap<int32_t, int32_t> m_spells;  // by skill: the id of the spell, or `LentSpell`
    std::map<uint16_t, int32_t> m_bosses;      // their HP at the start, by id
    std::vector<DefenceWave> m_waves;          // waves of attackers, if the player defends a town
    Attackers m_attackers;                     // adds the next attackers: see `await`
    // When the attackers of `await` last arrived, in ms of the battle.
    int m_lastArrival = 0;
    double m_lastUnitTime = 0;  // when an attacker was last alive, by now()
    int64_t m_legionLost = 0;   // the damage when the battle ended

    // From these values `mostFrames` computes how many frames the game can have shown by now.
    double m_clockStart;        // when the battle began, by now(); after a long pause a later time
    int m_fastest = 4;          // highest speed factor; 1: players can't speed up this battle
    int m_frames = 0;           // how many frames are simulated so far
    int m_lastFrame = Longest;  // frames after this one are ignored

    uint16_t m_checkSum = 0;   // checksum of the frames since the last batch
    uint16_t m_lastCheck = 0;  // what the last frame has added to `m_checkSum`
    bool m_checksumsMatch = true;
};

}  // namespace sample
