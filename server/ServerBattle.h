// A raid as the servers see it: they fight it once more while it is fought, from each landing and spell of which the
// raider's game tells. What happens here counts, and nothing else does.
#pragma once

#include "Classes/Battle/OperationBatch.h"
#include "server/TownField.h"

namespace sample {

class ServerBattle final : public BattleOwner {
public:
    // A game without a window moves its clock by hand, and may be through with a fight before it could have been seen.
    // Whoever starts one tells its servers so: what a game says itself isn't believed.
    static inline bool headlessGames = false;

    ServerBattle(Account& raider, Account& enemy, E_Game_State mode);
    ServerBattle(Account& raider, const DungeonTown& town, E_Game_State mode);
    // Heroes alone, with the spells that everybody has there.
    ServerBattle(Account& raider, const Lair& lair, E_Game_State mode, std::span<const uint8_t> spells);
    // What a team only watches: it storms a town, or defends the base that all of them make.
    ServerBattle(Account& raider, const DungeonTown& town, std::span<const Comrade> team);
    ServerBattle(Account& raider, std::span<const TeamDefender> team, int map,
                 std::vector<DefenceWave> waves);
    // The player only watches how his own town holds.
    ServerBattle(Account& owner, const OwnTown& town, E_Game_State mode);

    // Whom his game is about to bring there, as soon as it says that they have come.
    using Attackers = std::function<void(GameInstanceManager&)>;
    void await(Attackers attackers);

    void runBatch(const MSG_REQUEST_CLIENT_OPERATION& batch);
    // Somebody of his stands there, or did so half a minute ago.
    bool isUnderAttack() const;
    // What the game has counted came out here, too.
    bool isAlike() const { return m_alike; }
    // How often a boss has fallen who gets up again, and what one of them has suffered, with all his lives.
    int falls() const { return m_field.battle.GetRevivalBossNum(); }
    int64_t damageTo(uint16_t boss) const;
    int64_t damageToLegion() const { return m_field.battle.IsEnd() ? m_legionLost : m_field.legionDamage(); }
    // So many milliseconds after the first attackers have come, something still stands. 0: it doesn't.
    int heldFor() const { return m_field.battle.IsEnd() ? 0 : m_field.battle.GetBattleTimeMS() - m_came; }

private:
    void begin(E_Game_State mode, int32_t defenderPower, uint16_t loot);
    ServerBattle(Account& raider, std::vector<uint8_t> heroes);
    void lend(uint8_t spell, uint8_t level);  // costs him none of his own
    int mostFrames() const;
    void act(const ClientOperation& done);
    bool mayLand(battle::Point at) const;
    int atHand(uint16_t soldier);
    bool mayJoin(uint8_t hero) const;
    void cast(uint16_t skill, battle::Point at);

    bool addDueWave(uint16_t frame) override { return m_field.send(m_waves, frame); }
    void SendFPS() override;
    void BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t yard) override;
    void BattleLosingHero(E_Game_Camp_State camp, uint16_t id) override;
    void BattleLosingBuilding(E_Game_Camp_State camp, uint16_t id, int32_t hp, uint8_t percent) override;
    void FinishAttack() override { m_legionLost = m_field.legionDamage(); }
    void MonsterSoldierDead(uint16_t id) override;
    void MonsterHeroDead(uint16_t id) override;

    Account& m_raider;
    TownField m_field;
    // What soldiers learn at home meanwhile is for the next raid.
    struct Troop {
        int trained = 0;
        uint8_t level = 1;
        int landed = 0;
    };
    std::map<uint16_t, Troop> m_soldiers;
    // Who and what hasn't come yet.
    std::vector<uint8_t> m_heroes;
    std::multimap<int32_t, int32_t> m_spells;  // by the skill that they cast; 0: a lent one
    std::map<uint16_t, int32_t> m_bosses;      // and how hale they were
    std::vector<DefenceWave> m_waves;          // of those who come to him
    Attackers m_attackers;
    int64_t m_legionLost = 0;                                    // when the town fell
    static constexpr int ASecond = 30, Longest = 300 * ASecond;  // frames
    double m_begun, m_stood = 0;  // since when it runs, and until when somebody of his was there
    int m_fastest = 4;            // times as fast as by itself: whoever only looks on may hurry it
    int m_frames = 0, m_last = Longest;
    int m_came = 0;  // those who attack now, by the battle's own clock
    uint16_t m_checkSum = 0, m_lastCheck = 0;
    bool m_alike = true;
};

}  // namespace sample
