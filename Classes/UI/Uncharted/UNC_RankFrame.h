// The ranking of the season in the uncharted lands, with its rewards.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Pager.h"

class UNC_RankFrame : public FormBase {
public:
    UNC_RankFrame() : FormBase("UNC_Rank.xml") {}
    static UNC_RankFrame* Instance() { return single<UNC_RankFrame>(); }

    void AppendItem(const MSG_RESP_RANKINFO& page);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void fill(D_Canvas* row, int rank, const std::string& name, uint32_t score, bool isOwn);
    void showOwn();

    Pager m_pager;
    bool m_first = true;  // the first request is for the page on which the player is
    int m_ownRank = 0;
    uint32_t m_ownScore = 0;
};
