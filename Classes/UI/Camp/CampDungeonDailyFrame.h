// The daily rewards on the Folk paths.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"

class CampDungeonDailyFrame : public FormBase {
public:
    CampDungeonDailyFrame() : FormBase("CampDungeonDaily.xml") {}
    static CampDungeonDailyFrame* Instance() { return single<CampDungeonDailyFrame>(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void collect(int card);

    LayoutPosition m_cells[4], m_takeButton, m_doubleButton;  // their positions in the layout
};
