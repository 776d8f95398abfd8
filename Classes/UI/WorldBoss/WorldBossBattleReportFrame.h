// The report of a battle against the world boss or his legion, with the damage that the player has done.
#pragma once

#include "Classes/Net/NetCenter/WorldBossMessages.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"

class WorldBossBattleReportFrame : public BaseFrame {
public:
    WorldBossBattleReportFrame() : BaseFrame("WorldBossBattleReport.xml") {}
    static WorldBossBattleReportFrame* Instance() { return single<WorldBossBattleReportFrame>(); }

    void ShowWorldBossBattleResult(const MSG_RESP_WORLDBOSS_LEGIONATTACKRESULT& result);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;

private:
    bool m_isLeader = false;  // whether the battle was against the leader, not against the legion
    Effects m_cheers;
};
