// The day's gifts on the Folk paths (camp dungeon). An item from the bag can double them.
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
    // Returns the X position of a cell, from 0, for this number of gifts. One or two gifts are centred.
    float cellX(size_t cell, size_t gifts) const;
    void showButtons();
    void collect();  // takes the gifts without doubling them

    static constexpr size_t Cells = 4;  // no floor gives more gifts
    LayoutPosition m_cells[Cells], m_takeButton, m_doubleButton;
};
