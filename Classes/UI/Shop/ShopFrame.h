// The shop: buildings (ShopBuildings.cpp) and all other goods (ShopGoods.cpp), on several shelves.
#pragma once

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
    void ShowBuilding(int building);  // opens the shelf that has it
    void ShowFor(const ScreenTarget& target) override;
    void LoadFrame() override;
    void LoadConfig() { ShopConfig::Instance()->shelves(); }
    void RefreshCashShop();
    void Refresh() override;
    void RefreshAll();                       // called when the language has changed
    void UpdatePlayerInfoData(int type);     // an `E_UpdatePlayerType`
    void RefreshOnPlacementContentStatus();  // called when the state of the video offers has changed
    void Update(float seconds);

    // --- Buildings
    // Updates the number of buildings that the player can build now.
    void RefreshBuildNum();
    // Returns why the next copy can't be built; empty if it can. With `aloud` the text is a whole sentence
    // for a message, else a short one for the building's card.
    std::string whyNot(int building, bool aloud = false) const;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    D_Canvas* addCard();
    D_Canvas* cardOf(int index) const;
    void showOverview(bool ornaments);  // all shelves, or only those with ornaments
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
    // Whether the player has the buildings that this copy needs.
    bool CheckBuildingNumLimit(const T_BuildInfo& row, int copy) const;
    std::string whatPlayerLacks(int building) const;  // what the player lacks apart from buildings
    int buildable(const T_ShopData& shelf) const;
    void startBuildings(const T_ShopData& shelf);
    void fillBuilding(D_Canvas* card, int building);
    void build(int building);

    // --- Goods
    // What an article's card shows, and what a tap on it does. `amount`: for the text below the name. `price`:
    // in sparks. `full`: the player can't buy it now.
    struct Offer {
        int amount = 0, price = 0;
        bool full = false;
        uint32_t fullOnCard = 0, fullWhenTapped = 0;  // texts if it is `full`; 0: none
        std::string count = {};                       // how many the player has, such as "2/5"
        std::string duration = {};
        int action = 0;  // an `E_PayAlertType`, with its `values`; 0: there is nothing to pay for
        std::vector<int64_t> values = {};
        bool closesShop = false;
    };
    // Has a case for each kind of article. Sparks are paid with real money, and have no offer.
    Offer offerOf(const T_PayData& entry, int index) const;
    void showGoods(const T_ShopData& shelf);
    void fillGood(D_Canvas* card, const T_PayData& entry, int index);
    void fillSparks(D_Canvas* card, const T_PayData& entry);
    void addMegaphones();
    void buy(const T_PayData& entry, int index);
    void showSkins();
    void showSkinTime(D_Canvas* card, int skin);

    int m_tab = ShopOverview, m_wanted = 0;  // `m_wanted`: the building to which the shelf scrolls
    D_ListBox *m_shelves = nullptr, *m_cards = nullptr;
    int m_count = 0;               // the number of cards
    std::vector<int> m_buildings;  // in the order of their cards; the first `m_count` have a card already
    CountingLabel m_money, m_crystal;
};

// A product that only one store sells.
constexpr int32_t StorePackage = 10250;

// Returns the store's price in the currency of the player's language, or else in dollars.
std::string storePrice(const T_CashShopInfo& product);
