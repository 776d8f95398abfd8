// Two rankings: who has reached the highest floor of the Folk paths, and who has damaged the boss most.
#pragma once

#include "Classes/Net/NetCenter/RanksMessages.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Ranks/RankBoard.h"

class CampRankFrame : public FormBase {
public:
    enum E_CampRankFrameTab { Dungeon = 0, Boss = 1 };

    CampRankFrame() : FormBase("CampRank.xml") {}
    static CampRankFrame* Instance() { return single<CampRankFrame>(); }

    void Show(E_CampRankFrameTab tab);
    void ShowFor(const ScreenTarget& target) override;
    void AppendItem(const MSG_RESP_RANKINFO& page);  // shows a page that has arrived

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using FormBase::Show;
    // Fills what `showRank` leaves out of a row.
    void fill(D_Canvas* row, int rank, const MSG_RESP_RANKINFO::Entry& entry);
    void showOwn();  // shows the player's own row, below the list

    E_CampRankFrameTab m_tab = Dungeon;
    RankBoard m_boards[Boss + 1];  // by tab
    int m_ownRank = 0;             // the player's rank, once a page with it has arrived; else 0
    MSG_RESP_RANKINFO::Entry m_own{};
};
