// The guards of a field: who they are, where they stand, and what it takes to fight them.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class SandTableMonsterFrame : public FormBase {
public:
    SandTableMonsterFrame() : FormBase("SandTableMonster.xml") {}
    static SandTableMonsterFrame* Instance() { return single<SandTableMonsterFrame>(); }

    // Those on the cell that the target's kind names.
    void ShowFor(const ScreenTarget& target) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    int cost() const;  // in stamina
    void attack();

    int m_team = 0;
};
