// The result of a war for territory.
#pragma once

#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Refreshable.h"

class TerritoryResultFrame : public BaseFrame, public Refreshable {
public:
    TerritoryResultFrame() : BaseFrame("TerritoryResult.xml") {}
    static TerritoryResultFrame* Instance() { return single<TerritoryResultFrame>(); }

    // Returns the place of the player's guild as a text; empty if it wasn't in the war.
    static std::string ownPlace(const std::vector<ConsortiaTerritoryMgr::Ranked>& ranks);
    void onBackKey() override;

    // Shows the reward, which arrives with the timetable.
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void showButtons(bool waits);  // whether a reward can be taken

    bool m_paid = false;  // whether there has been a reward since the window opened
};
