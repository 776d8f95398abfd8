// Logs a battle: its events, a line each, and a digest of them and of the exact state of each unit in each
// frame.
#pragma once

#include <cstdint>
#include <string>

#include "Classes/Battle/kernel/BattleOwner.h"
#include "Classes/Battle/kernel/BattleView.h"

class Battle;

class BattleLog final : public BattleView, public BattleOwner {
public:
    using BattleView::on;

    // Logs everything from now on. If `prints` is set, the lines are printed, too.
    BattleLog(Battle& battle, bool prints);
    ~BattleLog() override;

    uint64_t digest() const { return m_digest; }
    int lines() const { return m_lines; }

    void on(const battle::Begins&) override;
    void on(const battle::Frame&) override;
    void on(const battle::Ends&) override;
    void on(const battle::Enters&) override;
    void on(const battle::HealthChanges&) override;
    void on(const battle::Falls&) override;
    void on(const battle::Leaves&) override;
    void on(const battle::Returns&) override;
    void on(const battle::Walks&) override;
    void on(const battle::Stops&) override;
    void on(const battle::GoesOn&) override;
    void on(const battle::Appears&) override;
    void on(const battle::Aims&) override;
    void on(const battle::Strikes&) override;
    void on(const battle::Hits&) override;
    void on(const battle::Rebounds&) override;
    void on(const battle::GainsMP&) override;
    void on(const battle::Shoots&) override;
    void on(const battle::Casts&) override;
    void on(const battle::Pulses&) override;
    void on(const battle::SpellEnds&) override;
    void on(const battle::SpellMoves&) override;
    void on(const battle::SpendsMP&) override;
    void on(const battle::Hurts&) override;
    void on(const battle::BuffBegins&) override;
    void on(const battle::BuffEnds&) override;
    void on(const battle::ChangesShape&) override;

    void BattleLosingSoldier(E_Game_Camp_State camp, uint16_t id, uint16_t barracks) override;
    void BattleLosingHero(E_Game_Camp_State camp, uint16_t id) override;
    void BattleLosingBuilding(E_Game_Camp_State camp, uint16_t id, int32_t hp, uint8_t percent) override;
    void MonsterSoldierDead(uint16_t id) override;
    void MonsterHeroDead(uint16_t id) override;
    void SetDamageStar(uint8_t percent, uint8_t stars) override;
    void FinishAttack() override;
    void RequestFinishBattle() override;
    void FlameBattleEnd(bool won) override;

private:
    void line(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void add(const void* data, size_t size);

    Battle& m_battle;
    bool m_prints;
    uint64_t m_digest = 0xcbf29ce484222325;
    int m_lines = 0;
};
