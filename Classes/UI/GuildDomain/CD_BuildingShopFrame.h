// Lists the buildings for the guild's hill with their prices, and why some can't be built yet.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"

class CD_BuildingShopFrame : public FormBase, public Refreshable {
public:
    CD_BuildingShopFrame() : FormBase("cd_buildingshop.xml") {}
    static CD_BuildingShopFrame* Instance() { return single<CD_BuildingShopFrame>(); }

    void Refresh() override;
    // Counts the kinds of which another building is allowed, for the button that opens this window.
    void RefreshBuildNum();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void choose(int tab);  // from 0
    void updateList();
    // `kind`: the base id of a building.
    void updateListItem(D_Canvas* item, uint16_t kind, const std::string& picture);
    void flip(D_Canvas* item);  // turns the card over: it shows the price, or what the building is good for
    void _subListClick(uint16_t kind);  // lets the player place the building, or tells him why he can't

    TabStrip m_tabs;
};
