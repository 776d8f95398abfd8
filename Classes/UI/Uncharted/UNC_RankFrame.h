// The ranking of the season in the uncharted lands, with its rewards.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"
#include "Classes/UI/Common/RankRow.h"

class UNC_RankFrame : public FormBase {
public:
    UNC_RankFrame() : FormBase("UNC_Rank.xml") {}
    static UNC_RankFrame* Instance() { return single<UNC_RankFrame>(); }

    void AppendItem(const MSG_RESP_RANKINFO& page);  // shows the page in place of the last one

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showRow(D_Canvas* canvas, const RankRow& row);
    void showOwn();  // shows the player's own entry below the list

    Pager m_pager;
    int m_ownRank = 0;  // 0: not known yet, or none
    uint32_t m_ownScore = 0;
};
