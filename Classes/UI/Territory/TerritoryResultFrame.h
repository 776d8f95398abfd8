// Who has won the war for territory.
#pragma once

#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Refreshable.h"

class TerritoryResultFrame : public BaseFrame, public Refreshable {
public:
    TerritoryResultFrame() : BaseFrame("TerritoryResult.xml") {}
    static TerritoryResultFrame* Instance() { return single<TerritoryResultFrame>(); }

    // In words; empty for a club that wasn't there.
    static std::string ownPlace(const std::vector<ConsortiaTerritoryMgr::Ranked>& ranks);
    void onBackKey() override;

    void Refresh() override;  // the timetable has come, and says what the war has brought

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showButtons(bool waits);  // a reward

    bool m_paid = false;  // while it is open
};
