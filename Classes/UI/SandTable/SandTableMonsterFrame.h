// The guards of a field: their line-up, and the stamina that an attack costs.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class SandTableMonsterFrame : public FormBase {
public:
    SandTableMonsterFrame() : FormBase("SandTableMonster.xml") {}
    static SandTableMonsterFrame* Instance() { return single<SandTableMonsterFrame>(); }

    // `target.id` is the field's cell. Does nothing if no guards are there.
    void ShowFor(const ScreenTarget& target) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    int cost() const;  // how much stamina an attack costs
    void attack();

    int m_team = 0;  // the guards' id in the table of teams
};
