// Finds another player by his name or number, so that the player can befriend him.
#pragma once

#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/UI/Base/BaseFrame.h"

class D_EditBox;

class PlayerSearchFrame : public BaseFrame {
public:
    PlayerSearchFrame() : BaseFrame("PlayerSearch.xml") { m_bCenter = true; }
    static PlayerSearchFrame* Instance() { return single<PlayerSearchFrame>(); }

    void RespSearchUser(const MSG_RESP_SEARCHUSER& message);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void prepare(SearchBy mode);  // empties the window for another search
    void search();

    D_EditBox* m_edit = nullptr;
    SearchBy m_mode = SearchBy::Name;
    int64_t m_found = 0;  // id of the player whom the last search has found
};
