// The window of the monsters on a field of the uncharted lands. Their line-up is requested when it opens.
#pragma once

#include <span>

#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class UNC_MonsterFrame : public FormBase, public Refreshable {
public:
    UNC_MonsterFrame() : FormBase("UNC_Monster.xml") {}
    static UNC_MonsterFrame* Instance() { return single<UNC_MonsterFrame>(); }

    // `target.id` is the cell. Does nothing if no monsters are there.
    void ShowFor(const ScreenTarget& target) override;
    void Refresh() override;  // also called when the line-up has arrived

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using Monsters = std::span<const UnchartedMonsters::Monster>;
    void showLeader(Monsters monsters);
    void showLineup(Monsters monsters);
    void attack();

    int m_cell = 0;
    Effects m_shine;  // on the line-up
};
