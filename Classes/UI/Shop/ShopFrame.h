// The shop: buildings (ShopBuildings.cpp) and all other goods (ShopGoods.cpp), on several shelves. Each shelf
// has its tab (`E_SHOPTYPE`).
#pragma once

#include <cstdint>
#include <string>
#include <vector>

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
    // Opens the shelf that has the building `target.id`, or else the shelf `target.tab`.
    void ShowFor(const ScreenTarget& target) override;
    void LoadFrame() override;
    void LoadConfig() { ShopConfig::Instance()->shelves(); }  // reads what the shelves contain
    void Refresh() override;  // updates balance and goods, but not shelves of buildings

    // Called when something has changed: the store's products, or how many megaphones the player has bought
    // today; the language; a value of the player (`E_UpdatePlayerType`); the state of the video offers.
    void RefreshCashShop();
    void RefreshAll();
    void UpdatePlayerInfoData(int type);
    void RefreshOnPlacementContentStatus();
    void Update();  // called once a second: shows how long the skins still last

    // --- Buildings
    // Counts the buildings that the player can build now, for the shop's button in the town and the overview.
    void RefreshBuildNum();
    // Returns why the next building of this kind can't be built; empty if it can. `Short` texts are for the
    // building's card, a `Sentence` is for a message.
    enum Wording { Short, Sentence };
    std::string whyNot(int building, Wording wording = Short) const;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    D_Canvas* addCard();                // adds an empty card for an article
    D_Canvas* cardOf(int index) const;  // from 0
    void showOverview();                // lists all shelves; on the tab `ShopOrnaments`, those with ornaments
    void fillShelf(D_Canvas* cell, int tab);  // shows a shelf in a cell of the overview
    void askSupport();                        // opens the web page of the game's support
    void showShelf(const T_ShopData& shelf);
    void refillShelf();  // updates the open shelf, unless it has buildings or skins
    void showBalance();
    void showCredits();
    void showOffers();          // buttons that lead out of the game, such as to free sparks
    enum Side { Front, Back };  // `Back` has the building's description
    void turn(D_Canvas* card, Side shown);

    // --- Buildings
    // Whether the player's city may have another building of a kind: now, at a higher level, or never.
    enum class Copies { Buildable, WithHigherCity, AllThere };
    Copies copiesLeft(int building) const;
    // Whether the player has the buildings that are required for number `copy` of this kind.
    bool CheckBuildingNumLimit(const T_BuildInfo& row, int copy) const;
    std::string whatPlayerLacks(int building) const;  // what the player lacks apart from buildings
    // How many kinds of the shelf's buildings the player can build now.
    int buildable(const T_ShopData& shelf) const;
    // Sorts the shelf's buildings; `LoadFrame` adds their cards.
    void startBuildings(const T_ShopData& shelf);
    void fillBuilding(D_Canvas* card, int building);
    void build(int building);

    // --- Goods
    // What an article's card shows, and what a tap on it does.
    struct Offer {
        int amount = 0;                               // for the text below the name
        int price = 0;                                // in sparks
        bool full = false;                            // the player can't buy the article now
        uint32_t fullOnCard = 0, fullWhenTapped = 0;  // texts if it is `full`; 0: none
        std::string count = {};                       // how many the player has, such as "2/5"
        std::string duration = {};
        int action = 0;  // an `E_PayAlertType`, with its `values`; 0: there is nothing to pay for
        std::vector<int64_t> values = {};
        bool closesShop = false;
    };
    // Returns what an article's card shows. Sparks have no offer, since they are paid with real money.
    // `index`, here and below: the article's place among the shelf's `entries`.
    Offer offerOf(const T_PayData& entry, int index) const;
    void showGoods(const T_ShopData& shelf);
    void fillGood(D_Canvas* card, const T_PayData& entry, int index);
    void fillSparks(D_Canvas* card, const T_PayData& entry);
    void addMegaphones();
    void buy(const T_PayData& entry, int index);
    void showSkins();
    void showSkinTime(D_Canvas* card, int skin);

    int m_tab = ShopOverview;
    int m_wanted = 0;  // the building to which the shelf scrolls when it opens; 0: none
    D_ListBox *m_shelves = nullptr, *m_cards = nullptr;
    int m_count = 0;               // the number of cards
    std::vector<int> m_buildings;  // in the order of their cards; the first `m_count` have a card already
    CountingLabel m_money, m_crystal;
};

// A product that only one store sells.
constexpr int32_t StorePackage = 10250;

// Returns the store's price in the currency of the player's language, or else in dollars.
std::string storePrice(const T_CashShopInfo& product);
