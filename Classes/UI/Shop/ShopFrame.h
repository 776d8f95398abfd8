// The shop of the town: new houses, towers and ornaments, full stores, shields, builders, sparks and paint.
// What may be built stands in ShopBuildings.cpp, everything else that is sold in ShopGoods.cpp.
#pragma once

#include <set>

#include "Classes/Data/ShopConfig.h"
#include "Classes/UI/Base/CountingLabel.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_Canvas;
class D_ListBox;
struct T_BuildInfo;
struct T_CashShopInfo;

class ShopFrame : public FormBase, public Refreshable {
public:
    ShopFrame() : FormBase("shop.xml") {}
    static ShopFrame* Instance() { return single<ShopFrame>(); }

    void Show(int tab);
    void ShowBuilding(int building);  // on the shelf where it stands
    void ShowFor(const ScreenTarget& target) override;
    void LoadFrame() override;
    void LoadConfig() { ShopConfig::Instance()->shelves(); }
    void RefreshCashShop();
    void Refresh() override;
    void RefreshAll();  // another language
    void UpdatePlayerInfoData(int type);
    void RefreshOnPlacementContentStatus();  // of the offer wall
    void Update(float seconds);

    // --- What may be built
    // How many buildings the player may still place.
    void RefreshBuildNum();
    // Why the next copy can't be built; empty when it can. On its card, or said aloud.
    std::string whyNot(int building, bool aloud = false) const;
    // Others wait for it: when it changes, they have to be counted again.
    bool IsRelatedBuilding(int building) const { return m_related.contains(uint16_t(building)); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    D_Canvas* addCard();
    D_Canvas* cardOf(int index) const;
    void showOverview(bool ornaments);
    void fillShelf(D_Canvas* cell, int tab);
    void askSupport();
    void showShelf(const T_ShopData& shelf);
    void refillShelf();
    void showBalance();
    void showCredits();
    void showOffers();
    void flip(D_Canvas* card, bool toBack);

    // --- Buildings
    enum class Copies { Buildable, WithHigherCity, AllThere };
    Copies copiesLeft(int building) const;
    bool CheckBuildingNumLimit(const T_BuildInfo& row, int copy) const;
    std::string whatPlayerLacks(int building) const;  // what the player as a whole lacks
    int buildable(const T_ShopData& shelf) const;
    void startBuildings(const T_ShopData& shelf);
    void fillBuilding(D_Canvas* card, int building);
    void build(int building);

    // --- Goods
    struct Offer {
        int amount = 0, price = 0;
        bool full = false;
    };
    Offer offerOf(const T_PayData& entry) const;
    void showGoods(const T_ShopData& shelf);
    void fillGood(D_Canvas* card, const T_PayData& entry, int index);
    void fillSparks(D_Canvas* card, const T_PayData& entry);
    void addMegaphones();
    void buy(const T_PayData& entry, int index);
    void showSkins();
    void showSkinTime(D_Canvas* card, int skin);

    int m_tab = ShopOverview, m_wanted = 0;
    D_ListBox *m_shelves = nullptr, *m_cards = nullptr;
    int m_count = 0;               // of cards
    std::vector<int> m_buildings;  // in the order in which they stand there; not all of them are there yet
    mutable std::set<uint16_t> m_related;
    CountingLabel m_money, m_crystal;
};

// The store's price in the money of the player's language.
std::string storePrice(const T_CashShopInfo& product);
