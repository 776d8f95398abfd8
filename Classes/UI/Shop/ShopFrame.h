// The shop of the town: new houses, towers and ornaments, full stores, shields, builders, sparks and paint.
#pragma once

#include "Classes/Data/ShopConfig.h"
#include "Classes/UI/Base/FormBase.h"

class D_Canvas;
class D_ListBox;
struct T_BuildInfo;

enum E_SHOPTYPE {
    ShopOverview = 0,
    ShopHouses = 1,
    ShopDefence = 2,
    ShopNiceThings = 3,
    ShopStores = 4,
    ShopShields = 5,
    ShopOrnaments = 6,  // an overview of its own
    ShopSkins = 7,
    ShopGems = 8,
    ShopBaskets = 9,
    ShopFirstOrnaments = 10,
    ShopLastOrnaments = 15,
};

class ShopFrame : public FormBase {
public:
    ShopFrame() : FormBase("shop.xml") {}
    static ShopFrame* Instance() { return single<ShopFrame>(); }

    void Show(int tab, BaseFrame* caller = nullptr);
    void ShowBuilding(int building);  // on the shelf where it stands
    void ShowFor(const ScreenTarget& target) override;
    void LoadConfig() { ShopConfig::Instance()->shelves(); }
    void RefreshCashShop();
    void RefreshAll();  // another language
    void RespBuyShopItemEx(uint16_t good);
    void UpdatePlayerInfoData(int type);
    // How many buildings the player may still place.
    void RefreshBuildNum(bool all);
    // Why the next copy can't be built; empty when it can.
    std::string whyNot(int building) const;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    enum class Copies { Buildable, WithHigherCity, AllThere };
    Copies copiesLeft(int building) const;
    static bool CheckBuildingNumLimit(const T_BuildInfo& row, int copy);
    int buildable(const T_ShopData& shelf) const;

    void showOverview(bool ornaments);
    void showBuildings(const T_ShopData& shelf);
    void showEntries(const T_ShopData& shelf);
    void showSkins();
    void fillBuilding(D_Canvas* card, int building);
    void fillEntry(D_Canvas* card, const T_PayData& entry, int index);
    void showHoldings();

    struct Offer {
        int amount = 0, price = 0;
        bool full = false;
    };
    Offer offerOf(const T_PayData& entry) const;
    void _shelfClick(D_Control* cell);
    void _backClick(D_Control*);
    void _buildingClick(D_Control* card);
    void _entryClick(D_Control* card);
    void _skinClick(D_Control* card);
    void _infoClick(D_Control* button);

    int m_tab = ShopOverview;
    D_ListBox *m_shelves = nullptr, *m_cards = nullptr;
};
