// Who has come furthest in the uncharted lands this season, and what that will bring.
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
    bool m_first = true;  // it begins where the player stands
    int m_ownRank = 0;
    uint32_t m_ownScore = 0;
};
