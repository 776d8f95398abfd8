// Shows a battle on the map: its events have `ActionPlayer` animate the units' figures.
#pragma once

#include <map>

#include "Classes/Battle/kernel/BattleView.h"
#include "Classes/Logic/Object/INode.h"

class BattleShow final : public BattleView {
public:
    using BattleView::on;

    void on(const battle::Begins&) override;
    void on(const battle::Enters&) override;
    void on(const battle::HealthChanges&) override;
    void on(const battle::Leaves&) override;
    void on(const battle::Returns&) override;
    void on(const battle::Walks&) override;
    void on(const battle::Stops&) override;
    void on(const battle::GoesOn&) override;
    void on(const battle::Appears&) override;
    void on(const battle::Aims&) override;
    void on(const battle::Hits&) override;
    void on(const battle::Rebounds&) override;
    void on(const battle::GainsMP&) override;
    void on(const battle::Shoots&) override;
    void on(const battle::Casts&) override;
    void on(const battle::Pulses&) override;
    void on(const battle::SpellEnds&) override;
    void on(const battle::SpendsMP&) override;
    void on(const battle::Hurts&) override;
    void on(const battle::BuffBegins&) override;
    void on(const battle::BuffEnds&) override;
    void on(const battle::ChangesShape&) override;

private:
    // Null for units without a figure.
    INode* nodeOf(const CBaseObject* unit) const;
    INode* nodeOf(const CBaseObject& unit) const { return nodeOf(&unit); }
    void showHealth(const CBaseObject& unit) const;
    void showRage(const CBaseObject& unit) const;  // the unit's MP
    // If buffs of this kind change a unit's speed, shows the change. `kind`: a `Buff::Kind`.
    void changePace(const CBaseObject& unit, int kind, int percent) const;

    // A caster runs each skill once at a time.
    using Spell = std::pair<const CBaseObject*, uint16_t>;
    // The cast's number in `m_launches`; 0: none.
    int launchOf(const CBaseObject* caster, const T_SkillInfo& skill) const;

    std::map<Spell, int> m_launches;                    // numbers of `ActionPlayer::LaunchSkill`
    std::map<uint16_t, engine::Weak<INode>> m_figures;  // by the units' primary ids
};
